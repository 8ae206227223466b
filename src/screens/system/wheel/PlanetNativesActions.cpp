// Those who live on a planet, or did, and how to get on with them, for its command wheel.
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "kit/widgets/NeonEmoji.h"
#include "rules/core/Clock.h"
#include "rules/natives/NativesLogic.h"
#include "rules/system/SurveyLogic.h"
#include "screens/system/wheel/PlanetMenu.h"
#include "screens/system/wheel/SpecTexts.h"

#include <map>

using namespace palette;

namespace {

Colour status_colour(const Text& status) {
    static const std::map<Text, Colour> COLOURS = {
        {"alliance", LIME}, {"collaboration", LIME}, {"protectorate", LIME}, {"assimilated", LIME},
        {"annexed", ORANGE}, {"destroyed", RED}, {"emptied", RED}};
    auto found = COLOURS.find(status);
    return found == COLOURS.end() ? MUTED : found->second;
}

Colour policy_colour(const Text& name) {
    static const std::map<Text, Colour> COLOURS = {{"red", RED}, {"orange", ORANGE}, {"lilac", LILAC}, {"lime", LIME}, {"cosmic", COSMIC}};
    auto found = COLOURS.find(name);
    return found == COLOURS.end() ? CYAN : found->second;
}

bool is_over(const Text& status) { return status == "destroyed" || status == "emptied" || status == "assimilated"; }

int64_t percent(double share) { return int64_t(std::round(share * 100)); }

}

void PlanetMenu::add_civilisation(Specs& list) {
    Text status = NativesLogic::status(key_);
    if (SurveyLogic::natives_revealed(at_)) {
        Record who = NativesLogic::archetype(at_);
        RadialSpec face = spec_of("civ_face", {}, WHITE, {});
        face.kind = "portrait";
        list.push_back(std::move(face));
        list.push_back(label_of("civ_name", fmt(tr("ui.natives.civ"), tr(who.text("name"))), WHITE));
        list.push_back(label_of("civ_info", fmt(tr("ui.natives.civ_info"), NativesLogic::strength(at_), tr("dir." + who.text("focus")),
                                                tr("ui.natives.temper." + who.text("temperament", "cautious"))), MUTED));
    } else {
        list.push_back(label_of("civ_name", tr("ui.pmenu.civ_unknown"), WHITE));
    }
    Text shown = status == "policy_pending" ? NativesLogic::get_entry(key_).text("prev", "untouched") : status;
    list.push_back(label_of("civ_status", fmt(tr("ui.pmenu.status"), tr("ui.pmenu.st." + shown)), status_colour(shown)));
    if (is_over(status)) return;

    add_uprising(list);
    for (Text policy : NativesLogic::policies()) add_policy(list, policy);
    if (status == "alliance") add_pact(list);
}

void PlanetMenu::add_uprising(Specs& list) {
    if (!NativesLogic::uprising_active(key_)) return;

    Text left = Clock::format_duration(NativesLogic::uprising_remaining(key_));
    list.push_back(label_of("uprising", fmt(tr("ui.pmenu.uprising"), left), RED));
    RadialSpec spec = spec_of("suppress", "fist", RED, tr("ui.pmenu.suppress"));
    Text refusal = NativesLogic::check_suppress(key_), cost = NativesLogic::cost_text(NativesLogic::suppress_cost());
    allow(spec, refusal, cost, joined({cost, refusal_text(refusal, {"ui.pmenu.perr"})}));
    spec.action = [key = key_] { NativesLogic::suppress(key); };
    list.push_back(std::move(spec));
}


// What it takes and what it brings.
void PlanetMenu::add_policy(Specs& list, const Text& policy) {
    Text status = NativesLogic::status(key_);
    if (status == policy || (policy == "annexation" && status == "annexed")) return;

    Record def = NativesLogic::policy_def(policy);
    Text name = tr("ui.pmenu.p." + policy);
    RadialSpec spec = spec_of("p_" + policy, def.text("emoji"), policy_colour(def.text("accent")), name);
    Record task = NativesLogic::active_task(key_);
    if (NativesLogic::pending_policy(key_) == policy && !task.empty()) {
        double left = Clock::task_remaining(task);
        spec.live = fmt(tr("ui.pmenu.running"), name, Clock::format_duration(left));
        spec.sub = policy_effect(policy);
        show_work(spec, Clock::task_progress(task), left);
        return list.push_back(std::move(spec));
    }
    Text refusal = NativesLogic::check_policy(at_, policy);
    if (refusal == "done") return;

    Text fleet = !NativesLogic::is_violent(policy) ? Text()
               : fmt(tr("ui.pmenu.fleet"), NativesLogic::fleet_power(), NativesLogic::power_needed(at_, policy));
    Text price = joined({price_of(NativesLogic::policy_cost(policy), NativesLogic::policy_seconds(at_, policy)), fleet});
    allow(spec, refusal, joined({policy_effect(policy), price}), joined({refusal_text(refusal, {"ui.pmenu.perr"}), price}));
    spec.action = [this, policy] { start_policy(policy); };
    list.push_back(std::move(spec));
}

Text PlanetMenu::policy_effect(const Text& policy) const {
    Record def = NativesLogic::policy_def(policy), income = NativesLogic::policy_income(at_, policy);
    int64_t bad_name = NativesLogic::policy_reputation(at_, policy);
    Text hint = tr("ui.pmenu.p." + policy + ".hint");
    auto amount = [&](const Text& id) { return NativesLogic::amount_text(income.real(id)); };
    auto yield = [&](double usual) { return text::trimmed(def.real("yield", usual), 2); };
    if (policy == "xenocide") return fmt(hint, percent(NativesLogic::destroy_chance()), bad_name);
    if (policy == "annexation") return fmt(hint, yield(1.5), bad_name);
    if (policy == "assimilation") return fmt(hint, yield(1.25), def.whole("pop_cap_bonus"));
    if (policy == "protectorate") return fmt(hint, amount("science"), NativesLogic::amount_text(-income.real("energy")));
    if (policy == "alliance")
        return fmt(hint, amount("science"), yield(1.2), def.real("ally_power_per_strength", 10) * double(NativesLogic::strength(at_)));
    if (policy != "collaboration") return {};
    Text resource = NativesLogic::income_resource(at_);
    return fmt(hint, amount(resource), tr("res." + resource), yield(1.1));
}

// What can't be undone is asked about first.
void PlanetMenu::start_policy(const Text& policy) {
    auto start = [at = at_, policy] { NativesLogic::start_policy(at, policy); };
    int64_t bad_name = NativesLogic::policy_reputation(at_, policy);
    Text warning = tr("ui.pm3." + policy + ".warn");
    Record def = NativesLogic::policy_def(policy);
    if (policy == "xenocide") {
        warning = fmt(warning, percent(NativesLogic::destroy_chance()), bad_name);
    } else if (policy == "annexation") {
        double period = def.record("uprising").real("period_seconds", 21600);
        warning = fmt(warning, percent(NativesLogic::uprising_chance(key_)), int64_t(std::round(period / 3600)), bad_name);
    } else {
        return start();
    }
    Text icon = NeonEmoji::has(def.text("emoji")) ? def.text("emoji") : Text("warning"), name = tr("ui.pmenu.p." + policy);
    ask({name, icon, warning + "\n\n[color=#9aa3b2]" + policy_effect(policy) + "[/color]", name, policy_colour(def.text("accent")),
         NativesLogic::policy_cost(policy)}, start);
}

void PlanetMenu::add_pact(Specs& list) {
    RadialSpec spec = spec_of("break_pact", "cross", MAGENTA, tr("ui.pmenu.break_pact"));
    int64_t bad_name = NativesLogic::data().whole("break_pact_reputation", 2);
    spec.sub = fmt(tr("ui.pmenu.break_pact_hint"), bad_name);
    spec.disabled = !NativesLogic::check_break(at_).empty();
    spec.action = [this, bad_name, at = at_] {
        ask({tr("ui.pmenu.break_pact"), "cross", fmt(tr("ui.pm3.break_pact.warn"), bad_name), tr("ui.pmenu.break_pact"), MAGENTA},
            [at] { NativesLogic::break_pact(at); });
    };
    list.push_back(std::move(spec));
}


void PlanetMenu::add_ruins(Specs& list) {
    list.push_back(label_of("ruins_l", tr("ui.natives.ruins"), LILAC));
    RadialSpec spec = spec_of("ruins", "research", LILAC, tr("ui.pmenu.ruins"));
    Text status = NativesLogic::status(key_);
    Record task = NativesLogic::active_task(key_);
    if (status == "studied") {
        spec.title = tr("ui.pmenu.ruins_done");
        spec.sub = tr("ui.natives.res_studied");
        spec.sub_color = LIME;
        spec.disabled = true;
    } else if (status == "studying" && !task.empty()) {
        double left = Clock::task_remaining(task);
        spec.live = fmt(tr("ui.pmenu.running"), spec.title, Clock::format_duration(left));
        show_work(spec, Clock::task_progress(task), left);
    } else {
        Record ruins = NativesLogic::data().record("ruins");
        Text effect = fmt(tr("res.ruins_hint"), ruins.whole("science"), ruins.whole("ancient_knowledge"),
                          percent(ruins.real("discount_per", 0.05)));
        Text refusal = NativesLogic::check_study(at_);
        Text price = price_of(NativesLogic::study_cost(), NativesLogic::study_seconds(at_));
        allow(spec, refusal, joined({effect, price}), joined({refusal_text(refusal, {"ui.pmenu.perr"}), price}));
        spec.action = [at = at_] { NativesLogic::start_study(at); };
    }
    list.push_back(std::move(spec));
}
