#include "platform/canvas/Compositor.h"

#include "base/clock.h"
#include "platform/canvas/Batches.h"
#include "platform/canvas/NodeTable.h"
#include "platform/text/GlyphAtlas.h"
#include "platform/textures/TextureSource.h"

namespace {

constexpr int SAMPLES = 4, MOST_USES = 16;             // pictures within pictures
constexpr double DAY = 86'400;
constexpr graphics::Attribute CORNER_LAYOUT[] = {
    {0, 2, graphics::Attribute::Real, offsetof(Corner, place)},
    {1, 2, graphics::Attribute::Short, offsetof(Corner, across)},
    {2, 2, graphics::Attribute::UnsignedShort, offsetof(Corner, node)},
    {3, 4, graphics::Attribute::Share, offsetof(Corner, colour)},
    {4, 1, graphics::Attribute::UnsignedInt, offsetof(Corner, record)},
};

bool smooth_polygons = true;

bool is_upright(const Transform& t) { return t.b == 0 && t.c == 0 && t.a > 0 && t.d > 0; }

bool same_size(const Transform& a, const Transform& b) { return a.a == b.a && a.b == b.b && a.c == b.c && a.d == b.d; }

bool same(const Drawn& a, const Drawn& b) {
    return a.recording == b.recording && a.transform == b.transform && a.tint == b.tint && a.clip == b.clip &&
           a.clip_radius == b.clip_radius && a.material == b.material && a.live == b.live && a.live_rect == b.live_rect &&
           a.backdrop == b.backdrop;
}

Vec2 rounded(Vec2 p) { return {std::floor(p.x + 0.5f), std::floor(p.y + 0.5f)}; }

}


struct Compositor::Work {
    const bool on_window;
    Texture picture;
    Cost cost;
    double told_time = -1;
    bool restless = false;

    // What the last frame saw.
    std::vector<Drawn> before;
    std::vector<uint64_t> material_versions;
    std::vector<std::pair<Texture, int>> texture_versions;
    Vec2 size;
    float scale = 0;
    Colour background;
    int atlas_version = 0, context = 0, samples = 0;

    NodeTable table;
    Batches batches;
    std::vector<std::shared_ptr<Patch>> patches, patches_before;
    std::vector<std::shared_ptr<const Recording>> lives;   // the pictures that change by themselves, as drawings

    // The corners of all ordinary nodes, joined in drawing order.
    struct Joined {
        const Patch* patch;
        uint32_t first, count;
        uint16_t node, slot;
        friend bool operator==(const Joined&, const Joined&) = default;
    };
    std::vector<Joined> plan, plan_before;
    std::vector<Corner> corners;
    graphics::Id quads = 0, target = 0;
    Texture backdrop;

    explicit Work(bool on_window) : on_window(on_window) {}
    ~Work() { drop(); }

    Vec2 pixels() const { return {std::max(1.0f, std::round(size.x * scale)), std::max(1.0f, std::round(size.y * scale))}; }
    double seconds() const { return std::fmod(told_time >= 0 ? told_time : double(wall::milliseconds()) / 1000, DAY); }

    void drop() {
        if (context != graphics::context()) return;
        graphics::drop_quads(quads);
        graphics::drop_target(target);
    }


    // Looking for changes.

    bool sees_change(const std::vector<Drawn>& nodes, Vec2 new_size, float new_scale, const Colour& new_background) {
        const int wanted = smooth_polygons ? SAMPLES : 1;
        if (restless || new_size != size || new_scale != scale || !(new_background == background)) return true;
        if (context != graphics::context() || atlas_version != glyphs::version() || samples != wanted) return true;
        if (nodes.size() != before.size()) return true;
        for (size_t i = 0; i < nodes.size(); ++i)
            if (!same(nodes[i], before[i]) || (nodes[i].material && nodes[i].material->version() != material_versions[i])) return true;
        return std::any_of(texture_versions.begin(), texture_versions.end(),
                           [](const auto& seen) { return seen.first.source()->version != seen.second; });
    }

    void remember(const std::vector<Drawn>& nodes) {
        before = nodes;
        material_versions.clear();
        for (const Drawn& node : nodes) material_versions.push_back(node.material ? node.material->version() : 0);
        atlas_version = glyphs::version();
        texture_versions.clear();
        for (size_t i = 0; i < batches.size(); ++i)
            for (int slot = 0; slot < batches[i].used; ++slot)
                texture_versions.emplace_back(batches[i].pictures[slot], batches[i].pictures[slot].source()->version);
    }


    // Placing nodes.

    struct Place {
        Transform to_pixels;
        Colour tint;
        NodeTable::Clip clip;
        Rect visible;                                  // pixels
        std::shared_ptr<Material> material;
        shaders::Program* program;
        bool zooms = false, rests = true;
    };

    void place_all(const std::vector<Drawn>& nodes) {
        table.clear();
        batches.clear();
        std::swap(patches, patches_before);
        patches.clear();
        restless = false;
        lives.resize(nodes.size());
        for (size_t i = 0; i < nodes.size(); ++i) {
            if (nodes[i].backdrop) batches.mark_backdrop();
            if (nodes[i].tint.a <= 0) continue;
            const Drawn* old = i < before.size() && before[i].recording == nodes[i].recording ? &before[i] : nullptr;
            place_node(nodes[i], old, lives[i]);
        }
    }

    void place_node(const Drawn& node, const Drawn* old, std::shared_ptr<const Recording>& live) {
        Place place;
        place.to_pixels = Transform::of({}, 0, {scale, scale}) * node.transform;
        place.tint = node.tint;
        place.visible = Rect(Vec2(), pixels());
        if (!node.clip.empty()) clip(place, node);
        if (place.visible.empty()) return;

        place.zooms = old && !same_size(old->transform, node.transform);
        place.rests = !old || old->transform.at == node.transform.at;
        place.material = node.material;
        place.program = node.material ? &shaders::of(node.material->shader()) : &shaders::ordinary();
        if (node.recording && !place.program->broken) put(*node.recording, place, 0);
        if (!node.live) return;
        if (!old || !live || !(old->live == node.live) || !(old->live_rect == node.live_rect)) {
            Canvas canvas;
            canvas.texture(node.live, node.live_rect);
            live = canvas.take();
        }
        place.material = nullptr;
        place.program = &shaders::ordinary();
        put(*live, place, 0);
    }

    void clip(Place& place, const Drawn& node) const {
        const Vec2 from = rounded(node.clip.position() * scale), to = rounded(node.clip.end() * scale);
        const Rect box(from, to - from);
        place.clip = {box.center(), box.size() / 2, node.clip_radius * scale};
        place.visible = place.visible.clipped(box);
    }

    void put(const Recording& recording, Place place, int depth) {
        if (recording.steps.empty() || depth > MOST_USES) return;
        const Transform wanted = place.to_pixels;
        const float zoom = wanted.scale();
        if (!(zoom > 0) || !std::isfinite(zoom)) return;

        patches.push_back(patch_of(recording, zoom, place.zooms));
        const Patch& patch = *patches.back();
        if (patch.exact && std::fabs(patch.scale - zoom) > zoom * 1e-4f) restless = true;
        const bool settles = place.rests || (patch.exact && !place.material);
        if (is_upright(wanted) && depth == 0) {
            if (settles) place.to_pixels.at = rounded(wanted.at);
            else restless = restless || !(rounded(wanted.at) == wanted.at);
        }

        const int row = table.add(place.to_pixels, patch.marks.start(), place.clip, place.tint);
        if (place.material) {
            table.add_values(*place.program, *place.material, seconds(), patch.parts[0].size);
            restless = restless || runs_by_clock(place);
        }
        const float rim = place.material ? place.program->faint_rim(*place.material) * zoom : 0;
        for (const PatchPart& part : patch.parts) {
            if (part.use) {
                Place inner = place;
                inner.to_pixels = place.to_pixels * part.frame;
                inner.tint = place.tint * part.tint;
                put(*part.use, inner, depth + 1);
                continue;
            }
            if (!place.to_pixels.bounds(part.bounds).overlaps(place.visible)) continue;
            const Rect body = place.to_pixels.bounds(part.body).grown(-rim);
            batches.add({&patch, &part, row, body}, place.material, *place.program);
        }
    }

    static bool runs_by_clock(const Place& place) {
        const auto& values = place.program->values;
        return !place.material->find("time") && std::any_of(values.begin(), values.end(), [](const auto& v) { return v.name == "time"; });
    }


    // Joining.

    void join() {
        std::swap(plan, plan_before);
        plan.clear();
        size_t count = 0;
        for (size_t i = 0; i < batches.size(); ++i) {
            Batch& batch = batches[i];
            batch.first = count;
            batch.count = 0;
            if (batch.alone) {
                cost.quads += int(batch.entries[0].item.part->count);
                continue;
            }
            for (const Batch::Entry& entry : batch.entries) {
                const PatchPart& part = *entry.item.part;
                plan.push_back({entry.item.patch, part.first, part.count, uint16_t(entry.item.row), uint16_t(part.texture ? entry.slot : 0)});
                batch.count += part.count;
            }
            count += batch.count;
        }
        cost.quads += int(count);
        if (plan != plan_before) join_corners(count);
    }

    void join_corners(size_t count) {
        corners.clear();
        corners.reserve(count * 4);
        for (const Joined& part : plan) {
            const Corner* from = &part.patch->corners[part.first * 4];
            const size_t at = corners.size();
            corners.insert(corners.end(), from, from + part.count * 4);
            for (size_t i = at; i < corners.size(); ++i) {
                corners[i].node = part.node;
                if ((corners[i].mark & 15) == uint16_t(Mark::Image)) corners[i].mark |= uint16_t(part.slot << 12);
            }
        }
        cost.joined = int(plan.size());
        if (!quads) quads = graphics::make_quads(CORNER_LAYOUT, sizeof(Corner));
        graphics::write_quads(quads, corners.data(), corners.size() * sizeof(Corner), true);
    }


    // Drawing.

    void renew(Vec2 old_pixels) {
        const int wanted = smooth_polygons ? SAMPLES : 1;
        const bool lost = context != graphics::context();
        if (!lost && old_pixels == pixels() && samples == wanted && target) return;
        drop();
        quads = 0;
        plan.clear();
        context = graphics::context();
        samples = wanted;
        target = graphics::make_target(int(pixels().x), int(pixels().y), samples);
        backdrop = {};
    }

    void bind_materials(const Batch& batch) {
        for (size_t i = 0; i < batch.program->samplers.size() && i < shaders::SAMPLERS; ++i) {
            const shaders::Sampler& sampler = batch.program->samplers[i];
            Texture texture = batch.material->get<Texture>(sampler.name);
            if (!texture && sampler.name == "backdrop") texture = backdrop;
            if (!texture) texture = nothing();
            texture.source()->bind(shaders::FIRST_SAMPLER + int(i), sampler.sampling);
        }
    }

    static const Texture& nothing() {
        static const Texture clear = Texture::from(Image(1, 1));
        return clear;
    }

    void copy_backdrop() {
        if (!backdrop) {
            backdrop = Texture::of_size(pixels());
            backdrop.source()->make(true);
        }
        graphics::copy_target(target, backdrop.source()->id, true);
        graphics::draw_into(target, nullptr);
    }

    void draw(Batch& batch) {
        if (batch.copies_backdrop) return copy_backdrop();
        if (batch.entries.empty()) return;
        const shaders::Program& program = batch.material ? *batch.program : shaders::ordinary(batch.measured, batch.used > 0);
        for (int slot = 0; slot < batch.used; ++slot) batch.pictures[slot].source()->bind(shaders::FIRST_PICTURE + slot, batch.sampling[slot]);
        if (batch.material) bind_materials(batch);
        graphics::use_program(program.id);
        const float view[] = {pixels().x, pixels().y};
        graphics::set_reals(program.view, view, 2);
        ++cost.draws;
        if (batch.alone) return draw_alone(batch.entries[0].item, program);
        graphics::set_whole(program.first_row, 0);
        graphics::draw_quads(quads, batch.first, batch.count);
    }

    void draw_alone(const BatchItem& item, const shaders::Program& program) {
        Patch& patch = const_cast<Patch&>(*item.patch);
        if (patch.own_context != graphics::context() || !patch.own_quads) {
            patch.own_context = graphics::context();
            patch.own_quads = graphics::make_quads(CORNER_LAYOUT, sizeof(Corner));
            graphics::write_quads(patch.own_quads, patch.corners.data(), patch.corners.size() * sizeof(Corner), false);
        }
        graphics::set_whole(program.first_row, item.row);
        graphics::draw_quads(patch.own_quads, item.part->first, item.part->count);
    }

    void render() {
        const int64_t programs = graphics::counts().programs;
        const float clear[] = {background.r * background.a, background.g * background.a, background.b * background.a, background.a};
        graphics::draw_into(target, clear);
        table.bind(shaders::NODES);
        marks::bind(shaders::MARKS);
        glyphs::bind(shaders::LETTERS);
        for (size_t i = 0; i < batches.size(); ++i) draw(batches[i]);
        cost.programs = int(graphics::counts().programs - programs);
    }

    void keep_picture() {
        if (picture.size() != pixels()) picture = Texture::of_size(pixels());
        Texture::Source& source = *picture.source();
        if (source.context != graphics::context() || !source.id) source.make(true);
        graphics::copy_target(target, source.id, true);
        ++source.version;
    }
};


Compositor::Compositor(bool on_window) : work_(std::make_unique<Work>(on_window)) {}

Compositor::~Compositor() = default;

bool Compositor::draw(const std::vector<Drawn>& nodes, Vec2 size, float scale, const Colour& background) {
    Work& work = *work_;
    work.cost = {};
    if (!work.sees_change(nodes, size, scale, background)) return false;

    const Vec2 old_pixels = work.pixels();
    work.size = size;
    work.scale = scale;
    work.background = background;
    work.renew(old_pixels);
    const int version = glyphs::version();
    work.place_all(nodes);
    if (version != glyphs::version()) work.place_all(nodes);   // the atlas was full and began anew
    work.join();
    work.render();
    work.remember(nodes);
    if (work.on_window) show();
    else work.keep_picture();
    return true;
}

void Compositor::show() { graphics::show_target(work_->target, int(work_->pixels().x), int(work_->pixels().y)); }

bool Compositor::restless() const { return work_->restless; }

void Compositor::time(double seconds) { work_->told_time = seconds; }

const Texture& Compositor::picture() const { return work_->picture; }

Image Compositor::image() const {
    const int width = int(work_->pixels().x), height = int(work_->pixels().y);
    Image image(width, height);
    if (!graphics::read_target(work_->target, width, height, image.at(0, 0))) return {};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            uint8_t* pixel = image.at(x, y);
            for (int c = 0; c < 3 && pixel[3] > 0; ++c) pixel[c] = uint8_t(std::min(255, (pixel[c] * 255 + pixel[3] / 2) / pixel[3]));
        }
    return image;
}

void Compositor::smooth(bool on) { smooth_polygons = on; }

const Compositor::Cost& Compositor::cost() const { return work_->cost; }
