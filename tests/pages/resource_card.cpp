#include "kit/pictures/UiBackground.h"
#include "kit/resources/ResourceCard.h"
#include "rules/core/Sim.h"
#include "tests/pages/pages.h"

namespace {

Page card("resource_card", [](Node& root) {
    Sim::new_game(214);
    root.add<UiBackground>().set_screen("hub");
    ResourceCard::open(root, "metal", 900);
});

}
