// Every skill of the panda and of the mole, in the Skill Yard.
import { testRaces } from "./casts";

testRaces("pnd", "mol");
