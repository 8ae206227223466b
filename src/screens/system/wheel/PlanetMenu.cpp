#include "screens/system/wheel/PlanetMenu.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "platform/tree/Stage.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/DevourerLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/planetary_ops/Sortie.h"
#include "rules/planetary_ops/Worlds.h"
#include "rules/system/OrbitalSurvey.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/planetary_ops/OperationOverlay.h"
#include "screens/planetary_ops/OperationTexts.h"
#include "screens/space/SpaceTexts.h"
#include "screens/system/cards/SurveyReport.h"
#include "screens/system/wheel/SpecTexts.h"

using namespace palette;

void PlanetMenu::target(Place at) {
    at_ = at;
}

PlanetMenu::Specs PlanetMenu::specs() {
    notes_ = List();
    terms_ = List();
    natives_ = false;
    if (!Sim::started() || at_.body < 0) return {};
    info_ = SystemGen::body(at_);
    if (info_.empty() || info_.devoured()) return {};

    Specs list;
    add_scout(list);
    add_devourer(list);
    bool belt = info_.is_belt();
    if (is_open_planet()) {
        add_full(list);
    } else if (!belt) {
        add_orbit(list);
        if (info_.scanned()) add_orbital_survey(list);
        if (has_ground()) add_colony(list);
    }
    if (info_.scanned() && !belt) add_surface(list);
    add_station(list);
    return list;
}

Text PlanetMenu::first_step() const {
    if (!is_open_planet() || !ColonyLogic::keys().empty() || !ColonyLogic::is_habitable(info_.id())) return {};
    return VessaOrbit::is_orbiting(at_) ? "base" : "orbit";
}

bool PlanetMenu::is_open_planet() const { return info_.is_planet() && info_.scanned(); }

// A moon on which people can live or do already.
bool PlanetMenu::has_ground() const {
    if (!info_.scanned()) return false;
    return !ColonyLogic::get_colony(at_).empty() || ColonyLogic::check_surface_found(at_, true) != "no_land";
}

void PlanetMenu::add_full(Specs& list) {
    add_orbit(list);
    add_orbital_survey(list);
    add_colony(list);
    add_deep_survey(list);
    add_bio_survey(list);
    const NativesLogic::Life natives = NativesLogic::kind(at_);
    if (natives == NativesLogic::Life::People) add_civilisation(list);
    if (natives == NativesLogic::Life::Ruins) add_ruins(list);
    if (NativesLogic::is_marauder()) notes_.append(fmt(tr("ui.pmenu.marauder"), NativesLogic::marauder()));
}


// Scouts and devourers.
void PlanetMenu::add_scout(Specs& list) {
    RadialSpec spec = {"scout", "rocket", tr("ui.radial.scout")};
    Text drones = fmt(tr("ui.radial.scouts"), ScoutLogic::free_count(), ScoutLogic::total());
    Text refusal = ScoutLogic::check_send(at_);
    Text flight_time = Clock::format_duration(ScoutLogic::flight_seconds(at_));
    allow(spec, refusal, joined({fmt(tr("ui.radial.scout_hint"), flight_time, ScoutLogic::report_cap()), drones}),
          joined({refusal_text(refusal, {"ui.radial.scout_err"}), drones}));
    if (const ScoutLogic::Flight flight = ScoutLogic::flight_to(at_); !flight.empty()) {
        const Text left = Clock::format_duration(ScoutLogic::leg_remaining(flight));
        spec.live = fmt(tr(flight.homeward ? "ui.radial.scout_back" : "ui.radial.scout_flying"), left);
        show_work(spec, ScoutLogic::leg_progress(flight));
    }
    spec.action = [at = at_] { ScoutLogic::send(at); };
    list.push_back(std::move(spec));
}

void PlanetMenu::add_devourer(Specs& list) {
    if (!info_.is_moon() || DevourerLogic::tier() <= 0) return;

    RadialSpec spec = {"devour", "blackhole", tr("devour.button")};
    Text refusal = DevourerLogic::check_devour(at_);
    List facts = DevourerLogic::info_lines(at_).copy();
    facts.append(Clock::format_duration(DevourerLogic::devour_seconds(SystemGen::moon_class(info_))));
    allow(spec, refusal, text::join(facts, " · "), refusal.empty() ? Text() : DevourerLogic::err_text(refusal));
    if (Clock::Task task = DevourerLogic::devour_task(at_); !task.empty()) {
        spec.live = SpaceTexts::progress("devour.running", task);
        show_work(spec, task);
    }
    spec.action = [at = at_] { DevourerLogic::devour(at); };
    list.push_back(std::move(spec));
}


// The mothership.
void PlanetMenu::add_orbit(Specs& list) {
    double takes = VessaOrbit::next_deploy_seconds(at_);
    Text deployment = fmt(tr("ui.radial.deploy_next"), Clock::format_duration(takes));
    RadialSpec spec = {"orbit", "travel", tr("ui.pmenu.orbit")};
    const Text left = Clock::format_duration(VessaOrbit::remaining_seconds());
    if (VessaOrbit::is_orbiting(at_)) {
        const bool herself = VessaFleetLogic::reaches(VessaOrbit::body_in(at_.system), at_);
        spec.title = herself ? tr("ui.pmenu.orbit_here") : VessaFleetLogic::name_of(VessaFleetLogic::vessa_for_system(at_.system));
        spec.sub = tr("ui.pmenu.orbit_here_hint");
        spec.disabled = true;
    } else if (VessaOrbit::is_deploying_at(at_)) {
        spec.title = fmt(tr("ui.radial.deploy_title"), VessaOrbit::now().number);
        spec.live = fmt(tr("ui.radial.deploying"), left);
        spec.sub = tr("ui.radial.deploying_hint");
        show_work(spec, VessaOrbit::progress());
    } else if (VessaOrbit::now().flies_to(at_)) {
        spec.live = fmt(tr("ui.radial.flight"), left);
        spec.sub = fmt(tr("ui.radial.orbit_hint"), left, deployment);
        show_work(spec, VessaOrbit::progress());
    } else {
        Text refusal = VessaOrbit::check_move(at_);
        Text flight = Clock::format_duration(VessaOrbit::move_seconds(at_));
        allow(spec, refusal, fmt(tr("ui.radial.orbit_hint"), flight, deployment),
              joined({refusal_text(refusal, {"ui.pmenu.orbit_err", "vessa.err"}), deployment}));
        if (refusal.empty() && takes >= VessaOrbit::DEPLOY_CONFIRM_SECONDS) spec.sub_color = ORANGE;
        spec.action = [this] { move_vessa(); };
    }
    list.push_back(std::move(spec));
}

// A deployment of a day or more is worth a question, and so is a landing that she leaves.
void PlanetMenu::move_vessa() {
    auto go = [at = at_] { VessaOrbit::start_move(at); };
    double takes = VessaOrbit::next_deploy_seconds(at_);
    const Text lost = SpaceTexts::lost_by_leaving();
    if ((takes < VessaOrbit::DEPLOY_CONFIRM_SECONDS && lost.empty()) || !VessaOrbit::check_move(at_).empty()) return go();

    int64_t number = VessaOrbit::next_deploy_number(at_);
    const Text later = Clock::format_duration(VessaOrbit::deploy_seconds(number + 1));
    const Text text = fmt(tr("ui.radial.deploy_warn.text"), number, Clock::format_duration(takes), later) + lost;
    ask({tr(lost.empty() ? "ui.radial.deploy_warn.title" : "ui.pmenu.orbit"), "satellite", text, tr("ui.radial.deploy_warn.ok")}, go);
}

void PlanetMenu::add_orbital_survey(Specs& list) {
    bool known = OrbitalSurvey::has_report(at_);
    int64_t level = OrbitalSurvey::current_level(), report = OrbitalSurvey::report_level(at_);
    RadialSpec spec = {"orbsurvey", "scan", known ? fmt(tr("ui.orbs.refine"), report, level) : fmt(tr("ui.orbs.start"), level)};
    Text refusal = OrbitalSurvey::check(at_);
    Clock::Task task = OrbitalSurvey::active_task(at_);
    if (known && task.empty() && refusal == "no_new") return add_report(list);

    Text price = price_of(OrbitalSurvey::cost(), OrbitalSurvey::seconds());
    allow(spec, refusal, joined({tr("ui.orbs.hint"), price}),
          joined({orbit_refusal(refusal, {"ui.orbs.err", "ui.pmenu.serr"}), price}));
    if (!task.empty()) {
        spec.live = fmt(tr("ui.orbs.running"), Clock::format_duration(Clock::task_remaining(task)));
        show_work(spec, task);
    }
    spec.action = [at = at_] { OrbitalSurvey::start(at); };
    list.push_back(std::move(spec));
    if (known) add_report(list);
}

void PlanetMenu::add_report(Specs& list) {
    RadialSpec spec = {"orbsurvey_view", "research", fmt(tr("ui.orbs.view"), OrbitalSurvey::report_level(at_), OrbitalSurvey::MAX_LEVEL)};
    if (OrbitalSurvey::can_refine(at_)) {
        spec.sub = fmt(tr("ui.orbs.refine_hint"), OrbitalSurvey::current_level());
        spec.sub_color = LIME;
    }
    spec.action = [this, at = at_] {
        if (host_) SurveyReport::open(*host_, at);
    };
    list.push_back(std::move(spec));
}


// What waits down there, and the way to it.
void PlanetMenu::add_surface(Specs& list) {
    const Landing::Dossier dossier = Worlds::describe(at_);
    if (dossier.empty()) return;

    const Sortie::Standing sortie = Sortie::standing(dossier.at);
    const bool over = dossier.won && !sortie.underway;
    const Text goal = joined({OperationTexts::map_title(dossier, sortie), over ? Text() : OperationTexts::goal_summary(dossier, sortie)});
    list.push_back({"surface_operation", "users", tr("surface.radial.battle"), goal + "\n" + OperationTexts::reward_summary(dossier),
                    [this, at = at_] {
                        if (host_) OperationOverlay::open(*host_, at);
                    }});
}


// Where the Vessa is still settling in, that is the reason, not her absence.
Text PlanetMenu::orbit_refusal(const Text& code, std::initializer_list<const char*> families) const {
    bool orbit = code == "need_orbit" || code == "no_orbit";
    if (orbit && VessaOrbit::is_deploying_at(at_)) return tr("ui.radial.err.deploying");
    return refusal_text(code, families);
}

void PlanetMenu::ask(const Question& question, std::function<void()> then) {
    if (!host_) return;
    if (question_) question_->free();

    const NeonDialog::Options options = {.title = question.title, .text = question.text, .icon = question.icon, .danger = question.grave,
                                         .accent = question.accent, .ok = question.ok, .cancel = tr("ui.cancel"),
                                         .hold = question.grave, .cost = question.cost, .art = question.art, .art_sprite = question.thing};
    question_ = &NeonDialog::confirm(host_->top(), options);
    question_->confirmed.connect(host_.get(), std::move(then));
}
