// Receiving. A connection that breaks off is taken up again where it ended, for as long as it takes. What is sent is
// compressed, whatever the server knows of that.
"use strict";

const SILENCE = 10_000, GIVE_UP = 30_000;              // milliseconds without a byte, until the player hears of it, and until we ask anew
const received = {};
let heard = performance.now();

function count(name, bytes) {
    heard = performance.now();
    received[name] = (received[name] || 0) + bytes;
    const sum = (counts) => Object.values(counts).reduce((a, b) => a + b, 0);
    showProgress(Math.min(1, sum(received) / sum(facts.sizes)));
}

const pause = (milliseconds) => new Promise((go) => setTimeout(go, milliseconds));

// Before another try: whoever comes out of a tunnel doesn't wait any longer.
const pauseOrConnection = (milliseconds) => new Promise((go) => {
    setTimeout(go, milliseconds);
    window.addEventListener("online", go, {once: true});
});

// The page itself has a newer version. Once is enough: a server that goes on sending the old one will have to do.
function comeAgain() {
    if (noted("left version") === facts.version || !note("left version", facts.version)) return false;
    location.reload();
    return true;
}

async function read(name, from, take) {
    const stop = new AbortController();
    const watch = setInterval(() => performance.now() - heard > GIVE_UP && stop.abort(), 1000);
    heard = performance.now();
    try {
        const answer = await fetch(name, {signal: stop.signal, headers: from ? {Range: `bytes=${from}-`} : {}});
        if (answer.status === 404 && comeAgain()) return new Promise(() => {});   // gone with its version
        if (!answer.ok) throw new Error(`${name}: ${answer.status}`);
        let known = answer.status === 206 ? 0 : from;  // a server that doesn't know ranges begins again
        for (const reader = answer.body.getReader();;) {
            const {done, value} = await reader.read();
            if (done) return;
            const fresh = value.subarray(Math.min(known, value.length));
            known -= value.length - fresh.length;
            heard = performance.now();
            if (fresh.length) take(fresh);
        }
    } finally {
        clearInterval(watch);
    }
}

function download(name) {
    return new ReadableStream({
        async start(out) {
            for (let at = 0, wait = 1000; ; wait = Math.min(2 * wait, 15_000)) {
                try {
                    await read(name, at, (part) => {
                        at += part.length;
                        wait = 1000;
                        count(name, part.length);
                        out.enqueue(part);
                    });
                    if (at >= (facts.sizes[name] || 0)) return out.close();
                } catch (error) {
                    console.warn(name, error);
                }
                if (!over) say(words("retrying"));
                await pauseOrConnection(wait);
            }
        },
    });
}

setInterval(() => {
    const waits = Object.keys(facts.sizes).some((name) => (received[name] || 0) < facts.sizes[name]);
    if (waits && !over && performance.now() - heard > SILENCE) say(words("slow"));
}, 1000);

// Some servers tell the browser to unpack such files by itself.
async function unpacked(stream) {
    const [ahead, rest] = stream.tee();
    const reader = ahead.getReader();
    const {value} = await reader.read();
    reader.cancel();
    return value[0] === 0x1f && value[1] === 0x8b ? rest.pipeThrough(new DecompressionStream("gzip")) : rest;
}

async function receive(name, type = "") {
    return new Response(await unpacked(download(name)), {headers: {"Content-Type": type}});
}
