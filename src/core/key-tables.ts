// The keys of the game: what can be bound, its default keys, and the fixed shortcuts.

/** An action, its English label and its two default binding codes; an empty code is an unset binding. */
export type KeyAction = readonly [action: string, label: string, first: string, second: string];
export type KeyBindings = Record<string, string[]>;

const slotRow = (action: string, label: string, prefix: string): KeyAction[] =>
  Array.from({ length: 10 }, (_, i) => {
    // Slot 10 is on 0.
    const digit = (i + 1) % 10;
    return [`${action}${i}`, `${label} ${i + 1}`, `${prefix}Digit${digit}`, `${prefix}Numpad${digit}`];
  });

export const KeyBindingGroups: readonly (readonly [group: string, actions: readonly KeyAction[]])[] = [
  [
    "Movement",
    [
      ["forward", "Move forward", "KeyW", "ArrowUp"],
      ["back", "Move back", "KeyS", "ArrowDown"],
      ["left", "Move left", "KeyA", "Comma"],
      ["right", "Move right", "KeyD", "Period"],
      ["still", "Stand still", "AltLeft", ""],
    ],
  ],
  [
    "Target",
    [
      ["attack", "Attack", "Mouse0", ""],
      ["select", "Select target", "Mouse2", ""],
      ["target", "Next enemy", "Space", ""],
      ["ally", "Next ally", "ShiftLeft", ""],
      ["talk", "Interact", "MouseLR", "KeyF"],
      ["auto", "Auto battle (PvE)", "KeyZ", ""],
    ],
  ],
  [
    "Camera",
    [
      ["turnLeft", "Turn left", "KeyE", ""],
      ["turnRight", "Turn right", "KeyQ", ""],
      ["camReset", "Reset distance", "Home", ""],
      ["camFar", "Farther", "PageUp", ""],
      ["camNear", "Closer", "PageDown", ""],
      ["lowAngle", "Low angle", "End", ""],
    ],
  ],
  [
    "Command bar",
    [
      ...slotRow("cmd", "Slot", ""),
      ["page", "Switch bar", "Tab", ""],
      ["gearSwap", "Swap gear set", "KeyX", ""],
    ],
  ],
  ["Command bar row 3", slotRow("row", "Row 3 slot", "Ctrl+")],
  [
    "Windows",
    [
      ["item", "Items", "F1", ""],
      ["skill", "Skills", "F2", ""],
      ["quest", "Quests", "F3", ""],
      ["network", "Network", "F4", ""],
      ["map", "World Map", "KeyM", ""],
      ["score", "Scoreboard", "KeyB", ""],
      ["titles", "Titles", "KeyK", ""],
      ["daynight", "Day / Night", "KeyN", ""],
      ["shot", "Screenshot", "PrintScreen", "F5"],
      ["gm", "GM menu", "F8", ""],
    ],
  ],
  [
    "Sound",
    [
      ["volUp", "Volume up", "NumpadAdd", ""],
      ["volDown", "Volume down", "NumpadSubtract", ""],
    ],
  ],
];

/** A fresh map from each action to its default binding codes. */
export const defaultKeyBindings = (): KeyBindings =>
  Object.fromEntries(
    KeyBindingGroups.flatMap(([, actions]) =>
      actions.map(([action, , first, second]) => [action, [first, second]]),
    ),
  );

/** With Alt held, without Ctrl: the key plays an emote. */
export const EmoteKeys: readonly (readonly [key: string, name: string, emote: number])[] = [
  ["KeyW", "wave", 501],
  ["KeyQ", "bow", 502],
  ["KeyX", "sit", 503],
  ["KeyZ", "sleep", 504],
  ["KeyR", "laugh", 511],
  ["KeyC", "cry", 512],
  ["KeyE", "cheer", 513],
  ["KeyV", "beg", 514],
  ["KeyA", "chat", 521],
  ["KeyF", "battle", 523],
  ["KeyS", "pose", 522],
  ["KeyD", "dance", 524],
  ["KeyY", "question", 561],
  ["KeyU", "exclaim", 562],
  ["KeyI", "angry", 563],
  ["KeyO", "heart", 564],
  ["KeyP", "zzz", 571],
  ["BracketLeft", "rock", 572],
  ["BracketRight", "scissors", 573],
  ["Backslash", "paper", 574],
  ["Minus", "sweat", 553],
  ["Equal", "pervert", 554],
  ["Digit1", "smile", 531],
  ["Digit2", "haha", 532],
  ["Digit3", "happy", 533],
  ["Digit4", "blush", 534],
  ["Digit5", "sad", 541],
  ["Digit6", "mad", 542],
  ["Digit7", "wrath", 543],
  ["Digit8", "panic", 544],
  ["Digit9", "tear", 551],
  ["Digit0", "puke", 552],
];

/** Emotes whose shown label isn't the name with a capital first letter. */
export const EmoteLabelOverrides: Readonly<Partial<Record<string, string>>> = {
  zzz: "Zzz",
  puke: "Queasy",
  pervert: "Flustered",
};

/** With Ctrl held, without Alt: the key switches a setting. */
export const ToggleKeys = [
  ["KeyR", "autoAimAttack", "Auto-aim attack"],
  ["KeyF", "autoAimSkill", "Auto-aim skill"],
  ["KeyZ", "hideAll", "Hide all"],
  ["KeyC", "vivid", "Vivid color"],
  ["KeyO", "ao", "Ambient occlusion"],
  ["KeyN", "nameTags", "Name display"],
  ["KeyP", "showOwner", "Player name"],
  ["KeyH", "showCharName", "Character name"],
  ["KeyG", "showGuild", "Guild name"],
  ["KeyB", "chatBubble", "Chat bubble"],
  ["KeyL", "menuSlide", "Menu slide"],
  ["KeyT", "showTutorial", "Tutorial"],
  ["KeyV", "playerVoice", "Player voice"],
  ["KeyJ", "npcVoice", "NPC voice"],
  ["KeyM", "muted", "Mute all sound"],
] as const satisfies readonly (readonly [key: string, setting: string, label: string])[];

/** Short labels of binding codes that don't read well by themselves. */
export const KeyNames: Readonly<Record<string, string>> = {
  ArrowUp: "Up Arrow",
  ArrowDown: "Down Arrow",
  ArrowLeft: "Left Arrow",
  ArrowRight: "Right Arrow",
  Comma: ",",
  Period: ".",
  Slash: "/",
  Semicolon: ";",
  Quote: "'",
  BracketLeft: "[",
  BracketRight: "]",
  Backslash: "\\",
  Minus: "-",
  Equal: "=",
  Backquote: "`",
  AltLeft: "L Alt",
  AltRight: "R Alt",
  ShiftLeft: "L Shift",
  ShiftRight: "R Shift",
  ControlLeft: "L Ctrl",
  ControlRight: "R Ctrl",
  Space: "Space",
  Tab: "Tab",
  Enter: "Enter",
  Backspace: "Backspace",
  PageUp: "PgUp",
  PageDown: "PgDn",
  PrintScreen: "PrtSc",
  Insert: "Ins",
  Delete: "Del",
  CapsLock: "Caps",
  NumpadAdd: "Num +",
  NumpadSubtract: "Num -",
  NumpadMultiply: "Num *",
  NumpadDivide: "Num /",
  NumpadDecimal: "Num .",
  NumpadEnter: "Num Enter",
  Mouse0: "Left Click",
  Mouse1: "Middle Click",
  Mouse2: "Right Click",
  Mouse3: "Mouse 4",
  Mouse4: "Mouse 5",
  MouseLR: "L / R Click",
};
