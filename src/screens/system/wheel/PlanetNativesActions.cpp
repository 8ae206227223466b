// Those who live on a planet, or did, and how to get on with them, for its command wheel.
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "rules/core/Clock.h"
#include "rules/economy/Price.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/system/SurveyLogic.h"
#include "screens/system/wheel/PlanetMenu.h"
#include "screens/system/wheel/SpecTexts.h"

#include <map>

using namespace palette;
using NativesLogic::Policy;
using NativesLogic::Relation;

namespace {

Colour policy_colour(const Text& name) {
    static const std::map<Text, Colour> COLOURS = {{"red", RED}, {"orange", ORANGE}, {"lilac", LILAC}, {"lime", LIME}, {"cosmic", COSMIC}};
    const auto found = COLOURS.find(name);
    return found == COLOURS.end() ? CYAN : found->second;
}

bool is_over(Relation now) { return now == Relation::Destroyed || now == Relation::Emptied || now == Relation::Assimilated; }

// With the research that an alliance still lacks.
Refusal refused(Policy policy, const Text& code) {
    const Text words = refusal_text(code, {"ui.pmenu.perr"});
    const Record levels = NativesLogic::policy_def(policy).record("research");
    const Text lacks = code == "need_research" ? ResearchLogic::missing_level(levels) : Text();
    if (lacks.empty()) return words;
    return {joined({words, ResearchLogic::level_needed(lacks, levels.whole(lacks))}), ResearchLogic::way_to_level(lacks)};
}

int64_t percent(double share) { return int64_t(std::round(share * 100)); }

}

void PlanetMenu::add_civilisation(Specs& list) {
    const Relation status = NativesLogic::status(at_), shown = NativesLogic::lasting_status(at_);
    if (SurveyLogic::natives_revealed(at_)) {
        const NativesLogic::Archetype who = NativesLogic::archetype(at_);
        natives_ = true;
        notes_.append(fmt(tr("ui.natives.civ"), tr(who.name_key)));
        terms_.append(fmt(tr("ui.natives.civ_info"), who.strength, tr("dir." + who.focus), tr("ui.natives.temper." + who.temperament)));
    } else {
        notes_.append(tr("ui.pmenu.civ_unknown"));
    }
    terms_.append(fmt(tr("ui.pmenu.status"), tr("ui.pmenu.st." + word_of(shown))));
    if (is_over(status)) return;

    add_uprising(list);
    for (Policy policy : NativesLogic::policies()) add_policy(list, policy);
    if (status == Relation::Alliance) add_pact(list);
}

void PlanetMenu::add_uprising(Specs& list) {
    if (!NativesLogic::uprising_active(at_)) return;

    terms_.append(fmt(tr("ui.pmenu.uprising"), Clock::format_duration(NativesLogic::uprising_remaining(at_))));
    RadialSpec spec = {.id = "suppress", .emoji = "fist", .title = tr("ui.pmenu.suppress"), .harms = true};
    Text refusal = NativesLogic::check_suppress(at_), cost = Price::counted(NativesLogic::suppress_cost());
    allow(spec, refusal, cost, joined({cost, refusal_text(refusal, {"ui.pmenu.perr"})}));
    spec.action = [at = at_] { NativesLogic::suppress(at); };
    list.push_back(std::move(spec));
}


// What it takes and what it brings.
void PlanetMenu::add_policy(Specs& list, Policy policy) {
    if (NativesLogic::status(at_) == NativesLogic::result_of(policy)) return;

    const Text id = word_of(policy), name = tr("ui.pmenu.p." + id);
    RadialSpec spec = {.id = "p_" + id, .emoji = NativesLogic::policy_def(policy).emoji(), .title = name,
                       .harms = policy == Policy::Xenocide};
    Clock::Task task = NativesLogic::active_task(at_);
    if (NativesLogic::pending_policy(at_) == policy && !task.empty()) {
        spec.sub = policy_effect(policy);
        show_running(spec, task, name);
        return list.push_back(std::move(spec));
    }
    Text refusal = NativesLogic::check_policy(at_, policy);
    if (refusal == "done") return;

    Text fleet = !NativesLogic::is_violent(policy) ? Text()
               : fmt(tr("ui.pmenu.fleet"), NativesLogic::fleet_power(), NativesLogic::power_needed(at_, policy));
    Text price = joined({price_of(NativesLogic::policy_cost(policy), NativesLogic::policy_seconds(at_, policy)), fleet});
    allow(spec, refusal, joined({policy_effect(policy), price}), with_price(refused(policy, refusal), price));
    spec.action = [this, policy] { start_policy(policy); };
    list.push_back(std::move(spec));
}

Text PlanetMenu::policy_effect(Policy policy) const {
    const NativesLogic::PolicyRule rule = NativesLogic::policy_def(policy);
    const Record income = NativesLogic::policy_income(at_, policy);
    const int64_t bad_name = NativesLogic::policy_reputation(at_, policy);
    const Text hint = tr("ui.pmenu.p." + word_of(policy) + ".hint"), yield = text::trimmed(rule.yield(), 2);
    const Text resource = NativesLogic::income_resource(at_);
    auto amount = [&](const Text& id) { return NativesLogic::amount_text(income.real(id)); };
    switch (policy) {
        case Policy::Collaboration: return fmt(hint, amount(resource), tr("res." + resource), yield);
        case Policy::Protectorate: return fmt(hint, amount("science"), NativesLogic::amount_text(-income.real("energy")));
        case Policy::Alliance:
            return fmt(hint, amount("science"), yield, rule.ally_power() * double(NativesLogic::archetype(at_).strength));
        case Policy::Assimilation: return fmt(hint, yield, rule.pop_cap_bonus());
        case Policy::Annexation: return fmt(hint, yield, bad_name);
        case Policy::Xenocide: return fmt(hint, percent(NativesLogic::destroy_chance()), bad_name);
    }
    return {};
}

// What can't be undone is asked about first.
void PlanetMenu::start_policy(Policy policy) {
    auto start = [at = at_, policy] { NativesLogic::start_policy(at, policy); };
    if (!NativesLogic::is_violent(policy)) return (void)start();

    const NativesLogic::PolicyRule rule = NativesLogic::policy_def(policy);
    const int64_t bad_name = NativesLogic::policy_reputation(at_, policy);
    const Text id = word_of(policy), name = tr("ui.pmenu.p." + id), question = tr("ui.pm3." + id + ".warn");
    const Text warning = policy == Policy::Xenocide ? fmt(question, percent(NativesLogic::destroy_chance()), bad_name)
                         : fmt(question, percent(NativesLogic::uprising_chance(at_)), int64_t(std::round(rule.uprising_period() / 3600)),
                               bad_name);
    ask({name, rule.emoji(), warning + "\n\n[color=#9aa3b2]" + policy_effect(policy) + "[/color]", name,
         policy_colour(rule.accent()), NativesLogic::policy_cost(policy)}, start);
}

void PlanetMenu::add_pact(Specs& list) {
    int64_t bad_name = NativesLogic::break_reputation();
    RadialSpec spec = {"break_pact", "cross", tr("ui.pmenu.break_pact"), fmt(tr("ui.pmenu.break_pact_hint"), bad_name)};
    spec.disabled = !NativesLogic::check_break(at_).empty();
    spec.action = [this, bad_name, at = at_] {
        ask({tr("ui.pmenu.break_pact"), "cross", fmt(tr("ui.pm3.break_pact.warn"), bad_name), tr("ui.pmenu.break_pact"), MAGENTA},
            [at] { NativesLogic::break_pact(at); });
    };
    list.push_back(std::move(spec));
}


void PlanetMenu::add_ruins(Specs& list) {
    notes_.append(tr("ui.natives.ruins"));
    RadialSpec spec = {"ruins", "research", tr("ui.pmenu.ruins")};
    const Relation status = NativesLogic::status(at_);
    Clock::Task task = NativesLogic::active_task(at_);
    if (status == Relation::Studied) {
        spec.title = tr("ui.pmenu.ruins_done");
        spec.sub = tr("ui.natives.res_studied");
        spec.sub_color = LIME;
        spec.disabled = true;
    } else if (status == Relation::Studying && !task.empty()) {
        show_running(spec, task, spec.title);
    } else {
        const auto [science, knowledge, discount] = NativesLogic::finds(at_);
        Text effect = fmt(tr("res.ruins_hint"), science, knowledge, percent(discount));
        Text refusal = NativesLogic::check_study(at_);
        Text price = price_of(NativesLogic::study_cost(), NativesLogic::study_seconds(at_));
        allow(spec, refusal, joined({effect, price}), joined({refusal_text(refusal, {"ui.pmenu.perr"}), price}));
        spec.action = [at = at_] { NativesLogic::start_study(at); };
    }
    list.push_back(std::move(spec));
}
