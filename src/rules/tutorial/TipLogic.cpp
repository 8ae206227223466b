#include "rules/tutorial/TipLogic.h"

#include "base/digest.h"
#include "base/palette.h"
#include "base/preferences.h"
#include "base/table.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/ToastHub.h"

#include <algorithm>

namespace TipLogic {

bool tour_active = false;
bool reveal_hold = false;

namespace {

constexpr const char* SECTION = "tips";
constexpr Colour YELLOW = Colour::hex(0xffc857);

List revealed;                             // since the program started, or the tips began anew
bool tour_forced = false;                  // asked for, whatever the game time

struct Accent {
    const char* name;
    Colour colour;
};

constexpr Accent ACCENTS[] = {
    {"cyan", palette::CYAN},       {"lime", palette::LIME},       {"lilac", palette::LILAC},
    {"cosmic", palette::COSMIC},   {"orange", palette::ORANGE},   {"magenta", palette::MAGENTA},
    {"red", palette::RED},         {"white", palette::WHITE},     {"yellow", YELLOW},
};

Colour accent(const Text& name) {
    for (const Accent& known : ACCENTS)
        if (name == known.name) return known.colour;
    return palette::CYAN;
}

Tip read_tip(const Record& row) {
    return {row.text("id"), row.text("title_key"), row.text("text_key"), row.text("real_key"), row.text("icon", "info"),
            accent(row.text("accent")), row.whole("priority"), row.record("trigger")};
}

Table<Tip> tips(catalogue(), "tips", read_tip);

void store(Key key, bool on) {
    preferences::set(SECTION, key.view(), on);
    preferences::save();
}

void switch_to(Key name, bool on) {
    Record section = ensure();
    if (section.empty()) return;

    section.set(name, on);
    Sim::state_changed(SECTION);
}

// The catalogue, the most important tips first.
Digest<std::vector<Tip>> by_priority(catalogue(), [](const Record&) {
    std::vector<Tip> sorted = all_tips();
    std::stable_sort(sorted.begin(), sorted.end(), [](const Tip& a, const Tip& b) { return a.priority > b.priority; });
    return sorted;
});

bool may_reveal() { return !reveal_hold && !tour_active && ToastHub::tip_allowed_static() && !tour_due(); }

}


Catalogue& catalogue() {
    static Catalogue file("data/tips.json");
    return file;
}

const std::vector<Tip>& all_tips() { return tips.all(); }

const Tip& tip(const Text& id) { return tips.find(id); }


Record ensure() {
    if (Sim::state().empty()) return {};

    Record section = Sim::state().ensure_record(SECTION);
    section.ensure_list("seen");
    for (const char* on : {"enabled", "real_enabled"})
        if (!section.has(on)) section.set(on, true);
    if (!section.has("types_seen")) section.set("types_seen", false);
    return section;
}

bool is_enabled() { return ensure().flag("enabled", true); }

bool real_enabled() { return ensure().flag("real_enabled", true); }

void set_enabled(bool on) { switch_to("enabled", on); }

void set_real_enabled(bool on) { switch_to("real_enabled", on); }

bool is_seen(const Text& id) { return seen_ids().has(id); }

List seen_ids() { return ensure().list("seen"); }

void mark_seen(const Text& id) {
    if (Sim::started() && !is_seen(id)) seen_ids().append(id);
}

void reset() {
    Record section = ensure();
    if (section.empty()) return;

    section.set("seen", List());
    section.set("enabled", true);
    section.set("types_seen", false);
    revealed = List();
    ToastHub::reset_tip_clock();
    set_collapsed(false);
    Sim::state_changed(SECTION);
}

bool is_collapsed(bool unless_stored) { return preferences::get(SECTION, "collapsed").flag(unless_stored); }

void set_collapsed(bool on) { store("collapsed", on); }


bool tour_done() { return preferences::get(SECTION, "tour_done").flag(); }

void set_tour_done(bool on) {
    store("tour_done", on);
    if (on) tour_forced = false;
}

void tour_restart() {
    set_tour_done(false);
    tour_forced = true;
}

bool tour_due() {
    if (!Sim::started() || tour_done()) return false;
    if (tour_forced) return true;

    bool at_home_here = Clock::base_seconds() >= TOUR_SKIP_AFTER || !Sim::state().record("colonies").empty();
    if (at_home_here) set_tour_done(true);
    return !at_home_here;
}

void mark_types_seen() { ensure().set("types_seen", true); }

// After the first scan of a system, when the tour is over.
bool types_due() {
    if (!Sim::started() || ensure().flag("types_seen") || tour_active || tour_due()) return false;

    for (auto [index, system] : Sim::state().record("systems"))
        if (system.record().flag("scanned")) return true;
    return false;
}


std::vector<Tip> pending(const Text& screen) {
    std::vector<Tip> found;
    for (const Tip& tip : by_priority())
        if (is_enabled() && !is_seen(tip.id) && check_trigger(tip.trigger, screen)) found.push_back(tip);
    return found;
}

std::vector<Page> screen_pages(const Text& screen) {
    std::vector<Page> pages;
    if (!Sim::started()) return pages;
    if (!MissionLogic::active_step().empty()) pages.push_back({Page::Mission, "mission"});
    if (!is_enabled()) return pages;

    bool one_more = may_reveal();
    for (const Tip& tip : by_priority()) {
        const bool known = revealed.has(tip.id);
        if (!(known || one_more) || is_seen(tip.id) || !check_trigger(tip.trigger, screen)) continue;

        if (!known) {
            revealed.append(tip.id);
            ToastHub::mark_tip();
            one_more = false;
        }
        pages.push_back({Page::Tip, tip.id});
    }
    return pages;
}

}
