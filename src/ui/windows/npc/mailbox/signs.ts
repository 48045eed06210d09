// What the signs of the mailbox's skin say.

import type { Signs } from "../../shared/signs";
import { bagSign, purseSigns } from "../kit/signs";
import { mailPlaces as at, mailMoney } from "./geometry";

// biome-ignore format: a sign a line
export const mailboxSigns: Signs = {
  "mailbox/mailbox_window": [
    [0, 0, 578, 1024],
    ["ตู้จดหมาย", 166, 2, 330, 58],
    ...purseSigns(mailMoney, 0),
    bagSign(at.bag),
  ],
  "mailbox/mailbox_item": [at.sheet, [null, ...at.back]],
  "mailbox/mailbox_mail": [at.sheet, [null, ...at.back]],
  "mailbox/mailbox_mailicon": "จดหมายอย่างเดียว",
  "mailbox/mailbox_itemicon": "มีไอเทมแนบมา",
  "mailbox/mailbox_cashicon": "มี Gil แนบมา",
};
