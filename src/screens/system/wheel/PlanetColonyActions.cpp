// Colonies and surveys of one planet, for its command wheel.
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Clock.h"
#include "rules/economy/Price.h"
#include "rules/natives/NativesLogic.h"
#include "rules/system/SurveyLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/system/wheel/PlanetMenu.h"
#include "screens/system/wheel/SpecTexts.h"

using namespace palette;

void PlanetMenu::add_colony(Specs& list) {
    if (CaptureLogic::is_capturing(at_)) return add_landing(list);
    if (ColonyLogic::get_colony(at_).empty()) return add_founding(list);

    list.push_back({"base", "base", tr("ui.pmenu.open_colony"), tr("ui.pmenu.open_colony_hint"),
                    [key = at_.key()] { Navigator::go({"colony", "colony", key}); }});
    note_deposits();
}

void PlanetMenu::note_deposits() {
    List parts;
    for (const ColonyLogic::Deposit& deposit : ColonyLogic::ground(at_)) {
        const Text left = deposit.endless() ? Text("∞") : fmt_percent(std::round(100 * deposit.share()));
        parts.append(tr_or("res." + deposit.resource, tr("mat." + deposit.resource)) + " " + left);
    }
    if (!parts.empty()) notes_.append(fmt(tr("ui.ux3.deposits"), text::join(parts, " · ")));
}

void PlanetMenu::add_landing(Specs& list) {
    RadialSpec spec = {"base", "flag", fmt(tr("ui.capture.progress"), ""), tr("ui.capture.hint")};
    spec.live = fmt(tr("ui.capture.progress"), Clock::format_duration(CaptureLogic::remaining_seconds(at_)));
    show_work(spec, CaptureLogic::progress(at_));
    list.push_back(std::move(spec));
    list.push_back({"capture_cancel", "cross", tr("ui.capture.cancel"), {}, [this, at = at_] {
        ask({tr("ui.capture.cancel"), "flag", tr("ui.pm3.capture_cancel.warn"), tr("ui.pm3.capture_cancel.ok")},
            [at] { CaptureLogic::cancel(at); });
    }});
}

void PlanetMenu::add_founding(Specs& list) {
    if (!info_.is_moon()) notes_.append(ControlLogic::slots_text(at_.system));              // moons take no place

    bool military = CaptureLogic::is_hostile(at_);
    Text time = Clock::format_duration(CaptureLogic::capture_seconds(at_, military));
    if (CaptureLogic::stands_at_once(at_)) time = {};
    RadialSpec spec = {"base", "base", joined({tr("ui.pmenu.found"), time})};
    Text refusal = CaptureLogic::check_capture(at_);
    Text cost = Price::counted(CaptureLogic::capture_cost(military));
    Refusal why = ColonyTexts::founding_refusal(at_, refusal);
    if (VessaOrbit::is_deploying_at(at_) && refusal == "need_orbit") why.text = tr("ui.radial.err.deploying");
    allow(spec, refusal, fmt(tr("ui.pmenu.found_hint"), cost), with_price(why, cost));
    if (NativesLogic::is_free(at_)) spec.sub = spec.sub + " " + tr("ui.pmenu.free_planet");
    spec.action = [at = at_] { CaptureLogic::settle(at); };
    list.push_back(std::move(spec));
}


void PlanetMenu::add_deep_survey(Specs& list) {
    RadialSpec spec = {"deep", "telescope", tr("ui.pmenu.deep")};
    Text effect = fmt(tr("ui.pmenu.deep_effect"), SurveyLogic::deep_reward());
    if (SurveyLogic::is_deep_done(at_)) {
        spec.title = tr("ui.pmenu.deep_done");
        spec.sub = fmt(tr("ui.pmenu.deep_done_hint"), text::fixed(SurveyLogic::richness(at_), 2));
        spec.sub_color = LIME;
        spec.disabled = true;
    } else if (Clock::Task task = SurveyLogic::active_task(at_, SurveyLogic::DEEP_KIND); !task.empty()) {
        spec.sub = effect;
        show_running(spec, task, spec.title);
    } else {
        Text refusal = SurveyLogic::check_deep(at_);
        Text price = price_of(SurveyLogic::deep_cost(at_), SurveyLogic::deep_seconds(at_));
        allow(spec, refusal, joined({effect, price}), joined({refusal_text(refusal, {"ui.pmenu.serr"}), price}));
        spec.action = [at = at_] { SurveyLogic::start_deep(at); };
    }
    list.push_back(std::move(spec));
}

void PlanetMenu::add_bio_survey(Specs& list) {
    if (!SurveyLogic::has_life(at_)) return;

    int64_t level = SurveyLogic::bio_level(at_), most = SurveyLogic::max_bio_level();
    RadialSpec spec = {"bio", "dna", fmt(tr("ui.pmenu.bio"), level, most)};
    double natives = NativesLogic::bio_bonus(at_);
    Text bonus = natives > 0 ? fmt(tr("ui.pmenu.bio_bonus"), std::round(natives * 100)) : Text();
    if (level >= most) {
        spec.title = tr("ui.pmenu.bio_done");
        spec.sub = joined({fmt(tr("ui.pmenu.bio_max_hint"), std::round(SurveyLogic::science_of_complete() * 100)), bonus});
        spec.sub_color = LIME;
        spec.disabled = true;
    } else if (Clock::Task task = SurveyLogic::active_task(at_, SurveyLogic::BIO_KIND); !task.empty()) {
        spec.sub = bonus;
        show_running(spec, task, fmt(tr("ui.pmenu.bio"), level + 1, most));
    } else {
        Text refusal = SurveyLogic::check_bio(at_);
        const auto [science, points] = SurveyLogic::bio_reward(at_);
        Text effect = fmt(tr("ui.pmenu.bio_effect"), science, NativesLogic::amount_text(points));
        Text price = price_of(SurveyLogic::bio_cost(at_), SurveyLogic::bio_seconds(at_));
        allow(spec, refusal, joined({effect, bonus, price}), joined({refusal_text(refusal, {"ui.pmenu.serr"}), price}));
        spec.action = [at = at_] { SurveyLogic::start_bio(at); };
    }
    list.push_back(std::move(spec));
}
