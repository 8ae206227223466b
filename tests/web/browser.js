// A browser without a window, driven through its debugging pipe. Needs nothing but node and chromium.
"use strict";
const {spawn} = require("child_process");
const fs = require("fs");
const os = require("os");
const path = require("path");

const SWITCHES = ["--headless=new", "--remote-debugging-pipe", "--use-angle=" + (process.env.ANGLE || "swiftshader"), "--enable-unsafe-swiftshader", "--ignore-gpu-blocklist",
    "--mute-audio", "--no-first-run", "--disable-background-networking", "--disable-component-update", "--disable-sync", "--disable-quic"];

class Browser {
    constructor(size) {
        this.folder = fs.mkdtempSync(path.join(os.tmpdir(), "browser-"));
        const root = process.getuid() === 0 ? ["--no-sandbox"] : [];
        this.program = spawn(process.env.CHROMIUM || "chromium",
            [...SWITCHES, ...root, `--user-data-dir=${this.folder}`, `--window-size=${size}`, "about:blank"],
            {stdio: ["ignore", "ignore", "ignore", "pipe", "pipe"], detached: true});
        this.asked = new Map();
        this.pages = new Map();
        this.next = 0;
        this.listen();
    }

    listen() {
        let rest = Buffer.alloc(0);
        this.program.stdio[4].on("data", (part) => {
            rest = Buffer.concat([rest, part]);
            for (let end; (end = rest.indexOf(0)) >= 0; rest = rest.subarray(end + 1)) this.hear(JSON.parse(rest.subarray(0, end)));
        });
    }

    hear({id, method, params, result, error, sessionId}) {
        if (!id) return this.pages.get(sessionId)?.hear(method, params);
        const {done, failed} = this.asked.get(id);
        this.asked.delete(id);
        error ? failed(new Error(error.message)) : done(result);
    }

    ask(method, params = {}, sessionId) {
        const id = ++this.next;
        this.program.stdio[3].write(JSON.stringify({id, method, params, sessionId}) + "\0");
        return new Promise((done, failed) => this.asked.set(id, {done, failed}));
    }

    // `before` runs in the page ahead of its own scripts.
    async open(address, before) {
        const {targetId} = await this.ask("Target.createTarget", {url: "about:blank"});
        const {sessionId} = await this.ask("Target.attachToTarget", {targetId, flatten: true});
        const page = new Page(this, targetId, sessionId);
        this.pages.set(sessionId, page);
        for (const domain of ["Runtime", "Log", "Page", "Network"]) await page.ask(domain + ".enable");
        if (before) await page.ask("Page.addScriptToEvaluateOnNewDocument", {source: before});
        await page.ask("Page.navigate", {url: address});
        return page;
    }

    async close() {
        const ended = new Promise((done) => this.program.once("exit", done));
        try { process.kill(-this.program.pid, "SIGKILL"); } catch { /* it has ended by itself */ }
        await ended;
        fs.rmSync(this.folder, {recursive: true, force: true, maxRetries: 10});
    }
}

class Page {
    constructor(browser, target, session) {
        Object.assign(this, {browser, target, session});
        this.complaints = [];                          // errors that the page or the browser wrote to the console
        this.received = 0;                             // bytes on the wire
    }

    hear(method, params) {
        if (method === "Runtime.consoleAPICalled" && params.type === "error") {
            this.complaints.push(params.args.map((word) => word.value || word.description).join(" "));
        } else if (method === "Runtime.exceptionThrown") {
            this.complaints.push(params.exceptionDetails.exception?.description || params.exceptionDetails.text);
        } else if (method === "Log.entryAdded" && params.entry.level === "error") {
            this.complaints.push(`${params.entry.text} ${params.entry.url || ""}`);
        } else if (method === "Network.loadingFinished") {
            this.received += params.encodedDataLength;
        }
    }

    ask(method, params) { return this.browser.ask(method, params, this.session); }

    async evaluate(expression) {
        const {result, exceptionDetails} = await this.ask("Runtime.evaluate", {expression, awaitPromise: true, returnByValue: true});
        if (exceptionDetails) throw new Error(exceptionDetails.exception?.description || exceptionDetails.text);
        return result.value;
    }

    async until(expression, seconds, what) {
        for (const end = Date.now() + seconds * 1000; Date.now() < end; await new Promise((go) => setTimeout(go, 100))) {
            const value = await this.evaluate(expression).catch(() => null);   // the page may just be changing
            if (value) return value;
        }
        throw new Error(`${what} didn't come in ${seconds} s`);
    }

    async press(x, y) {
        for (const type of ["mouseMoved", "mousePressed", "mouseReleased"])
            await this.ask("Input.dispatchMouseEvent", {type, x, y, button: type === "mouseMoved" ? "none" : "left", clickCount: 1});
    }

    async key(key) {
        for (const type of ["keyDown", "keyUp"])
            await this.ask("Input.dispatchKeyEvent", {type, key, code: "Digit" + key, windowsVirtualKeyCode: key.charCodeAt(0)});
    }

    // The old page may answer for a moment longer.
    async reload() {
        await this.evaluate("window.isOld = true").catch(() => {});
        await this.ask("Page.reload");
        await this.until("!window.isOld", 60, "the page after a reload");
    }

    async picture(file) {
        fs.writeFileSync(file, Buffer.from((await this.ask("Page.captureScreenshot")).data, "base64"));
    }

    close() { return this.browser.ask("Target.closeTarget", {targetId: this.target}); }
}

module.exports = {Browser};
