// Every skill of the bison and of the sheep, in the Skill Yard.
import { testRaces } from "./casts";

testRaces("bsn", "shp");
