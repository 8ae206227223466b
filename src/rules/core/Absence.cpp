#include "rules/core/Absence.h"

#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"

#include "base/short_texts.h"
#include "base/translate.h"

#include <algorithm>
#include <cmath>

namespace Absence {

namespace {

constexpr size_t NAMED = 3;                            // of several things of one kind
constexpr const char* RAID_LOST = "log.fac.raid_lost";

struct Kind {
    const char *key, *icon, *screen, *card, *id;
    bool lost = false;
};
constexpr Kind KINDS[] = {
    {RAID_LOST, "pirate", "hub", "section", "factions", true},
    {"log.renew.impact", "warning", "system", "", "", true},
    {"log.devoured", "warning", "system", "", "", true},
    {"log.mega_lost", "megastructure", "galaxy", "", "", true},
    {"log.capture_lost_orbit", "flag", "system", "", "", true},
    {"log.fac.raid_won", "shield", "hub", "section", "factions"},
    {"log.research_done", "research", "research", "", ""},
    {"log.capture_done", "flag", "colony", "", ""},
    {"log.colony_built", "build", "colony", "", ""},
    {"log.colony_upgraded", "build", "colony", "", ""},
    {"log.vessa_built", "build", "ship", "", ""},
    {"log.vessa_upgraded", "build", "ship", "", ""},
    {"log.fleet_built", "rocket", "fleet", "", ""},
    {"log.expedition_done", "expedition", "fleet", "part", "expedition"},
    {"log.survey_deep", "telescope", "system", "", ""},
    {"log.arrived", "orbit", "system", "", ""},
    {"log.vessa_orbit", "orbit", "system", "", ""},
    {"log.moon_built", "build", "system", "", ""},
    {"log.orbital_built", "build", "system", "", ""},
};

Record section() { return Sim::state().ensure_record("away"); }

double seen_at() {
    if (!section().has("at")) see();                   // a game counts from its first look
    return section().real("at");
}

List since(const char* key) {
    List found;
    for (Sim::LogEntry entry : Sim::log())
        if (entry.time() > seen_at() && entry.key() == key) found.append(entry);
    return found;
}

Text tech_of(const Sim::LogEntry& entry) { return entry.params().text("tech"); }

// Techs by their names; of all else the newest ones as the log tells them.
Text told(const List& entries) {
    List parts;
    for (int64_t i = int64_t(entries.size()) - 1; i >= 0 && parts.size() < NAMED; --i) {
        const Sim::LogEntry entry = entries.at(i);
        const Text tech = tech_of(entry);
        parts.append(tech.empty() ? Sim::log_text(entry) : tr("tech." + tech + ".name"));
    }
    const int64_t more = int64_t(entries.size()) - int64_t(parts.size());
    const Sim::LogEntry first = entries.at(0);
    return (tech_of(first).empty() ? Text() : tr(first.key()) + ": ") + text::join(parts, " · ") +
           (more > 0 ? fmt(" · +%d", more) : Text());
}

void add_stores(std::vector<Line>& lines) {
    const Record before = section().record("stock");
    List income, full;
    for (auto [id, amount] : Sim::state().record("resources")) {
        const double more = amount.real() - before.real(id);
        if (before.has(id) && more >= 1) income.append("+" + fmt_num(std::floor(more)) + " " + StorageLogic::name_of(id));
        if (StorageLogic::fill(id) >= 1) full.append(StorageLogic::name_of(id));
    }
    if (!income.empty()) lines.push_back({"crate", fmt(tr("away.income"), text::join(income, ", ")), {"colony"}});
    if (!full.empty()) lines.push_back({"warning", fmt(tr("away.full"), text::join(full, ", ")), {"storage"}});
}

}


void see() {
    if (!Sim::started()) return;

    Record now = section();
    now.set("at", Clock::base_seconds());
    now.set("stock", Sim::state().record("resources").copy());
}

double away() { return Sim::started() ? std::max(Clock::base_seconds() - seen_at(), 0.0) : 0; }

bool is_due() { return Sim::started() && (away() >= LEAST || !since(RAID_LOST).empty()); }

std::vector<Line> lines() {
    std::vector<Line> found;
    for (const Kind& kind : KINDS)
        if (const List entries = since(kind.key); !entries.empty())
            found.push_back({kind.icon, told(entries), {kind.screen, kind.card, kind.id}, kind.lost});
    add_stores(found);
    return found;
}

}
