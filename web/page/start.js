// Brings it all together: graphics, the claim to the game, its files, the program.
"use strict";

const LONGEST_WAIT = 3000, FIRST_FRAMES = 3;           // for pictures of the first screen
const ROUNDS = 3;                                      // in which storage may answer

// A pack is the length of a list of names and sizes, the list, then the files one after the other. A third entry names
// the copy on the server of what is not in the pack itself.
const copies = {};

function unpack(pack) {
    const start = 4 + new DataView(pack).getUint32(0, true);
    let at = start;
    for (const [name, size, copy] of JSON.parse(new TextDecoder().decode(new Uint8Array(pack, 4, start - 4)))) {
        FS.mkdirTree("/" + name.slice(0, name.lastIndexOf("/")));
        FS.writeFile("/" + name, new Uint8Array(pack, at, size), {canOwn: true});
        if (copy) copies[name] = copy;
        at += size;
    }
}

const awaited = new Set();

// A picture or sound that was not in the first pack. Without a connection it is tried again, less and less often.
async function deliver(file) {
    if (!copies[file]) return Module.rest;
    if (/\.(wav|mp3)$/.test(file)) await Module.rest;  // a long sound would hold the game up
    awaited.add(file);
    for (let wait = 1; ; wait = Math.min(60, wait * 2)) {
        try {
            const answer = await fetch(copies[file]);
            if (answer.status === 404 && comeAgain()) return new Promise(() => {});   // gone with its version
            if (answer.ok) {
                const content = file.endsWith(".csv") ? new Response(await unpacked(answer.body)) : answer;
                FS.writeFile("/" + file, new Uint8Array(await content.arrayBuffer()), {canOwn: true});
                break;
            }
        } catch (error) {
            console.warn(file, error);
        }
        await pauseOrConnection(wait * 1000);
    }
    awaited.delete(file);
}

// The game is ready when its first pictures are there, or when they take too long. Whoever reads the letter takes his time.
let frames = 0, firstFrame = 0, startRest;
const shown = new Promise((go) => startRest = go);

function frameShown() {
    firstFrame = firstFrame || performance.now();
    if (++frames < FIRST_FRAMES || (awaited.size && performance.now() - firstFrame < LONGEST_WAIT)) return;
    over = true;
    document.getElementById("track").remove();
    delete Module.postMainLoop;
    startRest();
    if (document.getElementById("letter").hidden) return uncover();
    say("");
    offer("onward", uncover);
}

function uncover() {
    cover.classList.add("done");
    cover.setAttribute("aria-hidden", "true");
}

function stopped(error) {
    if (!playsElsewhere) fail("stopped", error);
}

window.addEventListener("error", ({error}) => {
    if (error instanceof WebAssembly.RuntimeError) stopped(error);
});

var Module = {
    canvas: document.getElementById("canvas"),
    preRun: [], postRun: [],
    postMainLoop: frameShown,
    onAbort: stopped,
    deliver, keepFiles, keepForLong, typing, useLanguage, leavePage, copy, openPage,
};

// A device that was asleep may take the picture away for good; what is saved is as new as the last quarter minute.
Module.canvas.addEventListener("webglcontextlost", () => {
    const last = Number(noted("picture lost"));
    if (note("picture lost", Date.now()) && Date.now() - last > 60_000) location.reload();
    else fail("graphics_lost");
});

// On a screen of another density the picture is made anew.
function followDensity() {
    matchMedia(`(resolution: ${devicePixelRatio}dppx)`).addEventListener("change", () => {
        window.dispatchEvent(new Event("resize"));
        followDensity();
    }, {once: true});
}

// Browsers may keep a page for days without asking the server. The rest has names that change with its content.
async function lookForNewerVersion() {
    const page = await (await fetch(location.pathname, {cache: "no-cache"})).text();
    const isNewer = page.includes('id="facts"') && !page.includes(facts.version);
    if (isNewer && !Module.calledRun) comeAgain();
}

async function savedFiles() {
    for (let round = 1; ; ++round) {
        try {
            return await readShelf();
        } catch (error) {
            console.warn("The browser's storage doesn't answer:", error);
            if (round === ROUNDS) return null;
            await pause(300 * round);
        }
    }
}

// Browsers that hide what device they run on offer less than WebGL 2 promises, and would show a black picture.
function hasGraphics() {
    const graphics = document.createElement("canvas").getContext("webgl2");
    return Boolean(graphics) && graphics.getParameter(graphics.MAX_VARYING_VECTORS) >= 15;
}

async function start() {
    useLanguage(language);
    followDensity();
    if (!window.DecompressionStream || !window.WebAssembly) return fail("old_browser");
    if (!hasGraphics()) return fail("no_graphics");
    await Promise.race([document.getElementById("art").decode().catch(() => {}), pause(LONGEST_WAIT)]);

    const {program, glue, first, rest} = facts.packs;
    const module = WebAssembly.compileStreaming(receive(program, "application/wasm"));
    const code = receive(glue, "text/javascript").then((answer) => answer.blob());
    const pack = receive(first).then((answer) => answer.arrayBuffer());
    lookForNewerVersion().catch(() => {});

    await claimGame();
    const saved = await savedFiles();
    useLanguage(savedLanguage(saved || []) || language);
    document.getElementById("letter").hidden = Boolean(saved && saved.some(({path}) => /\/save[^/]*$/.test(path)));   // read long ago
    const table = receive(facts.tables[language]).then((answer) => answer.arrayBuffer());
    const [compiled, script, files, texts] = await Promise.all([module, code, pack, table]);

    Module.rest = shown.then(() => receive(rest)).then((answer) => answer.arrayBuffer()).then(unpack);
    Module.rest.then(keepForOffline).catch((error) => console.warn("Not kept for a start without a connection:", error));
    Module.preRun.push(() => {
        unpack(files);
        FS.writeFile(`/i18n/${language}.csv`, new Uint8Array(texts));
        layOut(saved);
    });
    Module.instantiateWasm = (imports, ready) => {
        WebAssembly.instantiate(compiled, imports).then((instance) => ready(instance, compiled));
        return {};
    };
    const element = document.createElement("script");
    element.src = URL.createObjectURL(script);
    document.body.append(element);
}

start().catch((error) => fail("not_loaded", error));
