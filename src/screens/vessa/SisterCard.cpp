#include "screens/vessa/SisterCard.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Refusals.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/Menus.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/space/SpaceTexts.h"
#include "screens/vessa/NextLevel.h"
#include "screens/vessa/SisterTexts.h"
#include "screens/vessa/VessaHullArt.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

using VessaFleetLogic::State;
using VessaFleetLogic::Vessa;

namespace {

constexpr float HULL = 96, HULL_CLOSED = 64;

// A star where she could go.
struct Target {
    int64_t system = 0, worlds = 0;                    // of those that nobody has settled
    double light_years = 0;
    bool taken = false, far = false;                   // far: in another galaxy

    auto rank() const { return std::make_tuple(taken, worlds == 0, far, light_years); }
};

bool is_free(const Body& world, Place at) {
    return world.is_planet() && PlanetControl::control_class(at) != WorldClass::None && ColonyLogic::get_colony(at).empty();
}

// But the one below her. What was never scanned has no worlds to go to.
int64_t free_worlds(int64_t system, Place post) {
    if (!SystemLogic::is_scanned(system)) return 0;
    int64_t count = 0;
    Place at = {system, 0};
    for (Body world : SystemGen::ensure(system).bodies()) {
        count += at != post && is_free(world, at);
        ++at.body;
    }
    return count;
}

// Where there is something to settle, the nearest first, from where she is.
std::vector<Target> targets_for(const Vessa& vessa) {
    const SystemEntries systems = GalaxyGen::ensure();
    const int64_t here = GalaxyLogic::current_index(), from = vessa.home() < 0 ? here : vessa.home();
    std::vector<Target> targets;
    for (int64_t system = 0; system < int64_t(systems.size()); ++system)
        if (system == here || GalaxyLogic::knows(system))
            targets.push_back({system, free_worlds(system, vessa.post), GalaxyGen::distance_ly(systems.at(from), systems.at(system)),
                               VessaFleetLogic::system_taken(system, vessa.id),
                               GalaxyGen::galaxy_of_index(system) != GalaxyGen::galaxy_of_index(from)});
    std::stable_sort(targets.begin(), targets.end(), [](const Target& a, const Target& b) { return a.rank() < b.rank(); });
    return targets;
}

Text told(const Target& target) {
    const Text name = PirateLogic::system_name(target.system);
    if (target.taken) return joined({name, tr("vessa.ui.occupied")});
    const Text worlds = SystemLogic::is_scanned(target.system) ? fmt(tr("vessa.ui.free_worlds"), target.worlds) : tr("orb.err.scan");
    return joined({name, worlds, target.far ? GalaxyGen::galaxy_name(target.system) : fmt(tr("ui.galaxy.ly"), target.light_years)});
}

Choice& picker(Node& row) {
    auto& choice = row.add<Choice>().menu_style(UiKit::menu_style());
    StyleBox box;
    box.fill = GRAPHITE_2.with_alpha(0.9f);
    box.border = NEON_BLUE.with_alpha(0.5f);
    box.all_borders(1).all_radii(8).all_margins(10).margin[2] = Choice::ARROW;
    choice.colours(Button::State::Normal, box, WHITE).colours(Button::State::Hover, box, CYAN);
    choice.focus_box(UiKit::bevel_style({0, 0, 0, 0}, WHITE, 8, 2));
    choice.text_style(UiKit::text_style(Role::Body)).text_align(Align::Begin).wrap().min_height(UiKit::touchable(44)).expand_x();
    return choice;
}

}


SisterCard::SisterCard(const Text& vessa, bool open) : Fluent(10.0f, open ? 0.6f : 0.0f), vessa_(vessa), open_(open) {
    name(vessa).expand_x();
}

void SisterCard::build() {
    auto& column = add<Column>(8);
    add_head(column);
    if (open_) add_details(column);
    follow_work();
}

void SisterCard::add_head(Node& column) {
    const Vessa vessa = VessaFleetLogic::vessa(vessa_);
    const Text name = VessaFleetLogic::name_of(vessa);
    auto& head = column.add<HubKit::Pressable>().accessible(name);
    head.pressed.connect(this, [this] { pressed(); });
    auto& row = head.add<Row>(12);
    const float side = open_ ? HULL : HULL_CLOSED;
    const Texture hull = VessaHullArt::of(vessa);
    row.add<TextureRect>(hull).min_size(side, side).center_y().visible(bool(hull));
    auto& words = row.add<Column>(6).expand_x().center_y();
    UiKit::style_label(words.add<Label>(name).shorten(), open_ ? Role::H2 : Role::Title, open_ ? CYAN : WHITE);
    auto& chips = words.add<Flow>(6).pointer(Pointer::Ignore);
    chips.add<Chip>(fmt("%s %d", tr("ui.vessa.level"), vessa.level), NEON_BLUE);
    if (vessa.main) chips.add<Chip>(tr("vessa.ui.main"), CYAN, "crown");
    state_ = &chips.add<Chip>(SisterTexts::state(vessa), MUTED);
    if (vessa.state == State::Building || vessa.state == State::Moving) work_ = &words.add<NeonProgress>(NEON_BLUE).expand_x();
    if (const int64_t home = vessa.home(); home >= 0) {
        const int64_t used = ControlLogic::used(home);
        chips.add<Chip>(fmt("%d/%d", used, ControlLogic::limit_for_level(vessa.level)), used > 0 ? CYAN : MUTED, "planet");
    }
}

// What kind of system she holds, and how many more colonies she can lead there.
void SisterCard::add_home(Node& column, int64_t system) {
    auto& chips = column.add<Flow>(6);
    if (const Text type = VessaFleetLogic::sys_type(system); !type.empty()) chips.add<Chip>(tr("vessa.cond." + type), NEON_BLUE, "star");
    chips.add<Chip>(fmt(tr("vessa.v5.planets_left"), ControlLogic::remaining(system)), MUTED, "planet");
}

void SisterCard::add_details(Node& column) {
    const Vessa vessa = VessaFleetLogic::vessa(vessa_);
    line(column, tr("vessa.class." + VessaFleetLogic::type_def(vessa.type).rank), Role::Caption, MUTED);
    if (const int64_t home = vessa.home(); home >= 0) add_home(column, home);
    const double factor = vessa.level_mult();
    SisterTexts::add_bonuses(column, vessa.type, SisterTexts::place_of(vessa), factor);
    if (factor > 1) column.add<Flow>().add<Chip>(tr("vessa.ui.lvl5_note"), CYAN);
    next_ = &column.add<NextLevel>(vessa_);
    if (vessa.main) {
        const Text next = Clock::format_duration(VessaOrbit::next_deploy_seconds());
        line(column, fmt(tr("vessa.ui.main_note"), VessaOrbit::deploys_done(), next), Role::Caption, MUTED);
    } else if (vessa.state == State::Hangar || vessa.state == State::Orbit) {
        add_sending(column);
    }
}

void SisterCard::refresh() {
    if (next_) next_->refresh();
    if (send_) check_sending();
}

void SisterCard::follow_work() {
    if (state_) state_->value(SisterTexts::state(VessaFleetLogic::vessa(vessa_)));
    if (work_) work_->value(Clock::task_progress(Clock::task(VessaFleetLogic::vessa(vessa_).task)));
    if (next_) next_->follow_work();
}


// --- where she could go

void SisterCard::add_sending(Node& column) {
    heading(column, tr("vessa.ui.send_title"));
    auto& row = column.add<Row>(8);
    system_ = &picker(row);
    body_ = &picker(row);
    way_ = &line(column, {}, Role::Caption, MUTED);
    send_ = &button(column, tr("vessa.ui.send"), "rocket").name("Send " + vessa_);
    send_->pressed.connect(this, [this] { send(); });
    system_->chosen.connect(this, [this](int) { list_bodies(); });
    body_->chosen.connect(this, [this](int) { check_sending(); });

    const std::vector<Target> targets = targets_for(VessaFleetLogic::vessa(vessa_));
    std::vector<MenuItem> systems;
    for (const Target& target : targets) systems.push_back({told(target), target.system, {}, !target.taken});
    const bool any = !systems.empty() && systems.front().enabled;
    system_->items(std::move(systems)).index(any ? 0 : -1);
    list_bodies();
}

// What she leaves unfinished is worth a question.
void SisterCard::send() {
    auto go = [id = vessa_, to = goal()] { VessaFleetLogic::start_deploy(id, to); };
    const Text lost = SpaceTexts::lost_by_leaving(VessaFleetLogic::vessa(vessa_));
    if (lost.empty()) return go();
    NeonDialog::confirm(top(), {.title = PirateLogic::system_name(goal().system), .text = way_->text() + lost, .icon = "rocket",
                                .danger = true, .ok = tr("vessa.ui.send")}).confirmed.connect(go);
}

Place SisterCard::goal() const { return system_ ? Place{system_->value().whole(-1), body_->value().whole(-1)} : Place(); }

// What can't be reached any more is not chosen again.
void SisterCard::goal(Place goal) {
    if (!system_ || VessaFleetLogic::system_taken(goal.system, vessa_) || !system_->value(goal.system)) return;
    list_bodies();
    body_->value(goal.body);
    check_sending();
}

void SisterCard::list_bodies() {
    const int64_t system = system_->value().whole(-1);
    const Place post = VessaFleetLogic::vessa(vessa_).post;
    std::vector<MenuItem> bodies;
    int free = -1;                                     // the first where people can settle
    Place at = {system, -1};
    for (Body body : system < 0 ? Bodies() : SystemGen::ensure(system).bodies()) {
        ++at.body;
        if (PlanetControl::control_class(at) == WorldClass::None || at == post) continue;
        if (free < 0 && is_free(body, at)) free = int(bodies.size());
        bodies.push_back({VessaFleetLogic::is_familiar(vessa_, at) ? body.name() + " ★" : body.name(), at.body, {}, true});
    }
    const int first = bodies.empty() ? -1 : 0;
    body_->items(std::move(bodies)).index(std::max(first, free));
    check_sending();
}

void SisterCard::check_sending() {
    const Place to = goal();
    const Text code = to.system < 0 || to.body < 0 ? Text("no_body") : VessaFleetLogic::check_deploy(vessa_, to);
    send_->enabled(code.empty());
    way_->text(code.empty() ? labelled(tr("vessa.ui.time"), Clock::format_duration(VessaFleetLogic::deploy_seconds(vessa_, to)))
                            : refusal_text(code, {"vessa.deploy.err"}));
}
