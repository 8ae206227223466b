#include "kit/widgets/Sheet.h"

#include "base/translate.h"
#include "kit/hub/HubKit.h"
#include "kit/widgets/Pieces.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Stage.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr int LAYER = 80;
constexpr float GAP = 12;                              // also what is left around the middle for its glow

constexpr float UPRIGHT = 1.05f, MOST_BELOW = 0.85f;   // of the window's width and height

// As high as its frame would like to be and as there is room.
class Room : public Fluent<Room> {
public:
    Room(float widest, Sheet::Place place) : widest_(widest), place_(place) { cover(); }

protected:
    void arrange(Vec2 size) override {
        const Vec2 edge = {std::round(u(10)), std::round(u(14))}, room = size - edge * 2;
        const bool below = place_ == Sheet::Below && size.y > UPRIGHT * size.x;
        for (Node& child : members()) {
            const float width = std::min(std::max(widest_, child.least_width()), room.x), most = below ? MOST_BELOW * size.y : room.y;
            const float height = place_ == Sheet::Tall ? most : std::min(child.least_height(width), most);
            const float top = below ? size.y - edge.y - height : (size.y - height) / 2;
            place(child, {std::floor((size.x - width) / 2), std::floor(top), width, height});
        }
    }

private:
    float widest_;
    Sheet::Place place_;
};

// Head, middle and foot below each other. It asks for room for all of the middle, which scrolls in what is left of it.
class Frame : public Fluent<Frame> {
public:
    Row& head() { return *head_; }
    Column& middle() { return *middle_; }
    Column& foot() { return *foot_; }

protected:
    void build() override {
        head_ = &add<Row>(std::round(u(10)));
        scroll_ = &add<Scroll>(Scrolling::Automatic).pointer(Pointer::Pass);
        middle_ = &scroll_->add<Margin>(GAP).add<Column>(std::round(u(10)));
        foot_ = &add<Column>(std::round(u(10)));
    }

    float content_width() override { return std::max({head_->least_width(), middle_->least_width(), foot_->least_width()}); }

    float content_height(float width) override { return middle_->least_height(width) + around(width); }

    void arrange(Vec2 size) override {
        const float head = head_->least_height(size.x), foot = foot_->least_height(size.x);
        place(*head_, {0, 0, size.x, head});
        place(*scroll_, Rect{0, head + GAP, size.x, size.y - around(size.x)}.grown(GAP));
        place(*foot_, {0, size.y - foot, size.x, foot});
    }

private:
    float around(float width) {
        const float foot = foot_->least_height(width);
        return head_->least_height(width) + GAP + (foot > 0 ? foot + GAP : 0);
    }

    Handle<Row> head_;
    Handle<Scroll> scroll_;
    Handle<Column> middle_, foot_;
};

}


Sheet::Sheet(const Text& title, const Text& icon, float widest, Place place)
    : Fluent(LAYER), title_(title), icon_(icon), widest_(widest), place_(place) {
    pointer(Pointer::Stop).focus(Focus::All).name("Sheet");
}

void Sheet::build() {
    keep_focus(true);
    scrim_ = &UiKit::scrim(*this, 0.72f);
    auto& room = add<Room>(std::max(widest_, u(widest_)), place_);
    panel_ = &room.add<NeonPanel>(NEON_BLUE).white_tick(false).padding(22).fill_alpha(0.9f);
    refill();
    UiKit::pop_in(*panel_);
}

void Sheet::refill() {
    panel_->free_children();
    auto& frame = panel_->add<Frame>();
    auto& head = frame.head();
    if (!icon_.empty()) head.add<NeonIcon>(icon_, u(38)).ring().center_y();
    heading_ = &Pieces::window_title(head, title_);
    add_tags(head);
    Pieces::cross(head).pressed.connect(this, [this] { close(); });
    content = &frame.middle();
    foot = &frame.foot();
    fill();
}

void Sheet::title(const Text& title) {
    title_ = title;
    heading_->text(title);
}

// Whoever is writing keeps the field, in sight above a phone's keyboard, and what stands in it.
void Sheet::notified(Notice notice) {
    if (notice != Notice::WindowResized) return;
    later_once("refill", [this] {
        Node* field = stage().typing() ? stage().focused() : nullptr;
        if (!field) refill();
        else if (auto* scroll = field->above<Scroll>()) scroll->reveal(*field);
    });
}

bool Sheet::input(const Event& event) {
    if (event.press(Mouse::Left) && panel_ && !panel_->window_rect().has(event.window)) close();
    return event.pointer();
}

bool Sheet::input_last(const Event& event) {
    if (!event.cancel()) return false;
    close();
    return true;
}

void Sheet::close() {
    if (std::exchange(closing_, true)) return;

    closed();
    UiKit::scrim_out(&*scrim_);
    UiKit::pop_out(*panel_, [this] { free(); });
}


PanelSheet::PanelSheet(const Text& title, const Text& icon, Owned<Node> panel)
    : Fluent(title, icon, 720.0f, Tall), panel_(std::move(panel)) {
    panel_->meta().set("hub_embedded", true);
}

void PanelSheet::fill() { content->adopt(std::move(panel_)).expand_y(); }
