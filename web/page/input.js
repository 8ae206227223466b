// What only a page hears: the browser's own keys, the way back, pasted texts, phone keyboards and input methods.
"use strict";

// The window is the browser's: it fills the screen only for the page, and only as an answer to the key itself.
window.addEventListener("keydown", (event) => {
    if (event.key !== "Enter" || !event.altKey || event.repeat) return;
    event.preventDefault();
    if (document.fullscreenElement) document.exitFullscreen();
    else document.documentElement.requestFullscreen?.().catch(() => {});
}, true);

// With Ctrl, Alt or Cmd the game uses only the keys of its text fields.
const EDITING = ["KeyA", "KeyC", "KeyX", "KeyV", "KeyZ"], BROWSERS = ["F1", "F3", "F5", "F6", "F11", "F12"];

function isBrowsers(event) {
    if (BROWSERS.includes(event.key)) return true;
    if (event.altKey) return event.key !== "Alt";
    const combined = (event.ctrlKey || event.metaKey) && !["Control", "Meta"].includes(event.key);
    return combined && !(EDITING.includes(event.code) && Module.isTyping);
}

let controlHeld = false;
window.addEventListener("blur", () => controlHeld = false);

for (const kind of ["keydown", "keyup"]) {
    window.addEventListener(kind, (event) => {
        if (event.key === "Control") controlHeld = kind === "keydown";
        const pastes = event.isTrusted && (event.ctrlKey || event.metaKey) && event.code === "KeyV";
        const stopped = !cover.classList.contains("done");   // then the page's own buttons hear them
        if ((event.isTrusted && isBrowsers(event)) || stopped || pastes || event.isComposing || event.keyCode === 229) event.stopImmediatePropagation();
    }, true);
}

// With its key held, the wheel makes the page larger. Most browsers tell of a pinch on a trackpad in the same way, but
// without the key; Safari has events of its own.
function pinched(event, factor) {
    if (event.target !== Module.canvas) return;        // what stands on the page may be read closely
    event.preventDefault();
    Module.ccall("window_pinched", null, ["number", "number", "number"], [event.clientX, event.clientY, factor]);
}

window.addEventListener("wheel", (event) => {
    if (!event.ctrlKey) return;
    event.stopImmediatePropagation();
    if (!controlHeld) pinched(event, Math.exp(-event.deltaY / 100));
}, {capture: true, passive: false});

let spread = 1;
for (const kind of ["gesturestart", "gesturechange"]) {
    window.addEventListener(kind, (event) => {
        if (navigator.maxTouchPoints) return;          // the game follows fingers on the screen by itself
        pinched(event, kind === "gesturestart" ? 1 : event.scale / spread);
        spread = event.scale;
    });
}

// Also from a menu of the browser or a phone. The game's own menu pastes the same text later. A whole document would be more
// than its stack holds.
window.addEventListener("paste", (event) => {
    event.preventDefault();
    const text = event.clipboardData.getData("text/plain").slice(0, typed.maxLength);
    Module.ccall("device_pasted", null, ["string"], [text]);
    if (Module.isTyping) type(text.replace(/\s+/g, " "));
});

// Pages may copy, or open another page, only as an answer to a press. The game hears of it with its next picture. For some
// browsers that is too late, but not for what the page, when it heard the press, wanted to be called for after that picture.
let wish = null;

function fulfil() {
    const act = wish;
    wish = null;
    if (act) act();
}

function answerPress(act) {
    wish = act;
    setTimeout(fulfil);                                // no press is waiting for it
}

for (const kind of ["keydown", "mouseup", "touchend"])
    window.addEventListener(kind, () => requestAnimationFrame(fulfil), {capture: true});

const copy = (text) => answerPress(() => navigator.clipboard && navigator.clipboard.writeText(text).catch(() => {}));
const openPage = (address) => answerPress(() => window.open(address, "_blank", "noopener"));

function tap(key) {
    for (const kind of ["keydown", "keyup"]) window.dispatchEvent(new KeyboardEvent(kind, {...key, bubbles: true, cancelable: true}));
}

window.addEventListener("contextmenu", (event) => event.preventDefault());


// The way back closes what lies on top. It needs a step of its own in the browser's history, and browsers pass over those
// that a page made before it was touched.

let leaving = false;

function standGuard() {
    leaving = false;
    if (history.state !== "guard") history.pushState("guard", "");
}

window.addEventListener("pointerdown", standGuard, {capture: true});

window.addEventListener("popstate", () => {
    if (leaving || !cover.classList.contains("done")) return;
    standGuard();
    Module.ccall("device_back", null, [], []);
});

// The game has nothing left to close. Where there is no page before this one, the next press of the button ends the tab.
async function leavePage() {
    leaving = true;
    history.go(-2);
    await pause(300);
    history.back();
}


// Phones show their keyboard, and input methods their choices, only for a field of the page: an unseen one lies over the
// game's. Plain keys never get into it, since the game takes them first.

const typed = document.getElementById("typed");
const KEPT = "\u200b";                                 // phones tell of a deletion only where there is something to delete

// Some phones lay their keyboard over the page instead of making that smaller, and push the page up until its field shows. The
// picture then fills what is left to see.
function stayAboveKeyboard() {
    const seen = Module.isTyping && window.visualViewport, {style} = Module.canvas;
    const covered = seen && seen.height < window.innerHeight - 1;
    const height = covered ? seen.height + "px" : "";
    style.top = covered ? seen.offsetTop + "px" : "";
    if (style.height === height) return;
    style.height = height;
    window.dispatchEvent(new Event("resize"));
}

// A phone may take a touch for a gesture of its own: to go back, to show its notifications.
window.addEventListener("touchcancel", () => Module.calledRun && Module.ccall("device_fingers_taken", null, [], []), {capture: true});

// What a finger has just touched must stay below it, until the game has heard that it was lifted.
let fingers = 0;

function followKeyboard() {
    if (fingers) return;
    if (!Module.isTyping) typed.blur();
    stayAboveKeyboard();
}

for (const kind of ["touchstart", "touchend", "touchcancel"]) {
    window.addEventListener(kind, ({touches}) => {
        fingers = touches.length;
        if (!fingers) requestAnimationFrame(followKeyboard);
    }, {capture: true});
}

if (window.visualViewport) for (const kind of ["resize", "scroll"]) visualViewport.addEventListener(kind, followKeyboard);

function typing(on, x, y, height) {
    Module.isTyping = Boolean(on);
    if (!on) typed.value = KEPT;                       // the game has taken what was still half written
    Object.assign(typed.style, {left: x + "px", top: y + "px", height: height + "px"});
    if (on && !fingers) typed.focus({preventScroll: true});    // a finger may still begin to scroll
    requestAnimationFrame(followKeyboard);             // turned, the game makes its field anew: the keyboard stays, or stays away
}

// The game chooses its field a frame after the touch, when some phones no longer show a keyboard. They do at the end of the
// touch, and again where a player has put the keyboard away. If he then touches anything but the field, he wants to read.
window.addEventListener("touchend", ({changedTouches: [{clientX, clientY}]}) => {
    const place = [clientX, clientY - Module.canvas.offsetTop];
    if (!Module.isTyping || !Module.ccall("window_writes_at", "boolean", ["number", "number"], place)) return;
    const hidden = !window.visualViewport || visualViewport.height >= window.innerHeight;
    if (hidden) typed.blur();
    typed.focus({preventScroll: true});
}, {capture: true});

// Sound may begin at the end of a touch only, and the sound library asks at the beginning, once. While nobody sees the page,
// its silence would keep a phone awake.
function followSound() {
    const {contexts = {}} = window.AL || {};
    for (const {audioCtx} of Object.values(contexts)) document.hidden ? audioCtx.suspend() : audioCtx.resume();
}

window.addEventListener("touchend", followSound, {capture: true});
document.addEventListener("visibilitychange", followSound);

// In pieces that fit the game's events, never through the middle of a character.
function type(text) {
    for (let rest = [...text]; rest.length; rest = rest.slice(7)) Module.ccall("device_typed", null, ["string"], [rest.slice(0, 7).join("")]);
}

const compose = (text) => Module.ccall("device_composing", null, ["string"], [text]);

function takeTyped() {
    type(typed.value.replace(KEPT, ""));
    typed.value = KEPT;
}

// Whoever presses anything has written his word, although his keyboard would still change it.
for (const kind of ["touchstart", "mousedown"]) window.addEventListener(kind, takeTyped, {capture: true});

typed.addEventListener("focus", takeTyped);
typed.addEventListener("compositionupdate", (event) => compose(event.data));
typed.addEventListener("compositionend", () => {
    compose("");
    takeTyped();
});
typed.addEventListener("beforeinput", (event) => {
    if (event.inputType === "deleteContentBackward" && !event.isComposing) tap({key: "Backspace", code: "Backspace", keyCode: 8});
    if (event.inputType === "insertLineBreak") tap({key: "Enter", code: "Enter", keyCode: 13});
});
typed.addEventListener("input", (event) => {
    if (!event.isComposing) takeTyped();
});
