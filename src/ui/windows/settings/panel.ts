// A card that lies over the settings window until the player is done with it.
import type { Scope } from "../../../core/scope";
import { translate } from "../../../core/text";
import { openDialog } from "../../kit/dialog";
import { makeElement } from "../../kit/elements";
import type { PageHost } from "./context";
import { control, group } from "./rows";

interface Panel {
  readonly className: string;
  readonly title: string;
  readonly help: string;
  readonly body: readonly Node[];
  readonly focus?: HTMLElement;
}

/** Gives the scope that ends with it. */
export function openPanel(host: PageHost, { className, title, help, body, focus }: Panel): Scope {
  const leave = (): void => scope.dispose();
  const heading = makeElement("h3", null, title);
  const done = control("smwood gold", translate("เสร็จ"), "done", leave);
  const box = group(`smcard panel ${className}`, heading, makeElement("p", null, help), ...body, done);
  const { scope } = openDialog({
    className: "smorderpanel",
    box,
    heading,
    onLeave: leave,
    ...(focus && { focus }),
  });
  host.panel = scope;
  scope.add(() => {
    host.orderPick = null;
    host.render();
  });
  return scope;
}
