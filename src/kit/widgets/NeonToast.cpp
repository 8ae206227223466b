#include "kit/widgets/NeonToast.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Surfaces.h"
#include "kit/Type.h"
#include "kit/audio/AudioHub.h"
#include "kit/widgets/NeonEmoji.h"
#include "platform/tree/Layer.h"
#include "platform/tree/Stage.h"

namespace {

constexpr int MAX_DESKTOP = 3, MAX_PHONE = 1, ORDER = 20;
constexpr int MOST_LINES = 4;                          // two notices on one card, with two lines each
constexpr float GAP = 6, DROP = 14, TEXT_LEFT = 14;

float inset() { return UiKit::on_phone(8, 10); }
float icon_side() { return UiKit::on_phone(24, 26); }

bool same_notice(const Toast& a, const Toast& b) { return a.title == b.title && a.text == b.text; }

Text icon_for(const Colour& accent) {
    if (accent == palette::RED) return "warning";
    return accent == palette::LIME ? "check" : "info";
}

// Nothing moves while nobody is there to see it.
Tween motion_of(Node& card) { return stage().awake() ? UiKit::tween(card, true) : Tween(); }

}


Node& ToastStack::host_of(Node& from) {
    Node* host = &from;
    while (host->parent() && host->parent() != &stage().root() && !dynamic_cast<Layer*>(host->parent())) host = host->parent();
    return *host;
}

ToastStack* ToastStack::find(Node& host) {
    for (ToastStack* stack : host.children<ToastStack>()) return stack;
    return nullptr;
}

ToastStack& ToastStack::of(Node& host) {
    ToastStack* stack = find(host);
    return stack ? *stack : host.add<ToastStack>();
}

ToastStack::ToastStack() { pointer(Pointer::Ignore).order(ORDER).cover(); }

std::vector<NeonToast*> ToastStack::cards() const {
    std::vector<NeonToast*> shown = children<NeonToast>();
    std::erase_if(shown, [](NeonToast* card) { return card->closing_; });
    return shown;
}

NeonToast* ToastStack::add_notice(const Toast& toast) {
    if (!queue_.empty() && same_notice(queue_.back(), toast)) {
        queue_.back().count += toast.count;
        return nullptr;
    }
    auto shown = cards();
    if (queue_.empty() && !shown.empty() && same_notice(shown.back()->toast_, toast)) {
        shown.back()->repeat(toast.count);
        arrange_cards(false);
        return shown.back();
    }
    queue_.push_back(toast);
    pump();
    shown = cards();
    return queue_.empty() && !shown.empty() ? shown.back() : nullptr;
}

void ToastStack::pump() {
    while (child_count() < NeonToast::max_visible() && !queue_.empty()) {
        add<NeonToast>(queue_.front());
        queue_.pop_front();
    }
    arrange_cards(true);
}

void ToastStack::arrange_cards(bool animated) {
    float margin = UiKit::on_phone(8, 12), most = width() - 2 * margin;
    float wide = UiKit::is_phone() ? std::max(std::min(most, 0.74f * width()), 160.0f) : clamp(most, 200.0f, UiKit::on_phone(280, 360));
    float y = margin;
    Node* below = UiKit::is_phone() ? nullptr : parent()->find("ToastTop");   // upright, over the top bar: what to do next stays in sight
    if (below) y += below->rect_in(*parent()).y;

    const float x = UiKit::is_phone() ? margin : width() - wide - margin;
    for (NeonToast* card : cards()) {
        float high = card->fit(wide);
        card->size({wide, high});
        card->x_ = x;
        if (card->fresh_) {
            card->fresh_ = false;
            card->place(y);
            float from = -clamp(y - 2, 4.0f, DROP);
            Tween move = motion_of(*card);
            if (move && UiKit::reduce_motion()) move.opacity(0, 1, UiKit::D_REDUCED);
            else if (move) {
                move.opacity(0, 1, 0.16).ease(UiKit::OUT);
                move.run(from, 0, 0.3, [card](float drop) { card->drop_ = drop, card->place(card->resting_y_); }).ease(UiKit::SPRING);
            }
        } else if (animated && stage().awake() && std::fabs(card->resting_y_ - y) > 0.5f) {
            card->slide_.stop();
            card->slide_ = card->animate();
            card->slide_.run(card->resting_y_, y, 0.18, [card](float at) { card->place(at); }).ease(UiKit::OUT);
        } else {
            card->slide_.stop();
            card->place(y);
        }
        y += high + GAP;
    }
}


NeonToast* NeonToast::push(Node& from, const Toast& toast) {
    Toast ready = toast;
    if (ready.seconds <= 0) ready.seconds = toast.important ? SECONDS_IMPORTANT : SECONDS;
    ready.count = std::max<int64_t>(ready.count, 1);
    return ToastStack::of(ToastStack::host_of(from)).add_notice(ready);
}

NeonToast* NeonToast::toast(Node& from, const Text& text, const Colour& accent, double seconds) {
    Toast toast{.icon = icon_for(accent), .text = text, .accent = accent, .seconds = seconds};
    if (!ToastHub::shared) return push(from, toast);

    bool refused = accent == palette::RED || accent == palette::ORANGE;
    if (refused) AudioHub::sfx("ui_decline");
    toast.group = "act:" + accent.to_hex(true);
    toast.priority = refused ? ToastHub::TIER_FEEDBACK : ToastHub::TIER_INFO;
    ToastHub::shared->submit(toast);
    return nullptr;
}

std::vector<NeonToast*> NeonToast::visible_cards(Node& host) {
    ToastStack* stack = ToastStack::find(host);
    return stack ? stack->cards() : std::vector<NeonToast*>();
}

size_t NeonToast::queued(Node& host) {
    ToastStack* stack = ToastStack::find(host);
    return stack ? stack->waiting() : 0;
}

int NeonToast::max_visible() { return UiKit::is_handheld() ? MAX_PHONE : MAX_DESKTOP; }

void NeonToast::relayout(Node& from) {
    if (ToastStack* stack = ToastStack::find(ToastStack::host_of(from))) stack->arrange_cards(true);
}

NeonToast::NeonToast(const Toast& toast) : toast_(toast), left_(toast.seconds) { pointer(Pointer::Stop).cursor(Cursor::Hand); }

void NeonToast::build() {
    PlateBackdrop& plate = PlateBackdrop::attach(*this);
    plate.set_floating(0.8f);
    plate.set_param("accent", toast_.accent);
    plate.set_param("cut", 14.0f);
    plate.set_param("corners", int(UiKit::CUT_DIAG));
    plate.set_param("fill_alpha", 0.96f);
    plate.set_param("glow", 0.25f);
    plate.set_param("shadow", 0.35f);
    plate.set_param("style", 0.35f);
    plate.set_param("border_mix", 0.35f);

    if (!toast_.title.empty()) {
        auto& title = add<Label>(capitals(toast_.title)).shorten().pointer(Pointer::Ignore);
        title.style({UiKit::font_tracked(UiKit::FONT_DISPLAY, 1), UiKit::font_size(UiKit::Role::Caption), toast_.accent});
        title_ = &title;
    }
    if (!toast_.text.empty()) {
        auto& text = add<Label>(toast_.text).wrap().lines_at_most(MOST_LINES);
        text_ = &UiKit::style_label(text, UiKit::Role::Body, palette::WHITE.with_alpha(0.92f));
    }
}

void NeonToast::repeat(int64_t more) {
    toast_.count += more;
    left_ = toast_.seconds;
    redraw();
}

float NeonToast::fit(float width) {
    float edge = inset(), left = TEXT_LEFT + (toast_.icon.empty() ? 0 : icon_side() + 8);
    float room = width - left - edge - (toast_.count > 1 ? 28 : 0), y = edge;
    bool titled = title_ && !(UiKit::is_handheld() && text_);
    if (title_) title_->font_size(UiKit::font_size(UiKit::Role::Caption)).visible(titled);
    if (text_) text_->font_size(UiKit::font_size(UiKit::Role::Body));
    if (titled) {
        float high = title_->least_height(room);
        title_->rect({left, y, room, high});
        y += high + 1;
    }
    if (text_) {
        float high = text_->least_height(room);
        text_->rect({left, y, room, high});
        y += high;
    }
    return std::ceil(std::max(y + edge + 2, icon_side() + 2 * edge));
}

void NeonToast::place(float y) {
    resting_y_ = y;
    position({x_, y + drop_});
}

void NeonToast::step(double dt) {
    if (closing_) return;

    left_ -= dt;
    if (UiKit::step_is_due()) redraw();
    if (left_ <= 0) dismiss();
}

bool NeonToast::input(const Event& event) {
    if (event.kind == Event::Press) dismiss();
    return event.kind == Event::Press;
}

void NeonToast::dismiss() {
    if (std::exchange(closing_, true)) return;

    slide_.stop();
    auto end = [this] {
        auto* stack = dynamic_cast<ToastStack*>(parent());
        free();
        if (stack) stack->after_frames(1, [stack] { stack->pump(); });
    };
    Tween move = motion_of(*this);
    if (!move) {
        later(end);
    } else {
        move.opacity(0, UiKit::reduce_motion() ? UiKit::D_REDUCED : 0.16).ease(UiKit::IN);
        float to = -clamp(resting_y_ - 2, 4.0f, DROP);
        if (!UiKit::reduce_motion()) move.run(drop_, to, 0.16, [this](float drop) { drop_ = drop, place(resting_y_); }).ease(UiKit::IN);
        move.done(end);
    }
    if (auto* stack = dynamic_cast<ToastStack*>(parent())) stack->arrange_cards(true);
}

void NeonToast::draw(Canvas& canvas) {
    float edge = inset(), side = icon_side();
    UiKit::draw_glow_line(canvas, {1.5f, 8}, {1.5f, height() - 8}, toast_.accent, 2, 0.7f);
    if (NeonEmoji::has(toast_.icon)) NeonEmoji::draw(canvas, toast_.icon, {TEXT_LEFT, edge, side, side}, 0, false, 0.7f);
    if (toast_.count > 1) {
        float size = UiKit::font_size(UiKit::Role::Caption);
        canvas.text(UiKit::FONT_BOLD, {0, edge + size}, fmt("×%d", toast_.count), size, toast_.accent, Align::End, width() - edge);
    }
    float share = float(clamp(left_ / std::max(toast_.seconds, 0.01), 0.0, 1.0)), y = height() - 2;
    if (share > 0) canvas.line({TEXT_LEFT, y}, {TEXT_LEFT + (width() - edge - TEXT_LEFT) * share, y}, toast_.accent.with_alpha(0.55f));
}
