#include "screens/galaxy/UniverseList.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/Visible.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonIcon.h"
#include "rules/core/Sim.h"
#include "rules/economy/Price.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "screens/galaxy/GalaxyMiniature.h"
#include "screens/galaxy/SystemFacts.h"

namespace {

constexpr float ROW_HEIGHT = 84, ROW_HEIGHT_PHONE = 110, FRAME = 28;

// What it takes to get there; nothing for the home galaxy.
Refusal way_there(const Text& galaxy, const GalaxyLogic::GalaxyInfo& info) {
    if (!info.open) return navigation_needed(info.nav);
    if (galaxy == GalaxyGen::HOME_ID) return {};
    return fmt(tr("ui.galaxy.flight"), to_whole(info.hours), Price::text(info.cost));
}

// What research and a journey change while one looks.
Text all_ways() {
    Text all = GalaxyLogic::current_galaxy();
    for (const GalaxyGen::Galaxy& galaxy : GalaxyGen::galaxies())
        all = all + "|" + way_there(galaxy.id, GalaxyLogic::galaxy_info(galaxy.id)).text;
    return all;
}

Label& write(Node& column, const Text& text, float size, const Colour& colour) {
    return column.add<Label>(text).font_size(UiKit::readable(size)).colour(colour).wrap();
}

void add_galaxy(Column& list, const GalaxyGen::Galaxy& galaxy, bool on_view, const std::function<void()>& choose) {
    const GalaxyLogic::GalaxyInfo info = GalaxyLogic::galaxy_info(galaxy.id);
    auto& button = list.add<NeonButton>(Text(), on_view ? NeonButton::Primary : NeonButton::Ghost, palette::NEON_BLUE);
    button.name(galaxy.id).least_height(UiKit::is_phone() ? ROW_HEIGHT_PHONE : ROW_HEIGHT);
    button.enabled(info.open);
    button.pressed.connect(choose);

    auto& row = button.add<Margin>(14, 8).cover().pointer(Pointer::Ignore).add<Row>(12);
    if (!info.open) row.add<NeonIcon>("lock", 20).colour(palette::MUTED).center_y();
    auto& texts = row.add<Column>(3).expand_x().center_y();
    Text name = tr(galaxy.name_key);
    if (info.current) name = name + "  ·  " + tr("ui.galaxy.here");
    write(texts, name, 16, info.open ? palette::WHITE : palette::MUTED).font(UiKit::FONT_BOLD);
    button.accessible(name);
    const Refusal way = way_there(galaxy.id, info);
    if (!way.text.empty()) ReqLink::lead(write(texts, {}, 13, palette::MUTED), way.text, way.way);
    row.add<GalaxyMiniature>(galaxy.id, info.open).center_y();
}

}

UniverseList::UniverseList() {
    name("UniverseList").accent(palette::NEON_BLUE).padding(20).floating(true).fill_alpha(0.9f).white_tick(false);
    hide();
}

void UniverseList::build_panel() {
    scroll_ = &add<ShortScroll>();
    list_ = &scroll_->add<Column>(8);
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) {
        later_once("refresh", [this] { if (visible() && all_ways() != ways_shown_) fill(); });
    });
}

void UniverseList::fit_height(float room) { scroll_->at_most(room - FRAME); }

void UniverseList::toggle(const Text& on_view) {
    on_view_ = on_view;
    visible(!visible());
    if (visible()) fill();
}

bool UniverseList::input_last(const Event& event) {
    if (!visible() || !event.cancel()) return false;
    hide();
    return true;
}

// Made anew on each opening. Looking at the list is enough to bring the outer galaxies into being.
void UniverseList::fill() {
    GalaxyGen::ensure_extras();
    ways_shown_ = all_ways();
    list_->free_children();
    write(*list_, capitals(tr("ui.galaxy.universe")), 13, palette::MUTED);
    for (const GalaxyGen::Galaxy& galaxy : GalaxyGen::galaxies())
        add_galaxy(*list_, galaxy, galaxy.id == on_view_, [this, id = galaxy.id] {
            hide();
            chosen(id);
        });
}
