#include "base/numbers.h"
#include "kit/Motion.h"
#include "screens/body/BodyModel.h"
#include "screens/body/BodyPaint.h"

using namespace BodyPaint;

namespace {

const Colour WHITE = {1, 1, 1}, COOL_RIM = {1, 0.32f, 0.38f}, HOT_RIM = {0.7f, 0.8f, 1},
             JET = {0.55f, 0.65f, 1};
constexpr float HOT = 7500, MAGNETIC_LEAN = 38;

const Mesh& ball() {
    static const Mesh mesh = Mesh::sphere(48, 24);
    return mesh;
}

const Mesh& patch() {
    static const Mesh mesh = Mesh::quad();
    return mesh;
}

// Without motion the clock of the shader stands still, and the picture with it.
std::shared_ptr<Material> glowing(const char* shader, const Record& values = {}) {
    auto made = material(shader, values);
    if (!UiKit::reduce_motion()) return made;
    made->set("motion_scale", 0);
    made->set("time", 0.0f);
    return made;
}

// The shaders turn and widen these by themselves.
Part& add_patch(Part& frame, std::shared_ptr<Material> glow, int priority) {
    return frame.add(patch(), std::move(glow)).hides(false).both_sides(true).priority(priority);
}

// Two of them, along the y axis of the frame and against it.
void add_beams(Part& frame, const std::shared_ptr<Material>& beam) {
    add_patch(frame, beam, 3);
    add_patch(frame, beam, 3).turn(turned(float(TAU) / 2, X_AXIS));
}


class StarModel : public BodyModel {
public:
    StarModel(Part& world, const BodyPreset& preset)
        : star_(preset.star),
          seed_(float(preset.seed)),
          size_(number(star_, "scale")),
          colour_(BodyPresets::star_display_color(star_.real("temp"))),
          spin_(world.add()),
          speed_(preset.spin) {
        add_sphere();
        if (number(star_, "corona") > 0) add_corona(world);
        if (number(star_, "dark") < 0.5f) add_glare(world);
        if (star_.flag("beams")) add_magnetic_beams();
        if (const Record disk = star_.record("disk"); !disk.empty()) add_disk(world, disk);
        for (Record companion : star_.list("companions")) add_companion(world, companion);
    }

    void step(double dt) override {
        turn_ = posmod(turn_ + speed_ * dt, TAU);
        spin_.turn(turned(float(turn_), Y_AXIS));
    }

    float reach() const override { return reach_; }

private:
    void add_sphere() {
        scanned_ = glowing("body_star");
        for (const char* name : {"gran_scale", "gran_amt", "spot_amt", "dark", "brightness", "limb"})
            scanned_->set(name, number(star_, name));
        scanned_->set("star_col", colour_);
        scanned_->set("seed", seed_);
        spin_.add(ball(), scanned_).scale(size_);
    }

    void add_corona(Part& world) {
        const float reach = number(star_, "corona_size") * size_;
        auto glow = glowing("body_corona");
        for (const char* name : {"falloff", "ray_amt", "chromo", "prom"}) glow->set(name, number(star_, name));
        glow->set("glow_col", colour_.mix(WHITE, 0.05f));
        glow->set("intensity", number(star_, "corona"));
        glow->set("star_r", size_ / reach);
        glow->set("seed", seed_);
        glow->set("chromo_col", number(star_, "temp") < HOT ? COOL_RIM : HOT_RIM);
        add_patch(world, glow, 2).scale(reach);
    }

    void add_glare(Part& world) {
        const float reach = size_ * number(star_, "glare_size");
        auto glare = glowing("body_glare");
        glare->set("glow_col", colour_.mix(WHITE, 0.35f));
        glare->set("intensity", number(star_, "glare"));
        glare->set("star_r", size_ / reach);
        glare->set("spikes", number(star_, "spikes"));
        if (star_.flag("beams")) glare->set("throb", float(TAU / star_.real("beam_period")));
        add_patch(world, glare, 4).scale(reach);
    }

    // They sweep past as the star turns.
    void add_magnetic_beams() {
        auto beam = glowing("body_beam");
        beam->set("beam_col", colour(star_, "beam_col"));
        beam->set("intensity", 1.1f);
        beam->set("beam_len", 6.0f);
        add_beams(spin_.add().turn(turned(-MAGNETIC_LEAN * DEGREE, Z_AXIS)), beam);
        speed_ = TAU / star_.real("beam_period");
    }

    void add_disk(Part& world, const Record& disk) {
        auto gas = glowing("body_disk", disk);
        gas->set("speed", UiKit::reduce_motion() ? 0 : 0.4f);
        gas->set("doppler", 0.3f);
        gas->set("seed", seed_);
        add_patch(world, gas, 1).scale(number(disk, "half")).turn(tipped(90 - number(disk, "tilt"), -8));
    }

    void add_companion(Part& world, const Record& companion) {
        const List at = companion.list("pos");
        const float size = number(companion, "scale");
        const Colour its = BodyPresets::star_display_color(companion.real("temp"));
        Part& frame = world.add().place({float(at.at(0).real()), float(at.at(1).real()), float(at.at(2).real())});
        reach_ = std::max(reach_, glm::length(frame.place()) + size);
        auto surface = glowing("body_star", {{"gran_scale", 5.0}, {"gran_amt", 0.35}, {"spot_amt", 0.3}});
        surface->set("star_col", its);
        surface->set("seed", seed_ + 3 + size);
        frame.add(ball(), surface).scale(size);

        auto glow = glowing("body_corona", {{"intensity", 0.9}, {"falloff", 5.0}, {"ray_amt", 0.3}});
        glow->set("glow_col", its);
        glow->set("star_r", 1.0f / 3);
        glow->set("seed", seed_ + 7);
        add_patch(frame, glow, 2).scale(3 * size);
    }

    const Record star_;
    const float seed_, size_;
    const Colour colour_;
    Part& spin_;
    double speed_, turn_ = 0;
    float reach_ = 0;
};


class HoleModel : public BodyModel {
public:
    HoleModel(Part& world, const BodyPreset& preset)
        : hole_(preset.hole),
          shadow_(number(hole_, "shadow")),
          half_(number(hole_, "disk_half")),
          disk_(world.add().turn(tipped(90 - number(hole_, "disk_tilt"), -10))) {
        auto black = Material::of("surface");
        black->set("albedo", Colour(0, 0, 0, 1));
        black->set("unlit", true);
        world.add(ball(), black).scale(shadow_);
        if (half_ > 0) add_disk();
        add_ring(world);
        if (hole_.flag("hawking") || half_ > 0) add_glow(world);
        if (hole_.flag("jets")) add_jets();
    }

    float lens() const override { return shadow_; }

private:
    std::shared_ptr<Material> gas(const char* shader) const {
        auto gas = glowing(shader);
        for (const char* name : {"r_in", "r_out", "intensity", "doppler"}) gas->set(name, number(hole_, name));
        gas->set("col_hot", colour(hole_, "col_hot"));
        gas->set("col_cool", colour(hole_, "col_cool"));
        gas->set("speed", UiKit::reduce_motion() ? 0 : number(hole_, "speed"));
        return gas;
    }

    // The lens shows the disk, bent; this one only says so.
    void add_disk() {
        auto disk = gas("body_disk");
        disk->set("lens_cut", 1.0f);
        add_patch(disk_, disk, 1).scale(half_);
    }

    void add_ring(Part& world) {
        const bool fed = half_ > 0;
        auto ring = gas("body_photon_ring");
        ring->set("ring_col", colour(hole_, "col_hot").mix(colour(hole_, "col_cool"), 0.25f));
        ring->set("ring_amt", fed ? 1 : 0.6f);
        ring->set("b_shadow", shadow_);
        ring->set("disk_half", half_);
        ring->set("disk_on", fed ? 1.0f : 0.0f);
        ring->set("disk_n", as_setting(disk_.axis(Y_AXIS)));
        ring->set("disk_u", as_setting(disk_.axis(X_AXIS)));
        ring->set("disk_v", as_setting(disk_.axis(Z_AXIS)));
        add_patch(world, ring, 2).scale(fed ? half_ * 1.15f : shadow_ * 3.2f);
    }

    void add_glow(Part& world) {
        const bool alone = hole_.flag("hawking");
        auto glow = glowing("body_corona", {{"falloff", 4.0}, {"ray_amt", 0.15}});
        glow->set("glow_col", alone ? HOT_RIM : colour(hole_, "col_cool"));
        glow->set("intensity", alone ? 0.5f : 0.18f);
        glow->set("star_r", alone ? 0.25f : 0.15f);
        add_patch(world, glow, 0).scale(alone ? shadow_ * 4 : half_ * 1.1f);
    }

    void add_jets() {
        auto jet =
            glowing("body_beam", {{"intensity", 0.9}, {"beam_len", 7.0}, {"pulse_speed", 6.0}, {"t_start", 0.14}});
        jet->set("beam_col", JET);
        add_beams(disk_, jet);
    }

    const Record hole_;
    const float shadow_, half_;
    Part& disk_;
};

}


std::unique_ptr<BodyModel> star_model(Part& world, const BodyPreset& preset) {
    return std::make_unique<StarModel>(world, preset);
}

std::unique_ptr<BodyModel> hole_model(Part& world, const BodyPreset& preset) {
    return std::make_unique<HoleModel>(world, preset);
}
