// What lives in the sky and on the start screen: the emblem, a comet, and signs that nobody reads, dark and lit.
#include "base/palette.h"
#include "kit/pictures/AlienGlyphs.h"
#include "kit/pictures/UiBackground.h"
#include "kit/pictures/VantorLogo.h"
#include "platform/layout/Containers.h"
#include "tests/pages/pages.h"

namespace {

void sky(Node& root) {
    auto& sky = root.add<UiBackground>();
    sky.apply_sky(SkyLogic::make("star_g", 214, 0, 3));
    sky.set_screen("hub");
    auto& comet = root.add<CometStreak>();
    root.after(0.5, [&comet] { comet.fly(); });

    auto& page = root.add<Center>().cover().add<Column>(30);
    page.add<VantorLogo>(180.0f, 54.0f).center_x();
    auto& emblems = page.add<Row>(40).center_x();
    for (float side : {32.0f, 64.0f, 96.0f}) emblems.add<VantorLogo>(side, 0.0f).center_y();
    constexpr Colour COLOURS[] = {palette::CYAN, palette::LIME, palette::LILAC, palette::ORANGE, palette::MAGENTA};
    auto& signs = page.add<Flow>(14).min_width(500);
    for (int i = 0; i < 40; ++i) {
        auto& sign = signs.add<GlyphMark>(28.0f).min_size(28, 28);
        if (i % 2) root.after(0.05, [&sign, colour = COLOURS[i / 2 % 5]] { sign.ignite(colour, 8); });
    }
}

Page page("kit_sky", sky, 2.5);

}
