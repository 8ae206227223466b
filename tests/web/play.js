// Plays the built game in a browser: node play.js SITE [PICTURES]. From the link into the game, through its screens for a
// minute, and after a reload on from there.
"use strict";
const path = require("path");
const {Browser} = require("./browser");
const {PATIENCE, pause, probe, serve, loaded, enter} = require("./game");

const [site, pictures] = process.argv.slice(2);
const MINUTE = 60_000, LONGEST = 10 * MINUTE;
const MOST_AT_ONCE = 7e6;                              // bytes on the wire before the first screen, pictures of it included

async function take(page, name) {
    if (pictures) await page.picture(path.join(pictures, name + ".png"));
}

const press = async (page, name) => page.press(...(await page.until(probe(name), PATIENCE, name)).split(" ").map(Number));

const nameIs = (name) => `JSON.parse(new TextDecoder().decode(FS.readFile("/saved/vantor-vessa/profile.json"))).state.nick === "${name}"`;

// By keyboard, input method and clipboard, as far as a page can tell them apart. The clipboard holds a whole document.
async function writeName(page) {
    await press(page, "Nick");
    await page.until(`document.activeElement.id === "typed"`, PATIENCE, "a field to write in");
    await page.ask("Input.insertText", {text: "Ма"});
    await page.ask("Input.imeSetComposition", {text: "р", selectionStart: 1, selectionEnd: 1});
    await page.ask("Input.insertText", {text: "ра"});
    await page.evaluate(`{
        const clipboardData = new DataTransfer();
        clipboardData.setData("text/plain", " Вейл" + " ".repeat(1e6));
        document.activeElement.dispatchEvent(new ClipboardEvent("paste", {clipboardData, bubbles: true, cancelable: true}));
    }`);
    await pause(1000);
    await press(page, "profile.nick_save");
    await page.until(nameIs("Мара Вейл"), PATIENCE, "the name as it was written");
}

// Fingers on a trackpad never move quite upright. The browser's way back closes what is open.
async function scrollAndGoBack(page) {
    await press(page, "Settings");
    const before = await page.until(probe("VoiceCredits"), PATIENCE, "the settings"), [x, y] = before.split(" ").map(Number);
    for (const type of ["mouseMoved", "mouseWheel"]) await page.ask("Input.dispatchMouseEvent", {type, x, y, deltaX: 4, deltaY: 60});
    await page.until(`![${JSON.stringify(before)}, ""].includes(${probe("VoiceCredits")})`, PATIENCE, "settings that scroll");
    await page.evaluate("history.back()");
    await page.until(`!${probe("VoiceCredits")}`, PATIENCE, "the lobby after the way back");
}

async function fillScreen(page) {
    await page.ask("Input.dispatchKeyEvent", {type: "rawKeyDown", key: "Enter", code: "Enter", windowsVirtualKeyCode: 13, modifiers: 1});
    await page.until("document.fullscreenElement", PATIENCE, "the whole screen for Alt+Enter");
    await page.evaluate("document.exitFullscreen()");
}

async function hideAndReturn(page) {
    for (const [hidden, state] of [[false, "running"], [true, "suspended"], [false, "running"]]) {
        await page.evaluate(`Object.defineProperty(document, "hidden", {value: ${hidden}, configurable: true})`);
        await page.evaluate(`document.dispatchEvent(new Event("visibilitychange")), 0`);
        await page.until(`Object.values(AL.contexts)[0].audioCtx.state === "${state}"`, PATIENCE, `sound that is ${state}`);
    }
}

// What came before the second pack was asked for, which happens as soon as the lobby stands.
const sentAtFirst = (page) => page.evaluate(`{
    const all = performance.getEntriesByType("resource"), rest = all.find(({name}) => /\\/rest\\./.test(name));
    all.filter(({startTime}) => !rest || startTime < rest.startTime).reduce((sum, {encodedBodySize}) => sum + encodedBodySize, 0);
}`);

// From one picture to the next, over twenty of them.
const frameTime = (page) => page.evaluate(`new Promise((done) => {
    let frames = 0, start = performance.now();
    Module.postMainLoop = () => {
        if (++frames === 20) done(Math.round((performance.now() - start) / frames));
    };
})`);

async function tap(page, x, y, end = "touchEnd") {
    await page.ask("Input.dispatchTouchEvent", {type: "touchStart", touchPoints: [{x, y}]});
    await pause(300);                                  // a slow page still hears both
    await page.ask("Input.dispatchTouchEvent", {type: end, touchPoints: []});
}

// A phone takes a touch for a gesture of its own. What lies below isn't pressed.
async function swipeOverButton(page) {
    const [x, y] = (await page.until(probe("Settings"), PATIENCE, "the settings' button")).split(" ").map(Number);
    await tap(page, x, y, "touchCancel");
    await pause(2000);
    if (await page.evaluate(probe("VoiceCredits"))) throw new Error("a gesture of the phone pressed a button");
    page.complaints = page.complaints.filter((words) => !words.includes("touchcancel"));      // which the library would prevent
}

const place = async (page, name) => (await page.until(probe(name), PATIENCE, name)).split(" ").map(Number);

// Phones lay their keyboard over the page and push that up. The button that a finger then presses must not slip away.
async function writeAboveKeyboard(page) {
    const height = 500, pushed = 180;
    await page.evaluate(`{
        const shown = () => document.activeElement === typed && !window.away;
        Object.defineProperties(visualViewport, {
            height: {get: () => shown() ? ${height} : innerHeight},
            offsetTop: {get: () => shown() ? ${pushed} : 0},
        });
        for (const kind of ["focus", "blur"]) typed.addEventListener(kind, () => {
            window.away = false;
            visualViewport.dispatchEvent(new Event("resize"));
        });
    }`);
    await tap(page, ...await place(page, "Nick"));
    await page.until(`Module.canvas.clientHeight === ${height}`, PATIENCE, "a picture above the keyboard");
    await page.ask("Input.insertText", {text: "!"});
    await pause(1000);
    const [x, y] = await place(page, "profile.nick_save");
    await tap(page, x, y + pushed);
    await page.until(nameIs("Мара Вейл!"), PATIENCE, "the name that was written above a keyboard");
}

// `ways`: how high above the field the finger is, from one moment to the next.
async function swipe(page, ...ways) {
    const [x, y] = await place(page, "Input");
    for (const up of ways) {
        await page.ask("Input.dispatchTouchEvent", {type: up === ways[0] ? "touchStart" : "touchMove", touchPoints: [{x, y: y - up}]});
        await pause(100);
    }
    await page.ask("Input.dispatchTouchEvent", {type: "touchEnd", touchPoints: []});
    await pause(1000);
}

// A swipe calls no keyboard, also from the field itself, nor does it bring back one that was put away.
async function readOn(page) {
    for (const [name, next] of [["chat", probe("Input")], ["Input", "document.activeElement === typed"]]) {
        if (name === "Input") {
            await swipe(page, 0, 50, 100);
            if (await page.evaluate(next)) throw new Error("a swipe from a field calls the keyboard");
        }
        for (let tries = 0; tries < 20 && !await page.evaluate(next); ++tries) {
            const met = await page.evaluate(`${probe("tips.tour.skip")} || ${probe(name)}`);       // the tour may begin at any moment
            if (met) await tap(page, ...met.split(" ").map(Number));
            await pause(1500);
        }
    }
    await page.evaluate(`window.away = true, visualViewport.dispatchEvent(new Event("resize"))`);
    await pause(1000);
    await page.ask("Emulation.setDeviceMetricsOverride", {width: 820, height: 1180, deviceScaleFactor: 2, mobile: false});
    await pause(2000);
    if (!await page.evaluate("away")) throw new Error("whoever unfolds the phone gets the keyboard again");
    await swipe(page, 300, 250, 200);
    if (!await page.evaluate("away")) throw new Error("whoever scrolls gets the keyboard again");
}

// As a phone: the picture follows the page, and a finger presses as the pointer does.
async function enterByFinger(page) {
    await page.ask("Emulation.setDeviceMetricsOverride", {width: 390, height: 844, deviceScaleFactor: 2, mobile: false});
    await page.until("Module.canvas.width === 780 && Module.canvas.height === 1688", PATIENCE, "a picture for the phone");
    await pause(1000);
    await take(page, "phone");
    await swipeOverButton(page);
    await writeAboveKeyboard(page);
    await enter(page, (x, y) => tap(page, x, y));
    await readOn(page);
    await page.ask("Emulation.clearDeviceMetricsOverride");
}

// Round all stations until the minute is over, by pointer and by key. The game may put a guide or a visitor in the way at
// any time, so it is enough to get about.
async function walk(page) {
    const seen = new Set();
    const look = async () => {
        await pause(1000);
        for (const screen of ["System", "Colony", "Research", "Galaxy"])
            if (await page.evaluate(probe(screen))) seen.add(screen);
    };
    for (const end = Date.now() + MINUTE; Date.now() < end;) {
        for (const button of ["tips.tour.skip", "colony", "ship", "fleet", "research", "hub"]) {
            const place = await page.evaluate(probe(button));
            if (place) await page.press(...place.split(" ").map(Number));
            await look();
            await take(page, button);
        }
        await page.key("7");
        await look();
        await take(page, "galaxy");
    }
    if (seen.size < 3) throw new Error("got no further than " + [...seen].join(", "));
}

async function main() {
    const {server, address} = await serve(site);
    const program = new Browser("1100,700");
    const limit = setTimeout(() => program.close().then(() => server.kill() && process.exit(1)), LONGEST);
    const page = await program.open(address);
    try {
        await loaded(page);
        const sent = await sentAtFirst(page);
        console.log(`lobby after ${(sent / 1e6).toFixed(1)} MB`);
        if (!(sent > 1e6 && sent < MOST_AT_ONCE)) throw new Error("too much for a first screen: see web/pack.js for what can wait");
        await take(page, "start");
        await writeName(page);
        await pause(1000);
        await scrollAndGoBack(page);
        await fillScreen(page);
        await hideAndReturn(page);
        await enterByFinger(page);
        for (const stay of [() => {}, walk]) {         // also a game that was left at once is found again
            await stay(page);
            await page.reload();
            await enter(page);
        }
        console.log(`a frame takes ${await frameTime(page)} ms`);
        if (page.complaints.length) throw new Error("on the console:\n" + page.complaints.join("\n"));
    } catch (error) {
        await take(page, "failed").catch(() => {});
        console.log([error.stack, ...page.complaints].join("\n"));
        process.exitCode = 1;
    } finally {
        clearTimeout(limit);
        await program.close();
        server.kill();
    }
}

main();
