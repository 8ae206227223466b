#include "screens/colony/founding/FoundingView.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonEmoji.h"
#include "kit/widgets/NeonIcon.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/NeonToast.h"
#include "kit/widgets/Pieces.h"
#include "kit/widgets/TapWatch.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/body/BodyGlobe.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/founding/LandingSplash.h"
#include "screens/colony/founding/WorldPreview.h"
#include "screens/colony/plan/WorkLine.h"

using namespace Pieces;
using UiKit::Role;

namespace {

constexpr float NARROW = 640, GLOBE = 58;

using GalaxyLogic::current_index;

Text refusal_of(int64_t body) { return CaptureLogic::check_capture({current_index(), body}); }

void say_why(Label& line, int64_t body, const Text& refusal) {
    const Refusal why = ColonyTexts::founding_refusal({current_index(), body}, refusal);
    ReqLink::lead(line, why.text, why.way);
}

// One world of the list. A tap shows it in the preview.
class WorldCard : public Fluent<WorldCard, NeonPanel> {
public:
    explicit WorldCard(bool chosen) : Fluent(chosen ? palette::CYAN : palette::NEON_BLUE.with_alpha(0.5f)) {
        cut(8).glow(chosen ? 0.7f : 0.2f).white_tick(false).padding(14);
        pointer(Pointer::Stop).cursor(Cursor::Hand);
    }

    Signal<> tapped;

protected:
    bool input(const Event& event) override {
        if (tap_.tapped(event, area().has(event.at))) tapped();
        return TapWatch::hears(event);
    }

private:
    TapWatch tap_;
};

}


FoundingView::FoundingView(WorldPreview& preview) : Fluent(12), preview_(&preview) {}

void FoundingView::build() { refresh(); }

void FoundingView::refresh() {
    LandingSplash::read_ahead();                       // each time: other pictures may have taken its room since
    system_ = Sim::started() ? SystemGen::ensure(current_index()) : StarSystem();
    known_.clear();
    const Bodies bodies = system_.bodies();
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i)
        if (system_.scanned() || bodies.at(i).scanned()) known_.push_back(i);

    choose_world();
    if (cost_) cost_->show_cost(price());
    List refusals;
    for (int64_t body : known_) refusals.append(ColonyTexts::founding_refusal({current_index(), body}, refusal_of(body)).text);
    if (shown_.anew(Sim::events(), chosen_, refusals, word_of(VessaOrbit::now().phase), UiKit::is_flat_phone())) {
        free_children();
        fill();
    }
    UiKit::offer_cta(next_.get());
}

Node* FoundingView::next_world() const { return find(fmt("world %d", next_home()).view()); }

template <class Suits> int64_t FoundingView::first(Suits suits) const {
    auto found = std::find_if(known_.begin(), known_.end(), suits);
    return found == known_.end() ? -1 : *found;
}

// The player's own choice stays; else it is the next home, or the first world that only waits for the ship.
void FoundingView::choose_world() {
    chosen_ = first([this](int64_t body) { return Place{current_index(), body} == picked_; });
    if (chosen_ < 0) chosen_ = next_home();
    if (chosen_ < 0) chosen_ = first([](int64_t body) { return refusal_of(body) == "need_orbit"; });
    if (chosen_ < 0 && !known_.empty()) chosen_ = known_.front();
    preview_->show_world(current_index(), chosen_);
}

// Where the ship waits, else where she is going.
int64_t FoundingView::next_home() const {
    const int64_t here = first([](int64_t body) { return List::of("", "resources").has(refusal_of(body)); });
    return here >= 0 ? here : first([](int64_t body) { return VessaOrbit::now().flies_to({current_index(), body}); });
}

Record FoundingView::price() const {
    return CaptureLogic::capture_cost(chosen_ >= 0 && CaptureLogic::is_hostile({current_index(), chosen_}));
}

void FoundingView::choose(int64_t body) {
    picked_ = {current_index(), body};
    later_once("refresh", [this] { refresh(); });
}


void FoundingView::fill() {
    const int64_t unseen = int64_t(system_.bodies().size()) - int64_t(known_.size());
    auto& price = add<NeonPanel>(palette::NEON_BLUE).white_tick(false).padding(20);
    fill_price(price.add<Column>(8));
    if (unseen > 0 || known_.empty()) fill_scan(*this, unseen);
    if (!known_.empty()) fill_worlds(*this);
    if (UiKit::is_flat_phone()) price.index(-1);       // there is no room for it above what is to be pressed
}

void FoundingView::fill_price(Node& column) {
    line(column, tr("colonyv5.no_base"), Role::H1, palette::CYAN);
    line(column, tr("colonyv5.no_base_sub"), Role::Body, palette::WHITE.with_alpha(0.85f));
    heading(column, tr("colonyv5.landing"));
    cost_ = &column.add<CostChips>();
    cost_->show_cost(price());
}

void FoundingView::fill_scan(Node& column, int64_t unseen) {
    const bool any = !known_.empty();
    auto& panel = column.add<NeonPanel>(palette::CYAN).glow(0.4f).white_tick(false).padding(18);
    auto& row = panel.add<Row>(12);
    row.upright_below(480);
    row.add<NeonIcon>("scan", UiKit::touchable(40)).animated().center_y();
    auto& about = row.add<Column>(4).expand_x();
    line(about, any ? ::fill(tr("colonyv5.unknown_n"), {{"n", unseen}}) : tr("colonyv5.scan_first"), Role::Title);
    line(about, tr("colonyv5.scan_hint"), Role::Body, palette::MUTED);
    auto& go = button(row, tr("colonyv5.go_system"), "orbit", any ? NeonButton::Ghost : NeonButton::Primary, palette::NEON_BLUE);
    go.name("to the system").center_y();
    go.pressed.connect(this, [] { Navigator::go({"system", "scan", fmt("%d", current_index())}); });
    if (!any) next_ = &go;
}

// The same reason everywhere is told once, unless each world has its own way out of it.
void FoundingView::fill_worlds(Node& column) {
    const Text first = refusal_of(known_.front());
    bool common = known_.size() > 1 && !first.empty() && first != "need_orbit";
    for (int64_t body : known_) common = common && refusal_of(body) == first;
    if (common) say_why(line(column, {}, Role::Body, palette::MUTED), known_.front(), first);
    heading(column, tr("colonyui.bodies") + " — " + system_.name());
    for (int64_t body : known_) add_world(column, body, refusal_of(body), !common);
}

void FoundingView::add_world(Node& column, int64_t index, const Text& refusal, bool says_why) {
    auto& panel = column.add<WorldCard>(index == chosen_).name(fmt("world %d", index));
    panel.tapped.connect(this, [this, index] { choose(index); });

    auto& row = panel.add<Row>(12);
    row.upright_below(NARROW);
    auto& head = row.add<Row>(12).expand_x();
    auto& globe = head.add<BodyGlobe>().min_size(UiKit::touchable(GLOBE), UiKit::touchable(GLOBE)).align_y(Align::Begin);
    globe.show_world(system_.bodies(), index, SystemGen::display_star(system_, current_index()));
    globe.steps(false);                                // only the one in the preview turns
    auto& about = head.add<Column>(5).expand_x();
    add_facts(about, system_.bodies().at(index));
    if (says_why && !refusal.empty()) add_obstacle(about, index, refusal);
    if (refusal.empty()) add_button(row, index);
}

void FoundingView::add_facts(Node& column, const Body& body) {
    const Text id = body.id(), role = ColonyLogic::role(id);
    line(column, body.name(), Role::Title);
    auto& chips = column.add<Flow>(6);
    const Text good_for = tr("colony.role." + role) + " · " + labelled(tr("colonyui.hab"), fmt("%d/5", Data::get_entry(id).habitability()));
    chips.add<Chip>(Data::display_name(id), palette::MUTED, ColonyTexts::role_emoji(role)).tooltip(good_for);
    const List groups = ColonyLogic::body_groups(id);
    for (Text group : groups) chips.add<Chip>(tr("res." + group), palette::CYAN, NeonEmoji::has(group) ? group : Text());
    if (groups.empty()) chips.add<Chip>(tr("colonyui.no_resources"), palette::MUTED);
}

// The first world that is ready is the one thing to do next.
void FoundingView::add_button(Node& row, int64_t index) {
    const bool next = next_home() == index;
    auto& settle = button(row, tr("colonyv5.found_short"), "base", next ? NeonButton::Primary : NeonButton::Ghost, palette::NEON_BLUE);
    settle.name(fmt("found %d", index)).center_y();
    settle.pressed.connect(this, [this, index] { found(index); });
    if (next) next_ = &settle;
}

// Where the ship is missing, the way to send her; while she is coming, how long that takes.
void FoundingView::add_obstacle(Node& column, int64_t index, const Text& refusal) {
    if (VessaOrbit::now().flies_to({current_index(), index})) {
        const char* words = VessaOrbit::now().phase == VessaOrbit::Phase::Flight ? "ui.radial.flight" : "ui.radial.deploying";
        column.add<WorkLine>(VessaOrbit::now().task, words);
        return;
    }
    if (refusal == "capturing") {
        column.add<WorkLine>(CaptureLogic::task_at({current_index(), index}), "ui.capture.progress");
        return;
    }
    if (refusal != "need_orbit") return say_why(line(column, {}, Role::Caption, palette::MUTED), index, refusal);
    condition(column, ColonyTexts::refusal(refusal), false, {"system", "orbit", Place{current_index(), index}.key()}, Navigator::go);
}

void FoundingView::found(int64_t body) {
    const Text code = refusal_of(body);
    if (!CaptureLogic::settle({current_index(), body})) {
        NeonToast::toast(*this, ColonyTexts::refusal(code.empty() ? Text("resources") : code), palette::RED);
        return;
    }
    if (CaptureLogic::is_capturing({current_index(), body})) return refresh();

    const Place at = {current_index(), body};
    NeonToast::toast(*this, ::fill(tr("colonyui.founded"), {{"name", ColonyLogic::colony(at).name}}), palette::LIME);
    founded(at);
}
