// @vitest-environment happy-dom
import { expect, it } from "vitest";
import { keepThaiWords, keepWhole, withoutMarks } from "./thai-words";

/** Where a line may break, as a bar. Browsers can't break at a joiner, and must be able to between two words. */
const shown = (element: Element): string =>
  element.textContent.replaceAll("\u200b", "|").replaceAll("\u2060", "").replaceAll("\u00a0", "_");

it("keeps the game's words and names whole in whatever the page shows, and marks a text once", async () => {
  document.body.innerHTML = "<p>เซ็ตอุปกรณ์</p><textarea>ไอเทม</textarea>";
  keepWhole("น้ำผึ้ง");
  keepThaiWords();
  const [line, field] = [...document.body.children] as [Element, Element];
  expect(shown(line)).toBe("เซ็ต|อุปกรณ์");
  expect(field.textContent).toBe("ไอเทม");
  const text = "(ไอเทม) ของน้ำผึ้งที่นี่ 2 ชิ้น";
  line.textContent = text;
  await new Promise((done) => setTimeout(done));
  expect(shown(line)).toBe("(ไอเทม) ของ|น้ำผึ้ง|ที่นี่ 2_ชิ้น");
  expect(withoutMarks(line.textContent)).toBe(text);
  expect(line.textContent).toContain("ไอ\u2060เท\u2060ม");
  line.textContent = "ใกล้ ๆ! ยากมากเลย";
  await new Promise((done) => setTimeout(done));
  expect(shown(line)).toBe("ใกล้_ๆ! ยาก|มาก|เลย");
  expect(line.textContent).toContain("ๆ\u2060!");
});
