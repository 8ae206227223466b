#include "screens/tutorial/TourOverlay.h"

#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "platform/tree/Stage.h"
#include "rules/tutorial/TipLogic.h"

#include <cmath>

namespace {

constexpr float WIDEST = 440, EDGE = 12, AROUND = 4;

// Where each step happens, and what it points at: a station of the bar, or what the screen has under that name; without
// a name that is the upper part of the screen.
struct Stop {
    const char* screen;
    const char* target;
};

constexpr Stop STOPS[] = {
    {"ship", "ship"}, {"system", "system"}, {"system", "Scan"}, {"system", ""},
    {"colony", "colony"}, {"colony", ""}, {"hub", "hub"},
};
constexpr int COUNT = int(std::size(STOPS));

// Glows round what the card speaks of; by itself, so that its pulse leaves the dimmed rest alone.
class TourFrame : public Fluent<TourFrame> {
public:
    static constexpr float REACH = 6;                  // beyond what it frames

    TourFrame() { pointer(Pointer::Ignore); }

protected:
    void step(double dt) override {
        clock_ += dt;
        if (!UiKit::reduce_motion() && stage().beats()) redraw();
    }

    void draw(Canvas& canvas) override {
        const Rect hole = area().grown(-REACH);
        const float pulse = UiKit::reduce_motion() ? 1 : 0.65f + 0.35f * float(std::sin(4 * clock_));
        canvas.rect_outline(hole.grown(2), palette::NEON_BLUE.with_alpha(0.25f * pulse), 6);
        canvas.rect_outline(hole, palette::NEON_BLUE.with_alpha(0.6f + 0.4f * pulse), 2);
    }

private:
    double clock_ = 0;
};

}


TourOverlay::TourOverlay(Node& shell) : shell_(&shell) { cover().pointer(Pointer::Stop).name("TourOverlay"); }

TourOverlay::~TourOverlay() { TipLogic::tour_active = false; }

void TourOverlay::build() {
    TipLogic::tour_active = true;
    origin_ = Navigator::current()->current_screen();
    frame_ = &add<TourFrame>();
    make_card();
    enter_step();
    later([this] { step(0); });                        // in its place before it is seen
    UiKit::fade(*this, 0, 1);
}

// Anew when a phone is folded: its sizes are those of its making.
void TourOverlay::make_card() {
    if (card_) card_->free();
    pixel_ = UiKit::pixel();
    card_ = &add<NeonPanel>(palette::NEON_BLUE).floating(true).fill_alpha(0.92f).white_tick(false);
    auto& column = card_->add<Column>(8);
    counter_ = &column.add<Label>().style({UiKit::FONT_MONO, UiKit::readable(12), palette::MUTED});
    text_ = &column.add<Label>().style({UiKit::FONT_REGULAR, UiKit::readable(17), palette::WHITE}).wrap().line_spacing(3);
    auto& buttons = column.add<Row>(10);
    auto button = [&](NeonButton::Variant variant, const Colour& accent, float size) -> NeonButton& {
        auto& made = buttons.add<NeonButton>(Text(), variant, accent);
        return made.text_size(UiKit::readable(size)).least_height(UiKit::touchable(44)).expand_x();
    };
    skip_ = &button(NeonButton::Ghost, palette::MUTED, 14);
    next_ = &button(NeonButton::Primary, palette::NEON_BLUE, 16);
    skip_->pressed.connect(this, [this] { skip(); });
    next_->pressed.connect(this, [this] { next(); });
    fill_card();
}

void TourOverlay::translated() { fill_card(); }

void TourOverlay::enter_step() {
    Navigator::current()->show_screen(STOPS[step_].screen);
    fill_card();
}

void TourOverlay::fill_card() {
    if (!next_) return;

    bool last = step_ + 1 == COUNT;
    counter_->text(fmt(tr("tips.tour.counter"), step_ + 1, COUNT));
    text_->text(tr(fmt("tips.tour.s%d", step_ + 1)));
    skip_->text(tr("tips.tour.skip")).visible(!last);
    next_->text(last ? tr("tips.tour.done") : tr("tips.tour.next") + "  ›");
}

void TourOverlay::next() {
    if (step_ + 1 >= COUNT) return finish();

    ++step_;
    enter_step();
}

void TourOverlay::finish() {
    if (std::exchange(done_, true)) return;

    TipLogic::set_tour_done(true);
    TipLogic::tour_active = false;
    Navigator::current()->show_screen(origin_);
    finished();
    free();
}


// The screens behind are lit, but nobody presses them with a key.
bool TourOverlay::input_first(const Event& event) {
    const bool ours = next_->has_focus() || skip_->has_focus(), passes = event.cancel() || event.alt || event.key == Keys::F11;
    if (event.kind != Event::KeyPress || passes || (event.accept() && ours)) return false;

    if (event.pressed(Keys::Tab)) (next_->has_focus() && skip_->visible() ? *skip_ : *next_).grab_focus();
    else if (event.accept()) next();
    return true;
}

Rect TourOverlay::target() const {
    Text name = STOPS[step_].target;
    Node* nav = name.empty() || !shell_ ? nullptr : shell_->find("Nav");
    Node* node = nav ? nav->find(name.view()) : nullptr;
    if (nav && !node) node = shell_->find(name.view());
    if (node && node->visible_in_tree() && node->width() > 4) return node->window_rect().grown(AROUND);

    Node* screens = shell_ ? shell_->find("ScreenHost") : nullptr;
    if (!screens || !screens->visible_in_tree()) return {};
    Rect part = screens->window_rect();
    const Node* header = screens->find("SystemHeader");
    const Rect above = header && header->visible_in_tree() ? header->window_rect() : Rect();
    if (above.w > part.w / 2) part = part.grown(0, part.y - above.bottom(), 0, 0);     // the worlds lie below it
    else part.h *= 0.6f;
    return part.grown(-AROUND);
}

// The target is looked up anew each frame: screens slide in, and layouts change.
void TourOverlay::step(double) {
    bool waits = Navigator::current()->modal_open();
    visible(!waits);
    if (waits || done_) return;

    if (!UiKit::still_suits(pixel_)) make_card();
    target_ = target();
    place_card();
    const Rect hole = target_.clipped(area());
    if (std::exchange(hole_, hole) == hole) return;
    frame_->visible(hole.w > 0).rect(hole.grown(TourFrame::REACH));
    redraw();
}

void TourOverlay::place_card() {
    float wide = std::min(width() - 2 * EDGE, UiKit::touchable(WIDEST)), high = card_->least_height(wide);
    float y = height() - high - 16;
    if (target_.w > 0 && height() - target_.bottom() >= high + 2 * EDGE) y = target_.bottom() + EDGE;
    else if (target_.w > 0 && target_.y >= high + 2 * EDGE) y = target_.y - high - EDGE;
    card_->rect({std::round((width() - wide) / 2), std::round(std::clamp(y, 8.0f, std::max(8.0f, height() - high - 8))), wide, high});
}

void TourOverlay::draw(Canvas& canvas) {
    const Colour dim = palette::GRAPHITE.with_alpha(0.72f);
    if (hole_.w <= 0) return canvas.rect(area(), dim);

    canvas.rect({0, 0, width(), hole_.y}, dim);
    canvas.rect({0, hole_.bottom(), width(), height() - hole_.bottom()}, dim);
    canvas.rect({0, hole_.y, hole_.x, hole_.h}, dim);
    canvas.rect({hole_.right(), hole_.y, width() - hole_.right(), hole_.h}, dim);
}
