// The mission's mana and score. A running stage script holds them; the score goes on to the next, the mana does not.
import { numberOr } from "../../../core/read";
import type { Purse } from "../hero/types";

type Statics = Parameters<Purse["keepIn"]>[0];

export class MissionPurse implements Purse {
  localScore = 0;
  private localMana = 0;
  private game: Statics = null;

  get mana(): number {
    return this.game ? numberOr(this.game.mGameMana) : this.localMana;
  }

  get score(): number {
    return this.game ? numberOr(this.game.mGameScore) : this.localScore;
  }

  addMana(amount: number): void {
    this.restore(this.score, this.mana + amount);
  }

  addScore(amount: number): void {
    if (amount > 0) this.restore(this.score + amount, this.mana);
  }

  keepIn(game: Statics): void {
    this.localScore = numberOr(this.game?.mGameScore, this.localScore);
    this.game = game;
  }

  restore(score: number, mana: number): void {
    if (this.game) {
      this.game.mGameScore = score;
      this.game.mGameMana = mana;
    } else {
      this.localScore = score;
      this.localMana = mana;
    }
  }
}
