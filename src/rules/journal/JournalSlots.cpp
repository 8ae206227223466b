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

namespace JournalSlots {

namespace {

constexpr size_t MOST_COMPUTED = 400;
constexpr const char *OTHER_STAR = "star_g", *OTHER_WORLD = "b_silicate", *OTHER_BELT = "s_belt_c";

struct Made {
    std::array<int64_t, 7> key = {};                   // what they were made from, in numbers
    Slots slots;
};
Made catalogued_slots, named_slots;
std::map<int64_t, Record> computed;                    // contents of systems that nobody has looked into yet

const OnReset hook([] {
    catalogued_slots = {};
    named_slots = {};
    computed.clear();
});


// --- finds that lie somewhere in each game

// The first that there are: a fitting star in the right zone, any fitting star, any in the zone, any at all.
std::vector<int64_t> candidates(const Record& extra, const List& systems, const std::set<int64_t>& taken) {
    GalaxyGen::Range range = GalaxyGen::galaxy_def(extra.text("galaxy")).range;
    if (range.to > int64_t(systems.size())) return {};

    List hosts = extra.list("hosts");
    std::array<std::vector<int64_t>, 4> by_fit;
    for (int64_t i = std::max<int64_t>(range.from, 1); i < range.to; ++i) {
        Record system = systems.at(i);
        if (!system.text("landmark").empty() || taken.count(i)) continue;

        bool right_star = hosts.has(system.text("star_id")), right_zone = system.text("zone", "arm") == extra.text("zone");
        by_fit[3].push_back(i);
        if (right_zone) by_fit[2].push_back(i);
        if (right_star) by_fit[1].push_back(i);
        if (right_star && right_zone) by_fit[0].push_back(i);
    }
    for (auto& fitting : by_fit)
        if (!fitting.empty()) return fitting;
    return {};
}

int64_t place(const Record& extra, const Text& salt, const List& systems, std::set<int64_t>& taken) {
    std::vector<int64_t> fitting = candidates(extra, systems, taken);
    if (fitting.empty()) return -1;

    int64_t hash = hash_text(fmt("journal:%d:%s", Sim::seed(), salt));
    int64_t system = fitting[size_t(hash) % fitting.size()];
    taken.insert(system);
    return system;
}

// --- slots of the catalogue

struct Builder {
    List systems = GalaxyGen::ensure();
    std::unordered_map<Text, std::vector<Slot>, NameHash> by_category;
    std::set<int64_t> taken;

    void add(const Record& kind, const Text& suffix, Slot slot) {
        slot.category = kind.text("category");
        slot.kind = kind.text("id");
        slot.source = source_of(slot.kind);
        slot.id = slot.category + ":" + slot.kind + suffix;
        by_category[slot.category].push_back(std::move(slot));
    }

    void add_extras(const Record& kind) {
        int64_t count = 0;
        for (Record extra : JournalLogic::catalogue().get().list("extras")) {
            if (extra.text("kind") != kind.text("id")) continue;

            Slot slot;
            slot.system = place(extra, fmt("%s:%d", kind.text("id"), count), systems, taken);
            slot.facts = extra.list("facts");
            add(kind, fmt(":%d", count++), std::move(slot));
        }
    }

    void add_ruins(const Record& kind) {
        for (Text type : AncientLogic::TYPE_ORDER) {
            Slot slot;
            slot.thing = type;
            add(kind, ":" + type, std::move(slot));
        }
    }

    void add_structures(const Record& kind) {
        for (const MegaLogic::Structure& structure : MegaLogic::objects()) {
            Slot slot;
            slot.thing = structure.id;
            slot.system = structure.system;
            add(kind, ":" + structure.id, std::move(slot));
        }
    }

    void add_kind(const Record& kind) {
        switch (source_of(kind.text("id"))) {
        case Source::Extra: return add_extras(kind);
        case Source::Ruin: return add_ruins(kind);
        case Source::Mega: return add_structures(kind);
        default: add(kind, {}, {});
        }
    }

    void add_landmarks() {
        for (int64_t i = 0; i < int64_t(systems.size()); ++i) {
            Record system = systems.at(i);
            Text landmark = system.text("landmark"), star = system.text("star_id");
            if (!is_told_landmark(landmark) || source_of(star) != Source::Star) continue;

            Text category = JournalLogic::kind_def(star).text("category");
            by_category[category].push_back({"lm:" + landmark, category, star, Source::Landmark, i, -1, {}, {}});
        }
    }

    Slots in_order() {
        Slots slots;
        for (Record category : JournalLogic::catalogue().get().list("categories"))
            for (Slot& slot : by_category[category.text("id")]) slots.add(std::move(slot));
        return slots;
    }
};

// --- slots by name

struct Kind { Text category, id; };

Kind kind_of_star(const Text& star) {
    Text id = source_of(star) == Source::Star ? star : star == "black_dwarf" ? "white_dwarf" : OTHER_STAR;
    return {JournalLogic::kind_def(id).text("category", "stars"), id};
}

Kind kind_of_body(const Record& body) {
    if (int64_t size = SystemGen::moon_class(body)) return {"moons", fmt("moon_m%d", size)};

    Text id = body.text("id");
    if (const Source source = source_of(id); source == Source::Body || source == Source::Comet)
        return {JournalLogic::kind_def(id).text("category"), id};
    if (body.text("kind") == "belt" || Data::get_entry(id).text("class") == "small_body") return {"small", OTHER_BELT};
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
        visited.insert(GalaxyLogic::here());
        all = known;
        all.insert(visited.begin(), visited.end());
        for (auto [key, system] : Sim::state().record("systems")) look_into(key, system.record().list("bodies"));
    }

    void look_into(const Text& key, const List& inside) {
        int64_t index = -1, scanned_before = scanned;
        if (!text::read_whole(key, index) || inside.missing()) return;

        stored.insert(index);
        bodies += int64_t(inside.size());
        for (Record body : inside) {
            if (body.flag("scanned")) ++scanned;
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
    Record system = GalaxyGen::ensure().at(i);
    if (system.empty()) return;

    if (explored.known.count(i) && !catalogued().find("lm:" + system.text("landmark"))) {
        Kind kind = kind_of_star(system.text("star_id"));
        slots.add({star_id(i), kind.category, kind.id, Source::Named, i, -1, {}, {}});
    }
    if (!explored.stored.count(i) && !explored.visited.count(i)) return;

    int64_t index = 0;
    for (Record body : contents(i).list("bodies")) {
        Kind kind = kind_of_body(body);
        slots.add({body_id(i, index), kind.category, kind.id, Source::Named, i, index, {}, {}});
        ++index;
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
    for (Record kind : JournalLogic::catalogue().get().list("kinds")) builder.add_kind(kind);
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


Text id_of(const Text& kind) { return JournalLogic::kind_def(kind).text("category") + ":" + kind; }
Text star_id(int64_t system) { return fmt("n:%d:s", system); }
Text body_id(int64_t system, int64_t body) { return fmt("n:%d:%d", system, body); }

bool is_told_landmark(const Text& landmark) {
    return !landmark.empty() && landmark != GalaxyGen::START_LANDMARK && landmark != "nexus";
}

Source source_of(const Text& kind) { return ::named(JournalLogic::kind_def(kind).text("src"), Source::None); }

std::set<int64_t> known_systems() {
    std::set<int64_t> known = systems_in("visited");
    known.merge(systems_in("known"));
    return known;
}

Record contents(int64_t system) {
    Record saved = Sim::state().record("systems").record(text::number(double(system)));
    if (!saved.list("bodies").missing()) return saved;

    Record place = GalaxyGen::ensure().at(system);
    if (place.empty()) return {};
    if (auto known = computed.find(system); known != computed.end()) return known->second;

    if (computed.size() >= MOST_COMPUTED) computed.clear();
    return computed[system] = SystemGen::generate(Sim::seed(), system, place.text("star_id", GalaxyGen::START_STAR),
                                                  place.text("name"), place.text("landmark"));
}

Random random(const Text& key) { return Random(fmt("journal:%d:%s", Sim::seed(), key)); }

}
