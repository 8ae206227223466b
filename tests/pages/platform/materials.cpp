// Drawings that pass through shaders, and glass over what lies behind it.
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Label.h"
#include "tests/pages/pages.h"
#include "tests/pages/platform/samples.h"

namespace {

using namespace look;

Node& sample(Node& page, const char* name) {
    auto& cell = page.add<Column>(2);
    auto& room = cell.add<Node>().min_size(SAMPLE).center_x().name(name);
    cell.add<Label>(name).font_size(11).colour(MUTED).text_align(Align::Center);
    return room;
}

void draw_stripes(Canvas& canvas, Vec2 size) {
    for (float x = 0; x < size.x; x += 20) canvas.rect({x, 0, 10, size.y}, GOLD);
    canvas.disc(size / 2, 30, PINK);
}

void add_glass(Node& page) {
    auto& glass = sample(page, "frosted glass");
    glass.add<Drawing>(draw_stripes).cover();
    auto& pane = glass.add<ColourRect>().rect({30, 15, 90, 60});
    auto material = Material::of("rovideze_glass");
    material->set("strength", 1.0f);
    material->set("cut_px", 10.0f);
    material->set("panel_size", Vec2{90, 60});
    pane.material(material).backdrop(true);

    auto& plate = sample(page, "lit plate").add<ColourRect>().cover();
    material = Material::of("ui_plate");
    material->set("plate_size", SAMPLE - Vec2{36, 36});
    material->set("accent", CYAN);
    material->set("cut", 14.0f);
    material->set("corners", 5);
    material->set("fill_alpha", 0.9f);
    plate.material(material);
}

void add_tints(Node& page) {
    for (const auto& [name, colour] : {std::pair("tinted icon, pink", PINK), std::pair("tinted icon, cyan", CYAN)}) {
        auto material = Material::of("icon_tint");
        material->set("tint", colour);
        sample(page, name).add<TextureRect>(checkers()).cover(10).material(material);
    }
}

void add_blends(Node& page) {
    sample(page, "light added up").add<Drawing>([light = Texture::from(Image::radial(64, CYAN, CYAN.with_alpha(0)))](Canvas& canvas, Vec2) {
        for (float x : {10.0f, 35.0f, 60.0f}) canvas.texture(light, {x, 5, 80, 80}, {0.5f, 0.5f, 0.5f, 1}, Blend::Add);
    }).cover();

    auto& faded = sample(page, "halves over each other");
    for (float x : {10.0f, 40.0f, 70.0f}) faded.add<ColourRect>(WHITE).rect({x, 10, 60, 70}).opacity(0.5f).tint(PINK);
}

void materials(Node& root) {
    root.add<ColourRect>(GROUND).cover();
    auto& page = root.add<Scroll>().cover(8).add<Grid>(1, 8).cell_width(SAMPLE.x);
    add_glass(page);
    add_tints(page);
    add_blends(page);
}

Page materials_page("platform_materials", materials, 0.1);

}
