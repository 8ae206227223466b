// Plays the built game in a browser: node play.js SITE [PICTURES]. From the link into the game, through its screens for a
// while, and after a reload on from there.
"use strict";
const path = require("path");
const {spawn} = require("child_process");
const {Browser} = require("./browser");

const [site, pictures] = process.argv.slice(2);
const PATIENCE = 120;                                  // seconds for anything; a busy machine is slow

function serve() {
    const server = spawn(process.execPath, [path.join(__dirname, "../../web/serve.js"), site, "0"]);
    return new Promise((done) => server.stdout.once("data", (line) => done({server, address: String(line).trim()})));
}

const probe = (name) => `Module.ccall("web_probe", "string", ["string"], [${JSON.stringify(name)}])`;

async function press(browser, name) {
    const place = await browser.until(probe(name), PATIENCE, name);
    await browser.press(...place.split(" ").map(Number));
}

async function take(browser, name) {
    if (pictures) await browser.picture(path.join(pictures, name + ".png"));
}

const loaded = (browser) => browser.until(`document.getElementById("cover").classList.contains("done")`, PATIENCE, "the start screen");

async function play(browser, address) {
    await browser.open(address);
    await loaded(browser);
    console.log(`start screen after ${(browser.received / 1e6).toFixed(1)} MB`);
    await take(browser, "start");
    await press(browser, "ui.start.new");
    await browser.until(probe("hub"), PATIENCE, "the station bar");
    await take(browser, "hud");
    for (const station of ["colony", "ship", "fleet", "research", "hub"]) {
        await press(browser, station);
        await new Promise((go) => setTimeout(go, 2000));
        await take(browser, station);
    }
    await browser.key("7");
    await browser.until(probe("Galaxy"), PATIENCE, "the galaxy by key");
    await take(browser, "galaxy");
}

async function main() {
    const {server, address} = await serve();
    const browser = new Browser("1100,700");
    try {
        await play(browser, address);
        await browser.ask("Page.reload");
        await loaded(browser);
        await press(browser, "ui.start.continue");
        await browser.until(probe("hub"), PATIENCE, "the game after a reload");
        if (browser.complaints.length) throw new Error("on the console:\n" + browser.complaints.join("\n"));
        console.log("[  PASSED  ] 1 test.");
    } catch (error) {
        await take(browser, "failed").catch(() => {});
        console.log(`${error.stack}\n${browser.complaints.join("\n")}\n[  FAILED  ] the game in a browser (0 ms)`);
        process.exitCode = 1;
    } finally {
        await browser.close();
        server.kill();
    }
}

main();
