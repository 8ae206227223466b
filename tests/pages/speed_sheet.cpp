#include "kit/pictures/UiBackground.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/shop/ShopLogic.h"
#include "screens/shop/SpeedSheet.h"
#include "tests/pages/pages.h"

namespace {

void sheet(Node& root) {
    Sim::new_game(214);
    for (const char* item : {"skip_build_15m", "skip_build_1h"}) ShopLogic::add_item(item, 4);
    const Clock::Task task = Clock::start_task("colony_build", 14000, {{"building", "power_solar"}});
    Clock::skip(7000);
    root.add<UiBackground>().set_screen("colony");
    SpeedSheet::open(root, task.whole("id"));
}

Page page("speed_sheet", sheet);

}
