#include "screens/npc/NpcPortrait.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "kit/Shapes.h"
#include "screens/npc/DrawnFace.h"

namespace {

constexpr float EDGE = 1.5f, CORNER = 0.1f;            // of the shorter side
constexpr float LARGE_CELL = 24;                       // beyond this, cells have a rim that nobody needs
constexpr Colour BACKGROUND = {0.02f, 0.025f, 0.035f};

}

NpcPortrait::NpcPortrait() { min_size(SIDE, SIDE).pointer(Pointer::Ignore).clip(); }

NpcPortrait& NpcPortrait::set_npc(const NpcLogic::Person& npc) {
    return show(npc.id, npc.empty() ? "human" : npc.race, npc.empty() ? "?" : npc.name, NpcLogic::race_color(npc.race),
                NpcFaces::face_texture(npc));
}

NpcPortrait& NpcPortrait::set_native(const Text& body_id, int64_t seed) {
    return show(fmt("native_%d", seed), "human", {}, palette::NEON_BLUE, NpcFaces::native_texture(body_id, seed));
}

NpcPortrait& NpcPortrait::set_v2(const NpcAtlasLib::Cell& pick) {
    return show("v2_" + pick.key, "human", {}, palette::NEON_BLUE, NpcFaces::pick_texture(pick));
}

NpcPortrait& NpcPortrait::set_by_use(const List& tags, int64_t seed, const Text& age, const Text& sex) {
    return show(fmt("use_%d", seed), "human", {}, palette::NEON_BLUE,
                NpcFaces::pick_texture(NpcAtlasLib::pick(tags, seed, age, sex)));
}

int64_t NpcPortrait::native_seed(int64_t system, int64_t body) { return hash_numbers({system, body}); }

NpcPortrait& NpcPortrait::show(const Text& id, const Text& race, const Text& name, const Colour& accent, const NpcFaces::Picture& face) {
    id_ = id;
    race_ = race;
    initial_ = text::upper(text::cut(name, 0, 1));
    accent_ = accent;
    picture_ = face.empty() ? Texture() : Texture::load(face.file);
    const Rect region = picture_ ? NpcFaces::region_in(face, picture_.size()) : Rect();
    whole_ = region.empty();
    if (!whole_) picture_ = picture_.cell(region);
    redraw();
    return *this;
}


Rect NpcPortrait::fit_region(Rect region, float aspect) {
    if (region.w > LARGE_CELL && region.h > LARGE_CELL) region = region.grown(-EDGE);
    if (region.w / region.h <= aspect) return {region.x, region.y, region.w, region.w / aspect};
    const float wide = region.h * aspect;
    return {region.x + (region.w - wide) / 2, region.y, wide, region.h};
}

void NpcPortrait::draw(Canvas& canvas) {
    if (width() < 4 || height() < 4) return;

    const Rect inside = area().grown(-EDGE);
    const std::vector<Vec2> frame = UiKit::chamfer(inside, CORNER * std::min(inside.w, inside.h));
    canvas.polygon(frame, BACKGROUND);
    if (has_texture()) draw_picture(canvas, frame);
    else DrawnFace{id_, race_, initial_, accent_}.draw(canvas, area().grown(-2));

    if (lit_) UiKit::draw_glow_outline(canvas, frame, palette::CYAN, 1.6f, 0.8f, 3);
    else canvas.polyline(frame, palette::NEON_BLUE.mix_rgb(accent_, 0.12f).with_alpha(0.65f), 1.2f, true);
}

void NpcPortrait::draw_picture(Canvas& canvas, Points frame) const {
    const Vec2 size = picture_.size(), room = {width() - 2 * EDGE, std::max(height() - 2 * EDGE, 1.0f)};
    const Rect part = whole_ ? Rect({}, size) : fit_region({{}, size}, room.x / room.y);
    std::vector<Vec2> uvs;
    for (Vec2 point : frame) {
        const Vec2 share = {clamp((point.x - EDGE) / room.x, 0.0f, 1.0f), clamp((point.y - EDGE) / room.y, 0.0f, 1.0f)};
        uvs.push_back({(part.x + share.x * part.w) / size.x, (part.y + share.y * part.h) / size.y});
    }
    const std::vector<Colour> white(frame.size(), palette::WHITE);
    canvas.polygon(frame, white, uvs, picture_);
}
