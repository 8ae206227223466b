// One page at a time plays, so that none writes over what another has done.
"use strict";

const PATIENCE = 1500;                                 // milliseconds: a page that was just left may hold on for a moment

const CALLED = "play here", PLAYS = "vantor-vessa: plays";

function ask(how) {
    return new Promise((answer) => {
        const hold = (lock) => {
            answer(Boolean(lock));
            return lock && new Promise(() => {});      // for as long as the page lives
        };
        navigator.locks.request("vantor-vessa", how, hold).catch((error) => {
            if (error.name === "AbortError") giveWay();
            else answer(true);                         // no locks for this page
        });
    });
}

// Pages without https have no locks: there the newest one plays, and the others hear of it.
function callOthersOff() {
    window.addEventListener("storage", ({key}) => key === PLAYS && giveWay());
    try { localStorage.setItem(PLAYS, Date.now()); } catch { /* this page may keep nothing, and writes over nothing */ }
}

async function claimGame() {
    if (!navigator.locks) return callOthersOff();
    const called = noted(CALLED);
    note(CALLED, "");
    if (called) return ask({steal: true});
    for (const end = performance.now() + PATIENCE; performance.now() < end; await pause(100))
        if (await ask({ifAvailable: true})) return;
    fail("elsewhere");
    await new Promise((go) => offer("here", go));
    over = false;
    cover.classList.remove("over");
    await ask({steal: true});
}

// Another page has taken the game over. What was done here was saved when the player turned away from it.
function giveWay() {
    playsElsewhere = true;
    if (Module.pauseMainLoop) Module.pauseMainLoop();
    if (Module.calledRun) Module.ccall("window_hidden", null, ["number"], [1]);
    fail("elsewhere");
    offer("here", () => {
        note(CALLED, "yes");
        location.reload();
    });
}

// Some browsers wake a page that was left as it was, but another may have played since: it begins again from what is saved.
window.addEventListener("pageshow", ({persisted}) => persisted && location.reload());
