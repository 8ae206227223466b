#include "platform/canvas/Compositor.h"

#include "platform/canvas/Arrangement.h"
#include "platform/canvas/Frost.h"
#include "platform/canvas/JoinedQuads.h"
#include "platform/canvas/Underlay.h"
#include "platform/text/GlyphAtlas.h"
#include "platform/textures/TextureSource.h"

namespace {

constexpr int SAMPLES = 4;
constexpr int STILL = 9;                               // frames; what moves in steps doesn't come to rest between them
constexpr float BLUR = 64;                             // how far glass spreads what it lets through, at scale 1

bool smooth_polygons = true;

int samples_wanted() { return smooth_polygons ? SAMPLES : 1; }

bool same(const Drawn& a, const Drawn& b) {
    return a.recording == b.recording && a.transform == b.transform && a.tint == b.tint && a.clip == b.clip &&
           a.clip_radius == b.clip_radius && a.material == b.material && a.live == b.live && a.live_rect == b.live_rect &&
           a.backdrop == b.backdrop;
}

shaders::Needs needs_of(const Batch& batch) {
    if (batch.marks == PICTURES_ONLY && batch.used == 1) return shaders::OnePicture;
    if (batch.marks == AREAS_ONLY) return shaders::Areas;
    return shaders::Needs((batch.marks & MEASURED ? shaders::Measured : 0) | (batch.used > 0 ? shaders::Pictures : 0));
}

const Texture& nothing() {
    static const Texture clear = Texture::from(Image(1, 1));
    return clear;
}


// What a frame was made from, to know whether the next one would be the same.
struct LastFrame {
    std::vector<Drawn> nodes;
    std::vector<uint64_t> materials;
    std::vector<std::pair<Texture, int>> textures;     // with their versions
    Vec2 size;
    float scale = 0;
    Colour background;
    int atlas = 0, context = 0, samples = 0;

    bool differs(const std::vector<Drawn>& now) const {
        if (context != graphics::context() || atlas != glyphs::version() || samples != samples_wanted()) return true;
        if (now.size() != nodes.size()) return true;
        for (size_t i = 0; i < now.size(); ++i)
            if (!same(now[i], nodes[i]) || version_of(now[i].material) != materials[i]) return true;
        return std::any_of(textures.begin(), textures.end(), [](const auto& seen) { return seen.first.source()->version != seen.second; });
    }

    void remember(const std::vector<Drawn>& now, Batches& batches) {
        nodes = now;
        materials.clear();
        for (const Drawn& node : now) materials.push_back(version_of(node.material));
        atlas = glyphs::version();
        textures.clear();
        for (size_t i = 0; i < batches.size(); ++i) add_textures(batches[i]);
    }

private:
    static uint64_t version_of(const std::shared_ptr<Material>& material) { return material ? material->version() : 0; }

    void add_textures(const Batch& batch) {
        auto add = [this](const Texture& texture) {
            if (!texture) return;
            texture.source()->seen = graphics::counts().shown;     // also where nothing of it is painted anew
            textures.emplace_back(texture, texture.source()->version);
        };
        for (int slot = 0; slot < batch.used; ++slot) add(batch.pictures[slot]);
        if (!batch.material) return;
        for (const shaders::Sampler& sampler : batch.program->samplers) add(batch.material->get<Texture>(sampler.name));
    }
};

}


struct Compositor::Work {
    const bool on_window;
    Cost cost;
    LastFrame last;
    Arrangement arrangement;
    JoinedQuads quads;
    graphics::Id target = 0;
    bool kept = false;                                 // it holds the last picture
    int still = 0;                                     // frames without a change
    std::vector<Texture> backdrops;                    // what lay behind glass, one for each height at which it stands
    std::vector<Texture> frosted;                      // the same, blurred
    Frost frost;
    size_t copies = 0;                                 // of them that have come so far
    Underlay underlay;
    Texture picture;
    bool small_copies = true;

    explicit Work(bool on_window) : on_window(on_window) {}
    ~Work() { drop_target(); }

    Vec2 pixels() const {
        return {std::max(1.0f, std::round(last.size.x * last.scale)), std::max(1.0f, std::round(last.size.y * last.scale))};
    }

    void drop_target() {
        if (last.context == graphics::context()) graphics::drop_target(target);
        target = 0;
        kept = false;
    }

    void resize(Vec2 size, float scale) {
        const Vec2 before = pixels();
        last.size = size;
        last.scale = scale;
        if (before == pixels() && last.context == graphics::context() && last.samples == samples_wanted()) return;
        drop_target();
        backdrops.clear();
        frosted.clear();
        underlay.forget();
        last.context = graphics::context();
        last.samples = samples_wanted();
    }


    // What has not changed stays as it was painted. Null: all is painted anew, as on a new target.
    const std::vector<Traces::Area>* to_paint(const Colour& ground) {
        return kept && ground == last.background ? arrangement.traces.changed(pixels(), BLUR * std::max(1.0f, last.scale)) : nullptr;
    }

    void render(const std::vector<Traces::Area>* areas) {
        const int64_t programs = graphics::counts().programs;
        if (!target) target = graphics::make_target(int(pixels().x), int(pixels().y), last.samples);
        arrangement.table.bind(shaders::NODES);
        marks::bind(shaders::MARKS);
        glyphs::bind(shaders::LETTERS);
        if (!areas) paint(nullptr);
        for (size_t i = 0; areas && i < areas->size(); ++i) {
            graphics::confine(&(*areas)[i].box);
            paint(&(*areas)[i]);
        }
        graphics::confine(nullptr);
        kept = true;
        cost.programs = int(graphics::counts().programs - programs);
        cost.quads += int(quads.size());
    }

    // Null: all of it. Copies of what lies behind glass are still good where nothing below them has changed.
    void paint(const Traces::Area* area) {
        const Colour& ground = last.background;
        const float clear[] = {ground.r * ground.a, ground.g * ground.a, ground.b * ground.a, ground.a};
        graphics::draw_into(target, clear);
        const Rect box = area ? area->box : Rect(Vec2(), pixels());
        if (on_window) graphics::count_painted(box);
        copies = 0;
        for (size_t i = area ? begin_with_copy(*area) : 0; i < arrangement.batches.size(); ++i) {
            const Batch& batch = arrangement.batches[i];
            if (batch.copies_backdrop) {
                ++copies;
                if (!area || area->lowest <= batch.node) copy_backdrop(area ? &box : nullptr);
            } else if (batch.ends_underlay) {
                underlay.keep(target, pixels(), box);
                graphics::draw_into(target, nullptr);
            } else if (batch.touched.overlaps(box)) {
                draw(batch);
            }
        }
        backdrops.resize(copies);
        frosted.resize(copies);
        if (on_window) graphics::settle_target(target);
    }

    // Where nothing below the glass has changed, its copy saves painting all that; so does the underlay. Answers the first
    // batch above them.
    size_t begin_with_copy(const Traces::Area& area) {
        size_t above = 0, known = 0;
        const Texture* kept = nullptr;
        for (size_t i = 0; i < arrangement.batches.size(); ++i) {
            const Batch& batch = arrangement.batches[i];
            const bool copied = batch.copies_backdrop;
            if (copied && (known == backdrops.size() || area.lowest <= batch.node)) break;
            if (!copied && !(batch.ends_underlay && underlay.holds(area.box))) continue;
            above = i + 1;
            known += copied;
            kept = copied ? &backdrops[known - 1] : &underlay.picture();
        }
        if (!kept || !graphics::fill_target(target, kept->source()->id, area.box)) return 0;
        copies = known;
        return above;
    }

    void draw(const Batch& batch) {
        if (batch.entries.empty()) return;

        const shaders::Program& program = batch.material ? *batch.program : shaders::ordinary(needs_of(batch));
        for (int slot = 0; slot < batch.used; ++slot)
            bind_picture(batch.pictures[slot], shaders::FIRST_PICTURE + slot, batch.sampling[slot]);
        if (batch.material) bind_samplers(batch);
        graphics::use_program(program.id);
        const float view[] = {pixels().x, pixels().y};
        graphics::set_reals(program.view, view, 2);
        ++cost.draws;

        const BatchItem& first = batch.entries[0].item;
        graphics::set_whole(program.first_row, batch.alone ? first.row : 0);
        if (!batch.alone) return quads.draw(batch.first, batch.count);
        JoinedQuads::draw_alone(first);
        cost.quads += int(first.part->count);
    }

    void bind_picture(const Texture& picture, int slot, uint8_t sampling) {
        if (!picture.source()->bind(slot, sampling, true)) nothing().source()->bind(slot, sampling);
    }

    void bind_samplers(const Batch& batch) {
        for (size_t i = 0; i < batch.program->samplers.size() && i < shaders::SAMPLERS; ++i) {
            const shaders::Sampler& sampler = batch.program->samplers[i];
            Texture texture = batch.material->get<Texture>(sampler.name);
            if (!texture && copies > 0 && sampler.name == "backdrop") texture = backdrops[copies - 1];
            if (!texture && copies > 0 && sampler.name == "frosted") texture = frosted[copies - 1];
            if (!texture) texture = nothing();
            texture.source()->bind(shaders::FIRST_SAMPLER + int(i), sampler.sampling);
        }
    }

    void copy_backdrop(const Rect* area) {
        if (backdrops.size() < copies) backdrops.push_back(Texture::of_size(pixels()));
        backdrops[copies - 1].source()->take(target, true, area);
        frosted.resize(backdrops.size());
        frost.blur(backdrops[copies - 1], frosted[copies - 1], last.scale, area);
        graphics::confine(area);
        graphics::draw_into(target, nullptr);
    }

    // A picture is kept as a texture only: dozens of them may be alive that are seldom drawn.
    void keep_picture() {
        if (picture.size() != pixels()) picture = Texture::of_size(pixels());
        picture.source()->take(target, small_copies);
        drop_target();
    }
};


Compositor::Compositor(bool on_window) : work_(std::make_unique<Work>(on_window)) {}

Compositor::~Compositor() = default;

bool Compositor::draw(const std::vector<Drawn>& nodes, Vec2 size, float scale, const Colour& background) {
    Work& work = *work_;
    LastFrame& last = work.last;
    work.cost = {};
    const bool same = size == last.size && scale == last.scale && background == last.background && !last.differs(nodes);
    work.still = same ? work.still + 1 : 0;
    if (same && (!restless() || (work.on_window && work.still < STILL))) return false;

    work.resize(size, scale);
    const bool keeps = work.on_window && !smooth_polygons;   // several samples a pixel can't be filled in again
    work.arrangement.arrange(nodes, last.nodes, work.pixels(), scale, keeps ? work.underlay.top() : 0);
    work.cost.joined = work.quads.join(work.arrangement.batches);
    const std::vector<Traces::Area>* areas = work.to_paint(background);
    last.background = background;
    last.remember(nodes, work.arrangement.batches);
    if (areas) work.underlay.check(work.arrangement.traces, *areas);
    else work.underlay.forget();
    if (areas && areas->empty()) return false;
    work.render(areas);
    if (areas) work.underlay.follow(*areas);
    if (work.on_window) show();
    else work.keep_picture();
    return true;
}

void Compositor::show() { graphics::show_target(work_->target, int(work_->pixels().x), int(work_->pixels().y)); }

bool Compositor::restless() const { return work_->arrangement.restless; }

void Compositor::small_copies(bool on) { work_->small_copies = on; }

const Texture& Compositor::picture() const { return work_->picture; }

Image Compositor::image() const {
    const int width = int(work_->pixels().x), height = int(work_->pixels().y);
    Image image(width, height);
    const bool read = work_->on_window ? graphics::read_target(work_->target, width, height, image.at(0, 0))
                      : picture() && graphics::read_texture(picture().source()->id, width, height, image.at(0, 0));
    if (!read) return {};
    image.from_premultiplied();
    return image;
}

void Compositor::smooth(bool on) {
    smooth_polygons = on;
    soft_outlines(!on);
}

const Compositor::Cost& Compositor::cost() const { return work_->cost; }
