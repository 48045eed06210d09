// Every skill of the whale and of the monkey, in the Skill Yard.
import { testRaces } from "./casts";

testRaces("whl", "mnk");
