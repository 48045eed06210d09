// What a trade or a gift code has brought, as one line for the message line and the chat.
import { translate } from "../../../core/text";
import { formatAmount, type RewardRecord } from "../../../game/rules/economy/rewards";
import type { ShopFrame } from "./context";
import { present } from "./parts";

export const rewardLine = (frame: ShopFrame, rewards: readonly RewardRecord[]): string =>
  rewards
    .map(({ k, c = "", n, b, mail }) =>
      k === "item"
        ? present([
            `${frame.item(c).name} x${n}`,
            b && translate(" (ผูกไอดี)"),
            mail && translate(" (จดหมาย)"),
          ]).join("")
        : `${formatAmount(n)} ${k.toUpperCase()}`,
    )
    .join(", ");
