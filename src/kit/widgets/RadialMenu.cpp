#include "kit/widgets/RadialMenu.h"

#include "base/numbers.h"
#include "base/text.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "kit/widgets/NeonEmoji.h"
#include "platform/tree/Layer.h"
#include "platform/tree/Stage.h"

using namespace palette;

namespace {

constexpr double ARC = PI * 5 / 3;                     // the gap is straight below
constexpr float TILE = 30, REACH = 34, GROWTH = 1.12f, LABEL_GAP = 6, BORDER = 2;
constexpr float LARGEST_LABEL = 13, SMALLEST_LABEL = 10;
constexpr float THUMB = 44, READABLE = 11;             // pixels on phones
constexpr int ORDER = 100, LAYER = 60;

float sign(float value) { return value < 0 ? -1.0f : 1.0f; }

// On phones the whole ring grows until a thumb hits a tile.
float growth() { return std::max(UiKit::on_phone(THUMB / 2, TILE) / TILE, 1.0f); }

Vec2 within(Vec2 size, Vec2 at, Vec2 room) {
    const Vec2 least{std::min(room.x, size.x / 2), std::min(room.y, size.y / 2)}, most = size - least;
    return {clamp(at.x, least.x, most.x), clamp(at.y, least.y, most.y)};
}

}


// On phones held sideways a host may be lower than the ring, which then lies over the whole window.
RadialMenu& RadialMenu::open(Node& host, std::vector<Item> items, Vec2 center, std::function<void(const Text&)> pick, float radius) {
    const float half = (radius + TILE) * growth();
    Node* place = &host;
    if (host.height() < 2 * half) {
        place = &host.add<Layer>(LAYER);
        center = within(stage().size(), center + host.window_rect().position(), {half, half});
    }
    auto& menu = place->add<RadialMenu>(std::move(items), center, radius);
    menu.picked.connect(&menu, std::move(pick));
    if (place != &host) menu.closed.connect(place, [place] { place->free(); });
    return menu;
}

Vec2 RadialMenu::inside(const Node& host, Vec2 at, Vec2 room) { return within(host.size(), at, room); }

RadialMenu::RadialMenu(std::vector<Item> items, Vec2 center, float radius)
    : items_(std::move(items)), center_(center), radius_(radius * growth()) {
    cover().order(ORDER).pointer(Pointer::Stop).focus(Focus::All);
}

void RadialMenu::build() {
    keep_focus(true);
    later([this] { grab_focus(); });
    if (UiKit::reduce_motion()) {
        opened_ = 1;
        steps(false);
        UiKit::fade(*this, 0, 1, UiKit::D_REDUCED);
        return;
    }
    fold_ = animate();
    fold_.run(0, 1, 0.32, [this](float opened) { opened_ = opened; }).ease(Ease::BackOut);
}

// It takes the focus, and so a phone's keyboard goes: that must not end it, as turning the phone does.
void RadialMenu::notified(Notice notice) {
    if (notice == Notice::WindowResizing || notice == Notice::Hidden || notice == Notice::Translated) close();
}

void RadialMenu::step(double dt) {
    time_ += dt;
    redraw();
}

void RadialMenu::close() {
    if (std::exchange(closing_, true)) return;

    fold_.stop();
    fold_ = animate();
    fold_.run(opened_, 0, 0.14, [this](float opened) {
        opened_ = opened;
        redraw();
    }).ease(Ease::CubicIn);
    fold_.done([this] {
        Handle<RadialMenu> alive(this);
        closed();
        if (alive) free();
    });
}

// They unfold one after the other, so that the last ones rest a little closer to the middle.
Vec2 RadialMenu::item_pos(int index) const {
    const double n = double(items_.size()), angle = -PI / 2 - ARC / 2 + ARC * (index + 0.5) / n;
    const double share = clamp(double(opened_) * n / std::max(1.0, n - 0.7) - 0.08 * index, 0.0, 1.0);
    return center_ + Vec2::from_angle(float(angle), radius_ * float(share));
}

int RadialMenu::hit(Vec2 point) const {
    for (int i = 0; i < int(items_.size()); ++i)
        if (item_pos(i).distance(point) < REACH * growth()) return i;
    return -1;
}

void RadialMenu::point_at(int index) {
    if (std::exchange(over_, index) != index) redraw();
}

void RadialMenu::take() {
    Handle<RadialMenu> alive(this);
    if (over_ >= 0) picked(Text(items_[size_t(over_)].id));
    if (alive) close();
}

// What lies beside its host can be pressed, and then doesn't find a ring in its way.
bool RadialMenu::input_first(const Event& event) {
    if (event.kind == Event::Press && !event.doubled && !window_rect().has(event.window)) hide();
    return false;
}

bool RadialMenu::input(const Event& event) {
    if (event.kind == Event::KeyPress) return choose(event);
    if (!event.pointer() || closing_) return event.pointer();

    point_at(hit(event.at));
    if ((event.kind == Event::Press || event.primary()) && !event.doubled) take();     // the first click of two has opened it
    return true;
}

// Tab and arrows go round the ring, Enter takes a tile.
bool RadialMenu::choose(const Event& key) {
    const int count = int(items_.size()), steps = key.pressed(Keys::Tab) + key.pressed(Keys::Right) + key.pressed(Keys::Down) -
                                                  key.pressed(Keys::Left) - key.pressed(Keys::Up);
    if (closing_) return false;
    if (steps != 0) point_at((std::max(over_, steps > 0 ? -1 : 0) + steps + count) % count);
    else if (key.accept() && over_ >= 0) take();
    else if (key.cancel()) close();
    return true;
}

// --- labels

float RadialMenu::widest_label() const {
    const double chord = 2 * double(radius_) * std::sin(ARC / double(std::max<size_t>(items_.size(), 1)) / 2);
    return clamp(float(chord) - 6, 56.0f, UiKit::touchable(110));
}

RadialMenu::PlacedLabel RadialMenu::label_layout(const Font& font, const Text& label, Vec2 tile, Vec2 center, float half, float widest,
                                                 Vec2 bounds) {
    const float smallest = UiKit::on_phone(READABLE, SMALLEST_LABEL);
    PlacedLabel placed{label, UiKit::readable(LARGEST_LABEL), {}, {}};
    while (placed.size > smallest && font.width(label, placed.size) > widest) --placed.size;
    if (font.width(label, placed.size) > widest) placed.text = shorten(font, placed.size, label, widest);

    const float w = font.width(placed.text, placed.size), h = font.line_height(placed.size);
    const Vec2 way = tile.distance(center) < 0.01f ? Vec2{0, 1} : (tile - center).normalized();
    const Vec2 anchor = tile + way * (half / std::max(std::fabs(way.x), std::fabs(way.y)));
    Vec2 middle{tile.x + sign(way.x) * (half + LABEL_GAP + w / 2), anchor.y + way.y * h / 2};
    const bool beside = std::fabs(way.x) * (h + 2 * half) >= std::fabs(way.y) * (w + 2 * half) * 0.5f;
    const bool fits = bounds.x <= 0 || std::fabs(middle.x - bounds.x / 2) <= (bounds.x - w) / 2 - BORDER;
    if (!beside || !fits) middle = {anchor.x + way.x * w / 2, tile.y + sign(way.y) * (half + LABEL_GAP + h / 2)};

    placed.rect = {middle - Vec2{w, h} / 2, {w, h}};
    if (bounds.x > 0) {
        placed.rect.x = clamp(placed.rect.x, BORDER, std::max(BORDER, bounds.x - w - BORDER));
        placed.rect.y = clamp(placed.rect.y, BORDER, std::max(BORDER, bounds.y - h - BORDER));
    }
    placed.baseline = {placed.rect.x, placed.rect.y + font.ascent(placed.size)};
    return placed;
}

// --- drawing

void RadialMenu::draw(Canvas& canvas) {
    const float seen = std::min(opened_, 1.0f), ring = radius_ * opened_;
    canvas.rect(area(), GRAPHITE.with_alpha(0.55f * seen));
    for (int i = 3; i > 0; --i) canvas.circle(center_, ring + 6 * float(i), CYAN.with_alpha(0.05f * seen / float(i)), 2);
    canvas.circle(center_, ring, LINE.with_alpha(0.9f * seen));
    for (int i = 0; i < int(items_.size()); ++i) {
        const Colour spoke = i == over_ ? items_[size_t(i)].accent : LINE;
        canvas.line(center_, item_pos(i), spoke.with_alpha(0.6f * seen));
    }
    UiKit::draw_glow_circle(canvas, center_, 5, WHITE.with_alpha(seen), 0.8f * seen);
    for (int i = 0; i < int(items_.size()); ++i) draw_tile(canvas, i);
}

void RadialMenu::draw_tile(Canvas& canvas, int index) const {
    const Item& item = items_[size_t(index)];
    const bool over = index == over_;
    const float seen = std::min(opened_, 1.0f), half = TILE * growth() * (over ? GROWTH : 1);
    const Vec2 at = item_pos(index);
    const Rect tile = {at - Vec2{half, half}, Vec2{half, half} * 2};
    const auto outline = UiKit::chamfer(tile, 9);
    canvas.polygon(outline, GRAPHITE_2.with_alpha(0.95f * seen));
    canvas.polygon(outline, item.accent.with_alpha((over ? 0.16f : 0.05f) * seen));
    UiKit::draw_glow_outline(canvas, outline, item.accent.with_alpha((over ? 1.0f : 0.75f) * seen), 1.2f, (over ? 1.4f : 0.6f) * seen);
    NeonEmoji::draw(canvas, item.emoji, tile.grown(-10), time_, !UiKit::reduce_motion(), 0.8f);
    if (item.label.empty() || opened_ <= 0.6f) return;

    const PlacedLabel label = label_layout(UiKit::FONT_DISPLAY, item.label, at, center_, half, widest_label(), size());
    const float clear = clamp((opened_ - 0.6f) / 0.4f, 0.0f, 1.0f);
    canvas.text_outline(UiKit::FONT_DISPLAY, label.baseline, label.text, label.size, 3, GRAPHITE.with_alpha(0.7f * clear));
    canvas.text(UiKit::FONT_DISPLAY, label.baseline, label.text, label.size, (over ? WHITE : WHITE.mix(MUTED, 0.5f)).with_alpha(clear));
}
