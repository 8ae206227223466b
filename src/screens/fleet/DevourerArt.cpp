#include "screens/fleet/DevourerArt.h"

#include "base/numbers.h"
#include "base/text.h"
#include "kit/Motion.h"
#include "kit/Shapes.h"
#include "platform/canvas/Material.h"
#include "platform/widgets/Picture.h"
#include "platform/window/Device.h"
#include "rules/core/DebugArgs.h"
#include "rules/fleet/DevourerLogic.h"

#include <vector>

namespace {

constexpr float NOSE_ANGLE = 2.7f, MOST_TURN = 0.6f;   // of the pictures
constexpr float REACH = 2.6f;                          // of the bent light, in widths
constexpr int MOST_LENSES = 2;
int lenses = 0;

constexpr Vec2 SHARK[] = {{-0.5f, 0.05f}, {-0.18f, -0.2f}, {0.18f, -0.32f}, {0.4f, -0.08f},
                          {0.62f, 0}, {0.4f, 0.08f}, {0.18f, 0.32f}, {-0.18f, 0.2f}};
constexpr Vec2 BARREL[] = {{-0.5f, -0.04f}, {-0.38f, -0.22f}, {-0.05f, -0.3f}, {0.3f, -0.26f}, {0.5f, -0.12f},
                           {0.5f, 0.12f},   {0.3f, 0.26f},    {-0.05f, 0.3f},  {-0.38f, 0.22f}, {-0.5f, 0.04f}};
constexpr Vec2 CLAW[] = {{-0.52f, 0},      {-0.34f, -0.26f}, {-0.02f, -0.38f}, {0.34f, -0.3f}, {0.54f, -0.12f}, {0.4f, -0.04f},
                         {0.2f, -0.16f},   {-0.02f, -0.18f}, {-0.22f, -0.06f}, {-0.22f, 0.06f}, {-0.02f, 0.18f}, {0.2f, 0.16f},
                         {0.4f, 0.04f},    {0.54f, 0.12f},   {0.34f, 0.3f},    {-0.02f, 0.38f}, {-0.34f, 0.26f}};

Points outline_of(int64_t tier) { return tier == 3 ? Points(SHARK) : tier == 4 ? Points(BARREL) : Points(CLAW); }

float lens_radius(int64_t tier) { return 0.32f + 0.04f * float(tier - 1); }

float approach(float value, bool on, double rate) { return float(move_toward(double(value), on ? 1 : 0, rate)); }

}


DevourerArt::DevourerArt() {
    pointer(Pointer::Ignore);
    tier(1);
}

DevourerArt::~DevourerArt() {
    if (lens_) --lenses;
}

void DevourerArt::build() {
    const bool weak = device::phone() || DebugArgs::has("--system-lowq") || DebugArgs::has("--lens-lowq");
    if (weak || lenses >= MOST_LENSES) return;

    ++lenses;
    lens_ = Material::of("devourer_lens");
    lens_->set("swirl", 0.6f);
    lens_->set("chroma", 0.004f);
    lens_->set("rim", 0.35f);
    lens_area_ = &add<ColourRect>().material(lens_).behind().pointer(Pointer::Ignore);
}

void DevourerArt::resized() {
    const float half = std::max(width(), height()) * REACH / 2;
    if (lens_area_) lens_area_->rect(Rect(area().center(), {}).grown(half));
}

DevourerArt& DevourerArt::tier(int64_t tier) {
    tier = clamp<int64_t>(tier, 1, DevourerLogic::MAX_TIER);
    if (tier == tier_) return *this;

    tier_ = tier;
    const Text file = fmt("assets/fleet_art/devourer_t%d.webp", tier_);
    picture_ = Texture::exists(file) ? Texture::load(file) : Texture();
    colour_ = DevourerLogic::tier_color(tier_);
    return *this;
}

DevourerArt& DevourerArt::heading(Vec2 heading) { heading_ = heading; return *this; }

DevourerArt& DevourerArt::moving(bool moving) { moving_ = moving; return *this; }

DevourerArt& DevourerArt::devouring(bool devouring) { devouring_ = devouring; return *this; }

void DevourerArt::step(double dt) {
    if (!visible_in_tree()) return;
    if (!UiKit::reduce_motion()) time_ += dt;
    move_share_ = approach(move_share_, moving_, 2.5 * dt);
    devour_share_ = approach(devour_share_, devouring_, 1.5 * dt);
    if (lens_) bend_light();
    redraw();
}

void DevourerArt::bend_light() {
    lens_->set("strength", (0.035f + 0.00625f * float(tier_ - 1)) * (1 + 0.6f * move_share_));
    lens_->set("radius", lens_radius(tier_) * (1 + 0.25f * devour_share_));
    lens_->set("rim_color", colour_);
    lens_->set("stretch", 1 + 0.35f * move_share_);
    lens_->set("heading", heading_);
    lens_->set("intensity", 1 + devour_share_);
}

void DevourerArt::draw(Canvas& canvas) {
    if (!lens_) draw_ring(canvas);
    if (picture_) draw_picture(canvas);
    else draw_silhouette(canvas);
    if (moving_ || move_share_ > 0.05f) draw_trail(canvas);
}

void DevourerArt::draw_ring(Canvas& canvas) const {
    const Vec2 center = area().center();
    const float breath = 1 + 0.12f * float(std::sin(TAU * time_ / 3.2));
    const float radius = width() * REACH * lens_radius(tier_) * breath * (1 + 0.25f * devour_share_);
    for (float g = 3; g > 0; --g) canvas.circle(center, radius, colour_.with_alpha(0.02f * g), 1 + 2 * g);
    canvas.circle(center, radius, colour_.with_alpha(0.3f), 1.2f);
    for (int i = 0; i < 3; ++i) {
        float hue = float(std::fmod(double(i) / 3 + 0.05 * time_, 1.0));
        canvas.circle(center, radius * (0.93f - 0.04f * float(i)), Colour::hsv(hue, 0.6f, 1, 0.22f), 1.2f);
    }
}

void DevourerArt::draw_picture(Canvas& canvas) const {
    const Vec2 size = {width(), width() * picture_.size().y / picture_.size().x};
    Vec2 nose = Vec2::from_angle(NOSE_ANGLE);
    if (mirrored()) nose.x = -nose.x;
    const float off = heading_.length() > 0.01f ? std::atan2(nose.cross(heading_), nose.dot(heading_)) : 0;
    canvas.push(area().center(), clamp(off, -MOST_TURN, MOST_TURN), {mirrored() ? -1.0f : 1.0f, 1});
    canvas.texture(picture_, {size / -2, size});
    canvas.pop();
}

void DevourerArt::draw_silhouette(Canvas& canvas) const {
    const Vec2 center = area().center();
    const float side = mirrored() ? -1.0f : 1.0f;
    std::vector<Vec2> hull;
    for (Vec2 point : outline_of(tier_)) hull.push_back(center + Vec2{point.x * side, point.y} * (0.9f * width()));
    canvas.polygon(hull, Colour::hex(0x0d1118));
    UiKit::draw_glow_outline(canvas, hull, colour_, 1.6f, 1, 3);

    const Vec2 mouth = center - Vec2{0.18f * side * width(), 0};
    UiKit::draw_glow_circle(canvas, mouth, 0.1f * width(), colour_, 1.6f);
    canvas.disc(mouth, 0.05f * width(), colour_.mix_rgb({1, 1, 1}, 0.6f));
    for (int i = 0; i < 3; ++i) {
        float from = float(std::fmod(time_ * (1.4 + 0.5 * i), TAU));
        const Colour glow = colour_.with_alpha(0.6f - 0.15f * float(i));
        canvas.arc(mouth, width() * (0.07f + 0.035f * float(i)), from, from + 1.2f * float(PI), glow, 1.4f);
    }
}

void DevourerArt::draw_trail(Canvas& canvas) const {
    const Vec2 back = heading_.length() > 0.01f ? -heading_.normalized() : Vec2{-1, 0};
    for (float side : {-1.0f, 1.0f}) {
        const Vec2 engine = area().center() + (back * 0.3f + back.across() * (0.07f * side)) * width();
        for (int i = 0; i < 3; ++i) {
            float length = width() * (0.22f + 0.05f * float(i)) * (0.7f + 0.3f * move_share_);
            UiKit::draw_glow_line(canvas, engine, engine + back * length, colour_.with_alpha(0.55f), 2.5f - 0.6f * float(i), 0.8f);
        }
    }
}
