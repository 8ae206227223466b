#include "kit/pictures/UiBackground.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "kit/Motion.h"
#include "kit/pictures/AlienGlyphs.h"
#include "platform/canvas/Material.h"
#include "platform/tree/Stage.h"
#include "rules/body/BodyPresets.h"
#include "rules/core/Data.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/StarSystem.h"

namespace {

constexpr float GAS_SIZE = 512, GAS_SIZE_WEAK = 384, LONGEST_WEAK_SIDE = 1280;
constexpr double CRISP_AFTER = 1;                      // weak devices paint it small until it stands still and nobody waits
constexpr double CALMS_DOWN = 2;                       // seconds
constexpr double TEMPERATURE = 3100;
constexpr int GLYPHS = 11;
const List OPEN = List::of("system", "body");          // screens that move as a whole, and the sky with them

struct Place {
    const char* screen;
    Vec2 star;
};
constexpr Place STARS[] = {{"galaxy", {0.18f, 0.12f}}, {"system", {0.84f, 0.1f}},  {"body", {0.86f, 0.18f}}, {"base", {0.8f, 0.08f}},
                           {"ship", {0.14f, 0.16f}},   {"research", {0.5f, 0.04f}}, {"chat", {0.86f, 0.12f}}, {"united", {0.2f, 0.1f}}};

Vec2 star_place(const Text& screen) {
    for (const Place& place : STARS)
        if (screen == place.screen) return place.star;
    return {0.84f, 0.1f};
}

double temperature_of(const Data::Entry& star) {
    const List range = star.kelvins();
    return range.size() >= 2 ? (range.at(0).real() + range.at(1).real()) / 2 : TEMPERATURE;
}

float glow_of(const Data::Entry& star) {
    return star.family() == Family::BlackHole ? 0.25f : star.family() == Family::Compact ? 0.55f : 0.8f;
}

// A screen's own colour tints the sky by a third at most; the usual mood leaves it as it is.
Colour tinted(const Colour& sky, const Colour& mood, const Colour& usual) {
    float differs = std::fabs(mood.r - usual.r) + std::fabs(mood.g - usual.g) + std::fabs(mood.b - usual.b);
    return sky.mix_rgb(mood, std::min(3 * differs, 1.0f) * 0.3f);
}

// On upright windows the top band belongs to the HUD.
Vec2 feature_place(Vec2 place, Vec2 view) {
    if (view.x >= 0.8f * view.y) return place;
    return {place.x, 0.45f + 0.27f * clamp((place.y - 0.1f) / 0.5f, 0.0f, 1.0f)};
}

}

UiBackground::Mood UiBackground::Mood::mixed(const Mood& to, float t) const {
    auto mix = [t](float here, float there) { return here + (there - here) * t; };
    return {a.mix(to.a, t), b.mix(to.b, t), c.mix(to.c, t), ember.mix(to.ember, t), mix(neb, to.neb), mix(band, to.band),
            mix(stars, to.stars), mix(limb, to.limb), mix(dim, to.dim), mix(sun, to.sun), mix(sight, to.sight)};
}

UiBackground::Mood UiBackground::mood_of(const Text& screen) {
    Mood mood = {{0.23f, 0.1f, 0.31f}, {0.05f, 0.11f, 0.34f}, {0.1f, 0.36f, 0.85f}, {1, 0.55f, 0.4f}, 0.8f, 1, 1, 0, 0.86f, 1, 1};
    auto sky = [&](float neb, float band, float stars, float dim) { mood.neb = neb, mood.band = band, mood.stars = stars, mood.dim = dim; };
    if (screen == "system") {                          // the map shows suns of its own
        sky(0.6f, 0.8f, 0.6f, 0.8f);
        mood.sun = mood.sight = 0;
    }
    if (screen == "galaxy") sky(0.75f, 1.6f, 1.3f, 1);
    if (screen == "body") sky(0.5f, 0.8f, 1, 1);
    if (screen == "chat") sky(0.7f, 1, 1, 0.8f);
    if (screen == "colony" || screen == "base") {
        sky(0.6f, 0.9f, 1, 0.86f);
        mood.limb = 1;
    }
    if (screen == "research") mood.a = {0.3f, 0.11f, 0.42f}, mood.b = {0.1f, 0.09f, 0.36f}, mood.c = {0.36f, 0.3f, 0.9f}, mood.neb = 1;
    if (screen == "fleet") mood.a = {0.1f, 0.12f, 0.36f}, mood.b = {0.03f, 0.14f, 0.4f}, mood.c = {0.1f, 0.5f, 0.95f}, mood.neb = 0.9f;
    if (screen == "ship") mood.a = {0.16f, 0.11f, 0.34f}, mood.b = {0.04f, 0.13f, 0.38f};
    if (screen == "united") mood.a = {0.27f, 0.1f, 0.34f}, mood.neb = 0.9f;
    return mood;
}

UiBackground::UiBackground() : space_(Material::of("space_bg")), pattern_(Material::of("space_bg")), mood_(mood_of({})) {
    pointer(Pointer::Ignore).cover().order(ORDER);
    pattern_->set("bake_mode", 1);
    space_->set("star_color", BodyPresets::star_display_color(TEMPERATURE));
}

void UiBackground::build() {
    auto& view = add<Snapshot>(Vec2{2, 2}).small_copies(false).cover();
    view.add<ColourRect>(palette::GRAPHITE).material(space_).cover();
    view_ = &view;
    GlyphMark::scatter(*this, GLYPHS);
    comet_ = &add<CometStreak>();
    follow_strength();
    Sim::state_changed.connect(this, [this] { refresh_star(); });
    refresh_star();
}

void UiBackground::resized() {
    space_->set("aspect", Vec2{width() / std::max(height(), 1.0f), 1});
    space_->set("view_scale", height() / 720);
    if (has_sky_) space_->set("feature_pos", feature_place(sky_.feature_pos, size()));
    fit_view();
}

void UiBackground::fit_view() {
    if (!view_ || width() < 2 || height() < 2) return;

    float scale = stage().scale() * stage().density();
    if (weak_ && !crisp_) scale *= std::min(1.0f, LONGEST_WEAK_SIDE / (std::max(width(), height()) * scale));
    view_->inner_size(size(), scale);
    view_->render();
}

void UiBackground::follow_strength() {
    weak_ = UiKit::is_weak();
    space_->set("quality", weak_ ? 0.0f : 1.0f);
    space_->set("anim", weak_ || UiKit::reduce_motion() ? 0.0f : 1.0f);
    comet_->enabled(!weak_);
    fit_view();
}

// The sky is half of all the work on a screen, so it is painted only when it looks different.
void UiBackground::step(double dt) {
    if (!visible_in_tree()) return;

    if (weak_ != UiKit::is_weak()) follow_strength();
    live(dt);
    const bool changed = shown_values_ != space_->version();
    shown_values_ = space_->version();
    if (weak_ && crisp_ == changed && (changed || stage().untouched() > CRISP_AFTER)) {
        crisp_ = !changed;
        return fit_view();
    }
    if (changed) view_->render();
}

// A page would be painted anew for its stars alone: there they rest while it is read.
void UiBackground::live(double dt) {
    if (weak_ || UiKit::reduce_motion()) return;

    const double calm = clamp((UiKit::READS_AFTER - stage().untouched()) / CALMS_DOWN, 0.0, 1.0);
    time_ += dt * (open_ ? double(stage().awake()) : calm);
    if (stage().beats()) space_->set("time", float(time_));
}

void UiBackground::refresh_star() {
    if (!Sim::started()) return;

    int64_t index = looks_from_ >= 0 ? looks_from_ : GalaxyLogic::current_index();
    Text star_id = SystemEntry(Sim::state().record("galaxy").list("systems").at(index)).star_id();
    Text asked = DebugArgs::value("--sky=");
    if (!asked.empty() && asked != "none") star_id = asked;

    const Data::Entry star = Data::get_entry(star_id);
    Colour light = BodyPresets::star_display_color(temperature_of(star));
    space_->set("star_color", light);
    glow_ = glow_of(star);
    space_->set("star_glow", glow_ * mood_.sun);
    if (asked == "none") return;

    int64_t seed = 1;
    text::read_whole(DebugArgs::value("--sky-seed="), seed);
    SkyLogic::Sky sky = asked.empty() ? SkyLogic::sky_for(index) : SkyLogic::make(asked, seed, 0, index);
    Text signature = fmt("%s|%d|%d|%s", sky.star_id, sky.galaxy, index, sky.seed);
    if (signature == signature_) return;
    signature_ = signature;
    apply_sky(sky);
}

void UiBackground::look_from(int64_t system) {
    looks_from_ = system;
    refresh_star();
}

void UiBackground::apply_sky(const SkyLogic::Sky& sky) {
    sky_ = sky;
    has_sky_ = true;
    ++generation_;
    space_->set("seed", float(sky.seed));
    space_->set("band_angle", float(sky.band_angle));
    space_->set("feature", int(sky.feature));
    space_->set("feature_scale", float(sky.feature_scale));
    space_->set("feature_color", sky.feature_color);
    space_->set("feature_pos", feature_place(sky.feature_pos, size()));
    space_->set("rare", int(sky.rare));
    space_->set("meteor_period", float(sky.meteor_period));
    space_->set("drift", float(sky.drift));
    space_->set("legacy_galaxy", sky.galaxy != 0 ? 1.0f : 0.0f);
    space_->set("neb_origin", sky.neb_origin);
    space_->set("anim", weak_ || UiKit::reduce_motion() ? 0.0f : 1.0f);
    send_mood();
    if (in_tree()) bake();
}

// The gas is painted once for each sky; a newer sky overtakes one that is still being painted.
void UiBackground::bake() {
    if (!gas_) {
        float side = weak_ ? GAS_SIZE_WEAK : GAS_SIZE;
        auto& target = add<Snapshot>(Vec2{side, side}).size({0, 0});
        target.add<ColourRect>(palette::GRAPHITE).material(pattern_).cover();
        gas_ = &target;
        gas_->rendered.connect(this, [this] {
            if (painted_ != generation_) return;
            space_->set("neb_tex", gas_->texture());
            space_->set("use_neb_tex", 1.0f);
            nebula_.stop();
            auto weigh = [this](float k) { space_->set("neb_k", k); };
            if (UiKit::reduce_motion()) weigh(1);
            else nebula_ = animate().run(0, 1, 1, weigh).ease(UiKit::OUT);
        });
    }
    nebula_.stop();
    int generation = generation_;
    auto paint = [this, generation] {
        if (generation != generation_) return;
        painted_ = generation;
        pattern_->set("neb_origin", sky_.neb_origin);
        gas_->render();
    };
    if (space_->get<float>("use_neb_tex") <= 0.5f) return paint();
    nebula_ = animate().run(space_->get<float>("neb_k"), 0, 0.25, [this](float k) { space_->set("neb_k", k); }).done(paint);
}

void UiBackground::set_screen(const Text& name) {
    Vec2 star = star_place(name), shift;
    if (!UiKit::reduce_motion()) {
        float x = float(decoration().real(-1, 1)), y = float(decoration().real(-0.6, 0.6));
        shift = Vec2{x, y} * 2;
    }
    open_ = OPEN.has(name);
    Mood from = shown_ ? mood_ : mood_of(name), to = mood_of(name);
    if (!shown_) star_ = star;
    shown_ = true;

    change_.stop();
    change_ = animate();
    change_.run(star_, star, 0.9, [this](Vec2 place) { space_->set("star_pos", star_ = place); }).ease(UiKit::OUT);
    change_.run(shift_, shift, 1.1, [this](Vec2 place) { space_->set("shift", shift_ = place); }).ease(UiKit::OUT);
    change_.run(0, 1, 1.2, [this, from, to](float t) {
        mood_ = from.mixed(to, t);
        send_mood();
    }).ease(UiKit::OUT);
}

void UiBackground::send_mood() {
    static const Mood usual = mood_of({});
    bool own = has_sky_;
    space_->set("neb_a", own ? tinted(sky_.neb_a, mood_.a, usual.a) : mood_.a);
    space_->set("neb_b", own ? tinted(sky_.neb_b, mood_.b, usual.b) : mood_.b);
    space_->set("neb_c", own ? tinted(sky_.neb_c, mood_.c, usual.c) : mood_.c);
    space_->set("ember", mood_.ember);
    space_->set("neb_strength", own ? float(sky_.neb_strength) * (1 + (mood_.neb / 0.8f - 1) * 0.5f) : mood_.neb);
    space_->set("band_strength", own ? float(sky_.band_strength) * mood_.band : mood_.band);
    space_->set("star_density", own ? float(sky_.star_density) * mood_.stars : mood_.stars);
    space_->set("limb", mood_.limb);
    space_->set("star_glow", glow_ * mood_.sun);
    space_->set("sight_k", mood_.sight);
    mood_dim_ = mood_.dim;
    space_->set("dim", clamp(dim_ * mood_dim_, 0.2f, 1.0f));
}

void UiBackground::set_dim(float share) {
    dim_ = clamp(share, 0.2f, 1.0f);
    send_mood();
}
