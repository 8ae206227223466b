// What shines through panes of glass: the picture below them, blurred and a quarter as wide. A pane then reads it once for
// each of its many pixels.
#pragma once
#include "platform/textures/Texture.h"

class Frost {
public:
    ~Frost() { forget(); }

    // `scale`: real pixels for a unit. `part`: of the backdrop, where it has changed; null: all of it.
    void blur(const Texture& backdrop, Texture& into, float scale, const Rect* part);

private:
    void begin(Vec2 size);
    void forget();

    uint32_t program_ = 0, quad_ = 0, target_ = 0;
    int level_place_ = -1, context_ = 0;
    Vec2 size_;
};
