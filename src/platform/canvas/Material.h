// A shader for what one node draws itself, with values by name. Without a display it only keeps the values.
#pragma once
#include "base/colour.h"
#include "base/geometry.h"
#include "platform/textures/Texture.h"

#include <memory>
#include <variant>

class Material {
public:
    using Setting = std::variant<float, int, bool, Vec2, Colour, Texture>;

    // "space_bg" is assets/shaders/space_bg.frag. Its main() sees the drawing's colour, its place (uv), the size in
    // units and the time; see assets/shaders/README.md.
    static std::shared_ptr<Material> of(std::string_view shader);

    void set(Key name, const Setting& value);          // unknown names are ignored when drawing
    template <class T> T get(Key name, const T& otherwise = {}) const {
        const Setting* found = find(name);
        const T* value = found ? std::get_if<T>(found) : nullptr;
        return value ? *value : otherwise;
    }
    const Setting* find(Key name) const;               // null when never set
    const Text& shader() const;
    uint64_t version() const;                          // grows with every change

private:
    struct Data;
    std::shared_ptr<Data> data_;
};
