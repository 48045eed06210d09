// The stage's script as a worn body sees it: its markers, and the objects of the swimming mission.
import { type Object3D, Vector3 } from "three";
import type { BodyScript } from "../../../combat/transform/types";
import { numberOr } from "../../../core/read";
import { isRecord, type ScriptRecord } from "../../../script/core/values";
import type { ScriptHost } from "../../../script/host/host";
import { hitAround, message2 } from "../../../script/host/messages";
import { swimScript } from "../../rules/swim-script";

const placeOf = (node: Object3D): Vector3 => node.getWorldPosition(new Vector3());

function headingOf(march: ScriptRecord) {
  const point = march[swimScript.heading];
  return isRecord(point) ? { x: numberOr(point["x"]), z: -numberOr(point["z"]) } : null;
}

export function bodyScript(host: ScriptHost): BodyScript {
  const ofClass = (cls: string) =>
    host.behaviours.filter(({ object, go }) => object.__t === cls && !go.destroyed);
  const gui = () => ofClass(swimScript.gui).at(0)?.object;
  return {
    marker(name) {
      const node = host.objects.markerNode(name) ?? host.objects.mapNode(name);
      return node && placeOf(node);
    },
    tridents() {
      const counter = gui();
      return counter ? numberOr(counter[swimScript.tridentCount]) : null;
    },
    setTridents(count) {
      Object.assign(gui() ?? {}, { [swimScript.tridentCount]: count });
      message2(host, host.camera.go, "UpdateTridenceCount", count);
    },
    marches: () =>
      ofClass(swimScript.march).flatMap(({ object, go: { node } }) =>
        node && numberOr(object["mLife"]) > 0
          ? {
              node,
              pos: placeOf(node),
              pathIndex: numberOr(object[swimScript.pathIndex]),
              heading: headingOf(object),
              speed: numberOr(object["mSpeed"]),
            }
          : [],
      ),
    pickUps: () =>
      ofClass(swimScript.pickUp).flatMap(({ enabled, go: { node } }) =>
        enabled && node?.visible ? placeOf(node) : [],
      ),
    hitAround: (point) => hitAround(host, point),
  };
}
