#include "screens/galaxy/GalaxyLight.h"

#include "base/numbers.h"
#include "base/text.h"
#include "platform/textures/Image.h"
#include "rules/galaxy/GalaxyGen.h"

namespace {

constexpr double R = GalaxyShape::RADIUS;
constexpr int POINTS = 9000, SPECKS = 2400, SIDE = 128;            // SIDE: cells of the guide across
constexpr float CELLS = SIDE / GalaxyLight::SPAN;                       // for a map unit

struct Light {
    MapPoint at;
    double weight;
};

struct Lights {
    std::vector<Light> arms, hearts;
};

// Where old suns crowd: one heart in most galaxies, two in a collision, a bar or a few clumps in others.
MapPoint deal_heart(const GalaxyShape& shape, int i, double x, double y) {
    const MapPoint& middle = GalaxyShape::CENTRE;
    if (shape.kind == "colliding") {
        MapPoint heart = i % 2 ? MapPoint{-0.46 * R, -0.2 * R} : MapPoint{0.42 * R, 0.22 * R};
        return middle + (heart + MapPoint{0.8 * x, 0.6 * y}).turned(0.35 * shape.turn);
    }
    if (shape.kind == "irregular" && !shape.clumps.empty()) {
        const auto& clump = shape.clumps[size_t(i) % std::min<size_t>(3, shape.clumps.size())];
        return middle + clump.centre + MapPoint{0.7 * x, 0.7 * y};
    }
    if (shape.kind == "barred") {
        MapPoint at = i % 3 ? MapPoint{0.9 * x, 0.8 * y} : MapPoint{6 * shape.bar_len * x, 0.45 * y};
        return middle + at.turned(shape.turn);
    }
    if (shape.kind == "polar_ring") return middle + MapPoint{2.4 * x, 0.5 * y}.turned(shape.turn + PI / 2);
    return middle + MapPoint{x, y};
}

// The outline crowds its points at the rim; they are weighed toward the middle.
Lights deal(const GalaxyShape& shape, Random& rng) {
    Lights lights;
    for (int i = 0; i < POINTS; ++i) {
        MapPoint at = shape.deal(rng, 1 + 1.7 * std::pow(rng.real(), 1.6));
        double r = (at - GalaxyShape::CENTRE).length() / R;
        lights.arms.push_back({at, shape.kind == "colliding" ? 0.5 + 2.5 * r * r : 1 / (0.22 + r)});
    }
    for (int i = 0; i < POINTS / 5; ++i) {
        double x = rng.normal(0, 0.075 * R), y = rng.normal(0, 0.075 * R);
        lights.hearts.push_back({deal_heart(shape, i, x, y), 1});
    }
    return lights;
}


// A number for each cell of the guide.
struct Field {
    std::vector<float> cells = std::vector<float>(SIDE * SIDE);

    float& at(int x, int y) { return cells[size_t(y * SIDE + x)]; }
    float at(int x, int y) const { return cells[size_t(y * SIDE + x)]; }
    void splat(const Light& light);
    Field blurred(float sigma) const;
    Field blurred(const std::vector<float>& weights, int step_x, int step_y) const;
};

// Shared among the four cells around it.
void Field::splat(const Light& light) {
    auto cell = [](double v) { return (v - 500) * double(CELLS) + SIDE / 2 - 0.5; };
    double x = cell(light.at.x), y = cell(light.at.y);
    int i = int(std::floor(x)), j = int(std::floor(y));
    if (i < 0 || j < 0 || i > SIDE - 2 || j > SIDE - 2) return;

    float u = float(x - i), v = float(y - j), weight = float(light.weight);
    at(i, j) += weight * (1 - u) * (1 - v);
    at(i + 1, j) += weight * u * (1 - v);
    at(i, j + 1) += weight * (1 - u) * v;
    at(i + 1, j + 1) += weight * u * v;
}

Field Field::blurred(float sigma) const {
    int reach = int(std::ceil(3 * sigma));
    std::vector<float> weights;
    float sum = 0;
    for (int i = -reach; i <= reach; ++i) {
        weights.push_back(std::exp(float(-i * i) / (2 * sigma * sigma)));
        sum += weights.back();
    }
    for (float& weight : weights) weight /= sum;
    return blurred(weights, 1, 0).blurred(weights, 0, 1);
}

Field Field::blurred(const std::vector<float>& weights, int step_x, int step_y) const {
    Field out;
    int reach = int(weights.size()) / 2;
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) {
            int along = step_x ? x : y;
            float sum = 0;
            for (int d = std::max(-reach, -along); d <= std::min(reach, SIDE - 1 - along); ++d) {
                sum += weights[size_t(d + reach)] * at(x + d * step_x, y + d * step_y);
            }
            out.at(x, y) = sum;
        }
    return out;
}

Field splat(const std::vector<Light>& lights) {
    Field field;
    for (const Light& light : lights) field.splat(light);
    return field;
}

uint8_t to_byte(float share) { return uint8_t(std::lround(255 * clamp(share, 0.0f, 1.0f))); }

// Red: how suns crowd. Green: the hearts.
Image crowd_picture(const Field& crowd, const Field& hearts) {
    Field near = crowd.blurred(9 * CELLS), heart = hearts.blurred(14 * CELLS);
    std::vector<float> lit;
    for (float v : near.cells)
        if (v > 1e-4f) lit.push_back(v);
    std::sort(lit.begin(), lit.end());
    float top = lit.empty() ? 1 : lit[size_t(0.97f * float(lit.size()))];
    float peak = std::max(*std::max_element(heart.cells.begin(), heart.cells.end()), 1e-6f);

    Image picture(SIDE, SIDE, {0, 0, 0, 1});
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) {
            picture.at(x, y)[0] = to_byte(std::pow(std::min(1.0f, near.at(x, y) / top), 0.75f));
            picture.at(x, y)[1] = to_byte(heart.at(x, y) / peak);
        }
    return picture;
}

// Which way the crowd runs: cosine and sine of twice the angle, since a way has no front.
Image run_picture(const Field& crowd) {
    Field slope = crowd.blurred(16 * CELLS), xx, xy, yy;
    for (int y = 1; y < SIDE - 1; ++y)
        for (int x = 1; x < SIDE - 1; ++x) {
            float dx = slope.at(x + 1, y) - slope.at(x - 1, y), dy = slope.at(x, y + 1) - slope.at(x, y - 1);
            xx.at(x, y) = dx * dx;
            xy.at(x, y) = dx * dy;
            yy.at(x, y) = dy * dy;
        }
    xx = xx.blurred(24 * CELLS);
    xy = xy.blurred(24 * CELLS);
    yy = yy.blurred(24 * CELLS);

    Image picture(SIDE, SIDE, {0, 0, 0, 1});
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) {
            float sum = xx.at(x, y) + yy.at(x, y) + 1e-12f;
            picture.at(x, y)[0] = to_byte(0.5f + 0.5f * (yy.at(x, y) - xx.at(x, y)) / sum);
            picture.at(x, y)[1] = to_byte(0.5f - xy.at(x, y) / sum);
        }
    return picture;
}

Colour speck_colour(bool old, double warmth, float light) {
    if (old || warmth > 0.8) return {1, 0.84f, 0.68f, light};
    return warmth > 0.5 ? Colour{0.92f, 0.95f, 1, light} : Colour{0.66f, 0.8f, 1, light};
}

std::vector<GalaxyLight::Speck> make_specks(const Lights& lights, Random& rng) {
    std::vector<GalaxyLight::Speck> specks;
    for (int i = 0; i < SPECKS; ++i) {
        bool old = i % 9 == 0;
        MapPoint at = old ? lights.hearts[size_t(i / 9)].at : lights.arms[size_t(i)].at;
        float bright = float(std::pow(rng.real(), 3));
        Colour colour = speck_colour(old, rng.real(), 0.16f + 0.5f * bright);
        specks.push_back({{float(at.x), float(at.y)}, float(rng.real(0.96, 1.04)), 0.42f + 0.5f * bright, colour});
    }
    return specks;
}

}

GalaxyLight GalaxyLight::of(const Text& galaxy, int quality) {
    Random rng("light:" + galaxy);
    Lights lights = deal(GalaxyGen::outline_of(galaxy), rng);
    Field crowd = splat(lights.arms);

    GalaxyLight light;
    light.specks = make_specks(lights, rng);
    light.material = Material::of("galaxy_light");
    light.material->set("mode", 1);
    light.material->set("quality", quality);
    light.material->set("seed", float(rng.real(0, 97)));
    light.material->set("crowd", Texture::from(crowd_picture(crowd, splat(lights.hearts))));
    light.material->set("run", Texture::from(run_picture(crowd)));
    return light;
}
