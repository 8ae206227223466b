// Loads the game behind a progress bar and gives it what only a page can: its files, a place for saved games, the
// browser's own keys.
"use strict";

const cover = document.getElementById("cover");
const sizes = JSON.parse(cover.dataset.sizes), texts = JSON.parse(cover.dataset.texts);

function say(text) { document.getElementById("share").textContent = text; }

function fail(reason, error) {
    const language = navigator.languages.map((name) => name.slice(0, 2)).find((name) => name in texts[reason]) || "en";
    say(texts[reason][language]);
    if (error) console.error(error);
}


// Receiving. What is sent is compressed, whatever the server knows of that.

const received = {};

function showProgress() {
    const sum = (counts) => Object.values(counts).reduce((a, b) => a + b, 0);
    const share = Math.min(1, sum(received) / sum(sizes));
    document.getElementById("bar").style.transform = `scaleX(${share})`;
    say(`${Math.floor(share * 100)} %`);
}

async function receive(name, type = "") {
    const answer = await fetch(name);
    if (!answer.ok) throw new Error(`${name}: ${answer.status}`);
    const counter = new TransformStream({
        transform(part, out) {
            received[name] = (received[name] || 0) + part.length;
            showProgress();
            out.enqueue(part);
        },
    });
    const content = answer.body.pipeThrough(counter).pipeThrough(new DecompressionStream("gzip"));
    return new Response(content, {headers: {"Content-Type": type}});
}


// Files

// The pack: the length of a list of names and sizes, the list, then the files one after the other.
function unpack(pack) {
    const start = 4 + new DataView(pack).getUint32(0, true);
    let at = start;
    for (const [name, size] of JSON.parse(new TextDecoder().decode(new Uint8Array(pack, 4, start - 4)))) {
        FS.mkdirTree("/" + name.slice(0, name.lastIndexOf("/")));
        FS.writeFile("/" + name, new Uint8Array(pack, at, size), {canOwn: true});
        at += size;
    }
}

const SAVED = "/saved";
let saving = false, changed = false, kept = Date.now();

function openSaved() {
    ENV.XDG_DATA_HOME = SAVED;
    FS.mkdir(SAVED);
    FS.mount(IDBFS, {}, SAVED);
    addRunDependency("saved games");
    FS.syncfs(true, (error) => {
        if (error) console.warn("No saved games in this browser:", error);
        hearLastWords();
        removeRunDependency("saved games");
    });
}

// All that was written by the end of this turn goes to the browser's storage together.
function keepFiles() {
    changed = true;
    if (document.hidden) sayLastWords();
    if (saving) return;
    saving = true;
    setTimeout(() => {
        const now = Date.now();
        changed = false;
        FS.syncfs(false, (error) => {
            if (error) console.warn("The browser keeps no files:", error);
            else if (!changed) forgetLastWords(now);
            saving = false;
            if (changed) keepFiles();
        });
    });
}

// A page that is closed is gone before the browser's storage has answered. Until then, what was written last also lies
// where it can be put at once.

const LAST_WORDS = "vantor-vessa: last words";

function filesIn(folder) {
    return FS.readdir(folder).filter((name) => !/^\.\.?$/.test(name)).map((name) => `${folder}/${name}`)
        .flatMap((path) => FS.isDir(FS.stat(path).mode) ? filesIn(path) : [path]);
}

function sayLastWords() {
    const fresh = filesIn(SAVED).filter((path) => FS.stat(path).mtime >= kept);
    const asText = (bytes) => Array.from(bytes, (byte) => String.fromCharCode(byte)).join("");
    try {
        localStorage.setItem(LAST_WORDS, JSON.stringify(fresh.map((path) => [path, asText(FS.readFile(path))])));
    } catch { /* it doesn't fit, and the save before it stays */ }
}

function forgetLastWords(time) {
    kept = time;
    localStorage.removeItem(LAST_WORDS);
}

function lastWords() {
    try { return JSON.parse(localStorage.getItem(LAST_WORDS)) || []; } catch { return []; }
}

function hearLastWords() {
    for (const [path, text] of lastWords()) {
        FS.mkdirTree(path.slice(0, path.lastIndexOf("/")));
        FS.writeFile(path, Uint8Array.from(text, (letter) => letter.charCodeAt(0)));
        keepFiles();
    }
}

const awaited = new Set();

// A picture or sound that was not in the pack. Without a connection it is tried again, less and less often.
async function deliver(file) {
    awaited.add(file);
    for (let pause = 1; ; pause = Math.min(60, pause * 2)) {
        try {
            const answer = await fetch("files/" + file);
            if (answer.ok) {
                FS.writeFile("/" + file, new Uint8Array(await answer.arrayBuffer()), {canOwn: true});
                break;
            }
        } catch (error) {
            console.warn(file, error);
        }
        await new Promise((go) => setTimeout(go, pause * 1000));
    }
    awaited.delete(file);
}


// The cover goes when the first pictures are there, or when they take too long.

const LONGEST_WAIT = 3000, FIRST_FRAMES = 3;
let frames = 0, firstFrame = 0;

function frameShown() {
    firstFrame = firstFrame || performance.now();
    if (++frames < FIRST_FRAMES || (awaited.size && performance.now() - firstFrame < LONGEST_WAIT)) return;
    cover.classList.add("done");
    delete Module.postMainLoop;
}


// Keys: reloading, the whole screen and the developer's tools stay the browser's. What is pasted comes only with its own
// event, after which the game hears the keys as ever.

function isBrowsers(event) {
    return ["F5", "F11", "F12"].includes(event.key) || ((event.ctrlKey || event.metaKey) && ["r", "R"].includes(event.key));
}

for (const kind of ["keydown", "keyup"]) {
    window.addEventListener(kind, (event) => {
        const pastes = event.isTrusted && (event.ctrlKey || event.metaKey) && event.code === "KeyV";
        if (isBrowsers(event) || pastes || event.isComposing || event.keyCode === 229) event.stopImmediatePropagation();
    }, true);
}

window.addEventListener("paste", (event) => {
    event.preventDefault();
    Module.ccall("device_pasted", null, ["string"], [event.clipboardData.getData("text/plain")]);
    tap({key: "v", code: "KeyV", keyCode: 86, ctrlKey: true});
});

function tap(key) {
    for (const kind of ["keydown", "keyup"]) window.dispatchEvent(new KeyboardEvent(kind, {...key, bubbles: true, cancelable: true}));
}

window.addEventListener("contextmenu", (event) => event.preventDefault());


// Phones show their keyboard, and input methods their choices, only for a field of the page: an unseen one lies over the
// game's. Plain keys never get into it, since the game takes them first.

const typed = document.getElementById("typed");
const KEPT = "\u200b";                                 // phones tell of a deletion only where there is something to delete

function typing(on, x, y, height) {
    Object.assign(typed.style, {left: x + "px", top: y + "px", height: height + "px"});
    on ? typed.focus({preventScroll: true}) : typed.blur();
}

// In pieces that fit the game's events, never through the middle of a character.
function type(text, composing) {
    for (let rest = [...text]; composing || rest.length; rest = rest.slice(7)) {
        Module.ccall("device_typed", null, ["string", "number"], [rest.slice(0, 7).join(""), composing]);
        if (composing) return;
    }
}

function takeTyped() {
    type(typed.value.replace(KEPT, ""), 0);
    typed.value = KEPT;
}

typed.addEventListener("focus", takeTyped);
typed.addEventListener("compositionupdate", (event) => type(event.data, 1));
typed.addEventListener("compositionend", () => {
    type("", 1);
    takeTyped();
});
typed.addEventListener("beforeinput", (event) => {
    if (event.inputType === "deleteContentBackward" && !event.isComposing) tap({key: "Backspace", code: "Backspace", keyCode: 8});
    if (event.inputType === "insertLineBreak") tap({key: "Enter", code: "Enter", keyCode: 13});
});
typed.addEventListener("input", (event) => {
    if (!event.isComposing) takeTyped();
});


// Starting

function stopped(error) {
    cover.classList.remove("done");
    fail("stopped", error);
}

window.addEventListener("error", ({error}) => {
    if (error instanceof WebAssembly.RuntimeError) stopped(error);
});

var Module = {
    canvas: document.getElementById("canvas"),
    arguments: location.search.slice(1).split("&").filter((word) => word.startsWith("--")).map(decodeURIComponent),
    preRun: [openSaved],
    postMainLoop: frameShown,
    onAbort: stopped,
    deliver, keepFiles, typing,
};

async function start() {
    if (!document.createElement("canvas").getContext("webgl2")) return fail("no_graphics");
    const program = WebAssembly.compileStreaming(receive("game.wasm.gz", "application/wasm"));
    const pack = receive("game.pack.gz").then((answer) => answer.arrayBuffer());
    const glue = receive("game.js.gz", "text/javascript").then((answer) => answer.blob());
    const [module, files, code] = await Promise.all([program, pack, glue]);

    Module.preRun.push(() => unpack(files));
    Module.instantiateWasm = (imports, ready) => {
        WebAssembly.instantiate(module, imports).then((instance) => ready(instance, module));
        return {};
    };
    const script = document.createElement("script");
    script.src = URL.createObjectURL(code);
    document.body.append(script);
}

// A device that was asleep may take the picture away for good; what is saved is as new as the last quarter minute.
Module.canvas.addEventListener("webglcontextlost", () => location.reload());

start().catch((error) => fail("not_loaded", error));
