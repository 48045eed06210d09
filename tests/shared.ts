// What all tests of a file share, such as its browser. Apart from the kit, as the bench uses that without a test runner.
import { afterAll } from "vitest";

/** Waits for something to open, and closes it after the file's last test; what was opened last closes first. */
export async function shared<T extends { close(): Promise<unknown> }>(opening: Promise<T>): Promise<T> {
  const thing = await opening;
  afterAll(() => thing.close());
  return thing;
}
