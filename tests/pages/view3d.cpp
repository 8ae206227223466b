#include "base/text.h"
#include "platform/view3d/View3d.h"
#include "base/numbers.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/Label.h"
#include "tests/pages/pages.h"

namespace {

const Colour STEEL = Colour::hex(0x9aa8b8), COPPER = Colour::hex(0xd08850), SEA = Colour::hex(0x3070b0),
             WHITE = {1, 1, 1};

std::shared_ptr<Material> material(const Colour& albedo, float metallic, float roughness) {
    auto made = Material::of("surface");
    made->set("albedo", albedo);
    made->set("metallic", metallic);
    made->set("roughness", roughness);
    return made;
}

std::shared_ptr<Material> lamp_material(const Colour& colour, float energy) {
    auto made = material(colour, 0, 0.35f);
    made->set("emission", colour);
    made->set("emission_energy", energy);
    return made;
}

View3d& studio(Node& parent) {
    auto& view = parent.add<View3d>().expand().background(Colour::hex(0x0c1420)).ambient(Colour::hex(0xa7c8ff), 0.3f);
    view.world().add().turn(looking({0.6f, -0.7f, -0.6f})).lamp({Colour::hex(0xfff2e0), 1.6f});
    view.world().add().turn(looking({-0.8f, 0.3f, 0.5f})).lamp({Colour::hex(0x69b1f1), 0.6f});
    view.camera().at = {0, 1.1f, 5};
    view.camera().look_at({0, 0, 0});
    return view;
}

void show_shapes(Node& parent) {
    const Mesh shapes[] = {Mesh::sphere(), Mesh::box({1.5f, 1.5f, 1.5f}), Mesh::cylinder(0.3f, 0.9f, 1.7f),
                           Mesh::torus(0.8f, 0.25f, 72, 24), Mesh::disk()};
    View3d& view = studio(parent);
    view.camera().at = {0, 1.5f, 6.5f};
    view.camera().look_at({0, 0, 0});
    for (int i = 0; i < 5; ++i)
        view.world()
            .add(shapes[i], material(i % 2 ? COPPER : SEA, 0, 0.5f))
            .place({float(i - 2) * 2.1f, 0, 0})
            .turn(turned(0.5f, Y_AXIS));
}

void show_materials(Node& parent) {
    View3d& view = studio(parent);
    view.camera().at = {0, 0, 9};
    view.camera().turn = NO_TURN;
    for (int row = 0; row < 2; ++row)
        for (int i = 0; i < 5; ++i)
            view.world()
                .add(Mesh::sphere(), material(row ? COPPER : STEEL, float(row), 0.1f + 0.2f * float(i)))
                .place({float(i - 2) * 2.1f, 1.1f - 2.2f * float(row), 0});
}

std::shared_ptr<Material> mapped_metal() {
    auto made = material(WHITE, 0.6f, 0.9f);
    auto wear = [&](const char* map, const char* part) {
        made->set(map, Texture::load(Text("assets/mega/throne/shell-") + part + ".png"));
    };
    wear("albedo_map", "albedo");
    wear("normal_map", "normal");
    wear("surface_map", "roughness");
    wear("emission_map", "emission");
    made->set("emission", WHITE);
    return made;
}

// A ring of boxes that is one mesh, lamps in two colours, a line behind and before the ball, and glass in front.
void show_lights(Node& parent) {
    View3d& view = studio(parent);
    Part& rig = view.world().add().turn(turned(0.35f, X_AXIS));
    rig.add(Mesh::sphere(), mapped_metal());
    std::vector<Mat4> around;
    for (int i = 0; i < 28; ++i)
        around.push_back(glm::mat4_cast(turned(float(TAU) * float(i) / 28, Y_AXIS)) *
                         glm::translate(Mat4(1), {0, 0, 1.05f}));
    rig.add(Mesh::box({0.12f, 0.08f, 0.05f}).repeated(around), lamp_material(Colour::hex(0xffd1a1), 0.8f));
    for (int i = 0; i < 2; ++i) {
        const Colour colour = i ? Colour::hex(0xff5a4a) : Colour::hex(0x3fd8ff);
        Part& moon =
            rig.add(Mesh::sphere(32, 16, 0.12f), lamp_material(colour, 2)).place({i ? 1.7f : -1.6f, 0.2f, 0.6f});
        moon.lamp({colour, 2, 3, 1.6f});
    }
    std::vector<Vec3> orbit;
    for (int i = 0; i < 128; ++i)
        orbit.push_back(
            {1.8f * std::cos(float(TAU) * float(i) / 128), 0.2f, 1.8f * std::sin(float(TAU) * float(i) / 128)});
    auto trace = Material::of("line");
    trace->set("colour", Colour::hex(0x3fd8ff, 0.6f));
    rig.add(Mesh::line(orbit, true), trace).hides(false).both_sides(true).priority(1);
    rig.add(Mesh::quad({0.5f, 0.5f}), material(Colour::hex(0x60ff90, 0.35f), 0, 0.1f))
        .place({0.5f, -0.3f, 1.5f})
        .hides(false)
        .priority(2);
}

Page shapes(
    "view3d_shapes",
    [](Node& root) {
        auto& rows = root.add<Column>(4).cover();
        show_shapes(rows);
        auto& below = rows.add<Row>(4).expand();
        show_materials(below);
        show_lights(below);
    },
    0.1);

}
