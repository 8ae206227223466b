#include "kit/widgets/Sheet.h"

#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "kit/PhoneSizes.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Stage.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float GAP = 12;                              // also what is left around the middle for its glow

// In the middle of the window, as high as it would like to be and as there is room.
class Place : public Fluent<Place> {
public:
    Place(float widest, bool tall) : widest_(widest), tall_(tall) { cover(); }

protected:
    void arrange(Vec2 size) override {
        const Vec2 room = size - Vec2{std::round(u(10)), std::round(u(14))} * 2;
        for (Node& child : members()) {
            const float width = std::min(std::max(widest_, child.least_width()), room.x);
            const float height = tall_ ? room.y : std::min(child.least_height(width), room.y);
            place(child, {std::floor((size.x - width) / 2), std::floor((size.y - height) / 2), width, height});
        }
    }

private:
    float widest_;
    bool tall_;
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


Sheet::Sheet(const Text& title, const Text& icon, float widest, bool tall)
    : title_(title), icon_(icon), widest_(widest), tall_(tall) {
    cover().order(90).pointer(Pointer::Stop).focus(Focus::All).name("Sheet");
}

void Sheet::build() {
    keep_focus(true);
    scrim_ = &UiKit::scrim(*this, 0.62f);
    panel_ = &add<Place>(std::max(widest_, u(widest_)), tall_).add<NeonPanel>(NEON_BLUE).padding(22).fill_alpha(0.86f);
    refill();
    UiKit::pop_in(*panel_);
}

void Sheet::refill() {
    panel_->free_children();
    auto& frame = panel_->add<Frame>();
    auto& head = frame.head();
    if (!icon_.empty()) head.add<NeonIcon>(icon_, u(38)).ring().center_y();
    heading_ = &HubKit::label(head, title_, 21).font(UiKit::FONT_DISPLAY).shorten().expand_x().center_y();
    UiKit::glow_text(*heading_, NEON_BLUE, 0.5f).colour(WHITE);
    auto& cross = HubWidgets::btn(head, "", "close").center_y().accessible(tr("tips.ui.close"));
    cross.pressed.connect(this, [this] { close(); });
    content = &frame.middle();
    foot = &frame.foot();
    fill();
}

void Sheet::title(const Text& title) {
    title_ = title;
    heading_->text(title);
}

// Whoever is writing keeps the field and what stands in it.
void Sheet::notified(Notice notice) {
    if (notice == Notice::WindowResized && !stage().typing()) later_once("refill", [this] { refill(); });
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
    : Fluent(title, icon, 720.0f, true), panel_(std::move(panel)) {
    panel_->meta().set("hub_embedded", true);
}

void PanelSheet::fill() { content->adopt(std::move(panel_)).expand_y(); }
