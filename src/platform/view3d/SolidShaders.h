// The programs that paint solid things: assets/shaders/view3d/<name>.frag, with a vertex stage of its own or the usual one.
#pragma once
#include "platform/canvas/Material.h"
#include "platform/graphics/Graphics.h"

namespace solid_shaders {

struct Value {
    graphics::Uniform uniform;
    std::vector<float> initial;
    uint8_t sampling = 0;
    int slot = -1;                                     // of a texture
};

struct Program {
    graphics::Id id = 0;
    int context = 0;
    bool broken = false;
    std::vector<Value> values;                         // that materials may set
    int textures = 0;                                  // of them
    int model = -1, view = -1, projection = -1, camera = -1, time = -1, quality = -1, pixels = -1, lamps = -1, ambient = -1;

    // What was set last: programs keep their values.
    std::shared_ptr<Material> material;
    uint64_t version = 0;
    bool heard = false;                                // by the driver

    void take(const std::shared_ptr<Material>& material);
    bool runs(const Material& material) const;         // it looks different in each frame
    int64_t pictures_of(const Material& material) const;   // grows when one of its textures changes
};

Program& of(const Text& name);                         // read and compiled on first use
std::vector<graphics::Source> sources();               // of all, as the driver gets them; for tests

}
