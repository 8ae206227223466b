// What stands on the page before the game does, and again when it has to stop: the title, something to read, how far the
// download is, and what is the matter.
"use strict";

const cover = document.getElementById("cover");
const facts = JSON.parse(document.getElementById("facts").textContent);   // sizes, texts, files and version; see web/pack.js

const spoken = (navigator.languages[0] || "").slice(0, 2);
let language = facts.languages.includes(spoken) ? spoken : "en";

function words(name) { return facts.texts[name][language]; }

function say(text) { document.getElementById("share").textContent = text; }

function useLanguage(code) {
    if (facts.languages.includes(code)) language = code;
    document.documentElement.lang = language;
    document.getElementById("tagline").textContent = words("tagline");
    document.getElementById("letter").textContent = words("letter");
}

// The last word on the cover: progress that comes later says nothing more.
let over = false;

function fail(reason, error) {
    over = true;
    cover.classList.remove("done");
    cover.classList.add("over");
    cover.removeAttribute("aria-hidden");
    say(words(reason));
    if (error) console.warn(reason, error);
}

function offer(name, act) {
    const button = document.getElementById("act");
    button.textContent = words(name);
    button.hidden = false;
    button.onclick = () => {
        button.hidden = true;
        act();
    };
    button.focus();
}

function showProgress(share) {
    if (over) return;
    const percent = Math.floor(share * 100);
    document.getElementById("bar").style.transform = `scaleX(${share})`;
    document.getElementById("track").setAttribute("aria-valuenow", percent);
    say(`${percent} %`);
}
