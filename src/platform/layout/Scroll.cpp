#include "platform/layout/Scroll.h"

#include "base/numbers.h"
#include "platform/tree/Stage.h"

namespace {

constexpr float WHEEL_STEP = 70;
constexpr double WHEEL_SECONDS = 0.14;
constexpr float FRICTION = 4, SLOWEST = 20, FASTEST = 4000;   // of a fling; the speeds in units a second
constexpr float SHORTEST_GRIP = 24;
constexpr double SETTLED = 0.05;                       // seconds after a new window width

float& along(Vec2& v, bool upright) { return upright ? v.y : v.x; }
float along(const Vec2& v, bool upright) { return upright ? v.y : v.x; }

// The least movement that brings a stretch into a page, its beginning first when it is longer.
float bring(float value, float page, float from, float to) {
    if (from < value || to - from > page) return from;
    return to > value + page ? to - page : value;
}

}


Scroll::Scroll(Scrolling x, Scrolling y) : x_(x), y_(y) {
    bars_.grip.fill = {1, 1, 1, 0.25f};
    bars_.grip.all_radii(3);
    clip();
}

Scroll& Scroll::scrolling(Scrolling x, Scrolling y) {
    if (x_ == x && y_ == y) return *this;
    x_ = x;
    y_ = y;
    content_changed();
    return *this;
}


// Layout. Whether a bar shows depends on the content at full width, never on what showed before.

float Scroll::content_width() {
    if (scrolls_x()) return 0;
    float widest = 0;
    for (Node& child : members()) widest = std::max(widest, child.least_width());
    return widest + (y_ == Scrolling::Automatic ? bars_.thickness : 0);
}

float Scroll::content_height(float width) {
    if (scrolls_y()) return 0;
    float widest = 0, highest = 0;
    for (Node& child : members()) {
        const float least = child.least_width();
        widest = std::max(widest, least);
        highest = std::max(highest, child.least_height(std::max(width, least)));
    }
    return highest + (x_ == Scrolling::Automatic && widest > width ? bars_.thickness : 0);
}

void Scroll::arrange(Vec2 size) {
    float widest = 0;
    for (Node& child : members()) widest = std::max(widest, child.least_width());
    auto highest = [&](float width) {
        float most = 0;
        for (Node& child : members()) most = std::max(most, child.least_height(width));
        return most;
    };

    page_ = size;
    if (x_ == Scrolling::Automatic && widest > size.x) page_.y = std::max(page_.y - bars_.thickness, 0.0f);
    if (y_ == Scrolling::Automatic && highest(std::max(size.x, widest)) > page_.y)
        page_.x = std::max(page_.x - bars_.thickness, 0.0f);

    content_.x = std::max(page_.x, widest);
    content_.y = std::max(page_.y, highest(content_.x));
    for (Node& child : members()) place(child, {Vec2(), content_});
}

void Scroll::notified(Notice notice) {
    if (notice == Notice::Arranged) range_known();
    if (notice == Notice::WindowResizing) note_reading();
    if (notice == Notice::WindowResized) find_reading();
    if (notice != Notice::Hidden) return;
    dragging_ = flying_ = false;
    held_bar_ = -1;
    glide_.stop();
}

// Who turns a phone to and fro without scrolling is back where he was. A window that is only lower, as above a keyboard, moves
// nothing.
void Scroll::note_reading() {
    turned_ = true;
    if (!settled_.running() && (value().y != read_at_ || !reading_.stands())) reading_.note(*this);
}

void Scroll::find_reading() {
    const bool writes = stage().typing() && contains(*stage().focused());              // and sees to it himself
    if (!std::exchange(turned_, false) || !reading_.known() || writes) return;
    later([this] { reading_.find_again(); });
    settled_.stop();
    settled_ = after(SETTLED, [this] {                 // some views are made anew
        if (!dragging_) reading_.find_again();
        read_at_ = value().y;
    });
}

// The value is clamped only when layout has come to rest: content that is rebuilt may be short for a moment.
void Scroll::range_known() {
    show_value();
    later_once("clamp", [this] { value(value()); });
    if (told_content_ == content_ && told_page_ == page_) return;
    told_content_ = content_;
    told_page_ = page_;
    redraw();
    range_changed();
}


// The value

Vec2 Scroll::furthest() const { return {std::max(content_.x - page_.x, 0.0f), std::max(content_.y - page_.y, 0.0f)}; }

Vec2 Scroll::value() const {
    if (page_ == Vec2()) return wanted_;
    const Vec2 most = furthest();
    return {clamp(wanted_.x, 0.0f, most.x), clamp(wanted_.y, 0.0f, most.y)};
}

void Scroll::value(Vec2 value) {
    wanted_ = value;
    show_value();
}

// Text stays sharp only on whole pixels.
void Scroll::show_value() {
    const float pixels = in_tree() ? stage().scale() : 1;
    const Vec2 value = this->value();
    const Vec2 by{-std::round(value.x * pixels) / pixels, -std::round(value.y * pixels) / pixels};
    for (Node& child : members()) slide(child, by);
    if (std::exchange(shown_, value) == value) return;
    redraw();
    scrolled(value);
}

Tween Scroll::glide(Vec2 value, double seconds, Ease ease) {
    const Vec2 most = furthest();
    glide_.stop();
    flying_ = false;
    glide_to_ = {clamp(value.x, 0.0f, most.x), clamp(value.y, 0.0f, most.y)};
    glide_ = animate().run(this->value(), glide_to_, seconds, [this](Vec2 v) { this->value(v); }).ease(ease);
    return glide_;
}

// Where a descendant lies in what scrolls, whatever the present value.
Rect Scroll::rect_in_content(const Node& node) {
    lay_out();
    return node.rect_in(*this).moved(value());
}

void Scroll::reveal(const Node& node) {
    if (!contains(node)) return;
    const Rect rect = rect_in_content(node);
    const Vec2 now = value();
    value({bring(now.x, page_.x, rect.x, rect.right()), bring(now.y, page_.y, rect.y, rect.bottom())});
}

void Scroll::reveal_at_top(const Node& node, float above) {
    if (contains(node)) value_y(rect_in_content(node).y - above);
}

void Scroll::focus_came(const Node& node) { reveal(node); }


// Finger

bool Scroll::can_drag(Vec2 direction) const {
    return direction.x != 0 ? scrolls_x() && furthest().x > 0 : scrolls_y() && furthest().y > 0;
}

void Scroll::drag_began() {
    glide_.stop();
    flying_ = false;
    dragging_ = true;
    speed_ = dragged_ = {};
    steps(true);
}

void Scroll::dragged(Vec2 by) {
    if (!dragging_) return;
    const Vec2 before = value();
    const Vec2 move = by / std::max(to_window().scale(), 0.01f);
    value({scrolls_x() ? before.x - move.x : before.x, scrolls_y() ? before.y - move.y : before.y});
    dragged_ -= move;
}

void Scroll::drag_released(bool throws) {
    if (!throws) speed_ = {};
    dragging_ = false;
    flying_ = true;
}

void Scroll::step(double dt) {
    if (dt <= 0) return;
    if (dragging_) {
        // A finger that rests before it is lifted throws nothing.
        speed_ = speed_.lerp(dragged_ / float(dt), float(1 - std::exp(-20 * dt)));
        dragged_ = {};
        return;
    }
    if (!flying_) return steps(false);

    const Vec2 before = value();
    auto allowed = [](bool scrolls, float speed) { return scrolls ? clamp(speed, -FASTEST, FASTEST) : 0; };
    speed_ = {allowed(scrolls_x(), speed_.x), allowed(scrolls_y(), speed_.y)};
    value(before + speed_ * float(dt));
    speed_ *= float(std::exp(-FRICTION * dt));
    if (speed_.length() >= SLOWEST && value() != before) return;
    flying_ = false;
    value(value());
    drag_ended();
}


// Wheel and bars

bool Scroll::input(const Event& event) { return event.kind == Event::Wheel ? wheel(event) : press_bar(event); }

// An upright wheel also moves what only scrolls sideways. At its end an area leaves the wheel to those around it.
bool Scroll::wheel(const Event& event) {
    const Vec2 most = furthest();
    const bool along_y = event.mouse == Mouse::WheelUp || event.mouse == Mouse::WheelDown;
    const bool upright = along_y && !event.shift && scrolls_y() && most.y > 0;
    if (!upright && (!scrolls_x() || most.x <= 0)) return false;

    const bool back = event.mouse == Mouse::WheelUp || event.mouse == Mouse::WheelLeft;
    Vec2 to = glide_.running() ? glide_to_ : value();
    const float before = along(to, upright);
    along(to, upright) = clamp(before + (back ? -1 : 1) * WHEEL_STEP * event.factor, 0.0f, along(most, upright));
    if (along(to, upright) == before) return glide_.running();
    glide(to, WHEEL_SECONDS);
    return true;
}

Scroll::Bar Scroll::bar(bool upright) const {
    const float room = along(size(), upright), across = along(size(), !upright), page = along(page_, upright);
    const bool shows = (upright ? y_ : x_) == Scrolling::Automatic && along(page_, !upright) < across;
    if (!shows || along(content_, upright) <= 0) return {};

    const float length = std::min(room, std::max(SHORTEST_GRIP, room * page / along(content_, upright)));
    const float most = along(furthest(), upright);
    const float at = most > 0 ? (room - length) * along(value(), upright) / most : 0;
    const float side = across - bars_.thickness;
    if (upright) return {{side, 0, bars_.thickness, room}, {side, at, bars_.thickness, length}};
    return {{0, side, room, bars_.thickness}, {at, side, length, bars_.thickness}};
}

void Scroll::draw(Canvas& canvas) {
    for (bool upright : {false, true}) {
        const Bar bar = this->bar(upright);
        if (bar.track.empty()) continue;
        canvas.box(bars_.track, bar.track);
        canvas.box(bars_.grip, bar.grip);
    }
}

// The grip is dragged; a press beside it goes there.
bool Scroll::press_bar(const Event& event) {
    if (event.press(Mouse::Left)) {
        for (bool upright : {false, true}) {
            const Bar bar = this->bar(upright);
            if (!bar.track.has(event.at)) continue;
            held_bar_ = upright;
            const bool on_grip = bar.grip.has(event.at);
            held_at_ = along(on_grip ? event.at - bar.grip.position() : bar.grip.size() / 2, upright);
            glide_.stop();
        }
    }
    if (held_bar_ < 0) return false;
    if (event.release(Mouse::Left)) {
        held_bar_ = -1;
        return true;
    }
    if (event.kind != Event::Press && event.kind != Event::Move) return false;

    const bool upright = held_bar_ == 1;
    const Bar bar = this->bar(upright);
    const float way = along(bar.track.size(), upright) - along(bar.grip.size(), upright);
    Vec2 to = value();
    if (way > 0) along(to, upright) = (along(event.at, upright) - held_at_) / way * along(furthest(), upright);
    value(to);
    return true;
}
