// The controls of a script's own windows, and its questions about keys and pointer.
import {
  areaOf,
  fieldOf,
  flag,
  int,
  num,
  numOr,
  type ScriptValue,
  scriptColor,
  scriptVector2,
  scriptVector3,
  setField,
  tagOf,
  textOf,
  tintOf,
  vectorOf,
} from "../core/values";
import { type GuiMatrix, plainMatrix } from "../gui/gui";
import { styleState } from "../host/construct";
import { keyCodeOf, noKey, primaryButton, type ScriptKeys, virtualButtons } from "../host/keys";
import { type CallRows, type EngineCall, members, nothing } from "./table";

export const guiEventTypes = { keyDown: 4, repaint: 7 } as const;

const styleOf = (value: ScriptValue): ScriptValue => (tagOf(value) === "GUIStyle" ? value : null);

const stateOf =
  (name: string): EngineCall =>
  (_, style) => {
    const state = fieldOf(style, name) ?? styleState();
    setField(style, name, state);
    return state;
  };

const windowCalls: CallRows = [
  ...members("GUI", {
    Label: ([rect, content, style], _, { gui }) => gui.label(areaOf(rect), content, style),
    Box: ([rect, content, style], _, { gui }) => gui.box(areaOf(rect), content, style),
    Button([rect, content, style], _, host) {
      const isPressed = host.gui.button(areaOf(rect), content, style);
      // Nobody else has pressed it, so what follows happens on this page alone.
      if (isPressed) host.becomeOwn();
      return flag(isPressed);
    },
    TextField: ([rect, text, ...rest], _, { gui }) => gui.textField(areaOf(rect), textOf(text), rest.at(-1)),
    DrawTexture: ([rect, texture], _, { gui }) => gui.drawTexture(areaOf(rect), texture),
    get_color: (_args, _self, { gui: { color } }) => scriptColor(color.r, color.g, color.b, color.a),
    set_color([colour], _, { gui }) {
      gui.color = tintOf(colour);
    },
    set_matrix([matrix], _, { gui }) {
      gui.matrix = tagOf(matrix) === "Matrix4x4" ? { ...plainMatrix, ...(matrix as GuiMatrix) } : plainMatrix;
    },
    BeginGroup: ([rect], _, { gui }) => gui.layout.beginGroup(areaOf(rect)),
    EndGroup: (_args, _self, { gui }) => gui.layout.endGroup(),
    "set_depth FocusControl SetNextControlName set_skin": nothing,
  }),
  ...members("Matrix4x4", {
    TRS([move, , scale]) {
      const { x: tx, y: ty } = vectorOf(move);
      return {
        __t: "Matrix4x4",
        tx,
        ty,
        sx: numOr(fieldOf(scale, "x"), 1),
        sy: numOr(fieldOf(scale, "y"), 1),
      };
    },
  }),
  ...members("GUILayout", {
    BeginArea: ([rect], _, { gui }) => gui.layout.beginArea(areaOf(rect)),
    EndArea: (_args, _self, { gui }) => gui.layout.endArea(),
    BeginHorizontal: (_args, _self, { gui }) => void gui.layout.beginRun(true),
    BeginVertical: (_args, _self, { gui }) => void gui.layout.beginRun(false),
    "EndHorizontal EndVertical": (_args, _self, { gui }) => gui.layout.endRun(),
    Space: ([pixels], _, { gui }) => gui.layout.space(num(pixels)),
    Label: ([content, style], _, { gui }) => gui.layoutLabel(content, styleOf(style)),
    FlexibleSpace: nothing,
  }),
  ...members("GUIStyle", {
    get_normal: stateOf("normal"),
    get_hover: stateOf("hover"),
    get_active: stateOf("active"),
  }),
  ...members("GUIUtility", { get_hotControl: () => 0, set_hotControl: nothing }),
  ...members("Texture", {
    get_width: (_, self, { gui }) => gui.image(self)?.naturalWidth ?? 0,
    get_height: (_, self, { gui }) => gui.image(self)?.naturalHeight ?? 0,
  }),
  ...members("Event", {
    get_current: (_args, _self, { guiEvent }) => guiEvent,
    get_type: (_, self) => numOr(fieldOf(self, "type"), guiEventTypes.repaint),
    get_keyCode: (_, self) => num(fieldOf(self, "keyCode")),
    get_mousePosition(_args, _self, { gui }) {
      const { x, y } = gui.pointer;
      return scriptVector2(x, y);
    },
  }),
];

/** The three questions about a key, for one way of naming it. */
function questions(
  name: string,
  keyOf: (named: ScriptValue, keys: ScriptKeys) => number,
): Record<string, EngineCall> {
  const asks =
    (set: "downs" | "held" | "ups"): EngineCall =>
    ([named], _, { keys }) =>
      flag(keys[set].has(keyOf(named, keys)));
  return { [`${name}Down`]: asks("downs"), [name]: asks("held"), [`${name}Up`]: asks("ups") };
}

const keysOf = (...names: string[]): number[] => names.map(keyCodeOf);

const axes: ReadonlyMap<unknown, readonly [more: number[], less: number[]]> = new Map([
  ["Vertical", [keysOf("up", "w"), keysOf("down", "s")]],
  ["Horizontal", [keysOf("right", "d"), keysOf("left", "a")]],
]);

/** The screen counts upwards. */
const pointerOnScreen: EngineCall = (_args, _self, { gui }) =>
  scriptVector3(gui.mouse.x, gui.rect.height - gui.mouse.y, 0);

const inputCalls = members("Input", {
  ...questions("GetKey", (key, keys) => keys.ask(keyCodeOf(key))),
  ...questions("GetMouseButton", (button, keys) => keys.ask(primaryButton + int(button))),
  ...questions("GetButton", (name) => virtualButtons.get(name) ?? noKey),
  "GetAxis GetAxisRaw"([name], _, { keys }) {
    const [more = [], less = []] = axes.get(name) ?? [];
    const isHeld = (key: number): boolean => keys.held.has(key);
    return flag(more.some(isHeld)) - flag(less.some(isHeld));
  },
  get_anyKeyDown: (_args, _self, { keys }) => flag(keys.downs.size > 0),
  get_mousePosition: pointerOnScreen,
  GetActionName: ([action], _, { ctx }) => ctx.inputName?.(textOf(action)) ?? "",
});

export const guiCalls: CallRows = [
  ...windowCalls,
  ...inputCalls,
  ...members("Mousef", { ClipMousePosition: pointerOnScreen }),
];
