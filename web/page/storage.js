// Saved games and settings: files in the game's memory, and copies of them in the browser's storage.
"use strict";

const SAVED = "/saved", SHELF = "FILE_DATA", EDITION = 21;   // names that players' browsers know already
let shelf = null, known = null;                        // known: what lies on the shelf, {path: time}; null before it was read
let busy = false, changed = false, playsElsewhere = false;

// What this tab should know after a reload. Where the player allows no storage, even to look there is an error.
function noted(name) {
    try { return sessionStorage.getItem(name); } catch { return null; }
}

function note(name, value) {
    try { sessionStorage.setItem(name, value); } catch { return false; }
    return true;
}

function openShelf() {
    return new Promise((done, failed) => {
        const wish = indexedDB.open(SAVED, EDITION);
        wish.onupgradeneeded = () => {
            if (!wish.result.objectStoreNames.contains(SHELF)) wish.result.createObjectStore(SHELF).createIndex("timestamp", "timestamp");
        };
        wish.onsuccess = () => done(wish.result);
        wish.onerror = wish.onblocked = () => failed(wish.error);
    });
}

// A connection that has failed once is never used again.
async function onShelf(mode, work) {
    shelf = shelf || await openShelf();
    try {
        return await new Promise((done, failed) => {
            const change = shelf.transaction(SHELF, mode), result = work(change.objectStore(SHELF));
            change.oncomplete = () => done(result);
            change.onerror = change.onabort = () => failed(change.error || new Error("aborted"));
        });
    } catch (error) {
        shelf.close();
        shelf = null;
        for (const path in known) known[path] = 0;     // it may have been cleared: all is written again
        throw error;
    }
}

async function readShelf() {
    const wishes = await onShelf("readonly", (store) => [store.getAllKeys(), store.getAll()]);
    const [paths, entries] = wishes.map((wish) => wish.result);
    return paths.map((path, i) => ({path, ...entries[i]})).filter((entry) => entry.contents);
}

const textOf = (bytes) => new TextDecoder().decode(bytes);

function savedLanguage(files) {
    const settings = files.find(({path}) => path.endsWith("/settings.json"));
    try { return JSON.parse(textOf(settings.contents)).locale; } catch { return ""; }
}


// In the game's memory

function filesIn(folder) {
    return FS.readdir(folder).filter((name) => !/^\.\.?$/.test(name)).map((name) => `${folder}/${name}`)
        .flatMap((path) => FS.isDir(FS.stat(path).mode) ? filesIn(path) : [path]);
}

function put(path, bytes) {
    FS.mkdirTree(path.slice(0, path.lastIndexOf("/")));
    FS.writeFile(path, bytes);
}

const timeOf = (path) => FS.stat(path).mtime.getTime();

// The library keeps a file in its table when another is renamed over it, and with it its contents.
function forgetReplacedFiles() {
    const rename = FS.rename;
    FS.rename = (from, to) => {
        let old = null;
        try { old = FS.lookupPath(to).node; } catch { /* nothing lay there */ }
        rename(from, to);
        if (old && FS.lookupPath(to).node !== old) FS.hashRemoveNode(old);
    };
}

function layOut(files) {
    ENV.XDG_DATA_HOME = SAVED;
    forgetReplacedFiles();
    FS.mkdirTree(SAVED);
    for (const {path, contents} of files || []) put(path, contents);
    if (files) known = Object.fromEntries(files.map(({path}) => [path, timeOf(path)]));
    hearLastWords();
}


// Onto the shelf

// A shelf that could not be read at the start may hold a game and a profile that this one knows nothing of. They are set
// aside under the names by which the game finds them.
async function meetShelf() {
    const files = await readShelf();
    known = {};
    for (const {path, contents} of files) {
        known[path] = 0;
        if (!/\/(save|profile)[^/]*\.json$/.test(path)) continue;
        let aside = path;
        for (let number = 1; FS.analyzePath(aside).exists; ++number)
            aside = path.replace(/(\.corrupt(\.\d+)?)?\.json$/, number > 1 ? `.corrupt.${number}.json` : ".corrupt.json");
        put(aside, contents);
    }
}

async function writeShelf() {
    if (!known) await meetShelf();
    const now = Object.fromEntries(filesIn(SAVED).map((path) => [path, timeOf(path)]));
    await onShelf("readwrite", (store) => {
        for (const path in now)
            if (now[path] !== known[path]) store.put({timestamp: new Date(now[path]), mode: 0o100666, contents: FS.readFile(path)}, path);
        for (const path in known)
            if (!(path in now)) store.delete(path);
    });
    known = now;
}

// All that was written by the end of this turn is kept together. The game hears whether it was, and tries again with its
// next save.
async function keepFiles() {
    changed = true;
    if (playsElsewhere) return;
    if (document.hidden) sayLastWords();
    if (busy) return;
    busy = true;
    await null;
    let kept = true;
    while (changed && kept) {
        changed = false;
        kept = await writeShelf().then(() => true, (error) => console.warn("The browser keeps no files:", error));
    }
    busy = false;
    if (kept) forgetLastWords();
    Module.ccall("device_kept", null, ["number"], [kept ? 1 : 0]);
}


// A page that is closed is gone before the browser's storage has answered. Until then, what was written last also lies
// where it can be put at once. There is little room, and copies of earlier versions are in the storage already.

const LAST_WORDS = "vantor-vessa: last words";

function sayLastWords() {
    const fresh = filesIn(SAVED).filter((path) => !path.endsWith(".bak") && (!known || timeOf(path) !== known[path]));
    const asText = (bytes) => Array.from(bytes, (byte) => String.fromCharCode(byte)).join("");
    try {
        localStorage.setItem(LAST_WORDS, JSON.stringify(fresh.map((path) => [path, asText(FS.readFile(path))])));
    } catch { /* it doesn't fit, or is refused; the save before it stays */ }
}

function forgetLastWords() {
    try { localStorage.removeItem(LAST_WORDS); } catch { /* there were none */ }
}

function hearLastWords() {
    let last = [];
    try {
        last = JSON.parse(localStorage.getItem(LAST_WORDS)) || [];
        for (const [path, text] of last) put(path, Uint8Array.from(text, (letter) => letter.charCodeAt(0)));
    } catch { /* none, or something else of that name */ }
    if (last.length) Module.postRun.push(keepFiles);
}


// Browsers may clear what they keep for a page, unless they have agreed not to. Some ask the player, who has better things to do
// than to answer that at each visit.

const ASKED = "vantor-vessa: asked to keep", WEEK = 7 * 24 * 3600 * 1000;

async function keepForLong() {
    try {
        if (Date.now() - localStorage.getItem(ASKED) < WEEK || await navigator.storage.persisted()) return;
        localStorage.setItem(ASKED, Date.now());
        await navigator.storage.persist();
    } catch { /* this page may keep nothing, or can't ask */ }
}
