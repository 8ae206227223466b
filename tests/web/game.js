// What every test of the game in a browser does: offers the site, waits for the lobby, finds things by name, and gets
// into the game.
"use strict";
const path = require("path");
const {spawn} = require("child_process");

const PATIENCE = 120;                                  // seconds for anything; a busy machine is slow

const pause = (milliseconds) => new Promise((go) => setTimeout(go, milliseconds));
const probe = (name) => `Module.ccall("web_probe", "string", ["string"], [${JSON.stringify(name)}])`;

function serve(site) {
    const server = spawn(process.execPath, [path.join(__dirname, "../../web/serve.js"), site, "0"]);
    return new Promise((done) => server.stdout.once("data", (line) => done({server, address: String(line).trim()})));
}

// A newcomer has a letter to read first.
const loaded = (page) => page.until(`{
    const cover = document.getElementById("cover"), onward = document.getElementById("act");
    if (!onward.hidden && !cover.classList.contains("over")) onward.click();
    cover.classList.contains("done");
}`, PATIENCE, "the lobby");

// A press that meets a moving button, or a page too busy to hear it, is repeated.
async function enter(page, touch = (x, y) => page.press(x, y)) {
    await loaded(page);
    for (const end = Date.now() + PATIENCE * 1000; !await page.evaluate(probe("hub"));) {
        if (Date.now() > end) throw new Error("the station bar didn't come");
        const place = await page.evaluate(probe("Play"));
        if (place) await touch(...place.split(" ").map(Number));
        await pause(1500);
    }
}

module.exports = {PATIENCE, pause, probe, serve, loaded, enter};
