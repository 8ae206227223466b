#include "screens/main/WeekChip.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Type.h"
#include "platform/tree/Stage.h"
#include "rules/core/Sim.h"
#include "rules/events/WeeklyEvents.h"
#include "screens/hub/HubDash.h"

#include <cmath>

namespace {

constexpr float WIDE_FROM = 1500, HEIGHT = 40;

constexpr float RIGHT = 6;

// Where things stand in it, with room for the name and without.
struct Layout {
    float width, icon, icon_x, label_x, font;
    float label_width() const { return width - label_x - RIGHT; }
};
constexpr Layout WIDE = {216, 20, 10, 38, 12}, SMALL = {92, 18, 11, 34, 13};

}

WeekChip::WeekChip() : Fluent(Text(), Ghost, palette::NEON_BLUE) { cut(20).least_height(0).center_y(); }

void WeekChip::build() {
    NeonButton::build();
    icon_ = &add<NeonIcon>("calendar", SMALL.icon).pointer(Pointer::Ignore).name("Icon");
    label_ = &add<Label>().line_spacing(-3).pointer(Pointer::Ignore);
}

void WeekChip::place(bool wide) {
    const Layout& layout = wide ? WIDE : SMALL;
    min_size(layout.width, HEIGHT);
    icon_->rect({layout.icon_x, std::round((HEIGHT - layout.icon) / 2), layout.icon, layout.icon});
    label_->style({UiKit::FONT_BOLD, layout.font, palette::WHITE}).rect({layout.label_x, 0, layout.label_width(), HEIGHT});
}

void WeekChip::refresh(bool room) {
    const WeeklyEvents::Week event = Sim::started() && room ? WeeklyEvents::current() : WeeklyEvents::Week();
    visible(!event.empty());
    if (event.empty() || !label_) return;

    bool wide = stage().size().x >= WIDE_FROM;
    Text name = tr(event.name_key), left = HubDash::week_left();
    const bool reward = WeeklyEvents::claimable_count() > 0;
    if (!shown_.anew(wide, name, left, reward)) return;

    place(wide);
    Text short_name = ::shorten(UiKit::FONT_BOLD, WIDE.font, name, WIDE.label_width());
    label_->text(wide ? fmt("%s\n%s", short_name, left) : text::split(left, " ").front());
    icon_->icon(reward ? "gift" : "calendar");
    accent(reward ? palette::LIME : palette::NEON_BLUE);
    tooltip(labelled(tr("ui.hub3.title.weekly"), name + " · " + left)).accessible(name);
}
