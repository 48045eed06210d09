// Runs before the game's own code and plays it from the characters into a fight. The page plays itself, since the
// test has no driver for Firefox and WebKit; it tells the test how far it has come.
(() => {
  const tell = (news) =>
    fetch(window.reportTo, { method: "POST", mode: "no-cors", body: JSON.stringify(news) });
  const errors = [];
  addEventListener("error", (event) => errors.push(event.message));
  addEventListener("unhandledrejection", (event) => errors.push(String(event.reason)));
  console.error = (...words) => errors.push(words.map((word) => `${word} ${word?.stack ?? ""}`).join(""));
  localStorage.setItem(
    "brm.settings",
    JSON.stringify({ muted: true, showTutorial: false, quality: 0, fps: 10 }),
  );

  // With this extension a thread of Mesa 22.3 spins for ever when it draws in software.
  const { getExtension } = WebGL2RenderingContext.prototype;
  WebGL2RenderingContext.prototype.getExtension = function (name) {
    return /anisotropic/.test(name) ? null : getExtension.call(this, name);
  };

  async function until(test) {
    while (!test()) {
      if (errors.length > 0) throw new Error("the page has failed");
      await new Promise((later) => setTimeout(later, 200));
    }
  }
  const shows = (id) => document.getElementById(id)?.hidden === false;

  /** Red, green and blue from 0 to 255, of the ground beside the hero. */
  function groundColour({ engine }) {
    const { width, height } = engine.canvas;
    const copy = Object.assign(document.createElement("canvas"), { width: 1, height: 1 }).getContext("2d");
    engine.render();
    copy.drawImage(engine.canvas, width * 0.25, height * 0.7, width * 0.1, height * 0.1, 0, 0, 1, 1);
    return [...copy.getImageData(0, 0, 1, 1).data.slice(0, 3)];
  }

  /** The same with the help for players who see no green. */
  async function helpedGroundColour(hook) {
    await hook.client.flow.openWindow("settings", "video");
    const turn = (forth) => {
      const row = [...document.querySelectorAll(".smrow")].find(({ textContent }) =>
        textContent.includes("Color blind"),
      );
      const buttons = row.querySelectorAll("button");
      buttons[forth ? buttons.length - 1 : 0].click();
    };
    for (const forth of [true, true]) turn(forth);
    const colour = groundColour(hook);
    for (const forth of [false, false]) turn(forth);
    hook.hud.onOption();
    return colour;
  }

  async function soundSeconds() {
    const { files } = await (await fetch("/assets/audio/index.json")).json();
    const bytes = await (await fetch(`/assets/audio/coin.${files.coin}`)).arrayBuffer();
    return (await new OfflineAudioContext(1, 1, 44100).decodeAudioData(bytes)).duration;
  }

  function strikeAMonster({ mission }) {
    const { monsters, player } = mission.modules;
    const all = [...(monsters?.byActor.values() ?? [])];
    if (all.some(({ hp, maxHp }) => hp < maxHp)) return true;
    if (all.length === 0) return false;
    player.pos.copy(all[0].pos).z += 1;
    player.yaw = Math.PI;
    mission.attack();
    return false;
  }

  async function play() {
    await until(() => shows("chars"));
    document.getElementById("play").click();
    await until(() => shows("hud"));
    const hook = window.__brm;
    const seen = {
      townGround: groundColour(hook),
      helpedGround: await helpedGroundColour(hook),
      sound: await soundSeconds(),
      scrollBars: getComputedStyle(document.body).scrollbarColor,
      cut: await window.cutWords(window.thaiWords),
    };
    await tell({ inTown: true });
    await until(() => shows("hud") && hook.state.mission);
    await until(() => strikeAMonster(hook.state));
    return { ...seen, missionGround: groundColour(hook) };
  }

  play().then(
    (seen) => tell({ ...seen, errors }),
    (error) => tell({ errors: [...errors, String(error)] }),
  );
})();
