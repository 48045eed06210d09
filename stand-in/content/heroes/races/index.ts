// All races in the order of their numbers.
import type { Race } from "../race";
import { bat } from "./bat";
import { bison } from "./bison";
import { cat } from "./cat";
import { chameleon } from "./chameleon";
import { mole } from "./mole";
import { monkey } from "./monkey";
import { panda } from "./panda";
import { penguin } from "./penguin";
import { rabbit } from "./rabbit";
import { sheep } from "./sheep";
import { whale } from "./whale";
import { wolf } from "./wolf";

export const races: readonly Race[] = [
  rabbit,
  wolf,
  cat,
  monkey,
  penguin,
  sheep,
  mole,
  chameleon,
  bat,
  panda,
  bison,
  whale,
];
