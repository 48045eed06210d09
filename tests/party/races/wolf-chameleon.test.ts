// Every skill of the wolf and of the chameleon, in the Skill Yard.
import { testRaces } from "./casts";

testRaces("wlf", "chm");
