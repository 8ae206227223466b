// Paints the pictures of the game from their recipes into assets/. Only what is new or has changed is painted.
//
//     forge                 all of them
//     forge keyart orbit    those whose names begin so
//     forge things          icons, sheets and single objects
//     forge --share=0/4     the first quarter, for several processes side by side
#include "base/files.h"
#include "base/random.h"
#include "base/text.h"
#include "forge/Files.h"
#include "forge/GroundPainter.h"
#include "forge/Painter.h"
#include "forge/SheetPainter.h"
#include "forge/Things.h"

#include <cstdio>
#include <filesystem>
#include <functional>

namespace {

constexpr int WIDTH = 1920, HEIGHT = 1080;
constexpr float QUALITY = 86, GROUND_QUALITY = 82;

struct Request {
    std::vector<Text> names;
    int share = 0, of = 1;

    bool wants(const Text& name, int index) const {
        bool named = names.empty();
        for (const Text& wanted : names) named = named || text::starts(name, wanted);
        return named && index % of == share;
    }
};

Request read(int count, char** arguments) {
    Request request;
    for (int i = 1; i < count; ++i) {
        if (std::sscanf(arguments[i], "--share=%d/%d", &request.share, &request.of) == 2) continue;
        request.names.push_back(arguments[i]);
    }
    return request;
}

// Paints a picture unless it is there and its stamp says that nothing has changed since.
bool renew(const Text& name, const std::string& stamp, const std::function<std::string()>& paint) {
    std::string root = SOURCE_FOLDER, file = root + "/assets/art/" + name.c_str() + ".webp", mark = root + "/forge/stamps/" + name.c_str();
    if (content(mark) == stamp && std::filesystem::exists(file)) return false;

    write(file, paint());
    write(mark, stamp);
    std::printf("%s\n", name.c_str());
    std::fflush(stdout);
    return true;
}

int paint_grounds(const Request& request) {
    const std::string folder = std::string(SOURCE_FOLDER) + "/forge/grounds/";
    const std::string shaders = content(folder + "patterns.glsl") + content(folder + "light.frag");
    GroundPainter painter;
    int index = 0, painted = 0;
    for (const GroundPainter::Recipe& recipe : GroundPainter::recipes()) {
        if (!request.wants(Text("ground/" + recipe.name), index++)) continue;

        const std::string stamp = fmt("%d %d", hash_text(recipe.row), hash_text(shaders + content(folder + recipe.shader))).c_str();
        for (const auto& [name, variant] : recipe.pictures())
            painted += renew(Text("ground/" + name), stamp, [&, variant = variant] { return painter.paint(recipe, variant).to_webp(GROUND_QUALITY); });
    }
    return painted;
}

}

int main(int count, char** arguments) {
    Request request = read(count, arguments);
    std::string recipes = std::string(SOURCE_FOLDER) + "/forge/pictures/";
    if (!Painter::ready()) return std::puts("no graphics"), 1;

    Painter painter;
    if (request.names.size() == 1 && request.names[0] == "things") return paint_things(painter), 0;

    int index = 0, painted = 0;
    for (auto [name, recipe] : read_json(content(recipes + "pictures.json")).record()) {
        if (!request.wants(name, index++)) continue;

        std::string shader = content(recipes + std::string(recipe.record().text("paint").view()) + ".frag");
        std::string stamp = fmt("%d %d", hash_value(recipe), hash_text(shader + content(recipes + "finish.frag"))).c_str();
        painted += renew(name, stamp, [&, recipe = recipe] { return painter.paint(recipe, WIDTH, HEIGHT).to_webp(QUALITY); });
    }
    SheetPainter sheets(recipes);
    for (auto [sheet, recipe] : sheets.sheets()) {
        Text name = "hub/" + sheet;
        if (!request.wants(name, index++)) continue;
        painted += renew(name, fmt("%d", sheets.stamp(sheet)).c_str(), [&, sheet = sheet] { return sheets.paint(sheet).to_webp(QUALITY); });
    }
    painted += paint_grounds(request);
    std::printf("%d painted\n", painted);
    return 0;
}
