// Every skill of the cat and of the bat, in the Skill Yard.
import { testRaces } from "./casts";

testRaces("cat", "bat");
