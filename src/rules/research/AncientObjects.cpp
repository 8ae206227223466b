#include "rules/research/AncientLogic.h"

#include "rules/battle/ExpeditionLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"

#include "base/rows.h"
#include "base/text.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace AncientLogic {

namespace {

constexpr const char* KIND = "ancient_chain";
constexpr double CHAIN_SECONDS = 3 * 3600, MIN_CHAIN_TIME = 0.5;
constexpr double CORE_CHANCE = 0.4, MAX_CORE_MULT = 2;

// What decoding an object brings, at least and at most. The order belongs to the seeded choice.
struct Kind {
    const char* id;
    int64_t knowledge_from, knowledge_to, biomodules;
};
constexpr std::array KINDS = {Kind{"ruined_city", 20, 32, 2},    Kind{"sunken_vessa", 22, 34, 0}, Kind{"beacon_station", 24, 36, 0},
                              Kind{"orbital_sphere", 20, 30, 0}, Kind{"ring_gate", 26, 38, 0},    Kind{"gene_archive", 20, 30, 6},
                              Kind{"ai_node", 28, 40, 0},        Kind{"broken_factory", 20, 30, 0}, Kind{"star_vein", 22, 34, 0},
                              Kind{"ruler_tomb", 30, 40, 0}};

const Kind& kind_of(const Text& type) {
    for (const Kind& kind : KINDS)
        if (type == kind.id) return kind;
    return KINDS[0];
}

List type_ids() {
    List ids;
    for (const Kind& kind : KINDS) ids.append(kind.id);
    return ids;
}

Random seeded(const char* pattern, const Text& what) { return Random(fmt(pattern, Sim::seed(), what).view()); }


void finish(const Orders::Done& done) {
    Object object = get_object(done.order);
    if (object.empty() || object.state() == ObjectState::Done) return;

    Record reward = roll_chain(object);
    object.set("state", word_of(ObjectState::Done));
    object.set("reward", reward);
    for (auto [resource, amount] : reward) gain(resource, amount.real(), "object");
    Sim::state_changed("ancient");
}

const Orders chains({KIND}, "ancient.chains.#", finish);

}

const List TYPE_ORDER = type_ids();


ObjectState Object::state() const { return named(text("state"), ObjectState::Found); }

List objects() { return section().list("objects"); }

Object get_object(const Text& id) { return row_with(id, objects()); }

Object spawn_object(const Text& key, int64_t distance) {
    if (!Sim::started()) return {};

    Random random = seeded("ancient_obj:%d:%s", key);
    List known = GalaxyLogic::known();
    int64_t system = known.at(random.whole(0, std::max<int64_t>(int64_t(known.size()) - 1, 0))).whole();
    Text type = TYPE_ORDER.at(random.whole(0, int64_t(TYPE_ORDER.size()) - 1));
    Record object{{"id", fmt("ao%d", int64_t(objects().size()) + 1)},
                  {"type", type},
                  {"system", system},
                  {"distance", distance},
                  {"state", word_of(ObjectState::Found)},
                  {"task", 0},
                  {"found_at", Clock::base_seconds()}};
    objects().append(object);
    Sim::state_changed("ancient");
    return object;
}


int64_t chain_cost() { return 100; }

Text check_chain(const Text& id) {
    if (!Sim::started()) return "no_game";

    const Object object = get_object(id);
    if (object.empty()) return "unknown";
    if (object.state() == ObjectState::Done) return "done";
    if (object.state() == ObjectState::Decoding) return "busy";
    return Sim::can_afford({{"energy", chain_cost()}}) ? "" : "resources";
}

double chain_seconds() {
    return CHAIN_SECONDS * ShopLogic::speed_factor(KIND) * std::max(1 + ResearchLogic::effect("ancient_chain_time"), MIN_CHAIN_TIME);
}

Clock::Task start_chain(const Text& id) {
    if (!check_chain(id).empty() || !Sim::spend({{"energy", chain_cost()}})) return {};

    Record object = get_object(id);
    object.set("state", word_of(ObjectState::Decoding));
    Clock::Task task = chains.begin({KIND, chain_seconds(), {{"object", id}}}, id);
    object.set("task", task.id());
    Sim::state_changed("ancient");
    return task;
}

Clock::Task chain_task(const Text& id) { return Clock::task(get_object(id).whole("task")); }

// Always the same for the same object: the order of the draws counts.
Record roll_chain(const Object& object) {
    const Kind& kind = kind_of(object.type());
    Random random = seeded("ancient_chain:%d:%s", object.id());
    const double galaxy = galaxy_mult(&GalaxyGen::Galaxy::ancient_mult, object.system());
    Record reward{{"ancient_knowledge", std::floor(double(random.whole(kind.knowledge_from, kind.knowledge_to)) * galaxy)}};
    if (random.chance(CORE_CHANCE * std::min(galaxy, MAX_CORE_MULT))) reward.set("tech_core", 1.0);
    int64_t biomodules = random.whole(0, kind.biomodules);
    if (biomodules > 0) reward.set("biomodule", double(biomodules));
    return reward;
}

}
