// What the scripts of matches are told without asking: who else is there, and that the player stands at the switch.
import { Vector3 } from "three";
import type { Mate } from "../../../combat/bodies";
import { pageClock } from "../../../core/clock";
import type { ScriptHost } from "../../../script/host/host";
import { dataKeys } from "../../../script/host/mission";
import { gameStates } from "../../../script/host/statics";
import type { Lifetime } from "../../../world/engine/lifetime";
import { layerOfTeam } from "../../rules/sides";
import type { MatesView, SidesView } from "../views";

const announceEvery = 0.25;
const switchNode = "ZapperPvpSwitch";
const switchReach = 4;
const switchRestMs = 1000;

/** Each other player is told as soon as he has a body, and again when his own script has put him back in play. */
export function announcePeers(
  host: ScriptHost,
  life: Lifetime,
  mates: Pick<MatesView, "all" | "onPlaced">,
  sides: Pick<SidesView, "teamIndexOf">,
): void {
  const announced = new Set<number>();
  let waited = 0;
  const announce = ({ actor, uid, name }: Mate): void => {
    announced.add(actor);
    const data = new Map<number, unknown>([
      [dataKeys.actor, actor],
      [dataKeys.uid, uid],
      [dataKeys.name, name],
      [dataKeys.team, sides.teamIndexOf(uid) + 1],
    ]);
    host.send("onCreatePeer", data);
  };
  function look(dt: number): void {
    waited += dt;
    if (waited < announceEvery) return;
    waited = 0;
    for (const mate of mates.all) if (mate.avatar && !announced.has(mate.actor)) announce(mate);
  }
  life.every(look);
  mates.onPlaced((mate) => {
    host.objects.peerGO(mate).destroyed = false;
    announced.delete(mate.actor);
  }, life);
}

/** `mayUse` is false for a player who is dead or hidden. */
export function watchSwitch(host: ScriptHost, life: Lifetime, team: number, mayUse: () => boolean): void {
  const node = host.objects.mapNode(switchNode);
  if (!node) return;
  const place = new Vector3();
  let readyAt = 0;
  const look = (): void => {
    if (pageClock.now() < readyAt || host.state !== gameStates.running || !mayUse()) return;
    if (node.getWorldPosition(place).distanceTo(host.ctx.player.pos) >= switchReach) return;
    readyAt = pageClock.now() + switchRestMs;
    host.send("onZapperPvpSwitch", layerOfTeam(team));
  };
  life.every(look);
}
