#include "screens/achievements/AchievementBadge.h"

#include "base/random.h"
#include "base/text.h"
#include "kit/widgets/NeonIcon.h"
#include "platform/tree/Snapshot.h"
#include "platform/tree/Stage.h"
#include "rules/achievements/AchievementLogic.h"

namespace {

constexpr int SLOWER = 4;
constexpr float FRAMES = 8;                            // in which a page of them is painted
constexpr float FINER = 1.25f;                         // kept pictures have some pixels to spare
constexpr float STILL_PHASE = 2.3f;                    // the moment at which a badge looks best
constexpr float SMALLEST_WITH_PIPS = 56;
constexpr Colour WISH = {0.55f, 0.62f, 0.78f, 0.4f}, EMPTY_PIP = {0.7f, 0.78f, 0.95f, 0.42f}, EMPTY_WISH_PIP = {0.7f, 0.78f, 0.95f, 0.3f};
constexpr Colour NONE = {0, 0, 0, 0};

// On which an emblem stands out, in the order of the materials. Neon has no shade, the four last are pictures of their own.
struct Paint { Colour emblem, shade, pip; };
constexpr Paint PAINTS[] = {
    {{0.82f, 0.88f, 0.98f, 0.92f}, {0, 0, 0, 0.55f}, Colour::hex(0x9bb8ff)},
    {{0.2f, 0.17f, 0.12f, 0.88f}, {1, 0.95f, 0.85f, 0.55f}, Colour::hex(0xffd479)},
    {{0.17f, 0.2f, 0.27f, 0.9f}, {1, 1, 1, 0.55f}, Colour::hex(0x9bb8ff)},
    {{0.38f, 0.24f, 0.05f, 0.92f}, {1, 0.93f, 0.62f, 0.65f}, Colour::hex(0xffd479)},
    {{0.8f, 0.84f, 1, 0.9f}, {0, 0, 0, 0.55f}, Colour::hex(0x9bb8ff)},
    {{0.7f, 0.84f, 1, 0.92f}, {0, 0, 0, 0.6f}, Colour::hex(0x9bb8ff)},
    {{0.02f, 0.22f, 0.1f, 0.92f}, {0.7f, 1, 0.85f, 0.55f}, Colour::hex(0x49f5a1)},
    {{0.8f, 0.9f, 1, 0.92f}, {0.02f, 0.06f, 0.3f, 0.6f}, Colour::hex(0x6e9bff)},
    {{0.22f, 0.34f, 0.52f, 0.85f}, {1, 1, 1, 0.8f}, Colour::hex(0xd8f0ff)},
    {Colour::hex(0x3a8dff), NONE, Colour::hex(0x3a8dff)},
    {Colour::hex(0xff3340), NONE, Colour::hex(0xff3340)},
    {Colour::hex(0xffd91f), NONE, Colour::hex(0xffd91f)},
    {Colour::hex(0xb84dff), NONE, Colour::hex(0xb84dff)},
    {Colour::hex(0xa3ff1f), NONE, Colour::hex(0xa3ff1f)},
    {NONE, NONE, Colour::hex(0xa67cff)},
    {NONE, NONE, Colour::hex(0x7fd0ff)},
    {NONE, NONE, Colour::hex(0x8fe3ff)},
    {NONE, NONE, Colour::hex(0xff5aa0)},
};
static_assert(std::size(PAINTS) == AchievementLogic::MATERIALS.size());

constexpr Colour RARITIES[] = {Colour::hex(0x9aa6bd), Colour::hex(0x5fd0ff), Colour::hex(0x3ee6a0),
                               Colour::hex(0xc77dff), Colour::hex(0xffbf4d), Colour::hex(0xff5c9a)};

float share_of(std::string_view text) { return float(hash_text(text) % 1000) / 1000; }

// Emblem and pips.
void draw_signs(Canvas& canvas, float side, const Text& emblem, const Paint& paint, int64_t tier, int64_t tiers, bool pips) {
    const bool wish = tier == 0;
    const float size = side * (pips ? 0.36f : 0.42f), middle = side / 2, rise = pips ? 0.045f * side : 0;
    const Rect place = {middle - size / 2, middle - size / 2 - rise, size, size};
    if (wish) NeonIcon::draw_icon(canvas, emblem, place, WISH, 0);
    else if (paint.emblem.a > 0) {
        if (paint.shade.a > 0) NeonIcon::draw_icon(canvas, emblem, place.moved({0.035f * size, 0.045f * size}), paint.shade, 0);
        NeonIcon::draw_icon(canvas, emblem, place, paint.emblem, paint.shade.a > 0 ? 0 : 1);
    }
    for (int64_t i = 0; pips && i < tiers; ++i) {
        const float half = 0.028f * side, high = 1.35f * half, y = middle + 0.285f * side;
        const float x = middle + 0.075f * side * (float(i) - float(tiers - 1) / 2);
        const Vec2 diamond[] = {{x, y - high}, {x + half, y}, {x, y + high}, {x - half, y}};
        if (i < tier) canvas.polygon(diamond, paint.pip.with_alpha(0.95f));
        canvas.polyline(diamond, i < tier ? palette::WHITE.with_alpha(0.5f) : wish ? EMPTY_WISH_PIP : EMPTY_PIP, 1, true);
    }
}

}


AchievementBadge::AchievementBadge(const Text& id, float side, bool moves) : id_(id), side_(side), moves_(moves) {
    min_size(side, side).center().pointer(Pointer::Ignore);
}

Colour AchievementBadge::rarity_colour(const Text& id, int64_t tier) {
    return RARITIES[AchievementLogic::get_def(id).material_of(tier).material_class];
}

void AchievementBadge::build() {
    const float scale = stage().scale() * stage().density();
    if (moves_) return add_layers(*this, side_ * scale);

    watch_screen();
    picture_ = &add<Snapshot>(Vec2{side_, side_}, FINER * scale);
    picture_->cover();
    add_layers(*picture_, FINER * side_ * scale);
}

// While the player reads, only in every fourth step: many of them cost as much as a page.
void AchievementBadge::step(double dt) {
    if (!moves_) return;

    const bool turn = UiKit::signs_move() && ++steps_ % SLOWER == 0;
    if (time_.passes(*this, dt, turn || UiKit::pictures_move())) face_->set("time", float(time_));
}

// They light up one after the other, so that no frame has to paint a whole wall of them.
void AchievementBadge::notified(Notice notice) {
    if (notice != Notice::OnScreen || !picture_ || picture_->texture()) return;
    after_frames(int(FRAMES * share_of(id_)), [this] { picture_->render(); });
}

void AchievementBadge::add_layers(Node& in, float pixels) {
    const AchievementLogic::Progress now = AchievementLogic::progress(id_);
    const AchievementLogic::Achievement& one = AchievementLogic::get_def(id_);
    const AchievementLogic::Material& material = one.material_of(now.tier);
    const int64_t shown = std::max<int64_t>(now.tier, 1), tiers = now.tiers;
    const int number = int(&material - AchievementLogic::MATERIALS.data());
    const bool pips = tiers > 1 && side_ >= SMALLEST_WITH_PIPS, lively = moves_ && !UiKit::reduce_motion();

    auto face = face_ = Material::of("ach_badge");
    face->set("mat", number);
    face->set("shape", one.shape);
    face->set("grade", int(material.material_class));
    face->set("tier_k", tiers > 1 ? float(shown - 1) / float(tiers - 1) : 1.0f);
    face->set("lock_k", now.tier == 0 ? 1.0f : 0.0f);
    face->set("prog", now.done ? 0.0f : float(now.frac));
    face->set("done_k", now.done ? 1.0f : 0.0f);
    face->set("seed", share_of(id_));
    face->set("phase", 17.3f * share_of(id_ + "~") + (lively ? 0 : STILL_PHASE));
    face->set("px", pixels);
    face->set("anim", lively ? 1.0f : 0.0f);
    face->set("time", 0.0f);
    face->set("pips", pips ? int(tiers) : 0);
    in.add<Drawing>([](Canvas& canvas, Vec2 size) { canvas.rect({Vec2(), size}, palette::WHITE); }).cover().material(face);

    in.add<Drawing>([emblem = one.emblem, number, tier = now.tier, tiers, pips](Canvas& canvas, Vec2 size) {
        draw_signs(canvas, size.x, emblem, PAINTS[number], tier, tiers, pips);
    }).cover();
}
