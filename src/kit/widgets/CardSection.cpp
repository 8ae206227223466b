#include "kit/widgets/CardSection.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"

using namespace palette;
using UiKit::readable, UiKit::touchable;

namespace {

constexpr float WIDEST_TAG = 345;
constexpr int FEW_LINES = 3, FEW_LINES_PHONE = 5;
constexpr double TICK = 0.5;

}

CardSection::CardSection() : Fluent(8) { hide(); }

void CardSection::build() {
    Sim::state_changed.connect(this, [this] { later_once("refresh", [this] { refresh(); }); });
    every(TICK, [this] {
        if (!visible_in_tree()) return;
        tick();
        refresh();
        for (const auto& show : live_) show();
    });
    refresh();
}

void CardSection::set_system(int64_t system) {
    system_ = system;
    refresh();
}

void CardSection::refresh() {
    const Economy::Look look;
    if (!in_tree() || !shown_.anew(Sim::events(), system_, Sim::started() ? unannounced() : List())) return;

    free_children();
    live_.clear();
    place_ = {};
    if (Sim::started()) fill();
    visible(child_count() > 0);
}

void CardSection::live(std::function<void()> show) {
    show();
    live_.push_back(std::move(show));
}

void CardSection::count_down(Chip& tag, std::function<double()> seconds) {
    live([&tag, seconds = std::move(seconds)] { tag.value(Clock::format_duration(seconds())); });
}

void CardSection::follow(NeonProgress& bar, const Clock::Task& task) {
    live([&bar, task] { bar.value(Clock::task_progress(task)).amount(Clock::format_duration(Clock::task_remaining(task))); });
}

Label& CardSection::add_heading(const Text& title, const Text& aside) {
    auto& row = place().add<Row>(8);
    auto& heading = row.add<Label>(capitals(title));
    heading.font(UiKit::FONT_BOLD).font_size(readable(11)).colour(MUTED.with_alpha(0.9f)).shorten().expand_x();
    if (!aside.empty()) row.add<Label>(aside).font(UiKit::FONT_MONO).font_size(readable(11)).colour(MUTED);
    return heading;
}

Label& CardSection::add_name(const Text& name) {
    return place().add<Label>(name).font(UiKit::FONT_DISPLAY).font_size(readable(18)).colour(WHITE).shorten();
}

Label& CardSection::add_caption(const Text& text) {
    const int most = UiKit::is_handheld() ? FEW_LINES_PHONE : FEW_LINES;
    return place().add<Label>(text).font_size(readable(13)).colour(MUTED).wrap().lines_at_most(most);
}

NeonProgress& CardSection::add_bar(const Text& caption, const Text& value, double ratio, const Colour& colour) {
    return place().add<NeonProgress>(colour).caption(caption).amount(value).value(ratio);
}

Chip& CardSection::add_tag(Flow& tags, const Tag& tag) {
    const Chip::Content content{.value = tag.value, .caption = tag.caption, .icon = tag.icon, .edge = tag.colour,
                                .caption_colour = tag.colour, .size = readable(13), .mono = false};
    return tags.add<Chip>(content).widest(touchable(WIDEST_TAG)).tooltip(tag.caption);
}
