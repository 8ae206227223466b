#include "rules/npc/FirstContactLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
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

Text kind_of(const Text& id) { return text::cut(id, 0, 1); }

Text key_of(const Text& id) { return text::cut(id, 2); }

Record config(const Text& id) {
    if (text::starts(id, "f:")) return FactionLogic::first_contact_cfg().record(key_of(id));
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
    List bodies = SystemGen::ensure(system).list("bodies");
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i) {
        Record body = bodies.at(i);
        if (!body.flag("scanned") || !NativesLogic::is_candidate(body) || !NativesLogic::has_living_civ({system, i}))
            continue;
        if (Text id = "n:" + NativesLogic::archetype({system, i}).text("id"); is_new(id)) return id;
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


Record pay(const Record& cost) {
    Record paid;
    for (auto [id, amount] : cost) {
        double taken = std::min(Sim::get_resource(id), amount.real());
        Sim::add_resource(id, -taken);
        paid.set(id, taken);
    }
    return paid;
}

int64_t change_reputation(const Text& faction, int64_t delta) {
    int64_t before = FactionLogic::rep(faction);
    return delta == 0 ? 0 : FactionLogic::add_rep(faction, delta) - before;
}

int64_t change_mood(const Text& id, int64_t delta) {
    int64_t before = mood(id), after = clamp(before + delta, -MOOD_MAX, MOOD_MAX);
    st().record("mood").set(id, after);
    return after - before;
}

}


Record st() {
    if (!Sim::started()) return {};
    Record state = Sim::state().ensure_record("first_contact");
    for (const char* part : {"seen", "choice", "mood"}) state.ensure_record(part);
    return state;
}

bool seen(const Text& id) { return st().record("seen").has(id); }

Text choice_made(const Text& id) { return st().record("choice").text(id); }

int64_t mood(const Text& id) { return st().record("mood").whole(id); }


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


bool is_valid(const Text& id) { return !config(id).empty(); }

Text normalize(const Text& raw) {
    if (text::has(raw, ":")) return raw;
    return (FactionLogic::first_contact_cfg().has(raw) ? "f:" : "n:") + raw;
}

Entry entry(const Text& id) {
    Record cfg = config(id);
    if (cfg.empty()) return {};
    Text key = key_of(id);
    Text name = kind_of(id) == "f" ? tr(fmt("fac.%s.name", key)) : tr("natives.arch." + key);
    return {id, kind_of(id), key, cfg, name, tr("fc.line." + key), cfg.list("tags"), cfg.text("bg", "void")};
}

std::vector<Option> options(const Text& id) {
    std::vector<Option> all;
    for (const char* name : OPTIONS) {
        Record settings = config(id).record("opts").record(name), cost = settings.record("cost");
        int64_t delta = settings.whole("rep", settings.whole("mood"));
        bool faction = kind_of(id) == "f";
        all.push_back({name, fmt("fc.opt.%s", name), cost.missing() ? Record() : cost, delta, faction ? delta : 0,
                       faction ? 0 : delta, settings.whole("science")});
    }
    return all;
}

Text block_reason(const Option& option) {
    for (auto [id, amount] : option.cost)
        if (Sim::get_resource(id) < amount.real())
            return fmt(tr("npc.ui.need.res"), tr_or("res." + id, text::first_upper(id)));
    return {};
}

NpcAtlasLib::Cell portrait_pick(const Text& id) {
    Record cfg = config(id);
    if (cfg.empty()) return {};
    return NpcAtlasLib::pick(cfg.list("tags"), hash_text("fc:" + id) % 100003 + 1, cfg.text("age"), cfg.text("sex"));
}

Result choose(const Text& choice, const Text& asked) {
    Text id = asked.empty() ? pending() : asked;
    Result result{false, "", id, choice};
    std::vector<Option> all = Sim::started() ? options(id) : std::vector<Option>();
    auto option = std::find_if(all.begin(), all.end(), [&](const Option& o) { return o.id == choice; });
    result.reason = !Sim::started() || !is_valid(id) ? Text("invalid")
                    : seen(id)                       ? Text("seen")
                    : option == all.end()            ? Text("option")
                                                     : block_reason(*option);
    if (!result.reason.empty()) return result;

    result.ok = true;
    result.cost = pay(option->cost);
    if (kind_of(id) == "f") result.rep = change_reputation(key_of(id), option->rep);
    else result.mood = change_mood(id, option->mood);
    if (option->science > 0) Sim::add_resource("science", double(option->science));
    result.science = std::max<int64_t>(option->science, 0);
    if (BotMind::enabled())
        MindMemory::remember("fc:" + id, "meet", "player", clamp(double(option->delta) / 5, -1.0, 1.0), 0.6, choice);

    st().record("seen").set(id, Clock::base_seconds());
    st().record("choice").set(id, choice);
    st().set("last_at", Clock::base_seconds());
    forget_pending(id);
    result.text = tr("fc.res." + choice);
    return result;
}

void reset() {
    forced = {};
    if (Sim::started()) Sim::state().erase("first_contact");
}

}
