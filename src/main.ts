// The order in which the page starts.
import "./core/rotation/rotation";
import { loadCode } from "./core/assets/code";
import { watchFetches } from "./core/assets/fetch-watch";
import { loadTexts } from "./core/text";
import { countLoad } from "./game/flow/page/load-progress";

watchFetches(countLoad);

// A browser that is too old has a notice in place of the page.
if (document.getElementById("view"))
  void loadTexts()
    .then(() => loadCode(() => import("./game/flow/start-up")))
    .then(
      ({ startClient }) => startClient(),
      (error: unknown) => {
        console.error("[start]", error);
        document.documentElement.classList.add("unloaded");
      },
    );
