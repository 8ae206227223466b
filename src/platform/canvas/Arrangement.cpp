/*
 * Walks the nodes in drawing order and turns what is visible into table rows and batched quads.
 * arrange sets up each pass with begin and calls place for each node that isn't fully transparent;
 * put then fetches a patch at the right size, adds a row and calls itself for pictures within it.
 * On the way, traces collects marks of what each node shows, under the node_ that arrange sets.
 * The nodes of the last frame tell which ones move, zoom or rest.
 */
#include "platform/canvas/Arrangement.h"

#include "platform/text/GlyphAtlas.h"
#include "platform/textures/TextureSource.h"

namespace {

constexpr int MOST_USES = 16;                          // pictures within pictures
constexpr float SAME_SIZE = 1e-4f;

bool is_upright(const Transform& t) { return t.b == 0 && t.c == 0 && t.a > 0 && t.d > 0; }

bool same_size(const Transform& a, const Transform& b) { return a.a == b.a && a.b == b.b && a.c == b.c && a.d == b.d; }

// Halves go up on both sides of zero, -0.5 to 0 and 0.5 to 1, so steps stay even when something
// crosses zero.
Vec2 rounded(Vec2 p) { return {std::floor(p.x + 0.5f), std::floor(p.y + 0.5f)}; }

}


void Arrangement::arrange(const std::vector<Drawn>& nodes, const std::vector<Drawn>& before, Vec2 pixels, float scale, size_t underlay) {
    pixels_ = pixels;
    scale_ = scale;
    // Traces identify patches by address, so those of the last frame must stay alive or a new one
    // could get the same address. This stands outside the loop because a second pass clears
    // patches_ again.
    std::swap(patches_, patches_before_);
    traces.begin(nodes.size());
    for (int version = 0; version != glyphs::version();) {   // once more when the atlas of letters was full and began anew
        version = glyphs::version();
        begin(nodes.size());
        for (size_t i = 0; i < nodes.size(); ++i) {
            batches.begin_node(node_ = i);
            if (i > 0 && i == underlay) batches.end_underlay();
            if (nodes[i].backdrop) batches.mark_backdrop();
            // Comes after the marks for underlay and backdrop, so a fully transparent node still
            // sets them.
            if (nodes[i].tint.a <= 0) continue;
            // Nodes are matched by position in the list and by recording; one that doesn't match
            // is treated as new, at rest and not zooming.
            const bool known = i < before.size() && before[i].recording == nodes[i].recording;
            const int first_row = table.size();
            place(nodes[i], known ? &before[i] : nullptr, lives_[i]);
            traces.note(node_, table.look(first_row));
        }
    }
    // Done last, because a later node can make an earlier marker copy the backdrop.
    for (size_t i = 0; i < batches.size(); ++i)
        if (batches[i].copies_backdrop) traces.copied_below(batches[i].node);
}

void Arrangement::begin(size_t nodes) {
    table.clear();
    batches.clear();
    patches_.clear();
    // Resized, not cleared: live recordings carry over from frame to frame.
    lives_.resize(nodes);
    restless = false;
}

void Arrangement::place(const Drawn& node, const Drawn* old, std::shared_ptr<const Recording>& live) {
    Place place;
    place.to_pixels = Transform::of({}, 0, {scale_, scale_}) * node.transform;
    place.tint = node.tint;
    place.visible = Rect(Vec2(), pixels_);
    // visible must hold the whole screen by now, as clip only narrows it.
    if (!node.clip.empty()) clip(place, node);
    if (place.visible.empty()) return;

    place.zooms = old && !same_size(old->transform, node.transform);
    place.rests = !old || old->transform.at == node.transform.at;
    place.material = node.material;
    place.program = node.material ? &shaders::of(node.material->shader()) : &shaders::ordinary();
    if (node.recording && !place.program->broken) put(*node.recording, place, 0);
    if (!node.live) return;

    // The drawing is kept until the live picture or its rectangle changes, or the node is new.
    if (!old || !live || !(old->live == node.live) || !(old->live_rect == node.live_rect)) {
        Canvas canvas;
        canvas.texture(node.live, node.live_rect);
        live = canvas.take();
    }
    place.material = nullptr;
    place.program = &shaders::ordinary();
    put(*live, place, 0);
}

void Arrangement::clip(Place& place, const Drawn& node) const {
    // Both edges are rounded, not the size, so clips that share an edge meet on the same pixel:
    // 10.4 to 20.6 becomes 10 to 21.
    const Vec2 from = rounded(node.clip.position() * scale_), to = rounded(node.clip.end() * scale_);
    const Rect box(from, to - from);
    place.clip = {box.center(), box.size() / 2, node.clip_radius * scale_};
    place.visible = place.visible.clipped(box);
}

void Arrangement::put(const Recording& recording, Place place, int depth) {
    const float zoom = place.to_pixels.scale();
    // Written as a negation so that a zoom that is not a number is turned away too. The depth
    // limit ends recordings that contain themselves.
    if (recording.steps.empty() || depth > MOST_USES || !(zoom > 0) || !std::isfinite(zoom)) return;

    patches_.push_back(patch_of(recording, zoom, place.zooms));
    const Patch& patch = *patches_.back();
    traces.note(node_, uint64_t(uintptr_t(&patch)));   // it lives as long as it is compared
    if (patch.exact && std::fabs(patch.scale - zoom) > zoom * SAME_SIZE) restless = true;
    // Must come before add_row and the parts, which all use the position it may round.
    if (is_upright(place.to_pixels)) come_to_rest(place, patch, depth);

    const int row = add_row(place, patch);
    const float rim = place.material ? place.program->faint_rim(*place.material) * zoom : 0;
    for (const PatchPart& part : patch.parts) {
        if (part.use) {
            Place inner = place;
            inner.to_pixels = place.to_pixels * part.frame;
            inner.tint = place.tint * part.tint;
            put(*part.use, inner, depth + 1);
        } else if (const Rect box = place.to_pixels.bounds(part.bounds); box.overlaps(place.visible)) {
            // Only the part on the screen is noted, so changes of the box outside it leave the
            // trace alone.
            traces.note(node_, box.clipped(place.visible));
            note(part.texture);
            const Rect body = place.to_pixels.bounds(part.body).grown(-rim);
            batches.add({&patch, &part, row, body, box.clipped(place.visible)}, place.material,
                        part.inside && place.material ? shaders::of(place.material->shader(), true) : *place.program);
        }
    }
}

// What stands still lies on whole pixels, letters and boxes also while they move. Everything else glides.
void Arrangement::come_to_rest(Place& place, const Patch& patch, int depth) {
    const Vec2 whole = rounded(place.to_pixels.at);
    // The outermost picture snaps when at rest, or while moving if its patch is exact and has no
    // material. Inner ones snap only if they have letters; the rest keep their offset within the
    // whole.
    const bool sharp = depth == 0 ? place.rests || (patch.exact && !place.material) : patch.has_letters;
    if (sharp) place.to_pixels.at = whole;
    else if (depth == 0 && !(whole == place.to_pixels.at)) restless = true;
}

int Arrangement::add_row(const Place& place, const Patch& patch) {
    const int row = table.add(place.to_pixels, patch.marks.start(), place.clip, place.tint);
    if (!place.material) return row;
    // Textures that a material samples are noted like drawn ones, so new content in them shows in
    // the trace.
    for (const shaders::Sampler& sampler : place.program->samplers) note(place.material->get<Texture>(sampler.name));
    table.add_values(*place.program, *place.material, patch.parts.empty() ? Vec2() : patch.parts[0].size);
    return row;
}

void Arrangement::note(const Texture& texture) {
    if (!texture) return;
    // The address tells one source from another, the version tells new content in the same source.
    traces.note(node_, uint64_t(uintptr_t(texture.source().get())));
    traces.note(node_, uint64_t(texture.source()->version));
}
