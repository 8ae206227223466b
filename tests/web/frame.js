// How long a picture of the system map takes while it is dragged, in milliseconds: node frame.js SITE FOLDER [SIZE].
// The folder holds the saved game that is played.
"use strict";
const fs = require("fs");
const path = require("path");
const {Browser} = require("./browser");
const {pause, serve, enter} = require("./game");

const [site, folder, size = "1280x720"] = process.argv.slice(2);
const [width, height] = size.split("x").map(Number);
const LONGEST = 5 * 60_000;
const SETTLED = 5000;                                  // milliseconds: the other screens are made by then
const BATCHES = 10, PICTURES = 12;                     // the best batch counts: other programs only slow it down

// As the page finds what was written last before it was closed.
function lastWords() {
    const files = fs.readdirSync(folder).map((name) => [`/saved/vantor-vessa/${name}`, fs.readFileSync(path.join(folder, name), "latin1")]);
    return `if (location.protocol === "http:") localStorage.setItem("vantor-vessa: last words", ${JSON.stringify(JSON.stringify(files))});`;
}

const timed = `new Promise((done) => {
    const batches = [];
    let pictures = 0, start = performance.now();
    Module.postMainLoop = () => {
        if (++pictures < ${PICTURES}) return;
        const now = performance.now();
        batches.push((now - start) / pictures);
        pictures = 0;
        start = now;
        if (batches.length === ${BATCHES}) delete Module.postMainLoop, done(Math.min(...batches));
    };
})`;

async function dragged(page) {
    const mouse = (type, turn, button = "left") => page.ask("Input.dispatchMouseEvent", {
        type, button, clickCount: 1,
        x: width * 0.6 + 60 * Math.cos(turn), y: height * 0.7 + 60 * Math.sin(turn),
    });
    await mouse("mouseMoved", 0, "none");
    await mouse("mousePressed", 0);
    let spent = 0;
    const end = page.evaluate(timed).then((time) => spent = time);
    for (let turn = 0; !spent; turn += 0.15) {
        await mouse("mouseMoved", turn);
        await pause(8);
    }
    return end;
}

async function main() {
    const {server, address} = await serve(site);
    const browser = new Browser(`${width},${height}`);
    const limit = setTimeout(() => browser.close().then(() => server.kill() && process.exit(1)), LONGEST);
    try {
        const page = await browser.open(address, lastWords());
        await page.ask("Emulation.setDeviceMetricsOverride", {width, height, deviceScaleFactor: 1, mobile: false});
        await enter(page);
        await pause(SETTLED);
        const time = await dragged(page);
        if (process.env.PICTURE) await page.picture(process.env.PICTURE);
        console.log(time.toFixed(1));
    } finally {
        clearTimeout(limit);
        await browser.close();
        server.kill();
    }
}

main();
