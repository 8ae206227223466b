// Lets the game start without a connection: with the page that was kept when it last ran, and the files which that names.
// Their names change with their content, so that a kept one is never out of date. See page/offline.js.
"use strict";
const KEPT = "vantor-vessa", NAMED_BY_CONTENT = /[./][0-9a-f]{12}\./;
const PATIENCE = 4000;                                 // milliseconds: a bad connection may be silent for minutes

async function keptOrFetched(event) {
    const {url} = event.request, kept = await caches.match(url);
    if (kept) return kept;

    const answer = await fetch(event.request), copy = answer.clone();
    if (answer.status === 200) event.waitUntil(caches.open(KEPT).then((shelf) => shelf.put(url, copy)).catch(() => {}));
    return answer;
}

async function newestPage({request}) {
    const newest = fetch(request), silence = new Promise((_, failed) => setTimeout(failed, PATIENCE));
    try {
        return await Promise.race([newest, silence]);
    } catch {
        return await caches.match(registration.scope) || newest;
    }
}

self.addEventListener("install", () => self.skipWaiting());
self.addEventListener("activate", (event) => event.waitUntil(clients.claim()));

self.addEventListener("fetch", (event) => {
    const {method, url, headers, mode} = event.request;
    if (method !== "GET" || !url.startsWith(registration.scope) || headers.has("range")) return;
    if (NAMED_BY_CONTENT.test(url)) event.respondWith(keptOrFetched(event));
    else if (mode === "navigate") event.respondWith(newestPage(event));
});
