// The order in which the page starts.
import "./core/rotation/rotation";
import { startClient } from "./game/flow/start-up";

startClient();
