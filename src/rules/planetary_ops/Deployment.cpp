#include "rules/planetary_ops/Deployment.h"

#include "base/numbers.h"
#include "rules/core/Sim.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/planetary_ops/Sortie.h"
#include "rules/planetary_ops/Worlds.h"
#include "rules/research/ColonialArmy.h"

#include <array>

namespace Deployment {

namespace {

constexpr float CHECKPOINT_SECONDS = 6;
constexpr std::array MISSIONS = {"relay", "convoy", "hold", "relief", "siege", "accord"};   // of the chapters

struct Service { const char *people, *service; };
constexpr Service SERVICES[] = {
    {"shaft_humans", "route"}, {"ice_humans", "route"},     {"delta_humans", "repair"}, {"orbital_humans", "supply"}, {"augmented", "repair"},
    {"machine", "supply"},     {"coexistence", "route"},    {"veil_life", "route"},     {"imprints", "repair"},
};

// What the field is set up with. A sortie that is resumed keeps the army and the mission with which it began.
Record orders_of(const Record& dossier, const Choices& choices, const Record& sortie) {
    const Text mission = choices.supply_focus ? "supply" : mission_of(dossier.whole("chapter"));
    Record orders = dossier.copy();
    orders.set("objective", sortie.record("options").text("objective", mission));
    orders.set("army_units", sortie.empty() ? Value(ColonialArmy::researched_units()) : sortie.get("army_units"));
    orders.set("army_bonuses", sortie.empty() ? Value(ColonialArmy::field_bonuses()) : sortie.get("army_bonuses"));
    orders.set("support", service_of(choices.partner));
    orders.set("loadout", choices.loadout);
    orders.set("partner", choices.partner);
    orders.set("beneficiary", choices.beneficiary);
    orders.set("charter", choices.charter);
    return orders;
}

}


Text mission_of(int64_t chapter) { return MISSIONS[size_t(clamp(chapter, int64_t(0), int64_t(MISSIONS.size()) - 1))]; }

Text service_of(const Text& people) {
    for (const Service& row : SERVICES) if (people == row.people) return row.service;
    return {};
}

Choices choices_of(const Record& sortie) {
    if (sortie.empty()) return {};
    const Record options = sortie.record("options");
    return {options.text("partner"), options.text("beneficiary", "council"), options.text("charter", "joint"), options.text("loadout", "standard"),
            options.text("objective") == "supply"};
}

Field start(const Record& dossier, const Choices& choices) {
    const Record sortie = Sortie::read(dossier.text("key"));
    Field field;
    FieldSim::configure(field, orders_of(dossier, sortie.empty() ? choices : choices_of(sortie), sortie));
    if (!sortie.empty()) Sortie::restore(field, sortie);
    Sortie::store(field);
    if (sortie.empty()) Sim::save();
    return field;
}

// The frame comes last: whoever hears of the end may throw the field away.
void advance(Field& field, double dt) {
    if (!field.paused && !field.ended) field.since_checkpoint += float(dt);
    if (field.since_checkpoint >= CHECKPOINT_SECONDS) {
        field.since_checkpoint = 0;
        Sortie::store(field);
    }
    FieldSim::advance(field, dt);
}

void suspend(Field& field) {
    if (field.ended) return;
    field.paused = true;
    field.since_checkpoint = 0;
    Sortie::store(field);
    Sim::save();
}

// The campaign saves the game with the result and without the checkpoint, so that neither can come twice.
Record finish(const Record& result) {
    Sortie::forget(result.text("key"));
    return Worlds::finish(result.whole("system_index"), result.whole("body_index"), result);
}

}
