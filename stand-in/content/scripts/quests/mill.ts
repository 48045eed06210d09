// The Silent Mill: the elder in Main Street sends the player to the miller, who stands in his yard.
import { defineTalks } from "../kit/talks";

// biome-ignore format: a text a line
const texts = {
  elder:    ["ผู้เฒ่า", "Elder"],
  miller:   ["คนโม่แป้ง", "Miller"],
  stopped:  ["ฟังสิ... ได้ยินไหม? ไม่ได้ยินอะไรเลยใช่ไหมล่ะ หกสิบปีมานี้โรงโม่กล่อมข้าหลับทุกคืน กล่อมก้อนหินด้วย", "Listen... do you hear it? No, you don't. For sixty years the mill has hummed me to sleep. Me, and every stone from here to the brook."],
  go:       ["ไปถามคนโม่แป้งให้ข้าทีเถอะ แพนด้าแดงที่กระดานภารกิจจะบอกทางไปโรงสีเงียบให้เอง", "Go and ask the miller why. The red panda at the mission board knows the way to the Silent Mill."],
  thanks:   ["Pebblit หรอกรึ! ข้านึกว่าหูข้าตึงเสียอีก ไปรับรางวัลที่ Mimi เถิด", "Pebblits, was it! And I thought it was my ears. Mimi has your reward."],
  stranger: ["ผู้เฒ่าคงเป็นห่วงแย่ ถ้าผ่านถนนสายหลักก็แวะคุยกับแกก่อนนะ", "The elder must be worried. Do talk to him first, in Main Street."],
  why:      ["ผู้เฒ่าส่งมาหรือ? Pebblit น่ะสิ! มันนึกว่าหินโม่เป็นคุณย่าของมัน เลยอยากให้คุณย่าได้พัก", "The elder sent you? It's the Pebblits! They take my millstone for their grandmother, and want her to have a rest."],
  hum:      ["แต่ก็เสียงคุณย่านั่นแหละที่กล่อมให้พวกมันหลับ! ทีนี้เลยเดินกระทืบเท้ากันทั้งคืน พาข้าเข้าไปหาท่านที แล้วข้าจะหมุนให้", "But it was her humming that put them to sleep! Now they stomp about all night. Help me back to her, and I'll set her humming again."],
  tell:     ["ฝากบอกในเมืองด้วยนะ ว่าอีกไม่นานจะมีแป้งแล้ว", "Tell them in town that there will soon be flour again."],
} as const;

export default defineTalks("Q4_Mill", texts, {
  TalkElder: { who: ["elder", "elder"], to: 1, says: [["stopped", "go"], ["go"], ["thanks"]] },
  TalkMiller: { who: ["miller", "miller"], to: 2, says: [["stranger"], ["why", "hum", "tell"], ["tell"]] },
});
