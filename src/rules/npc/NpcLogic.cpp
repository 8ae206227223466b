#include "rules/npc/NpcLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/mind/BotMind.h"
#include "rules/mind/MindMemory.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"

#include <algorithm>

namespace NpcLogic {

namespace {

Catalogue& people() {
    static Catalogue file("data/npcs.json");
    return file;
}

// Built from the catalogue, and again when it is read anew.
struct Index {
    int64_t version = -1;
    std::vector<Person> npcs;
    Record places, colours;                            // id -> place in `npcs`; race -> colour
};

const Index& index() {
    static Index index;
    people().get();
    if (index.version == people().version()) return index;

    index = {people().version(), {}, {}, {}};
    for (Record npc : people()().list("npcs")) {
        if (npc.text("id").empty()) continue;
        index.places.set(npc.text("id"), int64_t(index.npcs.size()));
        index.npcs.push_back({npc.text("id"), npc.text("name"), npc.text("race"), npc.text("gender", "n"), npc.text("role"),
                              npc.text("role_key"), npc.text("temperament"), npc.text("bio_key"), npc.text("faction"), npc.whole("cell")});
    }
    for (Record race : people()().list("races")) index.colours.set(race.text("id"), race.text("color"));
    return index;
}

}


const std::vector<Person>& all() { return index().npcs; }

const Person& get_npc(const Text& id) {
    static const Person nobody;
    const int64_t place = index().places.whole(id, -1);
    return place < 0 ? nobody : all()[size_t(place)];
}

List races() {
    List ids;
    for (Record race : people()().list("races")) ids.append(race.text("id"));
    return ids;
}

std::vector<Person> of_race(const Text& race) {
    std::vector<Person> found = all();
    std::erase_if(found, [&](const Person& npc) { return npc.race != race; });
    return found;
}

Colour race_color(const Text& race) { return Colour::from(index().colours.text(race), FALLBACK_COLOR); }


Text display_name(const Person& npc) { return npc.empty() ? npc.name : tr_or("npc.name." + npc.id, npc.name); }

Text role_text(const Person& npc) { return tr(npc.role_key); }

Text race_text(const Text& race) { return tr("npc.race." + race); }

Text temperament_text(const Person& npc) { return tr("npc.temp." + npc.temperament); }

Text bio_text(const Person& npc) { return tr(npc.bio_key); }


Record section() {
    if (!Sim::started()) return {};
    Record section = Sim::state().ensure_record("npc");
    section.ensure_record("rel");
    section.ensure_record("met");
    return section;
}


int64_t relation(const Text& id) { return section().record("rel").whole(id); }

int64_t add_relation(const Text& id, int64_t delta) {
    if (!Sim::started() || get_npc(id).empty()) return 0;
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
    if (!Sim::started() || get_npc(id).empty() || is_met(id)) return;
    section().record("met").set(id, Clock::base_seconds());
    if (BotMind::enabled()) MindMemory::remember(id, "meet", "player", 0, 0.4, "first_meet");
}

int64_t met_count(const Text& race) {
    return std::count_if(all().begin(), all().end(),
                         [&](const Person& npc) { return (race.empty() || npc.race == race) && is_met(npc.id); });
}

}
