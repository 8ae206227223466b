// Keeps this version of the game in the browser, so that its link also works without a connection. See worker.js.
"use strict";

const OFFLINE = "vantor-vessa";

async function keepForOffline() {
    if (!navigator.serviceWorker) return;              // pages without https have none
    await navigator.serviceWorker.register("worker.js");

    const here = (name) => new URL(name, location.href).href;
    const link = here("."), own = [document.getElementById("art").src, document.getElementById("script").src];
    const wanted = new Set([...Object.values({...facts.packs, ...facts.tables}), ...Object.values(copies), ...own].map(here));
    const shelf = await caches.open(OFFLINE);
    for (const {url} of await shelf.keys())
        if (url !== link && !wanted.has(url)) await shelf.delete(url);

    // What came before the worker did. The browser has it still, and need not ask the server. The lobby shows another picture
    // at each start.
    const came = performance.getEntriesByType("resource").map(({name}) => name).filter((name) => wanted.has(name));
    const lobby = Object.keys(copies).filter((name) => name.startsWith("assets/art/keyart/")).map((name) => here(copies[name]));
    for (const name of new Set([...came, ...own, ...lobby])) {
        if (await shelf.match(name)) continue;
        do await pause(500); while (awaited.size);     // what the player waits for comes first
        await shelf.add(name);
    }

    const page = await fetch(link);
    const text = await page.clone().text();
    if (text.includes(facts.version)) await shelf.put(link, page);
}
