#include "screens/npc/DrawnFace.h"

#include "base/numbers.h"
#include "base/random.h"
#include "kit/Shapes.h"
#include "kit/Type.h"

namespace {

constexpr float HALF_TURN = float(PI);

// One head while it is drawn. Offsets count in its radii.
class Head {
public:
    Head(Canvas& canvas, Vec2 at, float radius, const Colour& accent, Random& random)
        : canvas_(canvas), random_(random), at_(at), radius_(radius), accent_(accent),
          dark_(0.12f * accent.r, 0.12f * accent.g, 0.14f * accent.b) {}

    void draw(const Text& race) {
        if (race == "synth") synth();
        else if (race == "symbiont") symbiont();
        else if (race == "pirate") pirate();
        else if (race == "biomorph") biomorph();
        else if (race == "cyborg") cyborg();
        else if (race == "ancient") ancient();
        else human();
    }

private:
    Vec2 spot(float x, float y) const { return at_ + Vec2{x, y} * radius_; }
    float wild(float from, float to) { return float(random_.real(double(from), double(to))); }
    void skull() { canvas_.disc(at_, radius_, dark_.lightened(0.2f)); }
    void dot(float x, float y, float radius, const Colour& colour) { canvas_.disc(spot(x, y), radius * radius_, colour); }

    void synth() {
        const float half = 0.95f * radius_;
        const std::vector<Vec2> box = UiKit::chamfer({at_.x - half, at_.y - 1.05f * radius_, 2 * half, 2.1f * radius_}, 0.45f * half);
        canvas_.polygon(box, dark_.lightened(0.18f));
        canvas_.polyline(box, accent_, 1.2f, true);
        UiKit::draw_glow_line(canvas_, spot(-0.665f, -0.1f), spot(0.665f, -0.1f), accent_, 2, 0.8f);
        canvas_.line(spot(0, -1.05f), spot(0, -1.7f), accent_, 1.4f);
        dot(0, -1.75f, 0.1f, accent_);
    }

    void symbiont() {
        skull();
        for (int i = 0; i < 5; ++i) {
            const float x = 1.5f + wild(-0.5f, 0.5f), y = 1.1f + wild(-0.4f, 0.4f);
            dot(x, y, wild(0.28f, 0.45f), accent_.with_alpha(0.7f));
        }
        dot(1.5f, 1.1f, 0.15f, palette::WHITE);
    }

    void pirate() {
        skull();
        const Vec2 band[] = {spot(-1, -0.45f), spot(1, -0.45f), spot(0.9f, -0.05f), spot(-0.9f, -0.05f)};
        canvas_.polygon(band, accent_.darkened(0.1f));
        dot(0.35f, 0.2f, 0.22f, {0.02f, 0.02f, 0.03f});
        canvas_.line(spot(-0.6f, 0.05f), spot(0.7f, 0.7f), palette::WHITE.with_alpha(0.5f), 1.2f);
    }

    void biomorph() {
        for (int i = 0; i < 9; ++i) {
            const float angle = 2 * HALF_TURN * float(i) / 9 + wild(-0.2f, 0.2f);
            const Vec2 tip = at_ + Vec2::from_angle(angle, wild(1.6f, 2.4f) * radius_);
            UiKit::draw_glow_line(canvas_, at_, tip, accent_.with_alpha(0.7f), 1.4f, 0.5f);
            canvas_.disc(tip, 0.1f * radius_, accent_);
        }
        canvas_.ellipse(at_, 0.78f * radius_, 1.15f * radius_, dark_.lightened(0.22f));
        canvas_.circle(at_, 0.62f * radius_, accent_.with_alpha(0.8f), 1.2f);
    }

    void cyborg() {
        skull();
        std::vector<Vec2> plate;
        for (int i = 0; i <= 10; ++i) plate.push_back(at_ + Vec2::from_angle(HALF_TURN * (float(i) / 10 - 0.5f), radius_));
        canvas_.polygon(plate, {0.62f, 0.66f, 0.72f, 0.9f});
        UiKit::draw_glow_circle(canvas_, spot(0.45f, -0.1f), 0.16f * radius_, accent_, 0.9f);
        canvas_.line(spot(0, -1), spot(0, 1), {0, 0, 0, 0.6f}, 1.2f);
    }

    void ancient() {
        const Vec2 hood[] = {spot(0, -2), spot(1.5f, 1.4f), spot(-1.5f, 1.4f)};
        canvas_.polygon(hood, dark_.lightened(0.14f));
        canvas_.polyline(hood, accent_, 1.2f, true);
        for (float side : {-0.3f, 0.3f}) UiKit::draw_glow_circle(canvas_, spot(side, 0), 0.1f * radius_, accent_, 0.9f);
        canvas_.circle(spot(0, -0.2f), 2.2f * radius_, accent_.with_alpha(0.35f));
    }

    void human() {
        skull();
        canvas_.arc(at_, radius_, 1.05f * HALF_TURN, 1.95f * HALF_TURN, accent_.with_alpha(0.9f), 0.28f * radius_);
        canvas_.line(spot(-0.5f, 1), spot(0.5f, 1), palette::WHITE.with_alpha(0.35f), 1.2f);
    }

    Canvas& canvas_;
    Random& random_;
    Vec2 at_;
    float radius_;
    Colour accent_, dark_;
};

void draw_shoulders(Canvas& canvas, const Rect& frame, float x, float side, const Colour& accent) {
    std::vector<Vec2> bust;
    for (int i = 0; i <= 16; ++i) {
        const Vec2 out = Vec2::from_angle(HALF_TURN * (1 + float(i) / 16));
        bust.push_back({x + 0.4f * side * out.x, frame.bottom() + 0.34f * side * out.y});
    }
    canvas.polygon(bust, Colour(0.12f * accent.r, 0.12f * accent.g, 0.14f * accent.b).lightened(0.08f));
    canvas.polyline(bust, accent.with_alpha(0.55f), 1.2f);
}

}


void DrawnFace::draw(Canvas& canvas, const Rect& frame) const {
    Random random(hash_text(id));
    const float side = std::min(frame.w, frame.h);
    const Colour top = {0.01f, 0.012f, 0.02f}, bottom = Colour(0.42f * accent.r, 0.42f * accent.g, 0.46f * accent.b).darkened(0.25f);
    const Vec2 corners[] = {frame.position(), {frame.right(), frame.y}, {frame.right(), frame.bottom()}, {frame.x, frame.bottom()}};
    const Colour light[] = {top, top, bottom, bottom};
    canvas.polygon(corners, light);

    const Vec2 head = {frame.x + frame.w * (0.5f + float(random.real(-0.04, 0.04))), frame.y + 0.4f * frame.h};
    const float radius = side * (0.17f + float(random.real(-0.012, 0.014)));
    for (float i = 4; i > 0; --i) canvas.disc(head, radius * (1 + 0.55f * i), accent.with_alpha(0.06f));
    draw_shoulders(canvas, frame, head.x, side, accent);
    Head(canvas, head, radius, accent, random).draw(race);
    if (!initial.empty()) {
        canvas.text(UiKit::FONT_MONO, {frame.x + 0.08f * side, frame.bottom() - 0.08f * side}, initial,
                    std::floor(std::max(0.22f * side, 9.0f)), accent.with_alpha(0.9f));
    }
}
