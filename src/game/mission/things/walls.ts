// Walls that a skill raises: an effect, and an unseen box that is solid for as long.
import { BoxGeometry, MathUtils, Mesh, MeshBasicMaterial, Vector3 } from "three";
import type { EffectApi, RemoteCaster } from "../../../combat/hero-api";
import { actionText } from "../../../combat/relay/action-text";
import { yawTurn } from "../../../combat/space/directions";
import { endEffect, setEffectLife } from "../../../world/fx/end-effect";
import type { Triple } from "../../../world/fx/types";
import type { ApiNeeds } from "../api/parts";
import { type At, type Command, tell, thingLife } from "./common";

type Parts = ApiNeeds<"stages" | "phase" | "effects" | "form" | "action">;

function wallBlocker(parts: ApiNeeds<"stages">, base: At, yaw: number, size: Triple, seconds: number): void {
  const { nav } = parts.stages.current;
  const box = new Mesh(new BoxGeometry(...size), new MeshBasicMaterial());
  box.name = "solid";
  box.visible = false;
  box.userData["collider"] = true;
  box.position.copy(base).y += size[1] / 2;
  box.rotation.y = yaw;
  nav.add(box);
  const life = thingLife(parts);
  life.add(() => nav.remove(box));
  life.later(seconds, () => life.dispose());
}

export class Walls {
  constructor(private readonly parts: Parts) {}

  raise: EffectApi["wall"] = (name, { x, y, z }, yaw, life, size, [above, far] = [9, 12]) => {
    const { parts } = this;
    const height = parts.stages.current.nav.surfaceAt(x, z, y + above, far);
    if (height === null) return null;
    const base = new Vector3(x, height, z);
    this.build(parts.form.race, name, base, yaw, size, life, null);
    tell(parts, actionText.wall(name, life, MathUtils.radToDeg(yaw), size), [base]);
    return base;
  };

  replay(
    race: string,
    { fx, life, degrees, width, height, depth }: Command<"wall">,
    base: At,
    who: RemoteCaster,
  ): void {
    this.build(race, fx, base, MathUtils.degToRad(degrees), [width, height, depth], life, who);
  }

  private build(
    race: string,
    fx: string,
    base: At,
    yaw: number,
    size: Triple,
    seconds: number,
    owner: RemoteCaster | null,
  ): void {
    const effect = this.parts.effects.spawn(race, fx, base, yawTurn(yaw), owner);
    setEffectLife(effect, seconds);
    wallBlocker(this.parts, base, yaw, size, seconds);
    // It melts away by itself after its time, but must not stand on in the next stage.
    const { life } = this.parts.stages.current;
    const forget = life.own(() => life.disposed && endEffect(effect));
    life.later(seconds, forget);
  }
}
