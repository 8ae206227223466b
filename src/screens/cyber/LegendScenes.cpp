#include "screens/cyber/LegendScenes.h"

#include "base/numbers.h"
#include "base/random.h"
#include "kit/Motion.h"
#include "kit/pictures/CosmicAtlas.h"
#include "rules/vessa/SkinLogic.h"
#include "screens/vessa/VessaHullArt.h"

namespace {

constexpr Colour ACID = Colour::hex(0xff3355), DEEP = Colour::hex(0xa8122c), BILE = Colour::hex(0xb5f644), BONE = Colour::hex(0xe4e2d6);
constexpr Colour STEEL = Colour::hex(0x2b3038);
constexpr int STARS = 160, CURVE = 12;
constexpr float BESIDE_TEXT = 0.06f;
constexpr const char* AGES[] = {"glitch_drone", "swarm", "warden", "hunter", "mother_core"};

// One page while it is drawn. Lengths count in the shorter side of the window, places from the middle of the scene.
class Scene {
public:
    Scene(Canvas& canvas, const Rect& rect, const LegendWindow::Moment& moment)
        : canvas_(canvas), rect_(rect), unit_(std::min(rect.w, rect.h)), time_(UiKit::reduce_motion() ? 0 : moment.time),
          alpha_(moment.alpha), page_(moment.page), center_(moment.focus) {
        if (rect.w <= rect.h) return;
        center_.x += BESIDE_TEXT * rect.w;             // the left half belongs to the text
        narrow_ = 0.72f;
    }

    void draw() {
        sky();
        if (page_ == 0) arrival();
        else if (page_ == 1) gesture();
        else if (page_ == 2) grown_metal();
        else if (page_ == 3) five_ages();
        else if (page_ == 4) machine("mother_core", {}, 0.46f);
        else around_the_vessa();
    }

private:
    Vec2 at(Vec2 place) const { return center_ + Vec2{place.x * narrow_, place.y} * unit_; }
    Colour shown(const Colour& colour, float alpha) const { return colour.with_alpha(alpha * alpha_); }

    void sky() {
        Random random(7341 + 31 * int64_t(page_));
        for (int i = 0; i < STARS; ++i) {
            const Vec2 place = {rect_.x + rect_.w * float(random.real()), rect_.y + rect_.h * float(random.real())};
            const float size = 0.5f + float(random.real()), light = 0.12f + 0.45f * float(random.real());
            canvas_.disc(place, size, shown(BONE, light));
        }
        canvas_.disc(center_, 0.62f * unit_, shown(DEEP, 0.34f), shown(DEEP, 0));
    }

    // It breathes a little, each at its own pace.
    void machine(const char* id, Vec2 place, float size, float light = 1) {
        const Texture art = CosmicAtlas::ship(id);
        const float sway = 0.012f * float(std::sin(0.9 * time_ + 7 * place.x + 3 * place.y));
        const Vec2 middle = at(place + Vec2{0, sway}), half = Vec2{size, size} * unit_ / 2;
        canvas_.disc(middle, 0.72f * size * unit_, shown(ACID, 0.2f * light), shown(ACID, 0));
        canvas_.texture(art, {middle - half, half * 2}, {light, light, light, alpha_});
    }

    void arrival() {
        const Vec2 middle = at({0.12f, 0.72f});
        const float radius = 0.52f * unit_;
        canvas_.disc(middle, radius, shown(STEEL.darkened(0.6f), 1));
        canvas_.glow_arc(middle, radius, 1.08f * float(PI), 1.92f * float(PI), shown(BONE, 0.5f),
                         {{1.5f, 6, 18, 40}, {1, 0.25f, 0.1f, 0.05f}});
        machine("glitch_drone", {-0.34f, -0.26f}, 0.11f, 0.5f);
        machine("warden", {0.3f, -0.3f}, 0.13f, 0.5f);
        machine("glitch_drone", {0.4f, 0.02f}, 0.1f, 0.45f);
        machine("swarm", {-0.4f, 0.04f}, 0.12f, 0.5f);
        machine("hunter", {0, -0.08f}, 0.4f);
    }

    void gesture() {
        for (int i = 0; i < 5; ++i) machine("glitch_drone", {0.2f * float(i - 2), 0.22f + 0.05f * float(i % 2)}, 0.15f, 0.5f);
        machine("glitch_drone", {0, -0.12f}, 0.36f);
    }

    void grown_metal() {
        for (int i = 0; i < 9; ++i) {
            const float turn = float(TAU) * float(i) / 9 + 0.3f, curl = turn + 0.9f + 0.1f * float(std::sin(0.6 * time_ + i));
            std::vector<Vec2> tendril;
            for (int k = 0; k <= CURVE; ++k) {
                const float t = float(k) / CURVE;
                tendril.push_back(at(Vec2::from_angle(turn + (curl - turn) * t * t, 0.1f + 0.3f * t)));
            }
            canvas_.glow_line(tendril, shown(BILE, 0.55f), {{1.6f, 5}, {1, 0.22f}});
            canvas_.disc(tendril.back(), 0.006f * unit_, shown(BILE, 0.9f));
        }
        machine("warden", {}, 0.36f);
    }

    void five_ages() {
        for (int i = 0; i < 5; ++i) {
            const float size = 0.13f + 0.025f * float(i);
            machine(AGES[i], {0.16f * float(i - 2), i % 2 ? 0.1f : -0.08f}, size);
        }
    }

    // Nobody fires. They slow down where her name stands.
    void around_the_vessa() {
        constexpr const char* AROUND[] = {"swarm", "hunter", "glitch_drone", "hunter", "warden", "glitch_drone"};
        for (int i = 0; i < 6; ++i) {
            const float turn = float(TAU) * (float(i) + 0.25f) / 6 + 0.02f * float(std::sin(0.3 * time_));
            const Vec2 place = Vec2{std::cos(turn) * 0.4f, std::sin(turn) * 0.3f};
            canvas_.dashed(at(place), at(place * 0.3f), 6, shown(ACID, 0.4f));
            machine(AROUND[i], place, 0.13f);
        }
        canvas_.disc(center_, 0.34f * unit_, shown(palette::CYAN, 0.16f), shown(palette::CYAN, 0));
        const Vec2 half = Vec2{0.3f, 0.3f} * unit_;
        if (const Texture vessa = VessaHullArt::in_coat(SkinLogic::current("vessa")))
            canvas_.texture(vessa, {center_ - half, half * 2}, {1, 1, 1, alpha_});
        else silhouette();
    }

    // The Vessa seen against the light: a long hull with its ring, engines at the left.
    void silhouette() {
        const Vec2 hull[] = {at({-0.34f, -0.02f}), at({-0.26f, -0.045f}), at({0.14f, -0.036f}), at({0.3f, -0.012f}), at({0.35f, 0}),
                             at({0.3f, 0.012f}), at({0.14f, 0.036f}), at({-0.26f, 0.045f}), at({-0.34f, 0.02f})};
        const Colour top = shown(STEEL.mix(palette::CYAN, 0.3f), 1), keel = shown(STEEL.darkened(0.6f), 1);
        const Colour shades[] = {top, top, top, top, keel, keel, keel, keel, keel};
        canvas_.disc(at({-0.37f, 0}), 0.09f * unit_, shown(palette::CYAN, 0.9f), shown(palette::CYAN, 0));
        canvas_.polygon(hull, shades);
        canvas_.glow_line(hull, shown(palette::CYAN, 0.55f), {{1, 4, 10}, {1, 0.2f, 0.08f}}, true);
        for (int i = 0; i < 13; ++i) canvas_.disc(at({-0.22f + 0.035f * float(i), 0.004f}), 0.0028f * unit_, shown(BONE, 0.9f));
        const Vec2 ring[] = {at({0.03f, -0.12f}), at({0.075f, -0.07f}), at({0.075f, 0.07f}), at({0.03f, 0.12f}), at({-0.015f, 0.07f}),
                             at({-0.015f, -0.07f})};
        canvas_.polyline(ring, shown(STEEL.mix(palette::CYAN, 0.35f), 1), 0.014f * unit_, true);
        canvas_.glow_line(ring, shown(palette::CYAN, 0.5f), {{1, 5}, {1, 0.2f}}, true);
    }

    Canvas& canvas_;
    Rect rect_;
    float unit_;
    double time_;
    float alpha_;
    int page_;
    Vec2 center_;
    float narrow_ = 1;                                 // how close things stand side by side
};

}


void LegendScenes::draw(Canvas& canvas, const Rect& rect, const LegendWindow::Moment& moment) {
    if (moment.alpha > 0.01f) Scene(canvas, rect, moment).draw();
}
