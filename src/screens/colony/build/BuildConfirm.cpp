#include "screens/colony/build/BuildConfirm.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/Pieces.h"
#include "kit/widgets/Scrim.h"
#include "rules/core/Clock.h"
#include "screens/colony/build/BuildHero.h"

using namespace Pieces;
using UiKit::Role;
using Ask = BuildRequest::Kind;

namespace {

constexpr int LAYER = 60;
constexpr float WIDEST = 460, WIDEST_LOW = 820, NARROWEST = 240, GAP = 12, INSIDE = 14, BETWEEN = 12;
constexpr float LOW = 660, LOW_ASPECT = 1.5f, SIDE_SHARE = 0.8f;

}


BuildConfirm::BuildConfirm() : Fluent(LAYER) { hide(); }

void BuildConfirm::build() {
    keep_focus(true);
    auto& scrim = add<Scrim>(0.72f).cover();
    scrim_ = &scrim;
    scrim.pressed.connect(this, [this](Vec2 at) {
        if (!ReqLink::try_header_click(*this, at)) cancel();
    });
    auto& window = add<NeonPanel>(palette::NEON_BLUE).glow(1).white_tick(false).padding(20).floating(true);
    window_ = &window;
    auto& halves = window.add<Row>(BETWEEN);
    side_ = &halves.add<Column>().expand_x(SIDE_SHARE);
    auto& all = halves.add<Column>(10).expand_x();
    scroll_ = &all.add<Scroll>().expand();
    page_ = &scroll_->add<Column>(8);
    head_ = &page_->add<Column>();
    body_ = &page_->add<Column>(8);
    foot_ = &all.add<Column>(8);
    window.when(Notice::MinimumChanged).connect(this, [this] { later_once("fit", [this] { fit(); }); });
    if (open_) fill();
}

void BuildConfirm::show_request(const BuildRequest& request) {
    const bool was_open = std::exchange(open_, true);
    request_ = request;
    show();
    if (!body_) return;
    fill();
    if (was_open) return;
    fit();
    UiKit::fade(*scrim_, 0, 1);
    UiKit::pop_in(*window_);
}

void BuildConfirm::close() {
    if (!std::exchange(open_, false)) return;

    UiKit::fade(*scrim_, 1, 0, UiKit::D_EXIT);
    UiKit::pop_out(*window_, [this] { if (!open_) hide(); });
}

void BuildConfirm::cancel() {
    if (open_) cancelled();
}

bool BuildConfirm::input_last(const Event& event) {
    if (!open_ || !event.cancel()) return false;
    cancel();
    return true;
}

void BuildConfirm::notified(Notice notice) {
    if (notice == Notice::BackRequest) cancel();
}

void BuildConfirm::resized() { fit(); }

bool BuildConfirm::low() const { return height() > 0 && height() < LOW && width() > LOW_ASPECT * height(); }

void BuildConfirm::fit() {
    if (!window_ || !open_) return;
    if (side_->visible() != low()) fill();
    const float widest = low() ? WIDEST_LOW : UiKit::touchable(WIDEST);
    const float wide = std::min(widest, std::max(width() - 2 * GAP, NARROWEST)), most = std::max(height() - 2 * GAP, 160.0f);
    const float inside = low() ? (wide - 2 * INSIDE - BETWEEN) / (1 + SIDE_SHARE) : wide - 2 * INSIDE;
    const float wanted = page_->least_height(inside) + foot_->least_height(inside) + 10 + 2 * INSIDE;
    const float high = std::min(std::max(wanted, window_->least_height(wide)), most);
    window_->rect({std::round((width() - wide) / 2), std::round((height() - high) / 2), wide, high});
}


// Each part is made anew only when it says something else: a press and the place of the list outlive a delivery.
void BuildConfirm::fill() {
    const BuildRequest& r = request_;
    const int kind = int(r.kind);
    List missing;
    for (const Shortage& lack : r.shortages) missing.append(lack.text + lack.hint);
    side_->visible(low());
    if (head_shown_.anew(low(), kind, r.id, r.level, r.badge, r.name)) fill_head();
    if (body_shown_.anew(kind, r.id, r.about, r.gives, r.changes, r.facts, r.cost, r.seconds, r.warning, missing)) {
        body_->free_children();
        fill_body(*body_);
    } else if (r.kind != Ask::Demolish && !r.cost.empty()) {
        body_->find<CostChips>()->show_cost(r.cost);   // beside what is in store now
    }
    if (foot_shown_.anew(kind, r.ok, r.can_turn, r.warning, r.shortages.empty())) {
        foot_->free_children();
        fill_foot(*foot_);
    }
    UiKit::set_cta(foot_->find("ok"));                 // also when it is the one of last time
    later_once("fit", [this] { fit(); });
}

void BuildConfirm::fill_head() {
    side_->free_children();
    head_->free_children();
    const Colour accent = request_.kind == Ask::Demolish ? palette::MUTED : palette::CYAN;
    const BuildHero::Content content = {request_.id, request_.badge, request_.name, request_.level, accent, request_.land};
    if (low()) side_->add<BuildHero>(content).expand_y();
    else head_->add<BuildHero>(content);
}

void BuildConfirm::fill_body(Node& column) {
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

void BuildConfirm::fill_foot(Node& column) {
    if (!request_.warning.empty() && request_.shortages.empty()) line(column, request_.warning, Role::Body, palette::ORANGE);
    auto& row = column.add<Row>(8);
    const bool down = request_.kind == Ask::Demolish;
    button(row, tr("build.cancel"), {}, NeonButton::Ghost, palette::MUTED).expand_x().pressed.connect(this, [this] { cancel(); });
    if (request_.can_turn) button(row, tr("build.rotate"), "orbit").pressed.connect(this, [this] { turn_pressed(); });

    const char* emoji = down ? "cross" : request_.kind == Ask::Upgrade ? "bolt" : "build";
    auto& ok = button(row, request_.ok, emoji, NeonButton::Primary, down ? palette::ORANGE : palette::NEON_BLUE);
    ok.name("ok").expand_x();
    ok.enabled(request_.warning.empty());
    ok.pressed.connect(this, [this] { if (open_) confirmed(); });
}
