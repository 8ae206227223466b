#include "forge/Textures.h"

#include "base/random.h"
#include "base/text.h"
#include "forge/Brush.h"
#include "forge/Files.h"

namespace {

constexpr float QUALITY = 90;

struct Surface {
    const char *file, *shader, *map;
    int width, height;
    int fine = 2;                                      // painted so many times larger, for smooth edges
};
constexpr Surface SURFACES[] = {
    {"assets/scenes/ui/bridge_glass.webp", "assets/shaders/bridge_glass.frag", "", 512, 512, 1},
    {"assets/art/vessa_yard/titanium.webp", "forge/textures/deck_floor.frag", "", 512, 512},
    {"assets/planetary_ops/art/atmospheric-noise.webp", "forge/textures/vapour.frag", "", 1024, 1024},
    {"assets/mega/throne/shell-albedo.png", "forge/textures/throne_shell.frag", "ALBEDO", 1024, 512},
    {"assets/mega/throne/shell-height.png", "forge/textures/throne_shell.frag", "HEIGHT", 1024, 512},
    {"assets/mega/throne/shell-normal.png", "forge/textures/throne_shell.frag", "NORMAL", 1024, 512},
    {"assets/mega/throne/shell-emission.png", "forge/textures/throne_shell.frag", "EMISSION", 1024, 512},
    {"assets/mega/throne/shell-roughness.png", "forge/textures/throne_shell.frag", "ROUGHNESS", 1024, 512},
};

std::string paint(const Surface& surface) {
    const std::string shader = brush::with_defines(project_file(surface.shader), fmt("#define MAP %s\n", surface.map).c_str());
    const int width = surface.fine * surface.width, height = surface.fine * surface.height;
    const Image image = brush::paint(shader, Record{{"size", List::of(width, height)}}, width, height).resized(surface.width, surface.height);
    return encoded(surface.file, image, QUALITY);
}

}


Jobs textures() {
    Jobs jobs;
    for (const Surface& surface : SURFACES)
        jobs.push_back({surface.file, fmt("%d", hash_text(project_file(surface.shader))), [surface] { return paint(surface); }});
    return jobs;
}
