#include "base/numbers.h"
#include "base/text.h"
#include "screens/body/BodyModel.h"
#include "screens/body/BodyPaint.h"
#include "screens/body/PlanetMaps.h"

using namespace BodyPaint;

namespace {

const Vec3 SECOND_SUN_WAY = glm::normalize(Vec3(0.85f, -0.15f, 0.35f));
const Colour LONELY_LIGHT = {0.6f, 0.7f, 1}, NIGHT_LIGHT = {0.45f, 0.55f, 0.8f};
constexpr float CLOUD_HEIGHT = 1.009f;

const Mesh& ball() {
    static const Mesh mesh = Mesh::sphere(160, 80);
    return mesh;
}

const Mesh& small_ball() {
    static const Mesh mesh = Mesh::sphere(48, 24);
    return mesh;
}

const Mesh& ring_disk() {
    static const Mesh mesh = Mesh::disk(192);
    return mesh;
}

const Mesh& open_cone() {
    static const Mesh mesh = Mesh::cylinder(0, 1, 1, 20, 6, false);
    return mesh;
}

Colour times(const Colour& colour, float by) { return {colour.r * by, colour.g * by, colour.b * by}; }

Colour host_light(double kelvin) { return kelvin > 0 ? BodyPresets::blackbody(kelvin) : LONELY_LIGHT; }


class PlanetModel : public BodyModel {
public:
    PlanetModel(Part& world, const BodyPreset& preset, const PlanetTextures::Maps& maps)
        : preset_(preset),
          air_(preset_.air),
          rings_(preset_.rings),
          gas_(preset.kind == BodyPreset::Kind::Gas),
          seed_(float(preset.seed)),
          energy_(float(preset.light)),
          light_(host_light(preset.host_k)),
          tilt_(world.add()),
          spin_(tilt_.add()) {
        tilt_.turn(tipped(float(preset.forward), float(preset.tilt)));
        spin_.turn(turned(float(TAU) / 2, Y_AXIS));
        choose_clouds(maps);
        add_surface(maps);
        if (!clouds_.empty()) add_clouds();
        if (air_.strength > 0) add_air();
        if (rings_) add_rings();
        for (const BodyPreset::Moon& moon : preset.moons) add_moon(moon);
        if (preset.tail.length > 0) add_tail(world);
    }

    void step(double dt) override {
        spin_.turn(turned(float(preset_.spin * dt), Y_AXIS) * spin_.turn());
        for (Moon& moon : moons_) {
            moon.phase = posmod(moon.phase + moon.speed * dt, TAU);
            place(moon);
        }
    }

private:
    struct Moon {
        Part* part;
        double distance, speed, phase, lean;
    };

    // A set that has painted clouds brings them along. Giants are clouds themselves.
    void choose_clouds(const PlanetTextures::Maps& maps) {
        clouds_ = preset_.clouds;
        cloud_map_ = gas_ ? Texture() : PlanetMaps::load(maps.clouds);
        if (cloud_map_ && clouds_.empty()) clouds_ = Record{{"coverage", 0.5}, {"density", 0.95}, {"scale", 2.6}};
    }

    void shine_on(Material& material) const {
        material.set("sun_dir", as_setting(SUN_WAY));
        material.set("light_col", light_);
        material.set("light_energy", energy_);
        material.set("ambient_col", times(NIGHT_LIGHT, float(preset_.ambient) * 1.6f));
        if (preset_.second_host_k <= 0) return;
        material.set("sun2_dir", as_setting(SECOND_SUN_WAY));
        material.set("light2_col", times(host_light(preset_.second_host_k), 0.45f));
    }

    void shine_through_air(Material& material) const {
        shine_on(material);
        material.set("sunset_col", air_.sunset);
        material.set("atmo_thick", clamp(air_.strength * 0.75f, 0.0f, 1.0f));
    }

    void add_surface(const PlanetTextures::Maps& maps) {
        const Texture albedo = PlanetMaps::load(maps.albedo);
        const Text shader = Text(gas_ ? "body_gas" : "body_rocky") + (albedo ? "_map" : "");
        scanned_ = material(shader.c_str(), ground(maps));
        if (albedo) paint(albedo, maps);
        shine_through_air(*scanned_);
        if (!gas_ && !clouds_.empty()) cast_cloud_shadows();
        if (gas_ && rings_) cast_ring_shadows();
        spin_.add(ball(), scanned_);
    }

    // That of its painted set, so that a world has the same lands here and on the map of its system. Its shape and its
    // air are its own.
    Record ground(const PlanetTextures::Maps& maps) const {
        const Record& own = preset_.surface;
        Record ground = maps.surface();
        if (ground.empty()) return own;
        for (const char* name : {"shape_amt", "shape_stretch", "atmo_col", "atmo_rim", "texture_tint"}) {
            ground.erase(name);
            if (own.has(name)) ground.set(name, own.get(name));
        }
        return ground;
    }

    // What the set lacks the shader makes up.
    void paint(const Texture& albedo, const PlanetTextures::Maps& maps) {
        scanned_->set("albedo_tex", albedo);
        if (preset_.map_glow > 0 && !scanned_->find("tex_emit")) scanned_->set("tex_emit", float(preset_.map_glow));
        if (!gas_) wear("height_tex", "tex_height_present", maps.height);
        if (!gas_) wear("rough_tex", "tex_rough_present", maps.roughness);
        wear("emit_tex", "tex_emit_present", maps.emissive);
    }

    void wear(const char* name, const char* present, const Text& path) {
        const Texture texture = PlanetMaps::load(path);
        if (!texture) return;
        scanned_->set(name, texture);
        scanned_->set(present, true);
    }

    void cast_cloud_shadows() {
        for (const char* name : {"coverage", "scale", "density"}) scanned_->set(Text("cl_") + name, number(clouds_, name));
        scanned_->set("cloud_shadow", 0.55f * number(clouds_, "density"));
        scanned_->set("cl_seed", seed_ + 5);
        if (!cloud_map_) return;
        scanned_->set("cl_use_tex", true);
        scanned_->set("cloud_tex", cloud_map_);
    }

    void cast_ring_shadows() {
        scanned_->set("ring_on", true);
        scanned_->set("ring_n", as_setting(tilt_.axis(Y_AXIS)));
        scanned_->set("ring_in", float(rings_.inner));
        scanned_->set("ring_out", float(rings_.outer));
        scanned_->set("ring_seed", seed_);
    }

    // They turn with the ground, or their shadows would leave them.
    void add_clouds() {
        auto shell = material("body_clouds", clouds_);
        shine_through_air(*shell);
        shell->set("seed", seed_ + 5);
        if (cloud_map_) {
            shell->set("use_tex", true);
            shell->set("cloud_tex", cloud_map_);
        }
        spin_.add(ball(), shell).scale(CLOUD_HEIGHT).hides(false).priority(1);
    }

    void add_air() {
        const float reach = 1 + air_.height * 1.5f;
        auto shell = material("body_atmo");
        shell->set("atmo_col", air_.colour);
        shell->set("strength", air_.strength);
        shell->set("r_atmo", reach);
        shell->set("falloff", air_.falloff * 1.5f);
        shell->set("night_floor", air_.night_floor);
        shell->set("sun_dir", as_setting(SUN_WAY));
        shell->set("sunset_col", air_.sunset);
        shell->set("light_col", times(light_, std::min(energy_, 1.3f)));
        tilt_.add(ball(), shell).scale(reach).hides(false).both_sides(true).priority(3);
    }

    void add_rings() {
        const float outer = float(rings_.outer);
        auto disk = material("body_rings");
        disk->set("r_in", float(rings_.inner) / outer);
        disk->set("r_out", 1.0f);
        disk->set("col_a", rings_.inside);
        disk->set("col_b", rings_.outside);
        disk->set("opacity", float(rings_.opacity));
        disk->set("sun_dir", as_setting(SUN_WAY));
        disk->set("light_col", times(light_, std::min(energy_, 1.2f)));
        disk->set("seed", seed_);
        if (const Text profile = PlanetStyle::ring_profile(); !profile.empty()) {
            disk->set("ring_profile", Texture::load(profile));
            disk->set("ring_profile_enabled", true);
        }
        tilt_.add(ring_disk(), disk).scale(outer).both_sides(true).priority(2);   // hides the air behind it
    }

    void add_moon(const BodyPreset::Moon& moon) {
        static const Record GROUND = {{"ice_lat", 1.3},      {"relief", 1.0},      {"crater_amt", 0.8},
                                      {"crater_scale", 3.5}, {"rough_land", 0.95}, {"noise_scale", 2.0}};
        auto ground = material("body_rocky", GROUND);
        ground->set("seed", seed_ + float(moon.distance) * 7);
        ground->set("col_low", times(moon.colour, 0.8f));
        ground->set("col_dry", moon.colour);
        ground->set("col_high", times(moon.colour, 1.2f));
        lay(*ground, moon.surface);
        shine_on(*ground);
        Part& part = tilt_.add(small_ball(), ground).scale(float(moon.size));
        moons_.push_back({&part, moon.distance, moon.speed, moon.phase, moon.lean * TAU / 360});
        place(moons_.back());
    }

    static void place(const Moon& moon) {
        const double along = std::sin(moon.phase) * moon.distance;
        moon.part->place({float(std::cos(moon.phase) * moon.distance), float(along * std::sin(moon.lean)),
                          float(along * std::cos(moon.lean))});
    }

    struct Cone {
        Colour glow;
        float seed, length, width, intensity, bend, streak;
    };

    // Away from the sun, and flattened toward the picture, or it would point out of it.
    void add_tail(Part& world) {
        const auto& [ion, dust, length] = preset_.tail;
        Part& both = world.add().turn(turned_to(-Y_AXIS, -SUN_WAY * Vec3(1, 1, 0.25f)));
        add_cone(both, {ion, seed_, length, 0.85f, 0.6f, 0, 1});
        add_cone(both, {dust, seed_ + 5, length * 0.62f, 1.5f, 0.38f, 0.35f, 0.6f});
    }

    static void add_cone(Part& tail, const Cone& cone) {
        auto gas = material("body_tail");
        gas->set("tail_col", cone.glow);
        gas->set("seed", cone.seed);
        gas->set("intensity", cone.intensity);
        gas->set("bend", cone.bend);
        gas->set("streak", cone.streak);
        Part& part = tail.add(open_cone(), gas).hides(false).both_sides(true).priority(4);
        part.scale({cone.width, cone.length, cone.width}).place({0, -cone.length / 2, 0});
    }

    const BodyPreset preset_;
    const BodyPreset::Air& air_;
    const Rings& rings_;
    Record clouds_;
    Texture cloud_map_;
    const bool gas_;
    const float seed_, energy_;
    const Colour light_;
    Part &tilt_, &spin_;
    std::vector<Moon> moons_;
};

}


std::unique_ptr<BodyModel> planet_model(Part& world, const BodyPreset& preset, const PlanetTextures::Maps& maps) {
    return std::make_unique<PlanetModel>(world, preset, maps);
}
