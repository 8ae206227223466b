// What stands behind a texture: a file or pixels until it is first drawn, then a picture on the graphics card.
#pragma once
#include "platform/graphics/Graphics.h"
#include "platform/textures/Image.h"
#include "platform/textures/Texture.h"

struct Texture::Source : std::enable_shared_from_this<Texture::Source> {
    Vec2 size;
    Text file;                                         // read again when the graphics card has lost it
    Image image;                                       // made in code; kept for the same reason
    graphics::Shape shape;
    graphics::Id id = 0;
    int context = 0;
    int version = 0;                                   // grows when its pixels change
    int64_t seen = 0;                                  // how many pictures the window had shown when it was last drawn
    bool opaque = false;                               // known to hide what lies behind it

    ~Source();
    void take(graphics::Id target, bool small_copies = true, const Rect* part = nullptr);   // becomes what was drawn there
    void update(const Image& pixels);
    void bind(int slot, uint8_t sampling);
    void leave_card();                                 // until it is drawn again

private:
    bool lost() const { return context != graphics::context() || (!id && graphics::ready()); }
    void make(bool small_copies);
    void send();
    void wait();
    void write(const Image& pixels);
};
