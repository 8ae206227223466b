#include "rules/npc/FirstContactLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/factions/FactionLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mind/BotMind.h"
#include "rules/mind/MindMemory.h"
#include "rules/natives/NativesLogic.h"

#include "base/catalogue.h"
#include "base/clock.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "base/translate.h"

#include <algorithm>
#include <array>

namespace FirstContactLogic {

Text forced;

namespace {

constexpr std::array OPTIONS{"greet", "gift", "wary"};
constexpr double MIN_START = 240;                      // of game time, before anybody calls
constexpr double COOLDOWN = 600;
constexpr int64_t MOOD_MAX = 10;
constexpr int64_t SEARCH_PAUSE_MS = 5000;

int64_t next_search = 0;                               // in milliseconds of the program
const OnReset hook([] { next_search = 0; });

const Record FRESH = frozen({{"seen", Record()}, {"choice", Record()}, {"mood", Record()}});

bool is_faction(const Text& id) { return text::starts(id, "f:"); }

Text key_of(const Text& id) { return text::cut(id, 2); }

Record config(const Text& id) {
    if (is_faction(id)) return FactionLogic::first_contact_cfg().record(key_of(id));
    return text::starts(id, "n:") ? NativesLogic::first_contact_cfg().record(key_of(id)) : Record();
}

bool is_new(const Text& id) { return is_valid(id) && !seen(id); }

std::vector<int64_t> visited_systems() {
    std::vector<int64_t> systems;
    for (const Value& index : GalaxyLogic::visited()) systems.push_back(index.whole());
    std::sort(systems.begin(), systems.end());
    return systems;
}

Text unmet_faction(int64_t system) {
    for (const FactionLogic::Presence& present : FactionLogic::presence(system))
        if (Text id = "f:" + present.faction; is_new(id)) return id;
    return {};
}

Text unmet_people(int64_t system) {
    const Bodies bodies = SystemGen::ensure(system).bodies();
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i) {
        if (!bodies.at(i).scanned() || !NativesLogic::has_living_civ({system, i})) continue;
        if (Text id = "n:" + NativesLogic::archetype({system, i}).id; is_new(id)) return id;
    }
    return {};
}

// A contact that a new catalogue has taken away, or that has been met, is waited for in vain.
void drop_stale() {
    if (!forced.empty() && !is_new(forced)) forced = {};
    Record state = st();
    if (Text id = state.text("pending"); !id.empty() && !is_new(id)) state.set("pending", "");
}

void forget_pending(const Text& id) {
    if (st().text("pending") == id) st().set("pending", "");
    if (forced == id) forced = {};
}


int64_t relation_to(const Text& id) { return is_faction(id) ? FactionLogic::rep(key_of(id)) : mood(id); }

int64_t change_relation(const Text& id, int64_t delta) {
    const int64_t before = relation_to(id);
    if (!is_faction(id)) st().record("mood").set(id, clamp(before + delta, -MOOD_MAX, MOOD_MAX));
    else if (delta != 0) FactionLogic::add_rep(key_of(id), delta);
    return relation_to(id) - before;
}

}


Record st() { return Sim::started() ? healed(Sim::state(), "first_contact", FRESH) : Record(); }

bool seen(const Text& id) { return st().record("seen").has(id); }

int64_t mood(const Text& id) { return st().record("mood").whole(id); }

void reset() {
    forced = {};
    if (Sim::started()) Sim::state().erase("first_contact");
}


Text pending() { return forced.empty() ? st().text("pending") : forced; }

bool has_pending() { return !pending().empty(); }

Text next_candidate() {
    if (!Sim::started()) return {};
    std::vector<int64_t> systems = visited_systems();
    for (auto search : {unmet_faction, unmet_people})
        for (int64_t system : systems)
            if (Text id = search(system); !id.empty()) return id;
    return {};
}

bool check() {
    if (!Sim::started()) return false;
    drop_stale();
    if (has_pending()) return true;

    double now = Clock::base_seconds(), since = now - st().real("last_at", -COOLDOWN);
    bool too_soon = since >= 0 && since < COOLDOWN;        // below 0 the clock was lost
    if (now < MIN_START || too_soon || wall::milliseconds() < next_search) return false;

    next_search = wall::milliseconds() + SEARCH_PAUSE_MS;
    Text id = next_candidate();
    if (id.empty()) return false;
    st().set("pending", id);
    return true;
}

void postpone(const Text& id) {
    if (!Sim::started()) return;
    forget_pending(id.empty() ? pending() : id);
    st().set("last_at", Clock::base_seconds());
}


Text normalize(const Text& raw) {
    if (text::has(raw, ":")) return raw;
    return (FactionLogic::first_contact_cfg().has(raw) ? "f:" : "n:") + raw;
}

bool is_valid(const Text& id) { return !config(id).empty(); }

Entry entry(const Text& id) {
    if (!is_valid(id)) return {};
    const Text key = key_of(id);
    const Text name = is_faction(id) ? FactionLogic::name_of(key) : tr("natives.arch." + key);
    return {id, name, tr("fc.line." + key), config(id).text("bg", "void"), is_faction(id), relation_to(id)};
}

NpcAtlasLib::Cell portrait_pick(const Text& id) {
    const Record wanted = config(id);
    return NpcAtlasLib::pick(wanted.list("tags"), hash_text("fc:" + id) % 100003 + 1, wanted.text("age"), wanted.text("sex"));
}

std::vector<Option> options(const Text& id) {
    std::vector<Option> all;
    for (const char* name : OPTIONS) {
        const Record settings = config(id).record("opts").record(name);
        all.push_back({name, fmt("fc.opt.%s", name), settings.record("cost"), settings.whole("rep", settings.whole("mood")),
                       settings.whole("science")});
    }
    return all;
}

Text block_reason(const Option& option) {
    for (auto [id, amount] : option.cost)
        if (Sim::get_resource(id) < amount.real()) return fmt(tr("npc.ui.need.res"), tr_or("res." + id, text::first_upper(id)));
    return {};
}

Result choose(const Text& choice, const Text& id) {
    const std::vector<Option> all = options(id);
    const auto option = std::find_if(all.begin(), all.end(), [&](const Option& o) { return o.id == choice; });
    if (!Sim::started() || !is_valid(id)) return {.reason = "invalid"};
    if (seen(id)) return {.reason = "seen"};
    if (option == all.end()) return {.reason = "option"};
    if (const Text reason = block_reason(*option); !reason.empty()) return {.reason = reason};

    Sim::spend(option->cost);
    const int64_t change = change_relation(id, option->relation);
    const int64_t science = std::max<int64_t>(option->science, 0);
    Sim::add_resource("science", double(science));
    if (BotMind::enabled())
        MindMemory::remember("fc:" + id, "meet", "player", clamp(double(option->relation) / 5, -1.0, 1.0), 0.6, choice);

    st().record("seen").set(id, Clock::base_seconds());
    st().record("choice").set(id, choice);
    postpone(id);
    return {true, {}, change, science, option->cost, tr("fc.res." + choice)};
}

}
