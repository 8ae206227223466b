// Plays the built game in a browser: node play.js SITE [PICTURES]. From the link into the game, through its screens for a
// minute, and after a reload on from there.
"use strict";
const path = require("path");
const {spawn} = require("child_process");
const {Browser} = require("./browser");

const [site, pictures] = process.argv.slice(2);
const PATIENCE = 120;                                  // seconds for anything; a busy machine is slow
const MINUTE = 60_000, LONGEST = 10 * MINUTE;
const MOST_AT_ONCE = 15e6;                             // bytes on the wire before the first screen

function serve() {
    const server = spawn(process.execPath, [path.join(__dirname, "../../web/serve.js"), site, "0"]);
    return new Promise((done) => server.stdout.once("data", (line) => done({server, address: String(line).trim()})));
}

const probe = (name) => `Module.ccall("web_probe", "string", ["string"], [${JSON.stringify(name)}])`;

async function take(browser, name) {
    if (pictures) await browser.picture(path.join(pictures, name + ".png"));
}

const pause = (milliseconds) => new Promise((go) => setTimeout(go, milliseconds));

// From one picture to the next, over twenty of them.
const frameTime = (browser) => browser.evaluate(`new Promise((done) => {
    let frames = 0, start = performance.now();
    Module.postMainLoop = () => {
        if (++frames === 20) done(Math.round((performance.now() - start) / frames));
    };
})`);

const loaded = (browser) => browser.until(`document.getElementById("cover").classList.contains("done")`, PATIENCE, "the start screen");

// A press that meets a moving button, or a page too busy to hear it, is repeated.
async function enter(browser, button, touch = (x, y) => browser.press(x, y)) {
    await loaded(browser);
    for (const end = Date.now() + PATIENCE * 1000; !await browser.evaluate(probe("hub"));) {
        if (Date.now() > end) throw new Error("the station bar didn't come");
        const place = await browser.evaluate(probe(button));
        if (place) await touch(...place.split(" ").map(Number));
        await pause(3000);
    }
}

// As a phone: the picture follows the page, and a finger presses as the pointer does.
async function enterByFinger(browser, button) {
    await browser.ask("Emulation.setDeviceMetricsOverride", {width: 390, height: 844, deviceScaleFactor: 2, mobile: false});
    await browser.until("Module.canvas.width === 780 && Module.canvas.height === 1688", PATIENCE, "a picture for the phone");
    await pause(1000);
    await take(browser, "phone");
    await enter(browser, button, async (x, y) => {
        await browser.ask("Input.dispatchTouchEvent", {type: "touchStart", touchPoints: [{x, y}]});
        await browser.ask("Input.dispatchTouchEvent", {type: "touchEnd", touchPoints: []});
    });
    await browser.ask("Emulation.clearDeviceMetricsOverride");
}

// The old page may answer for a moment longer.
async function reload(browser) {
    await browser.evaluate("window.isOld = true");
    await browser.ask("Page.reload");
    await browser.until("!window.isOld", PATIENCE, "the page after a reload");
}

// Round all stations until the minute is over, by pointer and by key. The game may put a guide or a visitor in the way at
// any time, so it is enough to get about.
async function walk(browser) {
    const seen = new Set();
    const look = async () => {
        await pause(1000);
        for (const screen of ["System", "Colony", "Research", "Galaxy"])
            if (await browser.evaluate(probe(screen))) seen.add(screen);
    };
    for (const end = Date.now() + MINUTE; Date.now() < end;) {
        for (const button of ["tips.tour.skip", "colony", "ship", "fleet", "research", "hub"]) {
            const place = await browser.evaluate(probe(button));
            if (place) await browser.press(...place.split(" ").map(Number));
            await look();
            await take(browser, button);
        }
        await browser.key("7");
        await look();
        await take(browser, "galaxy");
    }
    if (seen.size < 3) throw new Error("got no further than " + [...seen].join(", "));
}

async function main() {
    const {server, address} = await serve();
    const browser = new Browser("1100,700");
    const limit = setTimeout(() => browser.close().then(() => server.kill() && process.exit(1)), LONGEST);
    try {
        await browser.open(address);
        await loaded(browser);
        console.log(`start screen after ${(browser.received / 1e6).toFixed(1)} MB`);
        if (browser.received > MOST_AT_ONCE) throw new Error("too much for a first screen: see web/pack.js for what can wait");
        await take(browser, "start");
        await enterByFinger(browser, "ui.start.new");
        for (const stay of [() => {}, walk]) {         // also a game that was left at once is found again
            await stay(browser);
            await reload(browser);
            await enter(browser, "ui.start.continue");
        }
        console.log(`a frame takes ${await frameTime(browser)} ms`);
        if (browser.complaints.length) throw new Error("on the console:\n" + browser.complaints.join("\n"));
    } catch (error) {
        await take(browser, "failed").catch(() => {});
        console.log([error.stack, ...browser.complaints].join("\n"));
        process.exitCode = 1;
    } finally {
        clearTimeout(limit);
        await browser.close();
        server.kill();
    }
}

main();
