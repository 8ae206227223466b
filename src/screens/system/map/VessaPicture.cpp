#include "screens/system/map/VessaPicture.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "rules/vessa/SkinLogic.h"
#include "screens/vessa/VessaHullArt.h"

namespace {

constexpr int OUTLINE_SIDE = 128, GLOW_SIDE = 64;

constexpr Colour PLAIN = {1, 1, 1};                    // takes its colour when it is drawn

Image shape_of(Image image) {
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) image.set(x, y, PLAIN.with_alpha(image.get(x, y).a));
    return image;
}

Image blurred(const Image& image) {
    constexpr int REACH = 2;
    Image result = image;
    const int right = image.width() - 1, bottom = image.height() - 1;
    for (int y = 0; y <= bottom; ++y) {
        for (int x = 0; x <= right; ++x) {
            float sum = 0;
            for (int dy = -REACH; dy <= REACH; ++dy)
                for (int dx = -REACH; dx <= REACH; ++dx) sum += image.get(clamp(x + dx, 0, right), clamp(y + dy, 0, bottom)).a;
            result.set(x, y, PLAIN.with_alpha(std::min(1.0f, 1.05f * sum / 25)));
        }
    }
    return result;
}

void draw_engines(Canvas& canvas, const VessaPicture::Pose& pose, float opacity) {
    const float power = pose.thrust ? 1.6f : 0.5f;
    const Vec2 back = pose.heading * -pose.width, aside = back.across(), stern = pose.at + back * 0.48f;
    canvas.disc(stern + back * (0.1f * power), 0.3f * pose.width * power, palette::ORANGE.with_alpha(0.2f * opacity),
                palette::ORANGE.with_alpha(0));
    const Vec2 flame[] = {stern + aside * 0.09f, stern + back * (0.5f * power), stern - aside * 0.09f};
    const Vec2 core[] = {stern + aside * 0.045f, stern + back * (0.275f * power), stern - aside * 0.045f};
    canvas.polygon(flame, palette::ORANGE.with_alpha(0.55f * opacity));
    canvas.polygon(core, {1, 0.9f, 0.7f, 0.85f * opacity});
    canvas.disc(stern, 0.1f * pose.width, palette::ORANGE.with_alpha(0.4f * opacity));
}

}


VessaPicture::VessaPicture(const Text& skin) : hull_(VessaHullArt::in_coat(skin)), light_(SkinLogic::item("vessa", skin).light) {
    const Image pixels = VessaHullArt::outline();
    if (!pixels) return;

    const Image shape = shape_of(pixels.resized(OUTLINE_SIDE, OUTLINE_SIDE));
    outline_ = Texture::from(shape);

    const Image small = shape.resized(GLOW_SIDE / 2, GLOW_SIDE / 2);
    Image light(GLOW_SIDE, GLOW_SIDE, PLAIN.with_alpha(0));
    for (int y = 0; y < small.height(); ++y)
        for (int x = 0; x < small.width(); ++x) light.set(x + GLOW_SIDE / 4, y + GLOW_SIDE / 4, PLAIN.with_alpha(small.get(x, y).a));
    for (int pass = 0; pass < 3; ++pass) light = blurred(light);
    glow_ = Texture::from(light);
}

void VessaPicture::draw(Canvas& canvas, const Pose& pose, double time, float opacity) const {
    draw_engines(canvas, pose, opacity);
    draw_painting(canvas, pose, time, opacity);
    const Vec2 stern = pose.at - pose.heading * (0.48f * pose.width);
    canvas.disc(stern, std::max(0.07f * pose.width, 1.4f), {1, 0.85f, 0.6f, 0.95f * opacity});
}

// Mirrored when she flies left, so that she never flies upside down.
void VessaPicture::draw_painting(Canvas& canvas, const Pose& pose, double time, float opacity) const {
    const Vec2 natural = hull_.size(), size = {pose.width, pose.width * natural.y / std::max(natural.x, 1.0f)};
    const Rect rect = {size / -2, size};
    canvas.push(pose.at, pose.heading.angle(), {1, pose.heading.x < 0 ? -1.0f : 1.0f});
    canvas.texture(glow_, {-size, size * 2}, light_.with_alpha(0.4f * opacity));
    for (int i = 0; i < 8; ++i) {
        Vec2 aside = Vec2::from_angle(float(i) * float(PI) / 4, std::max(0.8f, 0.016f * pose.width));
        canvas.texture(outline_, rect.moved(aside), light_.with_alpha(0.08f * opacity));
    }
    canvas.texture(hull_, rect, {1.15f, 1.15f, 1.15f, opacity});
    VessaHullArt::draw_wake(canvas, rect, time, light_, opacity);
    canvas.pop();
}
