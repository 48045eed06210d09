// A button over the stall that the player stands next to.
import { Vector3 } from "three";
import { clamp } from "../../../../core/numbers";
import { translate } from "../../../../core/text";
import type { RenderEngine } from "../../../../world/engine/engine";
import { keptSize } from "../../../../world/engine/kept-size";
import { projectToScreen } from "../../../../world/labels/overlay";
import type { RemotePlayer } from "../../../../world/remotes/remote-player";
import { skinButton } from "../../shared/skin-button";

export interface StallMarkerOptions {
  readonly engine: Pick<RenderEngine, "canvas" | "onUpdate">;
  readonly remotes: ReadonlyMap<number, RemotePlayer>;
  pos(): Readonly<Vector3>;
  busy(): boolean;
  /** The titles of the open stalls, by account. */
  readonly open: ReadonlyMap<number, string>;
  onPick(remote: RemotePlayer): void;
}

interface Marker {
  button: HTMLElement | null;
  /** Seconds until a far keeper is looked at again. */
  wait: number;
}

const [width, height] = [117, 49];
/** Of the whole part of the squared distance. */
const nearEnough = 4;
const anchor = new Vector3();
const point = { x: 0, y: 0, depth: 0 };

export function stallMarkers({ engine, remotes, pos, busy, open, onPick }: StallMarkerOptions) {
  const markers = new Map<RemotePlayer, Marker>();
  const has = (remote: RemotePlayer): boolean =>
    remote.avatar !== null && (Boolean(remote.stall) || open.has(remote.uid));
  const farness = (remote: RemotePlayer): number =>
    Math.floor(Math.min(100, remote.pos.distanceToSquared(pos())));

  function makeButton(remote: RemotePlayer): HTMLElement {
    const pick = (): void => onPick(remote);
    const button = skinButton(
      "gamewindow/targetarea/targetmall",
      [0, 0, width, height],
      translate("ดูแผง"),
      pick,
    );
    button.classList.add("stallmark");
    button.style.position = "fixed";
    button.addEventListener("pointerdown", (event) => event.stopPropagation());
    // Over the stick's zone, but under the buttons for the other thumb, which keep their own taps.
    document.getElementById("gui")?.after(button);
    return button;
  }

  /** False when the keeper has no marker now. */
  function place(remote: RemotePlayer, marker: Marker): boolean {
    if (marker.wait > 0 || busy()) return false;
    const far = farness(remote);
    if (far > nearEnough) {
      marker.wait = far * 0.01;
      return false;
    }
    anchor.set(Math.sin(remote.yaw), 1, Math.cos(remote.yaw)).multiplyScalar(0.5).add(remote.pos);
    const view = keptSize(engine.canvas);
    if (!projectToScreen(anchor, view.width, view.height, point)) return false;
    marker.button ??= makeButton(remote);
    const left = point.x - clamp((0.5 * view.height) / point.depth, 25, width);
    marker.button.style.translate = `${Math.round(left)}px ${Math.round(point.y)}px`;
    return true;
  }

  function remove(marker: Marker, remote: RemotePlayer): void {
    marker.button?.remove();
    markers.delete(remote);
  }

  let step = 0;
  const notice = (remote: RemotePlayer): void => {
    if (has(remote) && !markers.has(remote)) markers.set(remote, { button: null, wait: 0 });
  };
  const update = (marker: Marker, remote: RemotePlayer): void => {
    if (remotes.get(remote.actor) !== remote) {
      remove(marker, remote);
      return;
    }
    marker.wait -= step;
    const hidden = !(has(remote) && place(remote, marker));
    if (marker.button && marker.button.hidden !== hidden) marker.button.hidden = hidden;
  };
  const stop = engine.onUpdate((dt) => {
    step = dt;
    remotes.forEach(notice);
    markers.forEach(update);
  });

  return {
    has,
    near: (remote: RemotePlayer): boolean => has(remote) && farness(remote) <= nearEnough,
    dispose(): void {
      stop();
      markers.forEach(remove);
    },
  };
}
