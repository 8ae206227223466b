// Packs the game for the browser: node pack.js SOURCES BUILD makes BUILD/site, which any web server can offer as it is.
//
// The first pack holds all that the game reads at once. Of pictures and sounds that can wait it holds a stub: for a
// picture the head of an empty one of the same size. They lie beside the pack and come when they are asked for.
"use strict";
const {execFileSync} = require("child_process");
const fs = require("fs");
const path = require("path");
const zlib = require("zlib");

const [sources, build] = process.argv.slice(2).map((folder) => path.resolve(folder));
const site = path.join(build, "site");
const FONTS = "/usr/share/fonts/";


// What can wait: pictures and sounds, but for icons, which are everywhere, short effects, which must sound at a touch, and
// the Vessa, whose pixels code reads at once.

const AT_ONCE = /^assets\/(icons|vessa|vessa3d)\//;
const SHORT_SOUND = 40 << 10;

// What stands in data/bots/talk.index already.
const PACKED = /^data\/bots\/(phrases_\w+|kb|slang|intents|lang)\.json$/;

function canWait(file, size) {
    if (AT_ONCE.test(file)) return false;
    return /\.(webp|mp3)$/.test(file) || (file.endsWith(".wav") && size > SHORT_SOUND);
}

function pictureSize(bytes) {
    switch (bytes.toString("latin1", 12, 16)) {
        case "VP8X": return [bytes.readUIntLE(24, 3) + 1, bytes.readUIntLE(27, 3) + 1];
        case "VP8L": return [(bytes.readUInt32LE(21) & 0x3fff) + 1, ((bytes.readUInt32LE(21) >> 14) & 0x3fff) + 1];
        default: return [bytes.readUInt16LE(26) & 0x3fff, bytes.readUInt16LE(28) & 0x3fff];
    }
}

function stubOf(file, bytes) {
    if (!file.endsWith(".webp")) return Buffer.alloc(0);
    const [width, height] = pictureSize(bytes);
    const stub = Buffer.from("RIFF\x12\0\0\0WEBPVP8L\x05\0\0\0\x2f\0\0\0\0\0", "latin1");
    stub.writeUInt32LE(((width - 1) | ((height - 1) << 14)) >>> 0, 21);
    return stub;
}


// Texts

function rowsOf(table) {
    const rows = [[]];
    for (const [, quoted, plain, end] of table.trimEnd().matchAll(/(?:"((?:[^"]|"")*)"|([^,\n]*))(,|\n|$)/g)) {
        rows.at(-1).push(quoted === undefined ? plain : quoted.replace(/""/g, '"'));
        if (end === "\n") rows.push([]);
        if (end === "") break;
    }
    return rows;
}

function columnOf(table, language) {
    const rows = rowsOf(table);
    return rows.map((row) => row[rows[0].indexOf(language)]).join("");
}

// What the page itself says, before the game can: {reason: {language: text}}.
function pageTexts() {
    const [languages, ...rows] = rowsOf(fs.readFileSync(path.join(sources, "i18n/web.csv"), "utf8"));
    const texts = rows.map((row) => [row[0].split(".").at(-1), Object.fromEntries(row.map((text, i) => [languages[i], text]).slice(1))]);
    return Object.fromEntries(texts);
}


// Fonts

const PLAIN_FONTS = [
    "opentype/inter/Inter-Regular.otf", "opentype/inter/Inter-Bold.otf", "opentype/inter/Inter-Light.otf",
    "truetype/play/Play-Regular.ttf", "truetype/play/Play-Bold.ttf", "truetype/jetbrains-mono/JetBrainsMono-Regular.ttf",
];

// Noto Sans CJK, cut down to what our texts and the names of languages need, and to the common characters that players
// type: those of the first plane of each country's old character set.
const HAN_FONTS = [
    {face: 0, column: "ja", common: "euc-jp", rows: [0xb0, 0xcf]},
    {face: 1, column: "ko", common: "euc-kr", rows: [0xb0, 0xc8]},
    {face: 2, column: "zh", common: "gb18030", rows: [0xb0, 0xd7]},
];
const LANGUAGE_NAMES = "中文日本語한국어";

function commonCharacters({common, rows}) {
    const bytes = [];
    for (let row = rows[0]; row <= rows[1]; ++row)
        for (let cell = 0xa1; cell <= 0xfe; ++cell) bytes.push(row, cell);
    return new TextDecoder(common).decode(Uint8Array.from(bytes));
}


function subset(font, out, ...options) {
    fs.mkdirSync(path.dirname(out), {recursive: true});
    execFileSync("hb-subset", [...options, "--layout-features=kern", "--output-file=" + out, FONTS + font]);
}

// The letters of the name alone, for the page that shows it before any font has come.
function logoFont() {
    const out = path.join(build, "fonts/logo.ttf");
    subset("truetype/play/Play-Bold.ttf", out, "--text=VANTOR VESSA");
    return fs.readFileSync(out, "base64");
}

function makeHanFonts(tables) {
    const folder = path.join(build, "fonts");
    fs.mkdirSync(folder, {recursive: true});
    const made = [];
    for (const font of HAN_FONTS) {
        const wanted = LANGUAGE_NAMES + commonCharacters(font) + tables.map((table) => columnOf(table, font.column)).join("");
        const characters = [...new Set(wanted)].sort().join("");
        const list = path.join(folder, font.column + ".txt");
        const known = fs.existsSync(list) && fs.readFileSync(list, "utf8") === characters;
        fs.writeFileSync(list, characters);
        for (const weight of ["Regular", "Bold"]) {
            const out = path.join(folder, `NotoSansCJK-${weight}.${font.face}.otf`);
            if (!known || !fs.existsSync(out)) {
                subset(`opentype/noto/NotoSansCJK-${weight}.ttc`, out, "--face-index=" + font.face, "--text-file=" + list, "--desubroutinize");
            }
            made.push(out);
        }
    }
    return made;
}


// The site

function filesBelow(folder) {
    return fs.readdirSync(path.join(sources, folder), {withFileTypes: true}).flatMap((entry) => {
        const name = `${folder}/${entry.name}`;
        return entry.isDirectory() ? filesBelow(name) : [name];
    });
}

function putBeside(file, bytes) {
    const target = path.join(site, "files", file);
    if (fs.existsSync(target) && fs.readFileSync(target).equals(bytes)) return;
    fs.mkdirSync(path.dirname(target), {recursive: true});
    fs.writeFileSync(target, bytes);
}

const index = [], contents = [];

function add(file, bytes, waits) {
    if (waits) putBeside(file, bytes);
    const packed = waits ? stubOf(file, bytes) : bytes;
    index.push([file, packed.length]);
    contents.push(packed);
}

function packFiles() {
    const tables = [];
    for (const folder of ["data", "i18n", "assets"])
        for (const file of filesBelow(folder).filter((name) => !name.endsWith(".md") && !PACKED.test(name))) {
            const bytes = fs.readFileSync(path.join(sources, file));
            if (folder === "i18n") tables.push(bytes.toString("utf8"));
            add(file, bytes, canWait(file, bytes.length));
        }
    for (const font of PLAIN_FONTS) add("assets/fonts/" + path.basename(font), fs.readFileSync(FONTS + font), false);
    for (const font of makeHanFonts(tables)) add("assets/fonts/" + path.basename(font), fs.readFileSync(font), true);

    const names = Buffer.from(JSON.stringify(index));
    const length = Buffer.alloc(4);
    length.writeUInt32LE(names.length);
    return Buffer.concat([length, names, ...contents]);
}

function compress(name, bytes) {
    const packed = zlib.gzipSync(bytes, {level: 6});
    fs.writeFileSync(path.join(site, name), packed);
    return packed.length;
}

fs.mkdirSync(site, {recursive: true});
const sizes = {
    "game.pack.gz": compress("game.pack.gz", packFiles()),
    "game.wasm.gz": compress("game.wasm.gz", fs.readFileSync(path.join(build, "vantor-vessa.wasm"))),
    "game.js.gz": compress("game.js.gz", fs.readFileSync(path.join(build, "vantor-vessa.js"))),
};
fs.copyFileSync(path.join(__dirname, "page.js"), path.join(site, "page.js"));
const asAttribute = (value) => JSON.stringify(value).replace(/&/g, "&amp;").replace(/"/g, "&quot;");
const filled = {SIZES: asAttribute(sizes), TEXTS: asAttribute(pageTexts()), LOGO_FONT: logoFont()};
const page = fs.readFileSync(path.join(__dirname, "index.html"), "utf8");
fs.writeFileSync(path.join(site, "index.html"), page.replace(/\{([A-Z_]+)\}/g, (_, name) => filled[name]));

const first = Object.values(sizes).reduce((sum, size) => sum + size);
console.log(`first screen: ${(first / 1e6).toFixed(1)} MB`);
