#include "base/translate.h"
#include "kit/pictures/UiBackground.h"
#include "kit/widgets/RadialMenu.h"
#include "tests/pages/pages.h"

static Page ring("kit_ring", [](Node& root) {
    root.add<UiBackground>().set_screen("ship");
    auto& screen = root.add<Node>().cover();
    std::vector<RadialMenu::Item> items;
    const char* icons[] = {"galaxy", "base", "research", "ship", "united", "chat"};
    const char* names[] = {"galaxy", "colony", "research", "fleet", "hub", "chat"};
    const Colour accents[] = {palette::COSMIC, palette::CYAN, palette::LILAC, palette::NEON_BLUE, palette::ORANGE, palette::LIME};
    for (int i = 0; i < 6; ++i) items.push_back({names[i], icons[i], tr(fmt("ui.screen.%s", names[i])), accents[i]});
    screen.later([&screen, items] { RadialMenu::open(screen, items, screen.size() / 2, {}, 130); });
});
