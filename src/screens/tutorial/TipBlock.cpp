#include "screens/tutorial/TipBlock.h"

#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/widgets/NeonToast.h"
#include "platform/tree/Stage.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/missions/MissionAim.h"
#include "screens/hub/HubScreen.h"

#include <algorithm>

namespace {

constexpr double MOVE = 0.2;
constexpr float LEAST_WIDTH = 80;
constexpr float LOW_WINDOW = 700;                      // its smaller side; there an open strip would leave too little of the screen
constexpr float GAP = 6;                               // above it; there is none while it is hidden

float strip_height() { return UiKit::on_phone(40, 24); }

std::pair<int, float> arrangement() {
    return {UiKit::is_phone() ? 2 : UiKit::is_flat_phone() ? 1 : 0, UiKit::font_size(UiKit::Role::Body)};
}

}

// All of it folded into one line.
class TipBlock::Bar : public Fluent<Bar, HubKit::DrawnButton> {
public:
    void show_pages(const TipPages& pages) {
        bool mission = pages.has_mission();
        int unread = pages.unread();
        label_ = mission ? TipPanel::step_title() : fmt("%s  ·  %d", capitals(tr("tips.ui.strip")), unread > 0 ? unread : pages.count());
        tooltip(tr("tips.ui.strip_open")).accessible(label_);
        redraw();
    }

protected:
    void draw(Canvas& canvas) override {
        float radius = height() / 2, size = UiKit::font_size(UiKit::Role::Caption);
        const Colour fill = palette::GRAPHITE_2.mix(palette::NEON_BLUE, hovered() ? 0.2f : 0.05f).with_alpha(0.86f);
        canvas.box(UiKit::bevel_style(fill, hovered() ? palette::NEON_BLUE : palette::LINE), area());

        Vec2 mark = {radius + 2, radius};
        canvas.circle(mark, 0.32f * height(), palette::CYAN, 1.3f);
        float baseline = radius + (UiKit::FONT_DISPLAY.ascent(size) - UiKit::FONT_DISPLAY.descent(size)) / 2;
        canvas.text(UiKit::FONT_DISPLAY, {mark.x - radius, baseline}, "?", size, palette::CYAN, Align::Center, 2 * radius);
        float x = 2 * radius + 8;
        const float room = width() - x - 2 * radius, needed = UiKit::FONT_DISPLAY.width(label_, size);
        if (needed > room) size = std::max(size * room / needed - 0.1f, 0.7f * size);
        canvas.text(UiKit::FONT_DISPLAY, {x, baseline}, label_, size, palette::WHITE.with_alpha(0.9f), Align::Begin, room);
        HubKit::chevron(canvas, {width() - radius - 2, radius}, 0.18f * height(), true, palette::CYAN, 1.5f);
    }

private:
    Text label_;
};


TipBlock::TipBlock() { name("TipBlock").pointer(Pointer::Pass); }

void TipBlock::build() {
    collapsed_ = as_left();
    make_panel();
    bar_ = &add<Bar>().hide();
    bar_->pressed.connect(this, [this] { set_collapsed(false); });

    Sim::state_changed.connect(this, [this](const Text& section) {
        if (!(section == "tips")) return;
        if (!low_) collapsed_ = as_left();
        refresh();
    });
    MissionLogic::step_changed.connect(this, [this] { refresh(); });
    refresh();
    follow_window();
}

// Anew when a phone is turned or folded, or another language is chosen: its sizes and captions are those of its making.
void TipBlock::make_panel() {
    move_.finish();
    if (panel_) panel_->free();
    panel_ = &add<TipPanel>().visible(shown_ == Full);
    arrangement_ = arrangement();
    panel_->turned.connect(this, [this](int by) { turn(by); });
    panel_->acted.connect(this, [this] { act(); });
    panel_->hidden_by_player.connect(this, [this] { set_collapsed(true); });
    panel_->resized_by_player.connect(this, [this] { update(true); });
}

void TipBlock::resized() { later_once("fit", [this] { update(true); }); }

void TipBlock::translated() {
    make_panel();
    update(true);
}

void TipBlock::notified(Notice notice) {
    if (notice != Notice::WindowResized) return;
    follow_window();
    later_once("fit", [this] { update(true); });
}

// In a low window it opens only when the player asks, and gives way as soon as the screen is pressed. A higher one shows it as
// he left it there.
void TipBlock::follow_window() {
    const bool was_low = std::exchange(low_, UiKit::is_low_phone() && !stage().typing());      // a keyboard goes again
    if (low_ == was_low) return;
    collapsed_ = low_ || as_left();
    update();
}

bool TipBlock::as_left() const { return TipLogic::is_collapsed(std::min(stage().size().x, stage().size().y) < LOW_WINDOW); }

bool TipBlock::input_first(const Event& event) {
    const bool elsewhere = event.release(Mouse::Left) && !window_rect().has(event.window);
    if (elsewhere && mode() == Full && UiKit::is_low_phone()) set_collapsed(true);
    return false;
}

void TipBlock::arrange(Vec2 size) {
    if (panel_) place(*panel_, {0, GAP, size.x, full_height_});
    if (bar_) place(*bar_, {0, GAP, size.x, strip_height()});
}


void TipBlock::set_screen(const Text& screen) {
    if (screen == screen_) return;

    screen_ = screen;
    pages_.clear();
    refresh();
}

void TipBlock::suppress(bool on) {
    if (on == suppressed_) return;

    suppressed_ = on;
    refresh();
}

void TipBlock::refresh() {
    const Economy::Look look;
    if (Sim::started()) pages_.merge(TipLogic::screen_pages(screen_));
    else pages_.clear();
    way_ = pages_.has_mission() && visible_in_tree() ? MissionAim::now() : Destination();
    const auto* hub = dynamic_cast<HubScreen*>(Navigator::current()->screen("hub"));
    if (screen_ == "hub" && hub && way_ == Destination{"hub", "section", hub->current_section()}) way_ = {screen_};   // he is there
    update();
}

void TipBlock::turn(int by) {
    if (!pages_.turn(by)) return;

    update();
    panel_->slide_page(by);
}

void TipBlock::act() {
    switch (TipPanel::action(pages_, screen_, way_)) {
        case TipPanel::Go:
            if (UiKit::is_low_phone()) set_collapsed(true);
            return go_requested(way_);
        case TipPanel::Understood: return acknowledge();
        case TipPanel::None: return;
    }
}

void TipBlock::acknowledge() {
    if (pages_.current()->kind == TipPages::Page::Mission) {
        MissionLogic::ack();
        MissionLogic::evaluate();
        return refresh();
    }
    TipLogic::mark_seen(pages_.current()->id);
    pages_.drop_current();
    update();
    if (!pages_.empty()) panel_->slide_page(1);
}

void TipBlock::set_collapsed(bool on) {
    if (on == collapsed_) return;

    collapsed_ = on;
    if (!low_) TipLogic::set_collapsed(on);
    update();
}

TipBlock::Mode TipBlock::mode() const {
    if (suppressed_ || pages_.empty()) return Hidden;
    return collapsed_ ? Strip : Full;
}


// All that decides what is seen: as long as it stays the same, nothing is done.
Text TipBlock::signature() const {
    const TipPages::Page* page = pages_.current();
    return fmt("%s %d %d %d %s %s %d %d %s", page ? page->id : Text(), pages_.index(), pages_.count(), int(mode()), screen_,
               MissionLogic::active_step().title_key, MissionLogic::progress().step, TipLogic::real_enabled(),
               way_.screen + way_.card + way_.id);
}

void TipBlock::update(bool force) {
    Text now = signature();
    if (!panel_ || (now == signature_ && !force)) return;

    signature_ = now;
    if (width() < LEAST_WIDTH) return;
    if (arrangement_ != arrangement()) make_panel();
    if (!pages_.empty()) {
        panel_->show_page(pages_, screen_, way_);
        bar_->show_pages(pages_);
        full_height_ = panel_->fit(width());
    }
    Mode next = mode();
    move_to(next, next == Full ? GAP + full_height_ : next == Strip ? GAP + strip_height() : 0);
}

void TipBlock::move_to(Mode mode, float height) {
    move_.stop();
    bool changed = mode != shown_;
    Tween move = visible_in_tree() && (changed || height != shown_height_) ? UiKit::tween(*this, true) : Tween();
    if (!move || UiKit::reduce_motion()) return settle(mode, height);

    shown_ = mode;
    clip(true);
    panel_->visible(panel_->visible() || mode == Full);
    bar_->visible(bar_->visible() || mode == Strip);
    float panel_from = panel_->opacity(), bar_from = bar_->opacity(), from = shown_height_;
    move_ = move;
    move.run(0, 1, MOVE, [=, this](float share) {
        panel_->opacity(panel_from + (float(mode == Full) - panel_from) * share);
        bar_->opacity(bar_from + (float(mode == Strip) - bar_from) * share);
        set_height(from + (height - from) * share);
    }).ease(UiKit::EMPH);
    move.done([=, this] { settle(mode, height); });
}

void TipBlock::settle(Mode mode, float height) {
    shown_ = mode;
    clip(false);
    panel_->visible(mode == Full).opacity(mode == Full);
    bar_->visible(mode == Strip).opacity(mode == Strip);
    set_height(height);
    NeonToast::relayout(*this);
}

void TipBlock::set_height(float height) {
    shown_height_ = height;
    content_changed();
}
