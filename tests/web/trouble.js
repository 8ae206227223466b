// The game in a browser when things go wrong: node trouble.js SITE. Broken downloads, a slow link, two tabs, storage that is full
// or refused, reloads at any moment, no connection, a newer version on the server. Whatever happens, the player's game is there.
"use strict";
const fs = require("fs");
const http = require("http");
const os = require("os");
const path = require("path");
const {answer} = require("../../web/serve");
const {Browser} = require("./browser");
const {PATIENCE, pause, probe, loaded, enter} = require("./game");

const site = path.resolve(process.argv[2]);
const LONGEST = 12 * 60_000;
const MONTH = 30 * 24 * 3600 * 1000;

// As most servers are: no word on how long files may be kept. Breaks the first downloads off in the middle.
const server = {folder: site, cuts: 0, gone: false, silent: false, unanswered: [], slow: null, late: []};

function serve(request, response) {
    if (server.silent) return server.unanswered.push(request);
    if (server.slow?.test(request.url)) return server.late.push({name: request.url, send: () => serve(request, response)});
    if (server.gone) return request.destroy();
    const plain = response.writeHead.bind(response);
    response.writeHead = (status, head = {}) => {
        const {"Cache-Control": control, ...rest} = head;
        return plain(status, {...rest, "Last-Modified": new Date(Date.now() - MONTH).toUTCString()});
    };
    if (server.cuts > 0 && /\.(wasm|pack)\.gz/.test(request.url)) {
        --server.cuts;
        const write = response.write.bind(response);
        let sent = 0;
        response.write = (part, ...more) => {
            sent += part.length;
            if (sent > 300_000) response.destroy();
            return write(part, ...more);
        };
    }
    answer(server.folder, request, response);
}

const saved = `JSON.parse(new TextDecoder().decode(FS.readFile("/saved/vantor-vessa/save.json")))`;
const seedOf = (page) => page.until(`(${saved}).state.seed`, PATIENCE, "a saved game");
const noticeShown = `Boolean(${probe("SaveNotice")})`;

function expect(right, what) {
    if (!right) throw new Error("not so: " + what);
    console.log("  " + what);
}


async function aBrokenDownloadGoesOn(browser, address) {
    server.cuts = 3;
    const page = await browser.open(address);
    await enter(page);
    expect(server.cuts === 0, "a download that breaks off three times ends in the game");
    return page;
}

// On a slow link, what the player waits for is alone on its way.
async function firstThingsFirst(address) {
    const browser = new Browser("1100,700");
    const holdBack = (slow) => {
        server.slow = slow;
        for (const {send} of server.late.splice(0)) send();
    };
    try {
        holdBack(/rest\.|\.wav/);
        const page = await browser.open(address);
        await loaded(page);
        for (let tries = 0; tries < 20 && await page.evaluate(probe("ui.start.new")); ++tries) {
            await page.press(...(await page.evaluate(probe("Play"))).split(" ").map(Number));
            await pause(1500);
        }
        expect(!await page.evaluate(probe("ui.start.new")), "who wants to play sees that it was heard");
        expect(!server.late.some(({name}) => name.endsWith(".wav")), "the hum of the bridge waits for the game");

        holdBack(/files/);
        await page.until(probe("hub"), PATIENCE, "the game");
        await page.until("awaited.size", PATIENCE, "a picture that is on its way");
        await pause(3000);
        const pictures = await page.evaluate(`Object.keys(copies).filter((file) => /keyart/.test(file)).map((file) => "/" + copies[file])`);
        expect(!server.late.some(({name}) => pictures.includes(name)), "pictures of later lobbies wait for those of the game");
    } finally {
        holdBack(null);
        await browser.close();
    }
}

async function oneTabPlays(browser, address, first) {
    const seed = await seedOf(first);
    const second = await browser.open(address);
    await second.until(`!document.getElementById("act").hidden`, PATIENCE, "the question where to play");
    expect(!await second.evaluate("Boolean(Module.calledRun)"), "a second tab doesn't begin by itself");

    await second.evaluate(`document.getElementById("act").click()`);
    await enter(second);
    expect(await seedOf(second) === seed, "it takes the game over as it was");
    expect(await first.evaluate("playsElsewhere"), "the first one has stopped");
    await first.close();
    return second;
}

async function oneTabPlaysWithoutHttps(browser, address) {
    const withoutLocks = `Object.defineProperty(Navigator.prototype, "locks", {value: undefined})`;
    const first = await browser.open(address, withoutLocks);
    await loaded(first);
    const second = await browser.open(address, withoutLocks);
    await first.until("playsElsewhere", PATIENCE, "the end of the first tab");
    expect(!await second.evaluate("playsElsewhere"), "without https the newest tab plays, and no other");
    await first.close();
    await second.close();
}

async function fullStorage(page, address) {
    const origin = new URL(address).origin;
    expect(!await page.evaluate(noticeShown), "no notice as long as all is well");
    await page.ask("Storage.overrideQuotaForOrigin", {origin, quotaSize: 1});
    await page.until(noticeShown, PATIENCE, "the notice of a full storage");
    await page.ask("Storage.overrideQuotaForOrigin", {origin});
    await page.until(`!${noticeShown}`, PATIENCE, "the end of the notice");
    expect(true, "a full storage is told of until there is room again");
}

// Each save lays a new file over an old one, which must not stay in memory.
async function noOldCopies(page) {
    const copies = await page.evaluate(`FS.nameTable.reduce((sum, node) => {
        for (; node; node = node.name_next) sum += /^save/.test(node.name);
        return sum;
    }, 0)`);
    expect(copies <= 3, `after many saves the game lies in memory ${copies} times`);
}

async function reloads(page) {
    const seed = await seedOf(page);
    for (const moment of [0, 300, 1500, 4000]) {
        await page.reload();
        await pause(moment);
    }
    await page.reload();
    await enter(page);
    expect(await seedOf(page) === seed, "reloads at any moment lose nothing");
}

async function noConnection(page) {
    const seed = await seedOf(page);
    await page.until(`caches.match(location.href).then(Boolean)`, PATIENCE, "a kept page");
    for (const trouble of ["gone", "silent"]) {
        server[trouble] = true;
        await page.reload();
        await enter(page);
        expect(await seedOf(page) === seed, `with a server that is ${trouble} it starts all the same`);
        server[trouble] = false;
    }
    for (const request of server.unanswered) request.destroy();
}

// A picture that was asked for without a connection is tried for less and less often.
async function outOfATunnel(page) {
    const picture = `Object.keys(copies).find((file) => /coats/.test(file) && FS.stat("/" + file).size < 30)`;
    server.gone = true;
    const file = await page.evaluate(`window.wanted = ${picture}, deliver(wanted), wanted`);
    await pause(17_000);                               // the next try by itself comes after 31 seconds
    server.gone = false;
    await page.evaluate(`window.dispatchEvent(new Event("online"))`);
    await page.until(`!awaited.has(wanted)`, 12, file);
    expect(true, "with the connection the pictures are back");
}

async function aNewVersion(browser, address, page) {
    const seed = await seedOf(page), old = await page.evaluate("facts.version");
    await page.close();

    const newer = fs.mkdtempSync(path.join(os.tmpdir(), "site-"));
    fs.symlinkSync(path.join(site, "files"), path.join(newer, "files"));
    const rename = (text) => text.replace(/\.([0-9a-f]{12})\./g, (_, sum) => `.${[...sum].reverse().join("")}.`).replaceAll(old, [...old].reverse().join(""));
    for (const name of fs.readdirSync(site).filter((name) => name !== "files")) {
        if (name === "index.html") fs.writeFileSync(path.join(newer, name), rename(fs.readFileSync(path.join(site, name), "utf8")));
        else fs.copyFileSync(path.join(site, name), path.join(newer, rename(name)));
    }
    server.folder = newer;
    try {
        const again = await browser.open(address);
        await enter(again);
        expect(await again.evaluate("facts.version") !== old, "the link leads to the new version at once");
        expect(await seedOf(again) === seed, "with the old game in it");
        await again.close();
    } finally {
        server.folder = site;
        fs.rmSync(newer, {recursive: true});
    }
}

async function refusedStorage(address) {
    const browser = new Browser("1100,700");
    const refuse = `{
        const refused = () => { throw new DOMException("refused", "SecurityError"); };
        indexedDB.open = refused;
        for (const name of ["localStorage", "sessionStorage"]) Object.defineProperty(window, name, {get: refused});
    }`;
    try {
        const page = await browser.open(address, refuse);
        await enter(page);
        await page.until(noticeShown, PATIENCE, "the notice of a refused storage");
        expect(true, "without any storage one plays, and knows it");
    } finally {
        await browser.close();
    }
}

async function main() {
    const listener = http.createServer(serve).listen(0, "127.0.0.1");
    await new Promise((done) => listener.once("listening", done));
    const address = `http://localhost:${listener.address().port}/`;
    const browser = new Browser("1100,700");
    const limit = setTimeout(() => browser.close().then(() => process.exit(1)), LONGEST);
    let page;
    try {
        await firstThingsFirst(address);
        page = await aBrokenDownloadGoesOn(browser, address);
        page = await oneTabPlays(browser, address, page);
        await fullStorage(page, address);
        await noOldCopies(page);
        await reloads(page);
        await noConnection(page);
        await outOfATunnel(page);
        await aNewVersion(browser, address, page);
        await oneTabPlaysWithoutHttps(browser, address);
        await refusedStorage(address);
    } catch (error) {
        if (page && process.env.PICTURE) await page.picture(process.env.PICTURE).catch(() => {});
        console.log([error.stack, ...(page?.complaints || [])].join("\n"));
        process.exitCode = 1;
    } finally {
        clearTimeout(limit);
        await browser.close();
        listener.close();
        listener.closeAllConnections();
    }
}

main();
