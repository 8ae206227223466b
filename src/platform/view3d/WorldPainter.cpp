#include "platform/view3d/WorldPainter.h"

#include "platform/textures/TextureSource.h"
#include "platform/view3d/SolidShaders.h"

#include <algorithm>

namespace {

constexpr int SAMPLES = 4;
constexpr double SEVEN_HOURS = 25'200;   // every movement of the shaders closes in that time

const Mesh& unit_box() {
    static const Mesh box = Mesh::box(Vec3(2));
    return box;
}

const Mesh& unit_quad() {
    static const Mesh quad = Mesh::quad();
    return quad;
}

// Scaled and placed as before, but with its z toward the viewer.
Mat4 toward(const Mat4& model, const Camera& camera) {
    const glm::mat3 turn = glm::mat3_cast(camera.turn);
    Mat4 faced = model;
    for (int axis = 0; axis < 3; ++axis) faced[axis] = glm::vec4(turn[axis] * glm::length(Vec3(model[axis])), 0);
    return faced;
}

}


WorldPainter::~WorldPainter() { rest(); }

void WorldPainter::rest() {
    if (last_.context == graphics::context()) {
        graphics::drop_target(target_);
        graphics::drop_target(sky_target_);
    }
    target_ = sky_target_ = 0;
}

bool WorldPainter::paint(const Part& world, const Camera& camera, const Manner& manner, double seconds, bool beat) {
    now_.solids.clear();
    now_.lamps.assign(ROWS, glm::vec4(0));
    now_.camera = camera;
    now_.manner = manner;
    now_.sky = manner.sky ? manner.sky->version() : 0;
    now_.context = graphics::context();
    now_.display = graphics::ready();
    suns_ = points_ = 0;
    runs_ = false;
    collect(world, Mat4(1));
    if (!(runs_ && beat) && picture_ && now_ == last_) return false;

    seconds_ = std::fmod(seconds, SEVEN_HOURS);
    make_target();
    paint_sky();
    const Colour& ground = manner.background;
    const float clear[] = {ground.r * ground.a, ground.g * ground.a, ground.b * ground.a, ground.a};
    graphics::draw_into(target_, clear);
    if (manner.sky) draw({unit_quad(), still_sky_, 0, 0, Mat4(1), 0, false, true});

    std::vector<const Solid*> order;
    for (const Solid& solid : now_.solids) order.push_back(&solid);
    std::stable_sort(order.begin(), order.end(), [](const Solid* a, const Solid* b) {
        if (a->priority != b->priority) return a->priority < b->priority;
        if (a->hides != b->hides) return a->hides;
        return a->hides ? a->distance < b->distance : a->distance > b->distance;
    });
    for (const Solid* solid : order) draw(*solid);
    drawn_ = int(order.size());

    take_picture();
    std::swap(now_, last_);
    return true;
}

void WorldPainter::take_picture() {
    const Manner& manner = now_.manner;
    const bool opaque = manner.sky || manner.background.a >= 1;
    if (picture_.size() != manner.pixels || picture_.source()->opaque != opaque)
        picture_ = Texture::of_size(manner.pixels);
    picture_.source()->opaque = opaque;
    picture_.source()->take(target_, manner.small_copies);
}

void WorldPainter::collect(const Part& part, const Mat4& frame) {
    if (!part.visible()) return;

    const Mat4 at = frame * part.in_parent();
    if (part.lamp().energy > 0) collect_lamp(part, at);
    if (part.mesh() && part.material()) collect_solid(part, part.faces_camera() ? toward(at, now_.camera) : at);
    for (const auto& below : part.parts()) collect(*below, at);
}

void WorldPainter::collect_solid(const Part& part, const Mat4& at) {
    const Material& material = *part.material();
    const solid_shaders::Program& program = solid_shaders::of(material.shader());
    const float distance = glm::distance(Vec3(at[3]), now_.camera.eye());
    runs_ = runs_ || program.runs(material);
    now_.solids.push_back({part.mesh(), part.material(), material.version(), program.pictures_of(material), at,
                           part.priority(), part.hides(), part.both_sides(), distance});
}

// Two rows a lamp: from where and how far, how bright and how soon it thins out. Suns first.
void WorldPainter::collect_lamp(const Part& part, const Mat4& at) {
    const Lamp& lamp = part.lamp();
    const bool sun = lamp.range <= 0;
    int& count = sun ? suns_ : points_;
    if (count == (sun ? SUNS : LAMPS)) return;

    const size_t row = size_t(2 * (sun ? count : SUNS + count));
    ++count;
    const Vec3 from = sun ? glm::normalize(Vec3(at[2])) : Vec3(at[3]);
    now_.lamps[row] = {from, lamp.range};
    now_.lamps[row + 1] = {light_of(lamp.colour, lamp.energy), lamp.attenuation};
}

void WorldPainter::make_target() {
    const Manner &next = now_.manner, &old = last_.manner;
    const bool fits = next.pixels == old.pixels && next.smooth == old.smooth && now_.context == last_.context;
    if (!fits) rest();
    if (!target_)
        target_ = graphics::make_target(int(next.pixels.x), int(next.pixels.y), next.smooth ? SAMPLES : 1, true);
}

// The sky is dear and stands still: its picture is kept for as long as nobody looks elsewhere.
void WorldPainter::paint_sky() {
    const std::shared_ptr<Material>& sky = now_.manner.sky;
    if (!sky) return;
    const bool same_place = now_.camera == last_.camera && now_.manner == last_.manner && now_.sky == last_.sky;
    const bool same = same_place && now_.context == last_.context && now_.display == last_.display;
    if (same && still_sky_ && !solid_shaders::of(sky->shader()).runs(*sky)) return;

    const Vec2 pixels = now_.manner.pixels;
    if (!sky_target_) sky_target_ = graphics::make_target(int(pixels.x), int(pixels.y), 1);
    const float clear[] = {0, 0, 0, 1};
    graphics::draw_into(sky_target_, clear);
    draw({unit_box(), sky, 0, 0, glm::translate(Mat4(1), now_.camera.eye()), 0, false, true});
    if (sky_picture_.size() != pixels) sky_picture_ = Texture::of_size(pixels);
    sky_picture_.source()->take(sky_target_, false);
    still_sky_ = Material::of("still_sky");
    still_sky_->set("picture", sky_picture_);
}

void WorldPainter::draw(const Solid& solid) {
    solid_shaders::Program& program = solid_shaders::of(solid.material->shader());
    if (program.broken) return;

    const Camera& camera = now_.camera;
    const Manner& manner = now_.manner;
    const Vec3 eye = camera.eye();
    const Mat4 view = camera.view();
    const Mat4 from_top = glm::scale(Mat4(1), {1, -1, 1});   // as rows of pictures come
    const Mat4 projection = from_top * camera.projection(manner.pixels.x / manner.pixels.y);
    const float size[] = {manner.pixels.x, manner.pixels.y}, seconds = float(seconds_);
    graphics::use_program(program.id);
    program.take(solid.material);
    graphics::set_matrix(program.model, &solid.model[0][0]);
    graphics::set_matrix(program.view, &view[0][0]);
    graphics::set_matrix(program.projection, &projection[0][0]);
    graphics::set_reals(program.camera, &eye.x, 3);
    graphics::set_reals(program.pixels, size, 2);
    graphics::set_reals(program.ambient, &manner.ambient.x, 3);
    graphics::set_rows(program.lamps, &now_.lamps[0].x, ROWS);
    graphics::set_whole(program.quality, manner.quality);
    if (program.runs(*solid.material)) graphics::set_reals(program.time, &seconds, 1);

    const bool mirrored = glm::determinant(glm::mat3(solid.model)) < 0;
    const graphics::Faces outside = mirrored ? graphics::Faces::Back : graphics::Faces::Front;
    graphics::draw_mesh(solid.mesh.drawable(), solid.both_sides ? graphics::Faces::Both : outside, solid.hides);
}
