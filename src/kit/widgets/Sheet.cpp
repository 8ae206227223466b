#include "kit/widgets/Sheet.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubKit.h"
#include "kit/widgets/Fields.h"
#include "kit/widgets/Pieces.h"
#include "platform/input/InputRouter.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/TextField.h"

#include <algorithm>

using namespace palette;
using HubKit::u;

namespace {

constexpr int LAYER = 80;
constexpr float GLOW = 12, GAP = 16;                   // around the middle, and beside it
constexpr float SIDE = 0.8f;                           // as wide as this, where the rest is 1
constexpr float UPRIGHT = 1.05f, MOST_BELOW = 0.85f;   // of the window's width and height

// Below these heights, above the keyboard of a phone on its side, there is no room for the head, and none for the foot.
constexpr float LOW = 240, LOWEST = 160;

float with_gap(float height) { return height > 0 ? height + GAP : 0; }

}


// Head, middle and foot below each other. It asks for room for all of the middle, which scrolls in what is left of it.
class Sheet::Frame : public Fluent<Frame> {
public:
    Handle<Row> head;
    Handle<Scroll> scroll;
    Handle<Column> side, middle, foot;

protected:
    void build() override {
        const float gap = std::round(u(10));
        head = &add<Row>(gap);
        side = &add<Column>(gap);
        scroll = &add<Scroll>(Scrolling::Automatic).pointer(Pointer::Pass);
        middle = &scroll->add<Margin>(GLOW).add<Column>(gap);
        foot = &add<Column>(gap);
    }

    float content_width() override {
        const float main = std::max(middle->least_width(), foot->least_width());
        return std::max(head->least_width(), has_side() ? std::max(main, side->least_width() / SIDE) * (1 + SIDE) + GAP : main);
    }

    float content_height(float width) override {
        const float main = width - beside(width);
        const float high = middle->least_height(main) + with_gap(height_of(*foot, main));
        return with_gap(height_of(*head, width)) + std::max(high, has_side() ? side->least_height(width - main - GAP) : 0);
    }

    void arrange(Vec2 size) override {
        const float left = beside(size.x), wide = size.x - left, top = with_gap(height_of(*head, size.x));
        const float low = height_of(*foot, wide);
        place(*head, {0, 0, size.x, height_of(*head, size.x)});
        place(*side, {0, top, std::max(left - GAP, 0.0f), size.y - top});
        place(*scroll, Rect{left, top, wide, size.y - top - with_gap(low)}.grown(GLOW));
        place(*foot, {left, size.y - low, wide, low});
    }

private:
    static float height_of(Node& part, float width) { return part.visible() ? part.least_height(width) : 0; }
    bool has_side() const { return side->child_count() > 0; }
    float beside(float width) const { return has_side() ? std::floor((width - GAP) * SIDE / (1 + SIDE)) + GAP : 0; }
};


Sheet::Sheet(const Text& title, const Text& icon, float widest, Place place)
    : Fluent(LAYER), title(title), icon_(icon), widest_(widest), place_(place) {
    focus(Focus::All).name("Sheet");
}

void Sheet::build() {
    keep_focus(true);
    veil_ = &UiKit::scrim(*this, veil.a, veil);
    backdrop(false);                                   // glass shows the darkened screen, or its texts would shine through
    add<Node>().pointer(Pointer::Ignore).backdrop(true);
    frame_ = &add_panel().add<Frame>();
    panel_ = frame_.get();
    while (panel_->parent() != this) panel_ = panel_->parent();
    head = frame_->head.get();
    side = frame_->side.get();
    content = frame_->middle.get();
    foot = frame_->foot.get();
    note_window();
    refill_head();
    fill();
    if (visible()) open();
}

Node& Sheet::add_panel() { return add<NeonPanel>(NEON_BLUE).white_tick(false).padding(20).floating(true); }

Scroll& Sheet::scroll() const { return *frame_->scroll; }

void Sheet::refill_head() {
    if (!head) return;
    head->free_children();
    fill_head();
}

void Sheet::fill_head() {
    if (!icon_.empty()) head->add<NeonIcon>(icon_, u(38)).ring().center_y();
    Pieces::window_title(*head, tr(title));
    add_tags(*head);
    Pieces::cross(*head).pressed.connect(this, [this] { close(); });
}

void Sheet::note_window() {
    filled_for_ = stage().size();
    pixel_ = UiKit::pixel();
}

bool Sheet::folded() const { return !UiKit::still_suits(pixel_); }

// What stands in its fields is kept: the keyboard of a phone goes, and the window changes, as soon as anything else is pressed.
// So is the button that Enter would press; whoever pressed it by hand may have read on elsewhere.
void Sheet::refill() {
    if (!content) return;
    const UiKit::Writing writing(*this);
    auto buttons = [this] {
        std::vector<Button*> all = stage().all<Button>();
        std::erase_if(all, [this](const Button* button) { return !contains(*button); });
        return all;
    };
    const std::vector<Button*> before = buttons();
    const size_t chosen = size_t(std::find(before.begin(), before.end(), stage().focused()) - before.begin());
    note_window();
    auto each_field = [this](auto visit) {
        for (TextField* field : stage().all<TextField>())
            if (contains(*field)) visit(*field);
    };
    Record typed;
    each_field([&](TextField& field) { typed.set(field.name(), field.text()); });
    refill_head();
    for (Column* part : {side.get(), content.get(), foot.get()}) part->free_children();
    fill();
    each_field([&](TextField& field) { field.text(typed.text(field.name(), field.text())); });
    const std::vector<Button*> now = buttons();
    if (!InputRouter::by_keys() || chosen >= std::min(before.size(), now.size())) return;
    if (now[chosen]->text() == before[chosen]->text()) now[chosen]->grab_focus();
}

// Whoever is writing keeps the field, and what stands in it.
void Sheet::notified(Notice notice) {
    if (notice != Notice::WindowResized) return;
    cover_screen();
    later_once("refill", [this] {
        if (!frame_) return;
        const bool writes = stage().typing() && contains(*stage().focused());
        head->visible(!writes || stage().size().y > UiKit::touchable(LOW));
        foot->visible(!writes || stage().size().y > UiKit::touchable(LOWEST));
        if (filled_for_ != stage().size() && (!writes || folded())) refill();          // else the keyboard came and went
    });
}


Sheet::Room Sheet::room(Vec2 window) const {
    const bool below = place_ == Below && window.y > UPRIGHT * window.x;
    const Place place = place_ == Below && !below ? Middle : place_;
    return {std::max(widest_, u(widest_)), {std::round(u(10)), std::round(u(14))}, below ? MOST_BELOW : 1, place};
}

// As high as it would like to be and as there is room.
Rect Sheet::place_of(Node& panel, Vec2 window) const {
    const Room room = this->room(window);
    const float wide = std::min(std::max(room.widest, panel.least_width()), window.x - 2 * room.edge.x);
    const float most = std::min(room.highest * window.y, window.y - 2 * room.edge.y);
    const float high = room.place == Tall ? most : std::min(panel.least_height(wide), most);
    const float top = room.place == Below ? window.y - room.edge.y - high : (window.y - high) / 2;
    return {std::floor((window.x - wide) / 2), std::floor(top), wide, high};
}

void Sheet::arrange(Vec2 size) {
    for (Node& child : members()) place(child, &child == panel_.get() ? place_of(child, size) : Rect{Vec2(), size});
}


void Sheet::open() {
    if (std::exchange(open_, true)) return;

    show();
    cover_screen();
    UiKit::fade(*veil_, 0, 1);
    come_in(*panel_);
}

void Sheet::cover_screen() {
    const bool covers = covers_screen(stage().size());
    veil_->visible(covers);
    pointer(covers && open_ ? Pointer::Stop : Pointer::Ignore);
}

void Sheet::close() {
    if (!std::exchange(open_, false)) return;

    Handle<Sheet> alive(this);
    closed();
    if (!alive) return;

    pointer(Pointer::Ignore);
    UiKit::scrim_out(veil_.get());
    go_out(*panel_, [this] { if (!open_) gone(); });
}

void Sheet::leave_all() {
    for (Sheet* sheet : stage().all<Sheet>())
        if (sheet->open_ && sheet->covers_screen(stage().size())) sheet->leave();
}

Sheet* Sheet::uppermost() {
    Sheet* found = nullptr;
    for (Sheet* sheet : stage().all<Sheet>())
        if (sheet->open_ && sheet->visible_in_tree() && sheet->covers_screen(stage().size())) found = sheet;
    return found;
}

// A second click on what closed it must not do the same again.
bool Sheet::input_first(const Event& event) {
    return !open_ && (event.accept() || (event.primary() && panel_->window_rect().has(event.window)));
}

bool Sheet::input(const Event& event) {
    if (event.kind == Event::Press && open_ && !panel_->window_rect().has(event.window)) pressed_beside(event);
    return event.pointer();
}

// Keys that nobody took lead nowhere while it is open.
bool Sheet::input_last(const Event& event) {
    if (!open_) return false;
    if (event.cancel()) leave();
    return event.kind == Event::KeyPress;
}


PanelSheet::PanelSheet(const Text& title, const Text& icon, View view, float widest, Place place)
    : Fluent(title, icon, widest, place), view_(std::move(view)) {}

void PanelSheet::step(double) {
    if (folded() && uppermost() == this) Sheet::refill();
}

void PanelSheet::fill() {
    Owned<Node> view = view_();
    view->meta().set("hub_embedded", true);
    content->adopt(std::move(view)).expand_y();
}
