// What the player can set.
#include "kit/pictures/UiBackground.h"
#include "rules/core/Sim.h"
#include "screens/tutorial/SettingsPanel.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

Page page("settings", [](Node& root) {
    Sim::new_game(late_game::SEED);
    root.add<UiBackground>();
    root.add<SettingsPanel>();
});

}
