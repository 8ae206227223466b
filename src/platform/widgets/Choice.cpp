#include "platform/widgets/Choice.h"

#include "base/numbers.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Layer.h"
#include "platform/tree/Stage.h"

namespace {

constexpr int MENU_LAYER = 130;                        // above dialogs and cards

}

Menu::Menu(std::vector<MenuItem> items, const MenuStyle& style) : items_(std::move(items)), style_(style) {}

Menu& Menu::open(Node& host, const Rect& beside, std::vector<MenuItem> items, const MenuStyle& style) {
    auto& layer = host.add<Layer>(MENU_LAYER);
    auto& menu = layer.add<Menu>(std::move(items), style);
    menu.layer_ = &layer;

    // Below its button, or above where there is more room; inside the window in any case.
    Vec2 window = stage().size();
    const float wide = std::max(menu.minimum_size().x, beside.w);
    Vec2 wished = {wide, menu.full_height(wide)};
    float below = window.y - beside.bottom(), above = beside.y;
    bool under = wished.y <= below || below >= above;
    wished.y = std::min(wished.y, under ? below : above);
    float x = clamp(beside.x, 0.0f, std::max(0.0f, window.x - wished.x));
    menu.rect({x, under ? beside.bottom() : beside.y - wished.y, wished.x, wished.y});
    return menu;
}

// The list scrolls, so it asks for no height of its own.
float Menu::full_height(float width) const {
    return list_->least_height(width - style_.box.margin[0] - style_.box.margin[2]) + style_.box.margin[1] + style_.box.margin[3];
}

void Menu::build() {
    keep_focus(true);
    auto& list = add<Panel>(style_.box).add<Scroll>().add<Column>();
    list_ = &list;
    for (size_t i = 0; i < items_.size(); ++i) rows_.push_back(&add_row(list, int(i)));

    // Arrows go round those that can be chosen.
    std::vector<Button*> ring = rows_;
    std::erase_if(ring, [](Button* row) { return !row->enabled(); });
    for (size_t i = 0; i < ring.size(); ++i) ring[i]->focus_ring(*ring[(i + ring.size() - 1) % ring.size()], *ring[(i + 1) % ring.size()]);
    later([this, ring] {
        const bool known = current_ >= 0 && current_ < int(rows_.size()) && rows_[size_t(current_)]->enabled();
        if (!ring.empty()) (known ? rows_[size_t(current_)] : ring[0])->grab_focus();
    });
}

Button& Menu::add_row(Node& list, int index) {
    const MenuItem& item = items_[size_t(index)];
    auto& row = list.add<Button>(item.text).text_align(Align::Begin).text_style(style_.text).enabled(item.enabled);
    row.min_height(style_.row_height).tooltip(item.tooltip);
    row.colours(Button::State::Normal, {}, style_.text.colour).colours(Button::State::Disabled, {}, style_.disabled);
    row.colours(Button::State::Hover, style_.hovered, style_.text.colour).focus_box(style_.hovered);
    row.colours(Button::State::HoverPressed, style_.hovered, style_.text.colour);
    if (style_.widest > 0) row.shorten(!style_.wrap).wrap(style_.wrap).min_width(style_.widest);
    if (item.dress) item.dress(row);
    row.pressed.connect(this, [this, index] {
        later([this, index] {
            Handle<Menu> alive(this);
            chosen(index);
            if (alive) close();
        });
    });
    return row;
}

void Menu::close() {
    if (retired()) return;

    closed();
    if (layer_) layer_->free();
}

// It takes the focus, and so a phone's keyboard goes: that must not end it, as turning the phone does.
void Menu::notified(Notice notice) {
    if (notice == Notice::WindowResizing) close();
}

bool Menu::input_first(const Event& event) {
    bool outside = event.kind == Event::Press && !window_rect().has(event.window);
    if (!outside && !event.cancel()) return false;

    if (!event.doubled) close();                       // the first click of two has opened it
    return true;
}

Choice& Choice::items(std::vector<MenuItem> items) {
    items_ = std::move(items);
    index(index_ < int(items_.size()) ? index_ : -1);
    return *this;
}

void Choice::index(int index) {
    index_ = index >= 0 && index < int(items_.size()) ? index : -1;
    text(index_ < 0 ? Text() : items_[size_t(index_)].text);
}

Value Choice::value() const { return index_ < 0 ? Value() : items_[size_t(index_)].value; }

bool Choice::value(const Value& value) {
    for (size_t i = 0; i < items_.size(); ++i) {
        if (!(items_[i].value == value)) continue;
        index(int(i));
        return true;
    }
    return false;
}

void Choice::build() {
    pressed.connect(this, [this] {
        auto& menu = Menu::open(*this, window_rect(), items_, menu_style_).current(index_);
        menu.chosen.connect(this, [this](int picked) {
            index(picked);
            chosen(picked);
        });
    });
}

void Choice::draw(Canvas& canvas) {
    Button::draw(canvas);
    if (!arrow_) return;

    Vec2 tip = {width() - 14, height() / 2 + 2};
    Vec2 arrow[] = {tip + Vec2{-4, -4}, tip, tip + Vec2{4, -4}};
    canvas.polyline(arrow, {1, 1, 1, 0.7f}, 1.5f);
}
