#include "rules/npc/NpcLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/mind/BotMind.h"
#include "rules/mind/MindMemory.h"

#include "base/numbers.h"
#include "base/rows.h"
#include "base/table.h"
#include "base/translate.h"

#include <algorithm>

namespace NpcLogic {

namespace {

Catalogue people("data/npcs.json");
Rows race_rows(people, "races");

Person read_person(const Record& row) {
    return {row.text("id"), row.text("name"), row.text("race"), row.text("gender", "n"), row.text("role"), row.text("role_key"),
            row.text("temperament"), row.text("bio_key"), row.text("faction"), row.text("atlas", row.text("race")), row.whole("cell")};
}

Table<Person> persons(people, "npcs", read_person);

const Record FRESH = frozen({{"rel", Record()}, {"met", Record()}});

}


const std::vector<Person>& all() { return persons.all(); }

const Person& get_npc(const Text& id) { return persons.find(id); }

List races() {
    List ids;
    for (Record race : race_rows.all()) ids.append(race.text("id"));
    return ids;
}

std::vector<Person> of_race(const Text& race) {
    std::vector<Person> found = all();
    std::erase_if(found, [&](const Person& npc) { return npc.race != race; });
    return found;
}

Colour race_color(const Text& race) { return Colour::from(race_rows.find(race).text("color"), FALLBACK_COLOR); }


Text display_name(const Person& npc) { return npc.empty() ? npc.name : tr_or("npc.name." + npc.id, npc.name); }

Text role_text(const Person& npc) { return tr(npc.role_key); }

Text race_text(const Text& race) { return tr("npc.race." + race); }

Text temperament_text(const Person& npc) { return tr("npc.temp." + npc.temperament); }

Text bio_text(const Person& npc) { return tr(npc.bio_key); }


Record section() { return Sim::started() ? healed(Sim::state(), "npc", FRESH) : Record(); }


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

Text relation_key(int64_t relation) { return "npc.ui.rel." + word_of(relation_band(relation)); }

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
