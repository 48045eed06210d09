// The order in which the page starts.
import "./core/rotation/rotation";
import { loadTexts } from "./core/text";

// A browser that is too old has a notice in place of the page.
if (document.getElementById("view"))
  void loadTexts()
    .then(() => import("./game/flow/start-up"))
    .then(({ startClient }) => startClient());
