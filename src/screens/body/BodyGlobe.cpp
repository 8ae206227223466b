#include "screens/body/BodyGlobe.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "kit/Motion.h"
#include "platform/widgets/Picture.h"
#include "screens/system/StarLight.h"
#include "screens/system/WorldDiscs.h"

namespace {

constexpr double TURNS_JOIN = 8 * TAU, WEATHER_JOINS = 1000, TURNED_BY_DRAG = 0.006;
constexpr float SHARE = 0.84f, STAR_SHARE = 0.5f;      // of the room, for the disc
constexpr float NEAREST = 2.5f, FARTHEST = 0.4f, NOTCH = 0.9f;
constexpr int ROCKS = 260;
const Vec2 LIGHT = Vec2{0.82f, -0.45f}.normalized();   // from where the sky behind has its sun

}

void BodyGlobe::build() {
    disc_ = &add<ColourRect>().pointer(Pointer::Ignore);
    beam_ = &add<Drawing>([this](Canvas& canvas, Vec2) { draw_beam(canvas); }).cover().pointer(Pointer::Ignore);
}

void BodyGlobe::show_world(const List& bodies, int64_t index, const Record& star) {
    BodyLook look = look_of(bodies.at(index), index);
    kind_ = look.belt ? Belt : World;
    dark_rock_ = look.dark_rock;
    light_rock_ = look.light_rock;
    extent_ = look.extent;
    spin_ = look.spin;
    zoom_ = 1;
    shader_ = globe_shader(look, star, true);
    paint_surface(*shader_, bodies, index, true);
    shader_->set("known", 1);
    shader_->set("light_dir", LIGHT);
    disc_->material(shader_).visible(kind_ == World);
    place();
}

void BodyGlobe::show_star(const Record& star) {
    kind_ = Star;
    star_ = star;
    extent_ = 1 / STAR_DISC;
    zoom_ = 1;
    shader_ = Material::of("system_star");
    disc_->material(shader_).show();
    place();
}

void BodyGlobe::scan(double progress) {
    if (progress == scan_) return;
    scan_ = progress;
    beam_->redraw();
}


float BodyGlobe::radius() const {
    float room = std::min(width(), height()) / 2;
    if (kind_ == Star) return room * STAR_SHARE * zoom_;
    return room * SHARE * zoom_ / std::max(1.0f, 0.8f * extent_);
}

void BodyGlobe::place() {
    if (!disc_) return;
    const Vec2 half = Vec2{1, 1} * (radius() * extent_);
    disc_->rect({area().center() - half, half * 2});
    redraw();
}

void BodyGlobe::resized() { place(); }

void BodyGlobe::step(double dt) {
    if (!shader_ || !visible_in_tree()) return;
    if (!UiKit::reduce_motion()) time_ += dt;
    if (kind_ == Star) return set_star(*shader_, star_, time_, true);
    shader_->set("rot", float(posmod(turn_ + spin_ * time_, TURNS_JOIN)));
    shader_->set("t_anim", float(std::fmod(time_, WEATHER_JOINS)));
}

bool BodyGlobe::input(const Event& event) {
    if (event.wheel()) zoom(event.mouse == Mouse::WheelUp ? 1 / NOTCH : NOTCH);
    else if (event.kind == Event::Magnify) zoom(std::max(event.factor, 0.01f));
    else if (event.kind == Event::Move && event.holds(Mouse::Left)) turn_ -= event.by.x * TURNED_BY_DRAG;
    return event.pointer();
}

void BodyGlobe::zoom(float factor) {
    zoom_ = clamp(zoom_ * factor, FARTHEST, NEAREST);
    place();
}


// From pole to pole, as wide as the disc is there.
void BodyGlobe::draw_beam(Canvas& canvas) const {
    if (scan_ < 0) return;
    const float down = radius() * float(2 * scan_ - 1), half = std::sqrt(std::max(0.0f, radius() * radius() - down * down));
    const Vec2 middle = area().center() + Vec2{0, down}, side = {half, 0};
    for (float width : {14.0f, 6.0f, 2.0f}) canvas.line(middle - side, middle + side, palette::CYAN.with_alpha(1.6f / width), width);
}

void BodyGlobe::draw(Canvas& canvas) {
    if (kind_ == Belt) draw_rocks(canvas);
}

// A belt from among its rocks: small ones far away, a few large ones close by.
void BodyGlobe::draw_rocks(Canvas& canvas) const {
    Random random(7);
    const float scale = std::min(width(), height()) * zoom_;
    for (int i = 0; i < ROCKS; ++i) {
        const float near = float(i) / ROCKS, size = scale * (0.002f + 0.055f * near * near * near * near * near);
        const float along = float(random.real()) - 0.5f, aside = float(random.real() + random.real()) - 1;
        const Vec2 at = area().center() + Vec2{along * width() * 1.1f, along * -0.3f * width() + aside * scale * (0.1f + 0.2f * near)};
        std::vector<Vec2> outline, lit;
        for (int k = 0; k < 9; ++k) {
            Vec2 corner = Vec2::from_angle(float(TAU) * float(k) / 9, size * float(0.72 + 0.4 * random.real()));
            outline.push_back(at + corner);
            lit.push_back(at + corner * 0.78f + LIGHT * (0.2f * size));
        }
        const Colour rock = dark_rock_.mix(light_rock_, float(random.real()));
        canvas.polygon(outline, rock.darkened(0.62f));
        canvas.polygon(lit, rock.darkened(0.15f - 0.1f * near));
    }
}
