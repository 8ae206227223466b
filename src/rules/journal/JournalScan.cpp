// What the player has come across since the last look.
#include "base/clock.h"
#include "base/text.h"
#include "rules/asteroids/CometLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/journal/JournalSlots.h"
#include "rules/mega/MegaLogic.h"

#include <cmath>

using JournalSlots::Source;

namespace JournalLogic {

namespace {

constexpr double SIG_BUCKET = 1800;                    // game seconds; then comets and such are looked for again

using Places = std::unordered_map<Text, Place, NameHash>;


// Only counts: as long as they stay the same there is nothing to look for.
Text signature() {
    const Record game = Sim::state(), galaxy = game.record("galaxy"), systems = game.record("systems");
    int64_t scanned = 0;
    for (auto [key, system] : systems)
        for (Body body : StarSystem(system).bodies()) scanned += body.scanned();

    List counts = List::of(game.whole("seed"), GalaxyGen::ensure().size(), galaxy.list("visited").size(), galaxy.list("known").size(),
                           systems.size(), scanned, int64_t(std::floor(Clock::base_seconds() / SIG_BUCKET)));
    if (game.has("ancient")) counts.append(game.record("ancient").list("objects").size());
    if (game.has("mega")) counts.append(game.record("mega").list("revealed").size());
    if (game.has("debris")) counts.append(game.record("debris").size());
    for (int64_t i = 0; i < int64_t(counts.size()); ++i) counts.set(i, fmt("%d", counts.at(i)));
    return text::join(counts, "|");
}


class Scan {
public:
    Places run() {
        look_at_stars();
        look_for_placed_finds();
        for (auto [key, contents] : game_.record("systems")) look_at_bodies(key, contents);
        for (int64_t system : known_) find(JournalSlots::star_id(system), {system});
        look_for_ruins();
        look_for_comets();
        look_for_debris();
        return std::move(found_);
    }

private:
    void find(const Text& slot, Place place) { found_.try_emplace(slot, place); }   // where it was met first

    void look_at_stars() {
        std::vector<int64_t> order;
        for (const Value& visited : game_.record("galaxy").list("visited"))
            if (known_.count(visited.whole(-1))) order.push_back(visited.whole());
        order.insert(order.end(), known_.begin(), known_.end());

        for (int64_t i : order) {
            const SystemEntry system = GalaxyGen::ensure().at(i);
            const Text star = system.star_id(), landmark = system.landmark();
            if (JournalSlots::source_of(star) == Source::Star) find(JournalSlots::id_of(star), {i});
            if (JournalSlots::is_told_landmark(landmark)) find("lm:" + landmark, {i});
        }
    }

    void look_for_placed_finds() {
        for (const auto& slot : JournalSlots::catalogued()) {
            const bool near = slot.at.system >= 0 && known_.count(slot.at.system), mega = slot.source == Source::Mega;
            const bool told = mega && game_.has("mega") && MegaLogic::is_known(slot.thing);
            if ((near && (slot.source == Source::Extra || mega)) || told) find(slot.id, slot.at);
        }
    }

    void look_at_bodies(const Text& key, const StarSystem& contents) {
        Place at = {system_index(key)};
        if (at.system < 0) return;

        for (Body body : contents.bodies()) {
            ++at.body;
            if (!body.scanned()) continue;

            find(JournalSlots::body_id(at), at);
            for (Text kind : body_kinds(at)) find(JournalSlots::id_of(kind), at);
        }
    }

    void look_for_ruins() {
        for (Record object : game_.record("ancient").list("objects"))
            find("anomalies:ancient_ruin:" + object.text("type"), {object.whole("system", -1)});
    }

    void look_for_comets() {
        const char* slot = "small:s_comet";
        if (state().seen().has(slot) || found_.count(slot)) return;

        for (int64_t system : known_)
            if (!CometLogic::active_visible(system).empty()) return find(slot, {system});
        for (auto [key, comets] : game_.record("comets"))
            if (!comets.record().list("taken").empty()) return find(slot, {system_index(key)});
    }

    void look_for_debris() {
        for (auto [key, wrecks] : game_.record("debris"))
            if (wrecks.record().real("expires") > Clock::base_seconds()) return find("small:debris", {system_index(key)});
    }

    Record game_ = Sim::state();
    std::set<int64_t> known_ = JournalSlots::known_systems();
    Places found_;
};


// Enters what was found and is new.
class Entry {
public:
    explicit Entry(bool silent) : silent_(silent) {}

    void add(const JournalSlots::Slots& slots, const Places& found) {
        for (const auto& slot : slots) {
            auto at = found.find(slot.id);
            if (at != found.end() && !seen_.has(slot.id)) add(slot, at->second);
        }
    }

    List fresh;
    double reward = 0;

private:
    void add(const JournalSlots::Slot& slot, const Place& place) {
        seen_.set(slot.id, now_);
        state_.places().set(slot.id, Record{{"s", place.system}, {"b", place.body}});
        bool first = !slot.is_named() && !kinds_.has(slot.kind);
        if (first) kinds_.set(slot.kind, true);
        if (silent_) return;

        state_.unread().set(slot.id, true);
        fresh.append(slot.id);
        if (first) reward += double(category_def(slot.category).reward());
    }

    bool silent_;
    State state_ = state();
    Record seen_ = state_.seen(), kinds_ = state_.kinds();
    int64_t now_ = int64_t(wall::now());
};

}


List reconcile() {
    if (!Sim::started() || Sim::state().record("galaxy").missing() || GalaxyGen::ensure().empty()) return {};

    Record section = state();
    bool silent = !section.flag("init") || section.whole("cv") < CONTENT_V;
    Text now = signature();
    if (!silent && section.text("sig") == now) return {};

    Places found = Scan().run();
    Entry entry(silent);
    entry.add(JournalSlots::catalogued(), found);
    entry.add(JournalSlots::named(), found);
    section.set("init", true);
    section.set("cv", CONTENT_V);
    section.set("sig", now);

    if (entry.reward > 0) Sim::add_resource("science", entry.reward);
    if (!entry.fresh.empty()) Sim::state_changed("journal");
    return entry.fresh;
}

}
