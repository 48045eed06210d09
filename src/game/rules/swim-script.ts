// The classes and fields by which the swimming mission's script and the swimmer know each other.
export const swimScript = {
  gui: "AnnoniteGui",
  march: "AnnoniteMarch",
  pickUp: "PickUpIcon",
  tridentCount: "mTridentCount",
  pathIndex: "mPathIndex",
  heading: "mHeading",
} as const;
