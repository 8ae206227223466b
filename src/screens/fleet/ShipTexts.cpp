#include "screens/fleet/ShipTexts.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/battle/BattleLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/Price.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/DevourerLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/space/StationLogic.h"
#include "screens/colony/ColonyTexts.h"

namespace ShipTexts {

namespace {

constexpr double MINUTES = 60;                         // of an hour: rates are told by the minute
constexpr size_t SHORT_TAIL = 12, SHORT_CAPTION = 18, HIGHLIGHTS = 3;
constexpr std::string_view VALUE = "{v}", EDGES = " :·-—";

enum class Form : unsigned char { Number, Share, Rest, Rates, Words };

using FleetLogic::Role, FleetLogic::Ship;

struct Effect {
    double Ship::*value;
    const char *icon, *text;
    Form form = Form::Number;
    Record Ship::*rates = nullptr;

    bool of(const Ship& ship) const { return rates ? !(ship.*rates).empty() : ship.*value != 0; }
};

constexpr Effect EFFECTS[] = {
    {&Ship::power, "star", "starfleet.eff.power"},
    {&Ship::hull, "shield", "starfleet.eff.hull"},
    {nullptr, "drill", "starfleet.eff.gather", Form::Rates, &Ship::gather},
    {&Ship::capacity, "crate", "starfleet.eff.capacity"},
    {&Ship::scan, "scan", "starfleet.eff.scan", Form::Share},
    {&Ship::population, "users", "starfleet.eff.population"},
    {&Ship::devour, "blackhole", "starfleet.eff.devour", Form::Words},
    {nullptr, "drill", "fleet2.eff.mine", Form::Rates, &Ship::mine},
    {&Ship::harvest_speed, "asteroid", "fleet2.eff.harvest", Form::Words},
    {&Ship::survey, "telescope", "fleet2.eff.survey", Form::Share},
    {&Ship::remote_survey, "telescope", "fleet2.eff.remote", Form::Words},
    {&Ship::capture, "flag", "fleet2.eff.capture", Form::Rest},
    {&Ship::build, "build", "fleet2.eff.forge", Form::Share},
    {&Ship::hold_mega, "megastructure", "fleet2.eff.citadel", Form::Words},
};

constexpr Effect STRENGTHS[] = {
    {&Ship::atk, "sword", "fleet2.eff.attack"}, {&Ship::siege, "fist", "fleet2.eff.siege"}, {&Ship::def, "shield", "fleet2.eff.defense"}};

// "Attack +{v}" becomes the value "+7" and the caption "Attack". Turkish has the percent sign in front: "−%{v}".
Fact split(const char* icon, const char* key, const Text& value) {
    const Text whole = tr(key);
    const size_t at = whole.view().find(VALUE);
    if (at == std::string_view::npos) return {icon, {}, whole};

    const Text rest = whole.view().substr(at + VALUE.size());
    Text before = text::trim(whole.view().substr(0, at)), after = text::trim(rest), shown = value;
    for (const char* sign : {"+%", "−%", "-%", "+", "−", "-"})
        if (text::ends(before, sign)) {
            shown = sign + shown;
            before = text::trim(text::cut(before, 0, int64_t(text::length(before) - text::length(sign))));
            break;
        }
    if (text::length(after) <= SHORT_TAIL && after.view().find(',') == std::string_view::npos) {
        if (!after.empty()) shown = shown + (after == rest ? "" : " ") + after;
        after = {};
    }
    return {icon, shown, text::trim(before + " " + after, EDGES)};
}

Text hourly(const Record& by_resource) {
    List parts;
    for (auto [id, amount] : by_resource) parts.append(fmt("%s ×%s", StorageLogic::name_of(id), number(amount.real() * MINUTES)));
    return listed(parts);
}

Fact fact_of(const Effect& effect, const Ship& ship) {
    const double more = effect.value == &Ship::capacity ? StorageLogic::multiplier() : 1;
    const double value = effect.rates ? 0 : ship.*effect.value * more;
    switch (effect.form) {
        case Form::Number: return split(effect.icon, effect.text, number(value));
        case Form::Share: return split(effect.icon, effect.text, number(value * 100));
        case Form::Rest: return split(effect.icon, effect.text, number((1 - value) * 100));
        case Form::Rates: return split(effect.icon, effect.text, rates(FleetLogic::rate_of(ship, effect.rates)));
        case Form::Words: break;
    }
    const Text loot = fmt_percent("+" + number((ship.harvest_loot - 1) * 100), true);
    return {effect.icon, {}, fill(tr(effect.text), {{"speed", "×" + number(value)}, {"loot", loot}})};
}

Text combat_mission(const Ship& ship) {
    auto factor = [&](Battle::Line against) { return BattleLogic::counter_factor(ship.line, against); };
    auto worse = [&](Battle::Line a, Battle::Line b) { return factor(a) < factor(b); };
    const Battle::Line target = *std::max_element(Battle::LINES.begin(), Battle::LINES.end(), worse);
    return fill(tr("yard.notes.combat"), {{"target", tr("battle5.line." + word_of(target))},
                                          {"factor", ColonyTexts::amount(factor(target))},
                                          {"cp", ship.cp},
                                          {"rate", ColonyTexts::amount(ship.atk / double(std::max<int64_t>(ship.cp, 1)))}});
}

Text devourer_mission(const Text& id) {
    const int64_t tier = DevourerLogic::tier_of_id(id);
    return fill(tr("yard.notes.devourer"), {{"cls", tier},
                                            {"cap", fmt_num(DevourerLogic::cap_for(tier))},
                                            {"time", Clock::format_duration(DevourerLogic::cooldown_seconds())}});
}

}


Text told(const Facts& facts) {
    List parts;
    for (const Fact& fact : facts) parts.append(text::trim(fact.caption + " " + fact.value));
    return listed(parts);
}

Text name(const Text& id) { return tr_or("starfleet.ship." + id + ".name", text::id_to_words(id)); }

Text number(double value) {
    const double whole = std::round(value);
    return std::abs(value) >= 100 || std::abs(value - whole) <= 0.05 ? fmt("%d", int64_t(whole)) : fmt("%.1f", value);
}

Text rates(const Record& by_resource) {
    List parts;
    for (auto [id, amount] : by_resource) parts.append(fmt("%s +%s", StorageLogic::name_of(id), number(amount.real())));
    return listed(parts);
}


bool must_grow(const Text& id, const Text& code) {
    return code == "max" && DevourerLogic::tier_of_id(id) > std::max<int64_t>(DevourerLogic::tier(), 1);
}

Text refusal(const Text& id, const Text& code) {
    if (code == "tech") {
        List names;
        for (Text node : FleetLogic::missing_nodes(id)) names.append(ColonyTexts::tech(node));
        if (!names.empty()) return fill(tr("p2.err.node"), {{"tech", listed(names)}});
        return fill(tr("starfleet.err.need_ship"), {{"tech", tr("starfleet.tech.ship")}, {"n", FleetLogic::ship(id).need_ship}});
    }
    const int64_t free = std::max<int64_t>(FleetLogic::cp_free(), 0);
    if (code == "cp") return fill(tr("p2.err.cp"), {{"need", FleetLogic::ship(id).cp}, {"free", free}});
    if (must_grow(id, code)) return tr("fleet2.err.must_grow");
    if (code == "yard") {
        const int64_t yard = StationLogic::shipyard_level(GalaxyLogic::current_index());
        return fill(tr("space.err.yard"), {{"n", FleetLogic::yard_needed(id)}, {"cur", yard}});
    }
    return refusal_text(code, {"fleet2.err", "p2.err", "starfleet.err"});
}

Text repair_note(const Text& id) {
    const Text status = FleetLogic::auto_repair_status(id);
    if (status == "soon") return tr("fleet2.repair.auto_soon");
    if (status == "queue") return tr("fleet2.repair.auto_queue");
    if (status == "resources") return fill(tr("fleet2.repair.auto_wait"), {{"list", Price::listed(FleetLogic::repair_missing(id))}});
    return {};
}

Record price(const Text& id) {
    Record all;
    const Ship& ship = FleetLogic::ship(id);
    for (const Record& part : {Sim::started() ? FleetLogic::build_cost(id) : ship.cost, FleetLogic::materials_of(id)})
        for (auto [goods, amount] : part) all.set(goods, amount);
    return all;
}


Facts effects(const Text& id) {
    const Ship& ship = FleetLogic::ship(id);
    Facts all;
    if (ship.line != Battle::LIGHT) all.push_back({"flag", {}, tr("p2.line." + word_of(ship.line))});
    for (const Effect& effect : EFFECTS)
        if (effect.of(ship)) all.push_back(fact_of(effect, ship));
    return all;
}

Facts strengths(const Text& id) {
    const Ship& ship = FleetLogic::ship(id);
    Facts all;
    for (const Effect& strength : STRENGTHS)
        if (strength.of(ship)) all.push_back(fact_of(strength, ship));
    all.push_back(split("energy", "fleet2.eff.upkeep", number(FleetLogic::upkeep_of(id))));
    return all;
}

Facts highlights(const Text& id) {
    Facts all = strengths(id);
    all.pop_back();                                    // every ship has an upkeep
    for (Record Ship::*work : {&Ship::gather, &Ship::mine})
        for (auto [resource, amount] : FleetLogic::rate_of(FleetLogic::ship(id), work))
            all.push_back({StorageLogic::icon(resource), "+" + number(amount.real()), StorageLogic::name_of(resource)});

    const Facts others = effects(id);
    for (const Fact& fact : others)
        if (!fact.value.empty() && text::length(fact.caption) <= SHORT_CAPTION && fact.icon != "drill" && fact.icon != "flag")
            all.push_back(fact);
    if (all.size() > HIGHLIGHTS) all.resize(HIGHLIGHTS);
    if (!all.empty()) return all;

    for (const Fact& fact : others)
        if (fact.icon != "flag") return {fact};
    return {};
}

Facts counts(const Text& id) {
    Facts all = {{"ship", fmt("%d", FleetLogic::count(id)), tr("fleet5.count.built")}};
    auto add = [&](const char* icon, int64_t n, const char* caption, bool marked = false) {
        if (n > 0) all.push_back({icon, fmt("%d", n), tr(caption), marked});
    };
    add("hourglass", FleetLogic::pending_count(id), "fleet5.count.queued");
    add("mute", FleetLogic::disabled(id), "fleet5.count.disabled");
    add("warning", FleetLogic::damaged(id), "fleet5.count.damaged", true);
    add("build", FleetLogic::repairing_of(id), "fleet5.count.repairing");
    add("expedition", FleetLogic::away(id), "fleet5.count.away");
    return all;
}


Text mission(const Text& id) {
    const Ship& ship = FleetLogic::ship(id);
    if (ship.empty() || !ship.buildable) return {};

    auto note = [&](const char* key, const Value& value) { return fill(tr("yard.notes." + word_of(ship.role)), {{key, value}}); };
    switch (ship.role) {
        case Role::Heavy: case Role::Agile: case Role::Lance: return combat_mission(ship);
        case Role::Devourer: return devourer_mission(id);
        case Role::Collector: return note("yield", hourly(FleetLogic::rate_of(ship, &Ship::gather)));
        case Role::Miner: return note("yield", hourly(FleetLogic::rate_of(ship, &Ship::mine)));
        case Role::Harvester: return note("rate", number(AsteroidLogic::clearing_rate(ship.tier, GalaxyLogic::current_index())));
        case Role::Scout:
            return fill(tr("yard.notes.scout"), {{"scan", nearest_whole(ship.scan * 100)},
                                                       {"most", nearest_whole(FleetLogic::MAX_SCAN * 100)}});
        case Role::Recon: return note("survey", nearest_whole(ship.survey * 100));
        case Role::Transport: return note("capacity", fmt_num(ship.capacity * StorageLogic::multiplier()));
        default: return {};
    }
}

Text service(const Text& id) {
    const Text time = Clock::format_duration(FleetLogic::repair_seconds(id));
    return fill(tr("yard.notes.service"), {{"time", time}, {"cost", Price::listed(FleetLogic::repair_cost(id))}});
}

}
