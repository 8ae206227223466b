#include "screens/colony/build/BuildConfirm.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/Pieces.h"
#include "platform/tree/Stage.h"
#include "rules/core/Clock.h"
#include "screens/colony/build/BuildHero.h"

using namespace Pieces;
using UiKit::Role;
using Ask = BuildRequest::Kind;

namespace {

constexpr int LAYER = 60;
constexpr float WIDEST = 460, WIDEST_LOW = 820, EDGE = 12, LOW = 660, LOW_ASPECT = 1.5f;

// The picture stands beside the words then.
bool is_low(Vec2 window) { return window.y < LOW && window.x > LOW_ASPECT * window.y; }

}


BuildConfirm::BuildConfirm() {
    number(LAYER);
    hide();
}

void BuildConfirm::show_request(const BuildRequest& request) {
    request_ = request;
    update();
    open();
}

Sheet::Room BuildConfirm::room(Vec2 window) const { return {is_low(window) ? WIDEST_LOW : UiKit::touchable(WIDEST), {EDGE, EDGE}}; }

void BuildConfirm::pressed_beside(const Event& event) {
    if (event.press(Mouse::Left) && !ReqLink::try_header_click(*this, event.window)) leave();
}


void BuildConfirm::fill() {
    hero_shown_ = body_shown_ = foot_shown_ = {};
    hero_ = &content->add<Column>();
    body_ = &content->add<Column>(8);
    if (!request_.id.empty()) update();
}

// Each part is made anew only when it says something else: a press and the place of the list outlive a delivery.
void BuildConfirm::update() {
    const BuildRequest& r = request_;
    const int kind = int(r.kind);
    List missing;
    for (const Shortage& lack : r.shortages) missing.append(lack.text + lack.hint);
    if (hero_shown_.anew(kind, r.id, r.level, r.badge, r.name)) add_hero();
    if (body_shown_.anew(kind, r.id, r.about, r.gives, r.changes, r.facts, r.cost, r.seconds, r.warning, missing)) {
        body_->free_children();
        fill_body();
    } else if (r.kind != Ask::Demolish && !r.cost.empty()) {
        body_->find<CostChips>()->show_cost(r.cost);   // beside what is in store now
    }
    if (foot_shown_.anew(kind, r.ok, r.can_turn, r.warning, r.shortages.empty())) {
        foot->free_children();
        fill_foot();
    }
    UiKit::set_cta(foot->find("ok"));                 // also when it is the one of last time
}

void BuildConfirm::add_hero() {
    side->free_children();
    hero_->free_children();
    const Colour accent = request_.kind == Ask::Demolish ? palette::MUTED : palette::CYAN;
    const BuildHero::Content shown = {request_.id, request_.badge, request_.name, request_.level, accent, request_.land};
    (is_low(stage().size()) ? *side : *hero_).add<BuildHero>(shown).expand_y();
}

void BuildConfirm::fill_body() {
    Node& column = *body_;
    if (!request_.about.empty()) line(column, request_.about, Role::Body, palette::WHITE.with_alpha(0.85f));
    const bool down = request_.kind == Ask::Demolish;
    const List& effects = request_.changes.empty() ? request_.gives : request_.changes;
    if (!effects.empty()) {
        heading(column, tr(!request_.changes.empty() ? "build.confirm.change" : down ? "build.confirm.loses" : "build.confirm.gives"));
        chips(column, effects);
    }
    if (!request_.cost.empty()) {
        heading(column, tr(down ? "build.confirm.refund" : "build.confirm.cost"));
        auto& cost = column.add<CostChips>(true);
        if (down) cost.show_refund(request_.cost);
        else cost.show_cost(request_.cost);
    }
    if (!request_.shortages.empty()) {
        line(column, request_.warning, Role::Body, palette::ORANGE);
        heading(column, tr("build.short.title"));
    }
    for (const Shortage& lack : request_.shortages) {
        StyleBox box;
        box.fill = palette::ORANGE.with_alpha(0.07f);
        box.border = palette::ORANGE.with_alpha(0.45f);
        auto& row = column.add<Panel>(box.all_borders(1).all_radii(8).all_margins(8));
        auto& lines = row.add<Column>(2);
        line(lines, lack.text + "  ›", Role::Body, palette::ORANGE);
        if (!lack.hint.empty()) line(lines, lack.hint, Role::Caption, palette::MUTED);
        ReqLink::bind_resource(row, lack.resource, request_.cost.real(lack.resource));
    }
    if (!request_.shortages.empty()) line(column, tr("rc.hint_tap"), Role::Caption, palette::MUTED);

    auto& facts = column.add<Flow>(6);
    if (request_.seconds >= 0) facts.add<Chip>(Clock::format_duration(request_.seconds), palette::WHITE, "clock");
    for (Text fact : request_.facts) facts.add<Chip>(fact, palette::MUTED);
    if (!down && request_.seconds >= 0) line(column, tr("build.explain.pay"), Role::Caption, palette::MUTED);
}

void BuildConfirm::fill_foot() {
    if (!request_.warning.empty() && request_.shortages.empty()) line(*foot, request_.warning, Role::Body, palette::ORANGE);
    auto& row = foot->add<Row>(8);
    const bool down = request_.kind == Ask::Demolish;
    button(row, tr("build.cancel"), {}, NeonButton::Ghost, palette::MUTED).expand_x().pressed.connect(this, [this] { leave(); });
    if (request_.can_turn) button(row, tr("build.rotate"), "orbit").pressed.connect(this, [this] { turn_pressed(); });

    const char* emoji = down ? "cross" : request_.kind == Ask::Upgrade ? "bolt" : "build";
    auto& ok = button(row, request_.ok, emoji, NeonButton::Primary, down ? palette::ORANGE : palette::NEON_BLUE);
    ok.name("ok").expand_x();
    ok.enabled(request_.warning.empty());
    ok.pressed.connect(this, [this] { confirmed(); });
}
