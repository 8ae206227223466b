// Packs the game for the browser: node pack.js SOURCES BUILD [ADDRESS] makes BUILD/site, which any web server can offer as it
// is. With the address where it will stand, links to it show a picture everywhere.
//
// Before the title come the program, what the title needs, and the texts of one language. What code reads at once comes in
// a second pack, while players look at the title. Of pictures and sounds that can wait the first pack holds a stub: for a
// picture the head of an empty one of the same size. They come when they are asked for.
//
// All names but index.html and worker.js change with what is in the files, so that browsers and servers may keep them for ever, and
// nobody ever gets halves of two versions.
const {execFileSync} = require("child_process");
const {createHash} = require("crypto");
const fs = require("fs");
const path = require("path");
const zlib = require("zlib");

const [sources, build] = process.argv.slice(2, 4).map((folder) => path.resolve(folder));
const address = process.argv[4] || "";
const site = path.join(build, "site");
const FONTS = "/usr/share/fonts/";
const TITLE_ART = "assets/art/keyart/load_04.webp";
const PAGE = ["cover", "download", "storage", "tabs", "input", "offline", "start"];   // the page's scripts, in this order


// What can wait until it is asked for: pictures, but for the Vessa, whose pixels code reads at once; and long sounds, since
// short ones must sound at a touch. Icons are everywhere: the lobby asks for its own, the others come together.
const AT_ONCE = /^assets\/vessa\//, ICONS = /^assets\/icons\//;
const SHORT_SOUND = 40 << 10;

// Of the rest, what the lobby can do without comes in the second pack.
const SECOND = /^assets\/(vessa|mega|planetary_ops)\/|\.wav$|^data\/bots\/talk\.index$/;

// What stands in data/bots/talk.index already.
const PACKED = /^data\/bots\/talk\//;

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


function filesBelow(folder) {
    return fs.readdirSync(path.join(sources, folder), {withFileTypes: true}).flatMap((entry) => {
        const name = `${folder}/${entry.name}`;
        return entry.isDirectory() ? filesBelow(name) : [name];
    });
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

// {key: {language: text}} of all tables; the first of two with the same key counts.
function readTexts() {
    const texts = new Map();
    for (const file of filesBelow("i18n").filter((name) => name.endsWith(".csv")).sort()) {
        const [languages, ...rows] = rowsOf(fs.readFileSync(path.join(sources, file), "utf8"));
        for (const row of rows)
            if (!texts.has(row[0])) texts.set(row[0], Object.fromEntries(row.map((text, i) => [languages[i], text]).slice(1)));
    }
    return texts;
}

const texts = readTexts();
const LANGUAGES = Object.keys(texts.get("ui.start.new"));

function tableOf(language) {
    const quoted = (text) => `"${text.replace(/"/g, '""')}"`;
    const rows = [...texts].map(([key, row]) => `${key},${quoted(row[language] || row.en || "")}`);
    return Buffer.from([`key,${language}`, ...rows].join("\n") + "\n");
}

const lettersOf = (language) => [...texts.values()].map((row) => row[language]).join("");

// What the page itself says, before the game can: {name: {language: text}}.
function pageTexts() {
    const own = [...texts].filter(([key]) => key.startsWith("ui.web.")).map(([key, row]) => [key.slice(7), row]);
    return {...Object.fromEntries(own), tagline: texts.get("ui.start.tagline"), letter: texts.get("story.c01.body"), here: texts.get("keep.here"), onward: texts.get("ui.start.continue")};
}


// Fonts

// Latin, Greek and Cyrillic letters, punctuation, money, arrows, signs.
const PLAIN_LETTERS = "20-24F,2B0-3FF,400-52F,1E00-1EFF,2000-206F,2070-209F,20A0-20BF,2100-22FF,2300-23FF,2500-26FF,2700-27BF,FB00-FB06";
const PLAIN_FONTS = [
    "opentype/inter/Inter-Regular.otf", "opentype/inter/Inter-Bold.otf", "opentype/inter/Inter-Light.otf",
    "truetype/play/Play-Regular.ttf", "truetype/play/Play-Bold.ttf", "truetype/jetbrains-mono/JetBrainsMono-Regular.ttf",
];

// What players put into their letters. Sent for when somebody first does.
const EMOJI_FONT = "truetype/ancient-scripts/Symbola_hint.ttf", EMOJI = "2600-27BF,2B00-2BFF,1F1E6-1F1FF,1F300-1F6FF,1F900-1F9FF";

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

function makePlainFont(font, letters = PLAIN_LETTERS) {
    const out = path.join(build, "fonts", path.basename(font));
    if (!fs.existsSync(out)) subset(font, out, "--unicodes=" + letters);
    return fs.readFileSync(out);
}

// The letters of the name alone, for the page that shows it before any font has come.
function logoFont() {
    const out = path.join(build, "fonts/logo.ttf");
    subset("truetype/play/Play-Bold.ttf", out, "--text=VANTOR VESSA");
    return fs.readFileSync(out, "base64");
}

function makeHanFonts() {
    const folder = path.join(build, "fonts");
    fs.mkdirSync(folder, {recursive: true});
    const made = [];
    for (const font of HAN_FONTS) {
        const wanted = LANGUAGE_NAMES + commonCharacters(font) + lettersOf(font.column);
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

const names = new Set(["index.html", "worker.js"]);

// Under a name that changes with the content.
function put(name, bytes) {
    const sum = createHash("sha256").update(bytes).digest("hex").slice(0, 12);
    const named = name.replace(/([^./]*)(\.[^/]*)$/, (_, stem, end) => (stem ? `${stem}.${sum}` : sum) + end);
    const target = path.join(site, named);
    fs.mkdirSync(path.dirname(target), {recursive: true});
    if (!fs.existsSync(target)) fs.writeFileSync(target, bytes);
    names.add(named);
    return named;
}

const sizes = {};

function compress(name, bytes) {
    const packed = zlib.gzipSync(bytes, {level: 9});
    const named = put(name + ".gz", packed);
    sizes[named] = packed.length;
    return named;
}

// The length of a list, the list, the contents.
function packed(files) {
    const list = Buffer.from(JSON.stringify(files.map(({name, content, copy}) => [name, content.length, copy])));
    const length = Buffer.alloc(4);
    length.writeUInt32LE(list.length);
    return Buffer.concat([length, list, ...files.map(({content}) => content)]);
}

const first = [], second = [], tables = {};

function waits(name, bytes) {
    first.push({name, content: stubOf(name, bytes), copy: put("files/" + path.extname(name), bytes)});
}

function packFiles() {
    for (const name of ["data", "assets"].flatMap(filesBelow).filter((name) => !name.endsWith(".md") && !PACKED.test(name))) {
        const content = fs.readFileSync(path.join(sources, name));
        if (canWait(name, content.length)) {
            waits(name, content);
            if (ICONS.test(name)) second.push({name, content});
        } else if (SECOND.test(name)) {
            second.push({name, content});
            first.push({name, content: stubOf(name, content)});
        } else {
            first.push({name, content});
        }
    }
    for (const font of PLAIN_FONTS) first.push({name: "assets/fonts/" + path.basename(font), content: makePlainFont(font)});
    waits("assets/fonts/" + path.basename(EMOJI_FONT), makePlainFont(EMOJI_FONT, EMOJI));
    for (const font of makeHanFonts()) waits("assets/fonts/" + path.basename(font), fs.readFileSync(font));
    for (const language of LANGUAGES) {
        tables[language] = compress("texts." + language, tableOf(language));
        first.push({name: `i18n/${language}.csv`, content: Buffer.alloc(0), copy: tables[language]});
    }
}

// Players who have the page open still ask for pictures of an earlier version.
const KEPT = 2 * 24 * 3600 * 1000;

function tidyUp() {
    const below = (folder) => fs.readdirSync(path.join(site, folder), {withFileTypes: true})
        .flatMap((entry) => entry.isDirectory() ? below(path.join(folder, entry.name)) : [path.join(folder, entry.name)]);
    for (const name of below("")) {
        const target = path.join(site, name);
        if (names.has(name)) fs.utimesSync(target, new Date(), new Date());
        else if (Date.now() - fs.statSync(target).mtimeMs > KEPT) fs.rmSync(target);
    }
}

fs.mkdirSync(site, {recursive: true});
packFiles();
const packs = {
    program: compress("game.wasm", fs.readFileSync(path.join(build, "vantor-vessa.wasm"))),
    glue: compress("game.js", fs.readFileSync(path.join(build, "vantor-vessa.js"))),
    first: compress("first.pack", packed(first)),
    rest: compress("rest.pack", packed(second)),
};
const scripts = PAGE.map((name) => fs.readFileSync(path.join(__dirname, "page", name + ".js"), "utf8")).join("\n");
const atStart = [packs.program, packs.glue, packs.first];
const facts = {
    packs, tables, texts: pageTexts(), languages: LANGUAGES,
    sizes: Object.fromEntries(atStart.map((name) => [name, sizes[name]])),
    version: createHash("sha256").update([...names].sort().join() + scripts).digest("hex").slice(0, 12),
};

// With these the game stands on a phone's home screen like any other, and opens there without the browser's bars.
const icon = (name) => put("icon" + path.extname(name), fs.readFileSync(path.join(sources, "linux/share/icons/hicolor", name)));
const drawing = icon("scalable/apps/vantor-vessa.svg"), picture = icon("256x256/apps/vantor-vessa.png");
const manifest = {
    name: "Vantor Vessa", short_name: "Vantor Vessa", description: texts.get("ui.web.about").en, start_url: ".", display: "standalone",
    background_color: "#04050a", theme_color: "#04050a", icons: [{src: drawing, sizes: "any"}, {src: picture, sizes: "256x256"}],
};

const filled = {
    ICON: drawing, HOME_ICON: picture, MANIFEST: put("game.webmanifest", Buffer.from(JSON.stringify(manifest))),
    ADDRESS: address.replace(/"/g, "%22"), FACTS: JSON.stringify(facts).replace(/</g, "\\u003c"), LOGO_FONT: logoFont(), PAGE: put("page.js", Buffer.from(scripts)),
    ART: put("title.webp", fs.readFileSync(path.join(sources, TITLE_ART))), DESCRIPTION: texts.get("ui.web.about").en,
};
const page = fs.readFileSync(path.join(__dirname, "index.html"), "utf8");
fs.writeFileSync(path.join(site, "index.html"), page.replace(/\{([A-Z_]+)\}/g, (_, name) => filled[name]));
fs.copyFileSync(path.join(__dirname, "worker.js"), path.join(site, "worker.js"));
tidyUp();

const sum = [...atStart, tables.en].reduce((all, name) => all + sizes[name], 0);
fs.writeFileSync(path.join(build, "first_mb"), String(sum / 1e6));   // for ./bench
console.log(`first screen: ${(sum / 1e6).toFixed(1)} MB, then ${(sizes[packs.rest] / 1e6).toFixed(1)} MB`);
