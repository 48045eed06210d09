// data/skillFormulas.json: what skills do where their code leaves it to the data, and what statuses deal over time.

type Formula = number | string | readonly Formula[];
type Rows = Readonly<Record<string, readonly Readonly<Record<string, Formula>>[]>>;

const perLevel = (amount: number): Formula => ["*", amount, "sLv"];

// biome-ignore format: one skill or status a line
export const skillFormulas: Readonly<Record<string, Rows>> = {
  wlf: {
    nAttack1:     [{ dmg: ["*", 0.5, "atk"], ko: 1 }],
    braveSpirit:  [{ status: "valor", lv: "sLv", time: 15 }],
    darkEdge:     [{ status: "darkEdge", time: perLevel(2) }],
    lunarEclipse: [{ status: "lunarEclipse", time: 12 }],
  },
  mnk: {
    ja:           [{ dmg: perLevel(200) }],
  },
  _status: {
    poison:       [{ every: 2, k: 0, dmg: perLevel(6) }],
    burn:         [{ every: 1, k: 1, dmg: perLevel(8), def: 1 }],
    bleed:        [{ every: 1, dmg: perLevel(5) }],
    lightBind:    [{ every: 1, dmg: perLevel(4) }],
    rust:         [{ every: 2, dmg: perLevel(5) }],
    nightmare:    [{ every: 2, dmg: perLevel(10), def: 1 }],
    doom:         [{ dmg: ["+", 100, perLevel(50)] }],
    plague:       [{ lv: 1, every: 3, dmg: 10 }, { every: 3, dmg: perLevel(12) }],
    phantomBane:  [{ every: 2, dmg: perLevel(6) }],
    netherBane:   [{ every: 2, dmg: perLevel(9) }],
    nemesisLarva: [{ every: 1, dmg: ["max", 1, "value"] }],
  },
};
