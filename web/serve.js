// Offers the built game to browsers on this machine: node serve.js FOLDER [PORT]. Says where.
"use strict";
const fs = require("fs");
const http = require("http");
const path = require("path");

const TYPES = {".html": "text/html; charset=utf-8", ".js": "text/javascript", ".gz": "application/gzip", ".webp": "image/webp",
    ".png": "image/png", ".svg": "image/svg+xml", ".webmanifest": "application/manifest+json"};

// Where online play is, once a backend is packaged.
function backend() {
    try { return new URL(JSON.parse(fs.readFileSync(path.join(__dirname, "../data/backend.json"), "utf8")).address).origin; } catch { return ""; }
}

// Only what the page needs: its own files, the program in them, what it makes itself, and the backend.
const POLICY = "default-src 'self'; script-src 'self' blob: 'wasm-unsafe-eval'; style-src 'self' 'unsafe-inline'; " +
    "img-src 'self' data: blob:; font-src data:; media-src 'self' blob:; " +
    `connect-src 'self' blob: data: ${backend()}`;

// All other names change with their content.
const STEADY_NAMES = ["index.html", "worker.js"];

function headOf(file) {
    const isPage = path.basename(file) === "index.html";
    const head = {
        "Content-Type": TYPES[path.extname(file)] || "application/octet-stream",
        "Cache-Control": STEADY_NAMES.includes(path.basename(file)) ? "no-cache" : "public, max-age=31536000, immutable",
        "Accept-Ranges": "bytes",
    };
    return isPage ? {...head, "Content-Security-Policy": POLICY} : head;
}

function fileOf(folder, address) {
    const wanted = decodeURIComponent(new URL(address, "http://localhost").pathname);
    const file = path.join(folder, wanted.endsWith("/") ? wanted + "index.html" : wanted);
    return file.startsWith(folder + path.sep) ? file : null;
}

function answer(folder, request, response) {
    let file = null, about = null;
    try {
        file = fileOf(folder, request.url);
        about = file && fs.statSync(file);
    } catch { /* there is no such file */ }
    if (!about || !about.isFile()) return response.writeHead(404).end();

    const head = headOf(file), tag = `"${about.size}-${about.mtimeMs}"`;
    if (request.headers["if-none-match"] === tag) return response.writeHead(304, {...head, ETag: tag}).end();

    // A download that broke off goes on from there.
    const from = Number((/^bytes=(\d+)-$/.exec(request.headers.range || "") || [])[1] || 0);
    const part = from > 0 && from < about.size;
    if (part) head["Content-Range"] = `bytes ${from}-${about.size - 1}/${about.size}`;
    response.writeHead(part ? 206 : 200, {...head, ETag: tag, "Content-Length": about.size - (part ? from : 0)});
    fs.createReadStream(file, {start: part ? from : 0}).pipe(response);
}

if (require.main === module) {
    const folder = path.resolve(process.argv[2]);
    http.createServer((request, response) => answer(folder, request, response)).listen(Number(process.argv[3] || 8123), "127.0.0.1", function () {
        console.log(`http://localhost:${this.address().port}/`);
    });
}

module.exports = {answer};
