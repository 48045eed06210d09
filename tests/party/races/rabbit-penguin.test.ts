// Every skill of the rabbit and of the penguin, in the Skill Yard.
import { testRaces } from "./casts";

testRaces("rab", "pgn");
