#include "screens/colony/ColonySwitches.h"

#include "base/text.h"
#include "platform/layout/Scroll.h"
#include "rules/core/DebugArgs.h"
#include "screens/colony/ColonyScreen.h"
#include "screens/colony/build/BuildRec.h"

namespace {

using Order = BuildOrder::Kind;

Cell cell(const char* prefix) {
    const Text at = DebugArgs::value(prefix);
    return at.empty() ? Cell{} : Cell::of(at);
}

}


void ColonySwitches::apply(ColonyScreen& screen) {
    if (Place at = Place::of(DebugArgs::value("--colony-key=")); !at.empty()) screen.select_colony(at);
    screen.refresh();
    if (screen.mode_ != ColonyScreen::Mode::Colony) return;

    choose(screen);
    ask(screen);
    play(screen);
    double way = 0;
    if (text::read_real(DebugArgs::value("--colony-scroll=").view(), way)) {
        screen.after_frames(3, [&screen, way] {
            for (Scroll* part : {screen.page_.get(), screen.middle_.get()}) part->value({0, float(way)});
        });
    }
}

void ColonySwitches::choose(ColonyScreen& screen) {
    if (const auto at = cell("--colony-cell="); ColonyLogic::in_grid(at)) screen.select(at);
    if (DebugArgs::has("--colony-snooze")) screen.advice_->put_aside(true);
    if (DebugArgs::has("--colony-menu")) screen.open_menu(screen.cell_);
    if (Text id = DebugArgs::value("--colony-card="); !id.empty()) screen.open_building(id);
    if (Text id = DebugArgs::value("--colony-place="); !id.empty()) screen.start_placing(id);
}

void ColonySwitches::ask(ColonyScreen& screen) {
    if (Text id = DebugArgs::value("--colony-pick="); !id.empty()) {
        const ColonyLogic::Spot spot = ColonyLogic::auto_place(screen.at_, id, screen.cell_);
        screen.ask({Order::Build, screen.at_, id, spot.at, spot.turned});
    }
    if (const auto at = cell("--colony-upgrade="); ColonyLogic::in_grid(at)) screen.ask(Order::Upgrade, at);
    if (const auto at = cell("--colony-demolish="); ColonyLogic::in_grid(at)) screen.ask(Order::Demolish, at);
}

void ColonySwitches::play(ColonyScreen& screen) {
    const std::vector<Text> parts = text::split(DebugArgs::value("--colony-fx=").view(), ",");
    if (parts.size() < 3) return;

    const Text name = parts[0];
    const auto kind = name == "start" ? BuildFx::Kind::Start : name == "upgrade" ? BuildFx::Kind::Upgrade
                    : name == "demolish" ? BuildFx::Kind::Demolish : BuildFx::Kind::Complete;
    const auto at = Cell::of(parts[1] + "," + parts[2]);
    screen.after_frames(6, [&screen, kind, at] {
        (ColonyLogic::sector_rule(screen.at_) ? screen.sectors_ : screen.land_)->play(kind, at);
    });
}
