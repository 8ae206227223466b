#include "screens/colony/ColonyTexts.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/resources/ResourceCard.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/Price.h"
#include "rules/economy/ResSources.h"
#include "rules/economy/StorageLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "screens/colony/build/BuildConfirm.h"

#include <cmath>

namespace {

struct Gain { const char* id; double ColonyLogic::Level::*amount; };
constexpr Gain GAINS[] = {{"energy_gen", &ColonyLogic::Level::energy_gen}, {"energy_use", &ColonyLogic::Level::energy_use},
                          {"workers", &ColonyLogic::Level::workers},       {"pop_cap", &ColonyLogic::Level::pop_cap},
                          {"life_cap", &ColonyLogic::Level::life_cap},     {"storage", &ColonyLogic::Level::storage},
                          {"defense", &ColonyLogic::Level::defense},       {"growth", &ColonyLogic::Level::growth}};

const List BLOCK_CODES = List::of("area", "slots"), FINAL_CODES = List::of("no_land", "not_colonizable", "no_body");

constexpr const char* MINUS = "−";
constexpr double PLAIN = 100;                          // from here on nobody asks for tenths

struct Effect {
    Text label;
    double value = 0;
    bool counts = false;                               // a plain number of people
    bool is_need = false;

    Text text() const { return label + " " + (counts ? ColonyTexts::amount(value) : ColonyTexts::change(value)); }
};

std::vector<Effect> effects_of(const ColonyLogic::Level& effect) {
    std::vector<Effect> all;
    for (const ColonyLogic::Flow& flow : effect.yields)
        all.push_back({StorageLogic::name_of(ColonyLogic::resource_of(flow.resource)) + tr("colonyui.per_min"), flow.amount});
    for (const Gain& gain : GAINS) {
        const double value = effect.*gain.amount;
        if (value == 0) continue;
        const bool uses = gain.amount == &ColonyLogic::Level::energy_use, works = gain.amount == &ColonyLogic::Level::workers;
        all.push_back({tr(fmt("colonyui.fx.%s", gain.id)), uses ? -value : value, works, uses || works});
    }
    return all;
}

List texts_of(const std::vector<Effect>& effects, bool gives, bool needs) {
    List texts;
    for (const Effect& effect : effects)
        if (effect.is_need ? needs : gives) texts.append(effect.text());
    return texts;
}

List helpers(const Text& id) {
    List parts;
    for (const auto& [other, percent] : ColonyLogic::building(id).adjacency)
        parts.append(ColonyTexts::building(other) + " " + fmt_percent(fmt("+%d", percent)));
    return parts;
}

Text source_names(const Text& resource) {
    List names;
    for (Text source : StorageLogic::def(resource).sources)
        if (Text key = "res.src." + source; has_tr(key) && names.size() < 3) names.append(tr(key));
    return listed(names);
}

Text shortage_hint(const ColonyLogic::Stats& stats, const Text& resource, double lack) {
    List parts;
    if (Text sources = source_names(resource); !sources.empty()) parts.append(fill(tr("build.short.where"), {{"src", sources}}));

    double here = stats.yield.real(resource) + stats.mat_yield.real(resource);
    if (here > 0) parts.append(fill(tr("build.short.here"), {{"n", fmt_num(here * 60)}}));

    if (const double income = StorageLogic::income_per_hour(resource); income > 0)
        parts.append(fill(tr("build.short.eta"), {{"t", Clock::format_duration(lack / income * 3600)}}));
    return text::join(parts, " · ");
}

}


Text ColonyTexts::building(const Text& id) { return ResSources::building_name(id); }

Text ColonyTexts::description(const Text& id) { return tr_or("colony.b." + id + ".desc"); }

Text ColonyTexts::step(const ColonyLogic::Step& step) {
    using enum ColonyLogic::Step::Kind;
    if (step.kind == Tech) return fill(tr("build.next.tech"), {{"name", tech(step.tech)}});
    if (step.kind == Core) return fill(tr("build.next.core"), {{"n", step.level}, {"name", tr(ColonyLogic::step_key(step.level))}});
    if (step.kind == Upgrade) return fill(tr("build.next.upgrade"), {{"name", building(step.building)}, {"n", step.level}});
    return step.builds() ? fill(tr("build.next.build"), {{"name", building(step.building)}}) : tr("col.next.free");
}

Text ColonyTexts::order(const BuildWork& order) {
    return fill(tr(order.raises ? "col.queue.upgrade" : "col.queue.build"), {{"name", building(order.module)}, {"n", order.level}});
}

Text ColonyTexts::tech(const Text& id) { return ResSources::tech_name(id); }

Text ColonyTexts::refusal(const Text& code) { return refusal_text(code, {"col.err", "colony.err"}); }

// Until all of a price is there; nothing where some of it never comes by itself.
static Text wait_for(const Record& price) {
    double minutes = 0;
    for (auto [id, amount] : price) {
        const double lack = std::ceil(amount.real() - Sim::get_resource(id)), rate = ResourceCard::rate_per_min(id, amount.real());
        if (lack > 0 && rate <= 0) return {};
        if (lack > 0) minutes = std::max(minutes, lack / rate);
    }
    return fill(tr("build.short.eta"), {{"t", Clock::format_duration(minutes * 60)}});
}

Refusal ColonyTexts::founding_refusal(Place at, const Text& code) {
    if (code == "resources") return joined({refusal(code), wait_for(CaptureLogic::capture_cost(CaptureLogic::is_hostile(at)))});
    const VessaFleetLogic::Vessa vessa = VessaFleetLogic::vessa_for_system(at.system);
    const bool highest = code == "limit_vessa" && VessaFleetLogic::check_level(vessa.id) == "max";
    const bool sister = code == "need_orbit" && !vessa.empty() && !vessa.main;              // she is nearer than the Vessa
    const Text words = refusal_text(highest ? "limit_last" : sister ? "need_sister" : code, {"colony.err"},
                                    {{"n", ControlLogic::level_needed(at)}, {"cur", vessa.level}});
    const bool grows = code == "vessa_level" || (code == "limit_vessa" && !highest);
    return {words, grows || sister ? Destination{"ship", "vessa", vessa.id} : Destination()};
}


Text ColonyTexts::role_emoji(const Text& role) {
    static const Record emoji = {{"life", "dna"}, {"energy", "bolt"}, {"mining", "metal"}, {"gas_ice", "snow"}};
    return emoji.text(role, "planet");
}


Text ColonyTexts::amount(double value) {
    double whole = std::round(value);
    if (std::abs(value) < 1 && value != 0) return text::trimmed(value, 2);
    return std::abs(value - whole) < 0.05 || std::abs(value) >= PLAIN ? text::fixed(whole, 0) : text::fixed(value, 1);
}

Text ColonyTexts::change(double value) { return (value < 0 ? MINUS : "+") + amount(std::abs(value)); }


List ColonyTexts::gives(const Here& here, const Built& one) { return texts_of(effects_of(here.effect_of(one)), true, false); }

List ColonyTexts::needs(const Here& here, const Built& one) { return texts_of(effects_of(here.effect_of(one)), false, true); }

List ColonyTexts::effects(const Here& here, const Built& one) { return texts_of(effects_of(here.effect_of(one)), true, true); }

List ColonyTexts::growth(int64_t from, int64_t to) {
    List changes = List::of(fmt("%s %d → %d", tr("col.stat.area"), ColonyLogic::area_for(from), ColonyLogic::area_for(to)));
    if (ColonyLogic::slots_for(from) != ColonyLogic::slots_for(to))
        changes.append(fmt("%s %d → %d", tr("col.stat.slots"), ColonyLogic::slots_for(from), ColonyLogic::slots_for(to)));
    return changes;
}

// What it brings comes before what it needs.
List ColonyTexts::changes(const Here& here, const Built& one, int64_t to) {
    const std::vector<Effect> before = effects_of(here.effect_of(one));
    List gains, needs;
    for (const Effect& after : effects_of(here.effect_of({one.module, one.at, to, one.turned}))) {
        Effect old{after.label, 0, after.counts, after.is_need};
        for (const Effect& effect : before)
            if (effect.label == after.label) old = effect;
        if (std::abs(after.value - old.value) < 0.0001) continue;
        (after.is_need ? needs : gains).append(old.text() + " → " + (after.counts ? amount(after.value) : change(after.value)));
    }
    for (Text need : needs) gains.append(need);
    if (one.module == ColonyLogic::CC_ID)
        for (Text opened : growth(one.level, to)) gains.append(opened);
    return gains;
}

Text ColonyTexts::gives_line(const Here& here, const Built& one) {
    List parts = gives(here, one);
    if (parts.empty()) parts = needs(here, one);
    if (parts.empty()) return description(one.module);
    return parts.size() == 1 ? parts.at(0).text() : parts.at(0).text() + " · " + parts.at(1).text();
}

Text ColonyTexts::finished_label(const Here& here, const Built& one) {
    for (const Effect& effect : effects_of(here.effect_of(one)))
        if (!effect.is_need && effect.value > 0) return "+" + fmt_num(effect.value) + " " + effect.label;
    return building(one.module);
}

Text ColonyTexts::neighbours(const Text& id) {
    const List parts = helpers(id);
    return parts.empty() ? Text() : labelled(tr("colonyui.adjacency"), listed(parts));
}

List ColonyTexts::neighbourhood(const Text& id) {
    List helped, lines;
    for (const ColonyLogic::Building& kind : ColonyLogic::buildings())
        for (const auto& [other, percent] : kind.adjacency)
            if (other == id) helped.append(building(kind.id) + " " + fmt_percent(fmt("+%d", percent)));
    if (const List from = helpers(id); !from.empty()) lines.append(fill(tr("b156.info.adj_from"), {{"list", listed(from)}}));
    if (!helped.empty()) lines.append(fill(tr("b156.info.adj_to"), {{"list", listed(helped)}}));
    return lines;
}

List ColonyTexts::opens(Place colony, const Text& id) {
    using ColonyLogic::Need;
    List names, lines;
    for (const ColonyLogic::Building& kind : ColonyLogic::buildings())
        for (Need need : kind.needs)
            if (id == (need == Need::Settlement ? "colony_settlement" : need == Need::Life ? "life_dome" : ""))
                names.append(building(kind.id));
    if (!names.empty()) lines.append(fill(tr("b156.info.opens_list"), {{"list", listed(names)}}));

    const int64_t most = ColonyLogic::building(id).max_level, cap = std::min(most, ColonyLogic::cc_level(colony));
    if (cap < most) lines.append(fill(tr("b156.info.opens_level"), {{"n", cap + 1}}));
    return lines;
}


bool ColonyTexts::is_locked(const Text& code) { return code == "no_cell" || ColonyLogic::is_lock_code(code); }

bool ColonyTexts::is_final(const Text& code) { return FINAL_CODES.has(code); }

bool ColonyTexts::is_blocked(const Text& code) { return is_locked(code) || BLOCK_CODES.has(code); }

static const Destination CENTRE = {"colony", "building", ColonyLogic::CC_ID};

Refusal ColonyTexts::lock_reason(const Text& id, const Text& code) {
    const ColonyLogic::Building& building = ColonyLogic::building(id);
    if (code == "need_resource") return bracketed(refusal(code), tr("res." + building.needs_group));
    if (code == "core_level") return {fill(tr("col.lock.core_level"), {{"n", ColonyLogic::building_step(id)}}), CENTRE};
    if (code == "need_settlement") return {refusal(code), {"colony", "building", "colony_settlement"}};
    if (code == "need_life") return {refusal(code), {"colony", "building", "life_dome"}};
    if (code != "need_tech") return refusal(code);

    // Its own, or the next one that teaches how to dig.
    const Text missing = ColonyLogic::building_unlocked(id) ? ResearchLogic::legacy_next("resources") : building.tech;
    return {fill(tr("col.lock.need_tech"), {{"name", tech(missing)}}), {"research", "tech", missing}};
}

Refusal ColonyTexts::block_reason(Place colony, const Text& id, const Text& code) {
    if (code == "area" && ColonyLogic::cc_level(colony) < ColonyLogic::MAX_CC) return {tr("b156.lock.area"), CENTRE};
    if (code == "area" || code == "no_cell") return tr("b156.lock.full");
    if (code == "slots") return tr("b156.lock.slots");
    if (code == "unique") {
        const Place other = ColonyLogic::colony(colony).has(id) ? Place() : ColonyLogic::neighbour_with(colony, id);
        return other.empty() ? tr("b156.lock.limit") : fill(tr("b156.lock.system"), {{"name", ColonyLogic::get_colony(other).name()}});
    }
    return lock_reason(id, code);
}

Text ColonyTexts::upgrade_refusal(Place at, const Text& id, const Text& code) {
    const ColonyLogic::CoreNeeds needs = ColonyLogic::core_requirements(at);
    if (code == "core_need" && !needs.empty()) return fill(tr("col.err.core_need"), {{"need", needs.count}, {"lvl", needs.of_level}});
    if (code == "core_level") return tr("col.err.upgrade_core_level");
    if (code == "need_tech" && id == ColonyLogic::CC_ID && !needs.tech.empty())
        return fill(tr("col.lock.need_tech"), {{"name", tech(needs.tech)}});
    return refusal(code);
}

std::vector<Shortage> ColonyTexts::shortages(Place at, const Record& cost) {
    std::vector<Shortage> rows;
    std::optional<ColonyLogic::Stats> stats;
    for (Text id : Price::ids(cost)) {
        double lack = std::ceil(cost.real(id) - Sim::get_resource(id));
        if (lack <= 0) continue;
        if (!stats) stats = ColonyLogic::stats(at);
        rows.push_back({id, fill(tr("build.short.line"), {{"name", StorageLogic::name_of(id)}, {"n", fmt_num(lack)}}),
                        shortage_hint(*stats, id, lack)});
    }
    return rows;
}
