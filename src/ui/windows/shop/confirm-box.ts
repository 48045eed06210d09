// The question before money is spent: a table of what will happen, and two buttons.
import { translate } from "../../../core/text";
import { openDialog } from "../../kit/dialog";
import { bold, button, disabledIf, gilText, group, span } from "./parts";

/** The class marks the value: "ecgil" for what matters, "bad" for what is lost. */
export type ConfirmRow = readonly [key: string, value: string, className?: string];

export interface Question {
  readonly title: string;
  /** Between the title and the table. */
  readonly lead?: HTMLElement;
  readonly rows: readonly ConfirmRow[];
  readonly warn?: string;
  readonly loss?: string;
  readonly note: string;
  readonly ok: string;
  readonly no?: string;
  /** It can only be declined. */
  readonly barred?: boolean;
  /** The focus stays off the accepting button. */
  readonly unfocused?: boolean;
}

export const gilAfter = (label: string, amount: number): ConfirmRow => [
  label,
  gilText(amount),
  amount < 0 ? "bad" : "ecgil",
];

/** The result takes the question away unanswered. */
export function openConfirmBox(question: Question, onAnswer: (accepted: boolean) => void): () => void {
  const {
    title,
    lead,
    rows,
    warn = "",
    loss = "",
    note,
    ok,
    no = translate("ไม่"),
    barred = false,
  } = question;
  const answer = (accepted: boolean): void => {
    if (scope.disposed) return;
    scope.dispose();
    onAnswer(accepted);
  };
  const heading = bold(title, "ecctitle");
  const decline = button("ecbtn ghost", no, "no", () => answer(false));
  const accept = disabledIf(
    barred,
    button("ecbtn gold", ok, "ok", () => answer(true)),
  );
  const box = group(
    "ecconfirmbox panel",
    heading,
    lead,
    group(
      "ecctable",
      ...rows.flatMap(([key, value, mark = ""]) => [span("k", key), span(`v ${mark}`, value)]),
    ),
    (warn || loss) && group("eccwarn", bold(warn), loss && group("", loss)),
    group("muted small eccnote", note),
    group("eccbtns", decline, accept),
  );
  const { scope } = openDialog({
    className: "ecconfirm",
    box,
    heading,
    answers: [decline, accept],
    onLeave: () => answer(false),
    ...(!barred && !question.unfocused && { focus: accept }),
  });
  return () => scope.dispose();
}
