#include "screens/main/LogToasts.h"

#include "base/rows.h"
#include "base/translate.h"
#include "kit/widgets/NeonToast.h"
#include "platform/tree/Stage.h"
#include "rules/core/Absence.h"
#include "rules/core/Clock.h"
#include "rules/core/Loc.h"
#include "rules/core/settlement.h"
#include "rules/journal/JournalLogic.h"
#include "screens/achievements/AchievementToasts.h"
#include "screens/events/TaleWindow.h"

#include <cmath>

namespace {

constexpr double GATHER = 0.5;
constexpr size_t MOST_WAITING = 50;
constexpr const char* LOG = "log:";                    // begins the names of their groups

struct Look {
    const char* key;
    const char* icon;
    Colour colour;
    const char* group;
    bool alert = false;                                // also without being red
};

using namespace palette;
constexpr Look TOAST_MAP[] = {
    {"log.fac.raid_lost", "pirate", RED, "raid"},
    {"log.fac.raid_won", "shield", LIME, "raid"},
    {"log.fac.hunt_done", "sword", LIME, "faction"},
    {"log.threat.warn", "pirate", ORANGE, "raid", true},
    {"log.pirate.sighted", "pirate", ORANGE, "raid"},
    {"log.pirate.alarm", "pirate", RED, "raid"},
    {"log.pirate.shield", "shield", LIME, "raid"},
    {"log.pirate.evac", "pirate", ORANGE, "raid"},
    {"log.pirate.ambush_won", "sword", LIME, "expedition"},
    {"log.pirate.ambush_lost", "pirate", RED, "expedition"},
    {"log.pirate.lair_cleared", "sword", LIME, "faction"},
    {"log.pirate.lair_lost", "sword", RED, "faction"},
    {"log.threat.strike_won", "sword", LIME, "faction"},
    {"log.threat.strike_lost", "sword", RED, "faction"},
    {"log.fac.cleanse_done", "check", LIME, "faction"},
    {"log.fac.quest_done", "check", LIME, "faction"},
    {"log.mega_won", "megastructure", LIME, "mega"},
    {"log.mega_failed", "megastructure", RED, "mega"},
    {"log.mega_lost", "megastructure", RED, "mega"},
    {"log.mega_claimed", "megastructure", ORANGE, "mega"},
    {"log.mega_repelled", "megastructure", LIME, "mega"},
    {"log.nexus_won", "megastructure", LIME, "mega"},
    {"log.nexus_failed", "megastructure", RED, "mega"},
    {"log.nexus_lost", "megastructure", RED, "mega"},
    {"log.nexus_repelled", "megastructure", LIME, "mega"},
    {"log.starinf.event", "sun", ORANGE, "star"},
    {"log.story_chapter", "book", LILAC, "story"},
    {"log.story_ending", "book", LILAC, "story"},
    {"log.capture_done", "flag", LIME, "capture"},
    {"log.capture_failed", "flag", RED, "capture"},
    {"log.capture_cancelled", "flag", ORANGE, "capture"},
    {"log.capture_lost_orbit", "flag", RED, "capture"},
    {"log.expedition_done", "expedition", NEON_BLUE, "expedition"},
    {"log.research_done", "research", NEON_BLUE, "research"},
    {"log.control_research_done", "research", NEON_BLUE, "research"},
    {"log.biocode_stage", "dna", LIME, "biocode"},
    {"log.colony_founded", "base", LIME, "colony"},
    {"log.renew.comet", "warning", ORANGE, "renew"},
    {"log.renew.impact", "warning", RED, "renew"},
    {"log.renew.evacuated", "base", ORANGE, "renew"},
    {"log.renew.reborn", "base", LIME, "renew"},
    {"log.layer.scan_done", "telescope", NEON_BLUE, "colony"},
    {"log.storage_full", "warning", ORANGE, "storage"},
};

const Look* look_of(const Text& key) {
    for (const Look& look : TOAST_MAP)
        if (key == look.key) return &look;
    return nullptr;
}

// One of them tells how long it is until something comes.
bool counts_down(const List& entries) {
    for (Sim::LogEntry entry : entries)
        if (entry.params().has("at")) return true;
    return false;
}

// What was found out, or at least in which direction.
Text research_suffix(const Record& params) {
    Text key = "tech." + params.text("tech") + ".name";
    if (params.has("tech") && has_tr(key)) return " · " + tr(key);
    return params.has("direction") ? " · " + tr("dir." + params.text("direction")) : Text();
}

}

std::optional<Toast> LogToasts::toast_for(const Sim::LogEntry& entry) {
    const Text key = entry.key();
    const Look* look = look_of(key);
    if (!look) return {};

    Record params = Sim::log_params(entry);
    if (params.has("at")) params.set("min", Clock::left_until(params.real("at"), MINUTE));
    Toast toast;
    toast.icon = look->icon;
    toast.accent = look->colour;
    toast.title = tr(fmt("ui.toast3.%s", look->group));
    toast.text = fill(tr(key), params);
    if (key == "log.research_done") toast.text = toast.text + research_suffix(params);
    toast.seconds = NeonToast::SECONDS;
    toast.important = look->colour == RED;
    toast.group = Text(LOG) + look->group;
    toast.priority = look->alert || toast.important ? ToastHub::TIER_ALERT : ToastHub::TIER_INFO;
    return toast;
}

LogToasts::LogToasts(Node& host) : host_(host) {
    hub_.sink = [this](const Toast& toast) { NeonToast::push(host_, toast); };
    ToastHub::shared = &hub_;
    ToastHub::toast_visible = [this] { return !NeonToast::visible_cards(ToastStack::host_of(host_)).empty(); };
    stage().every(this, GATHER, [this] {
        const bool asked = stage().first_visible<TaleWindow>();        // nothing lies over a question
        const bool answered = std::exchange(asked_, asked) && !asked;  // whoever has been away reads all at once now
        if (Sim::entered && !asked && !answered && !AchievementToasts::cover_notices()) hub_.tick();
        else if (counts_down(waiting_)) tell_anew();
        if (hub_.pending_count() == 0) waiting_ = List();
    });
    Sim::state_changed.connect(this, [this](const Text& section) { hear_log(section); });
    Loc::locale_changed.connect(this, [this] { tell_anew(); });
}

LogToasts::~LogToasts() {
    if (ToastHub::shared == &hub_) ToastHub::shared = nullptr;
    ToastHub::toast_visible = nullptr;
}

void LogToasts::hear_log(const Text& section) {
    if (section == "all") {                            // another game
        hub_.forget();
        waiting_ = List();
    }
    if (section != "log" || !Sim::started() || Absence::is_old_news()) return;

    const Sim::LogEntry entry = Sim::log().last();
    if (auto toast = toast_for(entry)) {
        hub_.submit(*toast);
        push(waiting_, entry, MOST_WAITING);
    }
}

// In the language that was chosen while they waited behind the lobby, and with the minutes that are left.
void LogToasts::tell_anew() {
    hub_.forget(LOG);
    for (Sim::LogEntry entry : waiting_)
        if (Clock::base_seconds() < entry.params().real("at", INFINITY)) hub_.submit(*toast_for(entry));
}

void LogToasts::announce_finds() {
    List told;                                         // a world is often a kind and a place at once
    for (Text id : JournalLogic::reconcile()) {
        const Text name = JournalLogic::entry(id).name;
        if (told.has(name)) continue;
        told.append(name);
        Toast toast;
        toast.icon = "book";
        toast.title = tr("ui.notify.journal");
        toast.text = name;
        toast.group = "journal";
        toast.priority = ToastHub::TIER_INFO;
        hub_.submit(toast);
    }
}
