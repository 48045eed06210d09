// Class names that the touch and gamepad layers find elements by. Renaming one here breaks them.

/** Classes of the page body. */
export const bodyClasses = {
  compact: "tcompact",
  hasRoster: "has-roster",
  chatSmall: "chat-small",
  /** Somebody of the town speaks to the player. */
  talking: "talking",
  /** The player has a line in the water. */
  fishing: "fishing",
  /** A cut scene can be skipped now. */
  cutSkip: "cutskip-on",
  /** A script shows a guide's page, enlarged to fill the screen. */
  guidePage: "tpage",
  /** The line is lost, and the player is being brought back. */
  reconnecting: "reconnecting",
  /** While such a part of the page is shown. */
  withChatForm: "with-chatform",
  withKeyboard: "with-keyboard",
  withSidePanel: "tpanel",
  withQuestBox: "with-qbox",
  withQuickMenu: "with-quick",
  withQuickList: "with-quicklist",
  withLeaveButton: "with-pvpleave",
  withTarget: "with-target",
  withConnectionFigures: "with-statpop",
  withStory: "with-story",
  withTouchGuide: "with-tguide",
  withTitle: "with-title",
  withReleaseMenu: "with-release",
  /** A mission's own keys are more than a pair beside the pad. */
  withKeyPad: "with-tmk",
} as const;

export const classNames = {
  // Windows
  window: "win",
  windowHead: "winhead",
  windowBody: "winbody",
  windowClose: "winx",
  panel: "panel",
  frame: "frame",
  ghost: "ghost",
  askBar: "askbar",
  guide: "gdroot",
  layoutEditor: "hledit",
  /** On the HUD's root while the player arranges it. */
  layoutEditing: "hlediting",
  padKeyboard: "padosk",
  // HUD regions, which are direct children of the HUD's root
  mapBar: "mapbar",
  hudMute: "hudmute",
  channelButton: "chbtn",
  channelList: "chpop",
  quick: "quick",
  quickList: "quicklist",
  scoreBar: "scorebar",
  announce: "announce",
  eventBox: "evtop",
  targetBar: "targetbar",
  charBar: "charbar",
  commandBar: "cmdbar",
  chatForm: "chatform",
  chatLines: "chatlines",
  chatTabs: "chattabs",
  chatMini: "tchatmini",
  questBox: "qbox",
  roster: "roster",
  // Parts of the HUD that are moved, pressed or read from outside
  attack: "atk",
  slot: "cslot",
  menuButton: "mbtn",
  optionButton: "optbtn",
  quickLabel: "qlabel",
  portrait: "portrait",
} as const;
