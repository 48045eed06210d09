// The items that the mall and the market know: those of the content, and the mall's own.
import { ownValue } from "../../../src/core/read";
import type { ItemRecord } from "../../../src/game/rules/static-data";
import type { Realm } from "../realm";

export const goodsRecord = ({ tables }: Realm, code: string): ItemRecord | undefined =>
  ownValue(tables.items, code) ?? ownValue(tables.mall.items ?? {}, code);

export const goodsName = (realm: Realm, code: string): string => goodsRecord(realm, code)?.name ?? code;
