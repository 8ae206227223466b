#include "rules/journal/JournalSlots.h"

#include "base/text.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/system/PlanetRenewLogic.h"

#include <array>
#include <map>

using JournalLogic::CategoryDef, JournalLogic::KindDef;

namespace JournalSlots {

namespace {

constexpr size_t MOST_COMPUTED = 400;
constexpr const char *OTHER_STAR = "star_g", *OTHER_WORLD = "b_silicate", *OTHER_BELT = "s_belt_c";

struct Made {
    std::array<int64_t, 7> key = {};                   // what they were made from, in numbers
    Slots slots;
};
Made catalogued_slots, named_slots;
std::map<int64_t, StarSystem> computed;                // contents of systems that nobody has looked into yet

const OnReset hook([] {
    catalogued_slots = {};
    named_slots = {};
    computed.clear();
});


// --- finds that lie somewhere in each game

// The first that there are: a fitting star in the right zone, any fitting star, any in the zone, any at all.
std::vector<int64_t> candidates(const Record& extra, const SystemEntries& systems, const std::set<int64_t>& taken) {
    GalaxyGen::Range range = GalaxyGen::galaxy_range(extra.text("galaxy"));
    if (range.to > int64_t(systems.size())) return {};

    List hosts = extra.list("hosts");
    std::array<std::vector<int64_t>, 4> by_fit;
    for (int64_t i = std::max<int64_t>(range.from, 1); i < range.to; ++i) {
        const SystemEntry system = systems.at(i);
        if (!system.landmark().empty() || taken.count(i)) continue;

        bool right_star = hosts.has(system.star_id()), right_zone = word_of(system.zone()) == extra.text("zone");
        by_fit[3].push_back(i);
        if (right_zone) by_fit[2].push_back(i);
        if (right_star) by_fit[1].push_back(i);
        if (right_star && right_zone) by_fit[0].push_back(i);
    }
    for (auto& fitting : by_fit)
        if (!fitting.empty()) return fitting;
    return {};
}

int64_t place(const Record& extra, const Text& salt, const SystemEntries& systems, std::set<int64_t>& taken) {
    std::vector<int64_t> fitting = candidates(extra, systems, taken);
    if (fitting.empty()) return -1;

    int64_t hash = hash_text(fmt("journal:%d:%s", Sim::seed(), salt));
    int64_t system = fitting[size_t(hash) % fitting.size()];
    taken.insert(system);
    return system;
}

// --- slots of the catalogue

struct Builder {
    SystemEntries systems = GalaxyGen::ensure();
    std::unordered_map<Text, std::vector<Slot>, NameHash> by_category;
    std::set<int64_t> taken;

    void add(const KindDef& kind, const Text& suffix, Slot slot) {
        slot.category = kind.category();
        slot.kind = kind.id();
        slot.source = source_of(slot.kind);
        slot.id = id_of(slot.kind) + suffix;
        by_category[slot.category].push_back(std::move(slot));
    }

    void add_extras(const KindDef& kind) {
        int64_t count = 0;
        for (Record extra : JournalLogic::catalogue()().list("extras")) {
            if (extra.text("kind") != kind.id()) continue;

            const Text suffix = fmt(":%d", count++);
            add(kind, suffix, {.at = {place(extra, kind.id() + suffix, systems, taken)}, .facts = extra.list("facts")});
        }
    }

    void add_kind(const KindDef& kind) {
        switch (source_of(kind.id())) {
        case Source::Extra: return add_extras(kind);
        case Source::Ruin:
            for (Text type : AncientLogic::TYPE_ORDER) add(kind, ":" + type, {.thing = type});
            return;
        case Source::Mega:
            for (const MegaLogic::Structure& one : MegaLogic::objects()) add(kind, ":" + one.id, {.at = {one.system}, .thing = one.id});
            return;
        default: add(kind, {}, {});
        }
    }

    void add_landmarks() {
        for (int64_t i = 0; i < int64_t(systems.size()); ++i) {
            const Text landmark = systems.at(i).landmark(), star = systems.at(i).star_id();
            if (!is_told_landmark(landmark) || source_of(star) != Source::Star) continue;

            const Text category = JournalLogic::kind_def(star).category();
            by_category[category].push_back({"lm:" + landmark, category, star, Source::Landmark, {i}});
        }
    }

    Slots in_order() {
        Slots slots;
        for (CategoryDef category : JournalLogic::catalogue()().list("categories"))
            for (Slot& slot : by_category[category.id()]) slots.add(std::move(slot));
        return slots;
    }
};

// --- slots by name

struct Kind { Text category, id; };

Kind kind_of_star(const Text& star) {
    Text id = source_of(star) == Source::Star ? star : star == "black_dwarf" ? "white_dwarf" : OTHER_STAR;
    return {JournalLogic::kind_def(id).category(), id};
}

Kind kind_of_body(const Body& body) {
    if (int64_t size = SystemGen::moon_class(body)) return {"moons", fmt("moon_m%d", size)};

    const Text id = body.id();
    if (is_own_kind(id)) return {JournalLogic::kind_def(id).category(), id};
    if (body.is_belt() || Data::get_entry(id).family() == Family::SmallBody) return {"small", OTHER_BELT};
    return {"planets", OTHER_WORLD};
}

std::set<int64_t> systems_in(const char* name) {
    std::set<int64_t> indexes;
    int64_t count = int64_t(GalaxyGen::ensure().size());
    for (const Value& index : Sim::state().record("galaxy").list(name))
        if (int64_t i = index.whole(-1); i >= 0 && i < count) indexes.insert(i);
    return indexes;
}

struct Explored {
    std::set<int64_t> known = known_systems(), visited = systems_in("visited"), stored, all;
    int64_t bodies = 0, scanned = 0, renewed = 0;

    Explored() {
        visited.insert(GalaxyLogic::current_index());
        all = known;
        all.insert(visited.begin(), visited.end());
        for (auto [key, system] : Sim::state().record("systems")) look_into(system_index(key), StarSystem(system).bodies());
    }

    void look_into(int64_t index, const Bodies& inside) {
        const int64_t scanned_before = scanned;
        if (index < 0 || inside.missing()) return;

        stored.insert(index);
        bodies += int64_t(inside.size());
        for (Body body : inside) {
            scanned += body.scanned();
            renewed += PlanetRenewLogic::era(body);
        }
        if (scanned > scanned_before) all.insert(index);
    }

    std::array<int64_t, 7> key() const {
        return {int64_t(GalaxyGen::ensure().size()), int64_t(known.size()), int64_t(stored.size()), bodies, scanned,
                int64_t(visited.size()), renewed};
    }
};

void add_names(Slots& slots, int64_t i, const Explored& explored) {
    const SystemEntry system = GalaxyGen::ensure().at(i);
    if (system.empty()) return;

    if (explored.known.count(i) && !catalogued().find("lm:" + system.landmark())) {
        Kind kind = kind_of_star(system.star_id());
        slots.add({star_id(i), kind.category, kind.id, Source::Named, {i}});
    }
    if (!explored.stored.count(i) && !explored.visited.count(i)) return;

    Place at = {i, 0};
    for (Body body : contents(i).bodies()) {
        Kind kind = kind_of_body(body);
        slots.add({body_id(at), kind.category, kind.id, Source::Named, at});
        ++at.body;
    }
}

}


void Slots::add(Slot slot) {
    places_.emplace(slot.id, slots_.size());
    slots_.push_back(std::move(slot));
}

const Slot* Slots::find(const Text& id) const {
    auto at = places_.find(id);
    return at == places_.end() ? nullptr : &slots_[at->second];
}


const Slots& catalogued() {
    static const Slots none;
    if (!Sim::started()) return none;

    std::array<int64_t, 7> key = {int64_t(GalaxyGen::ensure().size()), JournalLogic::catalogue().version()};
    if (key == catalogued_slots.key && !catalogued_slots.slots.empty()) return catalogued_slots.slots;

    Builder builder;
    for (KindDef kind : JournalLogic::catalogue()().list("kinds")) builder.add_kind(kind);
    builder.add_landmarks();
    catalogued_slots = {key, builder.in_order()};
    return catalogued_slots.slots;
}

const Slots& named() {
    static const Slots none;
    if (!Sim::started()) return none;

    Explored explored;
    if (explored.key() == named_slots.key) return named_slots.slots;

    Slots slots;
    for (int64_t i : explored.all) add_names(slots, i, explored);
    named_slots = {explored.key(), std::move(slots)};
    return named_slots.slots;
}

const Slot* find(const Text& id) {
    const Slot* slot = catalogued().find(id);
    return slot ? slot : named().find(id);
}


Text id_of(const Text& kind) { return JournalLogic::kind_def(kind).category() + ":" + kind; }
Text star_id(int64_t system) { return fmt("n:%d:s", system); }
Text body_id(Place at) { return "n:" + at.key(); }

bool is_told_landmark(const Text& landmark) {
    return !landmark.empty() && landmark != GalaxyGen::START_LANDMARK && landmark != "nexus";
}

Source source_of(const Text& kind) { return ::named(JournalLogic::kind_def(kind).text("src"), Source::None); }

bool is_own_kind(const Text& body) { return source_of(body) == Source::Body || source_of(body) == Source::Comet; }

std::set<int64_t> known_systems() {
    std::set<int64_t> known = systems_in("visited");
    known.merge(systems_in("known"));
    return known;
}

StarSystem saved(int64_t system) { return Sim::state().record("systems").record(text::number(double(system))); }

StarSystem contents(int64_t system) {
    if (const StarSystem known = saved(system); !known.bodies().missing()) return known;

    const SystemEntry place = GalaxyGen::ensure().at(system);
    if (place.empty()) return {};
    if (auto known = computed.find(system); known != computed.end()) return known->second;

    if (computed.size() >= MOST_COMPUTED) computed.clear();
    return computed[system] = SystemGen::generate(Sim::seed(), system, place.star_id(), place.name(), place.landmark());
}

Random random(const Text& key) { return Random(fmt("journal:%d:%s", Sim::seed(), key)); }

}
