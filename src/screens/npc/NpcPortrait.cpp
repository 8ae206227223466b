#include "screens/npc/NpcPortrait.h"

#include "base/numbers.h"
#include "base/random.h"
#include "kit/Shapes.h"

namespace {

constexpr float EDGE = 1.5f, CORNER = 0.1f;            // of the shorter side
constexpr Colour BACKGROUND = {0.02f, 0.025f, 0.035f};

}

NpcPortrait::NpcPortrait() { min_size(SIDE, SIDE).pointer(Pointer::Ignore).clip(); }

NpcPortrait& NpcPortrait::show(const NpcAtlasLib::Cell& face, const Colour& accent) {
    accent_ = accent;
    picture_ = face.empty() ? Texture() : Texture::load(face.file).cell(face.rect);
    redraw();
    return *this;
}

int64_t NpcPortrait::native_seed(int64_t system, int64_t body) { return hash_numbers({system, body}); }


Rect NpcPortrait::fit_region(Rect cell, float aspect) {
    const Rect region = cell.grown(-EDGE);             // cells have a rim that nobody needs
    if (region.w / region.h <= aspect) return {region.x, region.y, region.w, region.w / aspect};
    const float wide = region.h * aspect;
    return {region.x + (region.w - wide) / 2, region.y, wide, region.h};
}

void NpcPortrait::draw(Canvas& canvas) {
    if (width() < 4 || height() < 4) return;

    const Rect inside = area().grown(-EDGE);
    const std::vector<Vec2> frame = UiKit::chamfer(inside, CORNER * std::min(inside.w, inside.h));
    canvas.polygon(frame, BACKGROUND);
    if (picture_) draw_picture(canvas, frame);
    if (lit_) UiKit::draw_glow_outline(canvas, frame, palette::CYAN, 1.6f, 0.8f, 3);
    else canvas.polyline(frame, palette::NEON_BLUE.mix_rgb(accent_, 0.12f).with_alpha(0.65f), 1.2f, true);
}

void NpcPortrait::draw_picture(Canvas& canvas, Points frame) const {
    const Vec2 size = picture_.size(), room = {width() - 2 * EDGE, std::max(height() - 2 * EDGE, 1.0f)};
    const Rect part = fit_region({{}, size}, room.x / room.y);
    std::vector<Vec2> uvs;
    for (Vec2 point : frame) {
        const Vec2 share = {clamp((point.x - EDGE) / room.x, 0.0f, 1.0f), clamp((point.y - EDGE) / room.y, 0.0f, 1.0f)};
        uvs.push_back({(part.x + share.x * part.w) / size.x, (part.y + share.y * part.h) / size.y});
    }
    const std::vector<Colour> white(frame.size(), palette::WHITE);
    canvas.polygon(frame, white, uvs, picture_);
}
