// The order in which the page starts.
import "./core/rotation";
import { startClient } from "./game/flow/start-up";

startClient();
