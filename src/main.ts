// The order in which the page starts.
import "./core/rotation/rotation";
import { loadTexts } from "./core/text";

void loadTexts()
  .then(() => import("./game/flow/start-up"))
  .then(({ startClient }) => startClient());
