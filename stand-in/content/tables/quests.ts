// The quests, what they count, and who talks about them.

interface Quest {
  name: string;
  requester: string;
  img: string;
  des_th: string;
  des_en: string;
  obj_th: string;
  obj_en: string;
  /** The state that completes it; never together with a `request`. */
  completeState?: number;
  request: string;
  reward: string;
  exp?: number;
  gil?: number;
  [secondRound: `${string}2${string}`]: string | number | undefined;
}

export const quests: Readonly<Record<number, Quest>> = {
  1: {
    name: "Pebbles on the Path",
    requester: "Mimi",
    img: "Bear1",
    des_th: "ก้อนหินในทุ่งลุกขึ้นเดินอีกแล้ว ก่อนไปอย่าลืมสวมอาวุธในกระเป๋านะ",
    des_en:
      "The pebbles in the meadow have got up and walk about. Wear the weapon from your bag before you go!",
    obj_th: "กำจัด Pebblit 3 ตัว และ Thornling 2 ตัว",
    obj_en: "Defeat 3 Pebblits and 2 Thornlings",
    completeState: 203,
    request: "none",
    reward: "d_pie1%2",
    exp: 24,
    gil: 50,
  },
  2: {
    name: "Soup for Everyone",
    requester: "Mimi",
    img: "Bear1",
    des_th: "น้ำเดือดแล้ว ขาดแต่สมุนไพร ก่อนไปใช้แต้มก่อนนะ เรียนสกิลในสมุด แล้วเพิ่มสเตตัสในกระเป๋า",
    des_en:
      "Only the herbs are missing. But first learn a skill in your book, and raise your stats in your bag!",
    obj_th: "นำ Red Herb (สมุนไพรแดง) มา 3 ต้น",
    obj_en: "Bring 3 Red Herbs",
    request: "m_hrb1%3",
    reward: "d_tea1%3",
    exp: 30,
    des2_th: "ซุปร้อนเกินไป! ต้องใช้ดอกไม้น้ำแข็งจากค่ายหิมะ",
    des2_en: "Too hot to eat! A frost flower from the Snow Camp would help.",
    obj2_th: "นำ Frost Flower (ดอกไม้น้ำแข็ง) มา 1 ดอก",
    obj2_en: "Bring 1 Frost Flower",
    request2: "m_frost1%1",
    reward2: "none",
    gil2: 200,
  },
  3: {
    name: "Ask the Guides",
    requester: "Mimi",
    img: "Bear1",
    des_th: "ไกด์บนถนนสายหลักรู้ทุกซอกทุกมุม",
    des_en: "The guides of Main Street know every corner.",
    obj_th: "ไปที่ถนนสายหลัก คุยกับไกด์คนที่สอง แล้วคุยกับคนไหนก็ได้อีกครั้ง",
    obj_en: "In Main Street, talk to the second guide, then to either of the two",
    completeState: 2,
    request: "none",
    reward: "none",
    gil: 100,
  },
  4: {
    name: "The Silent Mill",
    requester: "Elder",
    img: "Elder",
    des_th: "โรงสีเงียบไปตั้งแต่ฤดูเก็บเกี่ยว ไม่มีใครรู้ว่าทำไม",
    des_en: "The mill has been silent since the harvest. Nobody knows why.",
    obj_th: "คุยกับผู้เฒ่าที่ถนนสายหลัก แล้วไปหาคนโม่แป้งในภารกิจโรงสีเงียบ",
    obj_en: "Talk to the elder in Main Street, then find the miller in the Silent Mill",
    completeState: 2,
    request: "none",
    reward: "w_all1%1",
    gil: 150,
  },
  5: {
    name: "Where Is the Cat?",
    requester: "Mimi",
    img: "Bear1",
    des_th: "แมวตัวเล็กหายไปจากถนนสายหลัก มันชอบกลิ่นขนมปัง",
    des_en: "The little cat is gone from Main Street. It likes the smell of bread.",
    obj_th: "นำ Crusty Bread (ขนมปัง) มา 1 ก้อน",
    obj_en: "Bring 1 Crusty Bread",
    request: "d_brd1%1",
    reward: "p_lcr1%1",
  },
  6: {
    name: "Picnic",
    requester: "Mimi",
    img: "Bear1",
    des_th: "ทุกคนเอาของอร่อยมากันครบ แต่ไม่มีใครนึกถึงพาย",
    des_en: "Everybody brings something. Nobody has thought of pie.",
    obj_th: "นำ Berry Pie (พายเบอร์รี่) มา 6 ชิ้น",
    obj_en: "Bring 6 Berry Pies",
    // More than the first quest and its missions give: the board recommends what the bag can finish.
    request: "d_pie1%6",
    reward: "d_tea1%2,d_cak1%1,f_hpp1%5,f_mpp1%3,f_spp1%3,f_fwk6%2,f_ppl1%3,f_box1%1",
  },
  7: {
    name: "Ore for the Forge",
    requester: "Razan",
    img: "Crocodile1",
    des_th: "เตาหลอมร้อน แต่ไม่มีอะไรให้หลอม",
    des_en: "The forge is hot and has nothing to melt.",
    obj_th: "นำ Copper Ore (แร่ทองแดง) มา 2 ก้อน",
    obj_en: "Bring 2 Copper Ore",
    request: "m_ore1%2",
    reward: "m_bar1%1",
  },
  8: {
    name: "A Bit of Everything",
    requester: "Peddo",
    img: "Duck1",
    des_th: "นักสะสมอยากได้ทุกอย่าง อย่างละหนึ่ง",
    des_en: "The collector wants one of everything.",
    obj_th: "นำ Oak Plank, Copper Ore, Silver Leaf, Old Bone และ Lamp Oil มาอย่างละ 1",
    obj_en: "Bring one each: Oak Plank, Copper Ore, Silver Leaf, Old Bone, Lamp Oil",
    request: "m_wood1%1,m_ore1%1,m_leaf1%1,m_bone1%1,m_oil1%1",
    reward: "none",
    gil: 500,
  },
};

/** All counts of a quest share one number: each kind adds its unit. */
export const questTalk = {
  kills: {
    1: [
      [["Pebblit"], 3, 1, "Eliminate Pebblit"],
      [["Thornling"], 2, 100, "Eliminate Thornling"],
    ],
  },
  talk: {
    T51_MainStreet: {
      TalkGuide: [
        [3, [2], "Q3_Guides", "TalkSecond"],
        [3, [], "Q3_Guides", "TalkAny"],
      ],
      TalkElder: [[4, [], "Q4_Mill", "TalkElder"]],
    },
    M103_MillYard1: { TalkMiller: [[4, [], "Q4_Mill", "TalkMiller"]] },
  },
};
