#include "forge/WorldMap.h"

#include "base/numbers.h"
#include "base/text.h"
#include "forge/Brush.h"
#include "forge/Files.h"
#include "platform/graphics/ShaderNotes.h"

#include <cmath>

namespace world_map {

namespace {

const std::string FOLDER = "assets/shaders/view3d/";
constexpr const char* FRAME = "precision highp sampler2D;\nuniform mat4 model;\nuniform vec3 camera;\nuniform float time;\nuniform int quality;\nout vec4 frag;\n";

// A shader with all that it includes, but without the light on the ground.
std::string shader(const std::string& name) {
    constexpr std::string_view INCLUDE = "#include \"";
    std::string code;
    for (const Text& line : text::split(project_file(FOLDER + name), "\n")) {
        if (text::ends(line, "_light.glsl\"")) continue;
        if (text::starts(line, INCLUDE)) code += shader(text::trim(line.view().substr(INCLUDE.size()), "\" ").c_str());
        else code.append(line.view()) += '\n';
    }
    return code;
}

std::string shader_of(bool gas) { return shader(gas ? "body_gas.frag" : "body_rocky.frag"); }

std::string program(bool gas, const char* map) {
    const std::string defines = fmt("#define MAP %s\n%s", map, gas ? "" : "#define ROCK\n").c_str();
    return brush::HEAD + defines + FRAME + shader_of(gas) + project_file("forge/worlds/map.frag");
}

// What stands behind the declarations: "uniform float relief;   // = 1".
Record usual_values(const std::string& shader) {
    Record values;
    for (const Text& line : text::split(shader, "\n")) {
        const size_t end = line.view().find(';'), note = line.view().find("//");
        if (!text::starts(line, "uniform ") || note == std::string_view::npos) continue;
        const std::vector<Text> words = text::split(line.view().substr(0, end), " ", false);
        List numbers;
        for (float number : shader_notes::initial(line.view().substr(note), words[1] == "vec3" ? 3 : 1)) numbers.append(number);
        values.set(words[2], words[1] == "vec3" ? Value(numbers) : numbers.at(0));
    }
    return values;
}

Image run(const Record& surface, bool gas, const char* map, int width) {
    Record values = usual_values(shader_of(gas));
    for (auto [name, value] : surface) values.set(name, value);
    values.set("quality", 2);
    values.set("rows", width / 2);
    return brush::paint(program(gas, map), values, width, width / 2);
}


// As the shader packs them.
float unpacked(uint8_t byte) {
    const float half = (float(byte) / 255 - 0.5f) * 4;
    return half * std::abs(half);
}

// The ground whose slopes these are, in radii. A slope says how far one pixel stands over the next; a pull toward zero
// keeps the ground from drifting where its slopes contradict each other, and leaves out what is wider than a crater.
std::vector<float> ground_with(const Image& slopes) {
    constexpr float PULL = 0.01f, HASTE = 1.8f;
    constexpr int ROUNDS = 90;
    const int width = slopes.width(), height = slopes.height();
    const auto at = [&](int x, int y) { return size_t(y * width + (x + width) % width); };
    std::vector<float> east(size_t(width * height)), south(east.size()), ground(east.size());
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float pixel = float(TAU) / 2 / float(height), ring = std::sin((float(y) + 0.5f) * pixel);
            east[at(x, y)] = unpacked(slopes.at(x, y)[0]) * pixel * ring;
            south[at(x, y)] = unpacked(slopes.at(x, y)[1]) * pixel;
        }

    for (int round = 0; round < ROUNDS; ++round)
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                const size_t here = at(x, y), left = at(x - 1, y), right = at(x + 1, y);
                float sum = ground[left] + ground[right] + (east[left] - east[right]) / 2, neighbours = 2;
                if (y > 0) sum += ground[at(x, y - 1)] + (south[at(x, y - 1)] + south[here]) / 2, ++neighbours;
                if (y < height - 1) sum += ground[at(x, y + 1)] - (south[at(x, y + 1)] + south[here]) / 2, ++neighbours;
                ground[here] += HASTE * (sum / (neighbours + PULL) - ground[here]);
            }
    return ground;
}

// Grey is the mean; MAP_RELIEF of the shaders is the way from black to white.
Image height_map(const Image& slopes) {
    constexpr float RELIEF = 0.16f;
    const std::vector<float> ground = ground_with(slopes);
    Image map(slopes.width(), slopes.height(), {0, 0, 0, 1});
    for (size_t i = 0; i < ground.size(); ++i)
        for (int channel = 0; channel < 3; ++channel)
            map.at(0, 0)[4 * i + size_t(channel)] = uint8_t(std::lround(clamp(0.5f + ground[i] / RELIEF, 0.0f, 1.0f) * 255));
    return map;
}

}


Image paint(const Record& surface, bool gas, Kind kind, int width) {
    if (kind == Kind::Height) return height_map(run(surface, gas, "SLOPE", width));
    return brush::halved(run(surface, gas, kind == Kind::Glow ? "GLOW" : "COLOUR", 2 * width));
}

std::string shaders(bool gas) { return shader_of(gas) + project_file("forge/worlds/map.frag"); }

}
