#include "screens/body/BodyGlobe.h"

#include "base/numbers.h"
#include "base/random.h"
#include "kit/Motion.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"
#include "screens/body/PlanetMaps.h"
#include "screens/system/map/WorldDiscs.h"

namespace {

constexpr double TURNS_JOIN = 8 * TAU, WEATHER_JOINS = 1000;
constexpr double AGAIN = 0.05;                         // seconds
constexpr float SHARE = 0.84f;                         // of the room, for the disc
constexpr int ROCKS = 120, CORNERS = 9;
const Vec2 LIGHT = Vec2{-0.82f, -0.4f}.normalized();   // from the left, as on the body screen

}

void BodyGlobe::build() {
    pointer(Pointer::Ignore);                          // what is pressed is the card around it
    disc_ = &add<ColourRect>().pointer(Pointer::Ignore);
    PlanetMaps::arrived.connect(this, [this] { paint(); });
}

// Until its surface is read there is nothing to see: that takes a few frames, also for a globe that stands still.
void BodyGlobe::paint() {
    if (!shader_) return;
    const bool painted = paint_surface(*shader_, bodies_, index_, true);
    disc_->visible(painted && !belt_);
    again_.stop();
    if (!painted) again_ = after(AGAIN, [this] { paint(); });
}

void BodyGlobe::show_world(const Bodies& bodies, int64_t index, const Star& star) {
    const BodyLook look = look_of(bodies.at(index), index);
    bodies_ = bodies;
    index_ = index;
    belt_ = look.belt;
    dark_rock_ = look.dark_rock;
    light_rock_ = look.light_rock;
    extent_ = look.extent;
    spin_ = look.spin;
    shader_ = globe_shader(look, star, true);
    shader_->set("known", 1);
    shader_->set("light_dir", LIGHT);
    disc_->material(shader_);
    paint();
    resized();
}

void BodyGlobe::resized() {
    if (!disc_) return;
    const float radius = std::min(width(), height()) / 2 * SHARE / std::max(1.0f, 0.8f * extent_);
    const Vec2 half = Vec2{1, 1} * (radius * extent_);
    disc_->rect({area().center() - half, half * 2});
    redraw();
}

void BodyGlobe::step(double dt) {
    if (!shader_ || !visible_in_tree() || UiKit::reduce_motion()) return;
    if (stage().awake()) time_ += dt;
    if (!stage().beats()) return;
    shader_->set("rot", float(posmod(spin_ * time_, TURNS_JOIN)));
    shader_->set("t_anim", float(std::fmod(time_, WEATHER_JOINS)));
}

void BodyGlobe::draw(Canvas& canvas) {
    if (belt_) draw_rocks(canvas);
}

// A belt from among its rocks: small ones far away, a few large ones close by.
void BodyGlobe::draw_rocks(Canvas& canvas) const {
    Random random(7);
    const float scale = std::min(width(), height());
    for (int i = 0; i < ROCKS; ++i) {
        const float near = float(i) / ROCKS, size = scale * (0.004f + 0.07f * near * near * near * near * near);
        const float along = float(random.real()) - 0.5f, aside = float(random.real() + random.real()) - 1;
        const float up = along * -0.3f * width() + aside * scale * (0.1f + 0.2f * near);
        const Vec2 at = area().center() + Vec2{along * width(), up};
        std::vector<Vec2> outline, lit;
        for (int k = 0; k < CORNERS; ++k) {
            const float turn = float(TAU) * float(k) / CORNERS, reach = size * float(0.72 + 0.4 * random.real());
            outline.push_back(at + Vec2::from_angle(turn, reach));
            lit.push_back(at + Vec2::from_angle(turn, reach * 0.78f) + LIGHT * (0.2f * size));
        }
        const Colour rock = dark_rock_.mix(light_rock_, float(random.real()));
        canvas.polygon(outline, rock.darkened(0.62f));
        canvas.polygon(lit, rock.darkened(0.15f - 0.1f * near));
    }
}
