// Offers the built game to browsers on this machine: node serve.js FOLDER [PORT]. Says where.
"use strict";
const fs = require("fs");
const http = require("http");
const path = require("path");

const folder = path.resolve(process.argv[2]);
const port = Number(process.argv[3] || 8123);
const TYPES = {".html": "text/html; charset=utf-8", ".js": "text/javascript", ".gz": "application/gzip", ".webp": "image/webp"};

function fileOf(address) {
    const wanted = decodeURIComponent(new URL(address, "http://localhost").pathname);
    const file = path.join(folder, wanted.endsWith("/") ? wanted + "index.html" : wanted);
    return file.startsWith(folder + path.sep) ? file : null;
}

function answer(request, response) {
    let file = null, about = null;
    try {
        file = fileOf(request.url);
        about = file && fs.statSync(file);
    } catch { /* there is no such file */ }
    if (!about || !about.isFile()) return response.writeHead(404).end();

    const tag = `"${about.size}-${about.mtimeMs}"`;
    const head = {"Content-Type": TYPES[path.extname(file)] || "application/octet-stream", "Cache-Control": "no-cache", ETag: tag};
    if (request.headers["if-none-match"] === tag) return response.writeHead(304, head).end();
    response.writeHead(200, {...head, "Content-Length": about.size});
    fs.createReadStream(file).pipe(response);
}

http.createServer(answer).listen(port, "127.0.0.1", function () {
    console.log(`http://localhost:${this.address().port}/`);
});
