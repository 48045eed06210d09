// Tables of the asset server that the page can do without.
import { config } from "../config";
import { recordOr } from "../read";

/** A JSON table by its path under the asset base; an empty one when it can't be had. */
export async function loadAssetTable(
  path: string,
  options?: RequestInit,
): Promise<Readonly<Record<string, unknown>>> {
  try {
    const answer = await fetch(`${config.assetBase}/${path}`, options);
    return answer.ok ? recordOr(await answer.json()) : {};
  } catch {
    return {};
  }
}
