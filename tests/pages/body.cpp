#include "kit/UiBackground.h"
#include "rules/body/BodyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/SystemLogic.h"
#include "screens/body/BodyScreen.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

void show(Node& root) {
    root.add<UiBackground>().set_screen("body");
    root.add<BodyScreen>().cover();
}

template <int64_t body> void world(Node& root) {
    late_game::build();
    SystemLogic::debug_mark_scanned(0);
    SystemLogic::select_body(0, body);
    show(root);
}

Page earth("body_world", world<0>);
Page belt("body_belt", world<2>);
Page giant("body_giant", world<3>);
Page star("body_star", [](Node& root) {
    late_game::build();
    BodyLogic::set_current(SystemGen::ensure(0).text("star_id"));
    show(root);
});

}
