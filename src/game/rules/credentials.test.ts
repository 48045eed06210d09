import { expect, test } from "vitest";
import { checkDeleteCode, checkPassword, checkSignUpId } from "./credentials";

test.each([
  ["Tom_99", true],
  ["ab", false],
  ["a".repeat(17), false],
  ["to m", false],
  ["Admin", false],
  ["GUEST42", false],
  ["guest_a", true],
])("the id %s: %s", (id, fits) => {
  expect(checkSignUpId(id) === null).toBe(fits);
});

test.each([
  ["long enough", "tom", true],
  ["seven77", "tom", false],
  [" outer blank", "tom", false],
  ["BERRYPIE", "berrypie", false],
  ["BERRYPIE", "", true],
  ["x".repeat(73), "tom", false],
])("the password %s for %s: %s", (password, id, fits) => {
  expect(checkPassword(password, id) === null).toBe(fits);
});

test.each([
  ["135790", undefined, true],
  ["111111", undefined, false],
  ["345678", undefined, false],
  ["987654", undefined, false],
  ["567890", undefined, true],
  ["112233", undefined, true],
  ["024689", "024689", true],
  ["024689", "", false],
  ["02468", undefined, false],
  ["٠٢٤٦٨٩", undefined, false],
])("the delete code %s, repeated %s: %s", (code, repeat, fits) => {
  expect(checkDeleteCode(code, repeat) === null).toBe(fits);
});
