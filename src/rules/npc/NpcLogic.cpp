#include "rules/npc/NpcLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/mind/BotMind.h"
#include "rules/mind/MindMemory.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"

namespace NpcLogic {

namespace {

Catalogue& people() {
    static Catalogue file("data/npcs.json");
    return file;
}

// Built from the catalogue, and again when it is read anew.
struct Index {
    int64_t version = -1;
    List npcs;
    Record by_id, colours;
};

const Index& index() {
    static Index index;
    people().get();
    if (index.version == people().version()) return index;

    index = {people().version(), {}, {}, {}};
    for (Record npc : people()().list("npcs")) {
        if (npc.text("id").empty()) continue;
        index.npcs.append(npc);
        index.by_id.set(npc.text("id"), npc);
    }
    for (Record race : people()().list("races")) index.colours.set(race.text("id"), race.text("color"));
    return index;
}

List met_ids() {
    List met;
    for (Record npc : all())
        if (is_met(npc.text("id"))) met.append(npc.text("id"));
    return met;
}

}


List all() { return index().npcs; }

Record get_npc(const Text& id) { return index().by_id.record(id); }

List races() {
    List ids;
    for (Record race : people()().list("races")) ids.append(race.text("id"));
    return ids;
}

List of_race(const Text& race) {
    List found;
    for (Record npc : all())
        if (npc.text("race") == race) found.append(npc);
    return found;
}

Colour race_color(const Text& race) { return Colour::from(index().colours.text(race), FALLBACK_COLOR); }


Text display_name(const Record& npc) {
    Text id = npc.text("id");
    return id.empty() ? npc.text("name") : tr_or("npc.name." + id, npc.text("name"));
}

Text gender(const Record& npc) { return npc.text("gender", "n"); }

Text role_text(const Record& npc) { return tr(npc.text("role_key")); }

Text race_text(const Text& race) { return tr("npc.race." + race); }

Text temperament_text(const Record& npc) { return tr("npc.temp." + npc.text("temperament")); }

Text bio_text(const Record& npc) { return tr(npc.text("bio_key")); }


Record section() {
    if (!Sim::started()) return {};
    Record section = Sim::state().ensure_record("npc");
    section.ensure_record("rel");
    section.ensure_record("met");
    return section;
}


int64_t relation(const Text& id) { return section().record("rel").whole(id); }

int64_t add_relation(const Text& id, int64_t delta) {
    if (!Sim::started() || get_npc(id).missing()) return 0;
    int64_t now = clamp(relation(id) + delta, REL_MIN, REL_MAX);
    section().record("rel").set(id, now);
    return now;
}

Band relation_band(int64_t relation) {
    if (relation <= -6) return Band::Hostile;
    if (relation <= -2) return Band::Wary;
    if (relation <= 2) return Band::Neutral;
    return relation <= 6 ? Band::Friendly : Band::Devoted;
}

Text relation_key(int64_t relation) {
    switch (relation_band(relation)) {
        case Band::Hostile: return "npc.ui.rel.hostile";
        case Band::Wary: return "npc.ui.rel.wary";
        case Band::Neutral: return "npc.ui.rel.neutral";
        case Band::Friendly: return "npc.ui.rel.friendly";
        case Band::Devoted: return "npc.ui.rel.devoted";
    }
    return {};
}

Text relation_text(const Text& id) { return tr(relation_key(relation(id))); }


bool is_met(const Text& id) { return section().record("met").has(id); }

void mark_met(const Text& id) {
    if (!Sim::started() || get_npc(id).missing() || is_met(id)) return;
    section().record("met").set(id, Clock::base_seconds());
    if (BotMind::enabled()) MindMemory::remember(id, "meet", "player", 0, 0.4, "first_meet");
}

int64_t met_count(const Text& race) {
    int64_t count = 0;
    for (Text id : met_ids()) count += race.empty() || get_npc(id).text("race") == race;
    return count;
}

}
