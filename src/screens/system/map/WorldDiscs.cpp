#include "screens/system/map/WorldDiscs.h"

#include "base/numbers.h"
#include "platform/textures/TexturePart.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"
#include "rules/body/BodyPresets.h"
#include "rules/body/PlanetTextures.h"
#include "rules/core/Data.h"
#include "rules/system/PlanetRenewLogic.h"
#include "rules/system/SystemLogic.h"
#include "screens/body/BodyPaint.h"
#include "screens/body/PlanetMaps.h"

namespace {

constexpr double TURNS_JOIN = 8 * TAU, WEATHER_JOINS = 1000;
constexpr float SMALLEST = 2;
constexpr int PAINTED_AT_ONCE = 1;                     // a frame: each has to be read from a large page

// Of kept pictures.
constexpr float LARGEST = 640;                         // pixels
constexpr float STRETCHED = 1.1f, TURNED = 0.1f;       // so much larger or smaller, or lit from elsewhere, is soon painted anew
constexpr double SOON = 0.25, LATEST = 2;              // seconds
constexpr double STEP = 1.5;                           // units that the ground may have turned by

float light_strength(const Star& star) {
    if (star.kind() == StarKind::BlackHole) return 0.6f;
    if (star.is_neutron()) return 0.8f;
    return star.kind() == StarKind::BrownDwarf ? 0.7f : 1.15f;
}

}


std::shared_ptr<Material> globe_shader(const BodyLook& look, const Star& star, bool full_quality) {
    auto shader = BodyPaint::material("system_planet", look.shader);
    shader->set("ext", look.extent);
    shader->set("quality", full_quality ? 1 : 0);
    shader->set("light_col", star_colour(star).mix_rgb({1, 1, 1}, 0.55f));
    shader->set("light_k", light_strength(star));
    return shader;
}

// Without a painted surface the shader makes one up.
bool paint_surface(Material& shader, const Bodies& bodies, int64_t index, bool full_quality) {
    const Body body = bodies.at(index);
    Text look = PlanetRenewLogic::visual_id(body);
    Texture albedo, height;
    if (body.scanned() && Data::has_entry(look)) {
        Text preset = BodyPresets::preset_name(Data::get_entry(look));
        int64_t seed = SystemLogic::body_seed(body, index);
        bool hot = look != body.id();
        const auto maps = PlanetTextures::render_pick(preset, seed, hot ? Text() : PlanetTextures::system_id(bodies, index, preset));
        albedo = PlanetMaps::load(maps.albedo);
        if (albedo && full_quality) height = PlanetMaps::load(maps.height);
        if (albedo) shader.set("texture_tint", PlanetStyle::texture_tint(seed));
    }
    // What is read stays with the material, so that it is still there when the other one comes.
    const bool ground = texture_part::is_read(albedo), relief = texture_part::is_read(height);
    if (ground) shader.set("planet_albedo", albedo);
    if (relief) shader.set("planet_height", height);
    if (!ground || !relief) return false;
    shader.set("use_planet_albedo", bool(albedo));
    shader.set("use_planet_height", bool(height));
    return true;
}


WorldDiscs::WorldDiscs() {
    pointer(Pointer::Ignore);
    cover();
    PlanetMaps::arrived.connect(this, [this] {
        for (Globe& globe : globes_) globe.painted = false;
    });
}

void WorldDiscs::read(const MapScene& scene) {
    free_children();
    globes_.assign(scene.bodies.size(), {});
    for (size_t i = 0; i < globes_.size(); ++i) {
        const MapBody& body = scene.bodies[i];
        if (body.belt || body.devoured()) continue;
        globes_[i].shader = globe_shader(body.look, scene.star, scene.full_quality);
        globes_[i].disc = &add<ColourRect>().material(globes_[i].shader).pointer(Pointer::Ignore);
        globes_[i].kept = &add<Snapshot>(Vec2{2, 2}).small_copies(false).pointer(Pointer::Ignore).hide();
        globes_[i].kept->add<ColourRect>().material(globes_[i].shader).cover();
    }
}

void WorldDiscs::follow(const MapScene& scene) {
    int to_paint = PAINTED_AT_ONCE;
    for (size_t i = 0; i < globes_.size() && i < scene.bodies.size(); ++i) {
        Globe& globe = globes_[i];
        if (!globe.disc) continue;

        const MapBody& body = scene.bodies[i];
        float half = body.radius * body.look.extent;
        bool seen = body.mode == MoonMode::Full && body.radius >= SMALLEST && !body.devoured() && scene.in_view(body.at, 2 * half);
        globe.disc->visible(seen && scene.full_quality);
        globe.kept->visible(seen && !scene.full_quality);
        if (!seen) continue;

        (scene.full_quality ? *globe.disc : *globe.kept).rect({body.at - Vec2{half, half}, Vec2{half, half} * 2});
        if (int known = body.scanned(); known != globe.known) {
            globe.known = known;
            globe.shader->set("known", known);
            globe.painted = false;
            globe.side = 0;
        }
        if (globe.known && !globe.painted && to_paint-- > 0) {
            globe.painted = paint_surface(*globe.shader, scene.records, int64_t(i), scene.full_quality);
            if (globe.painted) globe.side = 0;
        }
        set_shader(globe, body, scene);
    }
    if (!scene.full_quality) keep_oldest(scene);
}

void WorldDiscs::set_shader(Globe& globe, const MapBody& body, const MapScene& scene) {
    globe.shader->set("quality", scene.full_quality ? 1 : 0);
    globe.shader->set("town", body.town);
    const Vec2 light = scene.camera.star() - body.at;
    globe.light = light.length() < 0.5f ? Vec2{-1, 0} : light.normalized();
    globe.shader->set("light_dir", globe.light);
    globe.shader->set("rot", float(posmod(body.phase + scene.time * body.look.spin, TURNS_JOIN)));
    globe.shader->set("t_anim", float(std::fmod(scene.time, WEATHER_JOINS)));
}

double WorldDiscs::age(const Globe& globe, const MapBody& body) {
    const float side = globe.kept->width();
    const bool differs = side > globe.side * STRETCHED || side * STRETCHED < globe.side || globe.light.distance(globe.kept_light) > TURNED;
    const double turning = std::fabs(body.look.spin) * double(body.radius);
    const double patience = differs ? SOON : clamp(STEP / std::max(turning, 1e-3), SOON, LATEST);
    return (stage().seconds() - globe.kept_at) / patience;
}

void WorldDiscs::keep(Globe& globe) {
    globe.side = globe.kept->width();
    globe.kept_light = globe.light;
    globe.kept_at = stage().seconds();
    const float scale = stage().scale() * stage().density();
    globe.kept->inner_size({globe.side, globe.side}, std::min(scale, LARGEST / globe.side)).render();
}

// What has changed is shown at once, and of the others one a frame.
void WorldDiscs::keep_oldest(const MapScene& scene) {
    Globe* oldest = nullptr;
    double most = 1;
    for (size_t i = 0; i < globes_.size() && i < scene.bodies.size(); ++i) {
        Globe& globe = globes_[i];
        if (!globe.kept || !globe.kept->visible()) continue;
        if (globe.side <= 0) {
            keep(globe);
        } else if (const double age = WorldDiscs::age(globe, scene.bodies[i]); age >= most) {
            oldest = &globe;
            most = age;
        }
    }
    if (oldest) keep(*oldest);
}
