// The wardrobe, and the Vessa in all her coats as she looks from near, in lists and on the map.
#include "base/palette.h"
#include "base/translate.h"
#include "kit/Type.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Sim.h"
#include "rules/vessa/SkinLogic.h"
#include "screens/system/map/VessaPicture.h"
#include "screens/vessa/SkinStore.h"
#include "screens/vessa/VessaHullArt.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

void show_store(Node& root, const char* tab, const char* cls = "heavy", double dark_matter = 400) {
    late_game::build();
    Sim::add_resource("dark_matter", dark_matter - Sim::get_resource("dark_matter"));
    root.add<SkinStore>(tab, cls);
}

void draw_coats(Canvas& canvas, Vec2 size) {
    constexpr int COLUMNS = 4, ROWS = 3;
    const Vec2 each = size / Vec2{COLUMNS, ROWS};
    canvas.rect({{}, size}, palette::GRAPHITE);
    int number = 0;
    for (Text coat : SkinLogic::vessa_ids()) {
        const Vec2 at = each * Vec2{float(number % COLUMNS), float(number / COLUMNS)};
        ++number;
        const float side = std::min(0.62f * each.x, each.y - 30);
        const Texture scene = Texture::load(coat == "forge" ? "assets/art/orbit/vessa.webp" : fmt("assets/art/vessa/%s.webp", coat)),
                      hull = VessaHullArt::in_coat(coat);
        canvas.texture(scene, {at + Vec2{4, 4}, {side, side * scene.size().y / scene.size().x}});
        canvas.texture(hull, {at + Vec2{side + 10, 4}, {0.5f * side, 0.5f * side}});
        canvas.texture(hull, {at + Vec2{side + 10, 0.55f * side}, {64, 64}});
        VessaPicture(coat).draw(canvas, {at + Vec2{side + 120, 0.55f * side + 32}, {1, 0}, 48, false}, 0, 1);
        canvas.text(UiKit::FONT_REGULAR, at + Vec2{6, each.y - 8}, tr("skin." + coat), 15, palette::WHITE);
    }
}

void show_coats(Node& root) {
    Sim::new_game(7);
    root.add<Drawing>(draw_coats).cover();
}

Page pages[] = {{"wardrobe", [](Node& root) { show_store(root, "vessa"); }},
                {"wardrobe_lines", [](Node& root) { show_store(root, "fleet"); }},
                {"wardrobe_agile", [](Node& root) { show_store(root, "fleet", "agile", 20); }},
                {"vessa_coats", show_coats}};

}
