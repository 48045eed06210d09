/*
 * Holds the writers and the reader of action texts to one grammar. Each row of the table gives a
 * text as written, the exact text expected and the fields that reading it must yield, so a change
 * to one side alone fails here. The other tests cover refused texts, upper limits and the lists of
 * points that travel beside them.
 */
import { expect, test } from "vitest";
import { actionText, readActionText } from "./action-text";
import { pointsOf, pointsText } from "./party";

// biome-ignore format: a command a line
test.each<[string, string, object]>([
  [actionText.fx("ring", { rotation: -90.4, owned: true, life: 2.5 }), "fx:ring@y-90!~25",    { kind: "fx", rotation: -90, life: 2.5 }],
  [actionText.fx("ring", { rotation: [1e-9, -90, 0.5] }),              "fx:ring@e0,-90,0.5",  { rotation: [0, -90, 0.5], life: null }],
  [actionText.fx("ring", { rotation: "f" }),                           "fx:ring@f",           { rotation: "f" }],
  [actionText.pose("root", true),                                      "pose:root:l",         { kind: "pose", clip: "root", loop: true }],
  [actionText.shot({ fx: "a", speed: 18, life: 1.2, home: -7, only: true, r: 0.5 }), "shot:a:180:120:-7:o:r5", { speed: 18, life: 1.2, home: -7, allies: false, only: true, turn: null, r: 0.5 }],
  [actionText.lob("a", true, 2),                                       "lob:a:1:2.00:-1",     { gravity: true, life: 2, home: -1 }],
  [actionText.place("a", null, [0, 90, 0]),                            "place:a:0,90,0",      { life: 60, rotation: [0, 90, 0] }],
  [actionText.place("a", 7.25, null),                                  "place:a:7.3",         { life: 7.3, rotation: null }],
  [actionText.wall("a", 6, -45, [3, 2, 0.5]),                          "wall:a:60:-45:30,20,5", { life: 6, degrees: -45, width: 3, depth: 0.5 }],
  [actionText.weapon(),                                                "wep:",                { kind: "weapon", fx: null }],
  [actionText.cart("a", true),                                         "uncart:a",            { kind: "cart", off: true }],
  [actionText.carry("a", 3, 1.5, false, true),                         "carry:a:3:15:h",      { id: 3, force: 1.5, follow: false, hold: true }],
])("%s is written and read", (written, text, command) => {
  expect(written).toBe(text);
  // Only the fields named in the row are compared; others may be present.
  expect(readActionText(text)).toMatchObject(command);
});

// The refused texts fail for different reasons: no colon, signs that a name can't hold, a missing
// life, or a prefix that no reader knows.
test("what follows no grammar is no command, and no life or speed is endless", () => {
  for (const text of ["crusader", "fx:../a", "shot:a:1", "cast1:heal", "sup:a/b:c"])
    expect(readActionText(text)).toBeNull();
  // 400 nines become Infinity as a number, which is cut to the largest number and then to the
  // longest life.
  expect(readActionText(`wall:a:${"9".repeat(400)}:0:1,1,1`)).toMatchObject({ life: 600 });
  expect(readActionText(`shot:a:${"9".repeat(30)}:1`)).toMatchObject({ speed: 1000 });
});

// A z of 3 is written as -3.00 and comes back as 3. Of the two broken points one has no numbers
// and the other lacks its z.
test("points travel with z mirrored, and broken ones are left out", () => {
  const text = pointsText([
    { x: 1, y: 2, z: 3 },
    { x: -0.5, y: 0, z: 0 },
  ]);
  expect(text).toBe("1.00,2.00,-3.00;-0.50,0.00,0.00");
  expect(pointsOf(`${text};a,b,c;1,2`).map((point) => point.toArray())).toEqual([
    [1, 2, 3],
    [-0.5, 0, 0],
  ]);
});
