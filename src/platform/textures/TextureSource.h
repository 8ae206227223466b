// What stands behind a texture: a file or pixels until it is first drawn, then a picture on the graphics card.
//
// Where a player watches, files are read in small steps: each frame has a little time for them, first for what is seen, then
// for what was asked for and will be seen soon. Elsewhere they are there as soon as they are drawn.
#pragma once
#include "platform/graphics/Graphics.h"
#include "platform/textures/Image.h"
#include "platform/textures/Texture.h"

struct Texture::Source : std::enable_shared_from_this<Texture::Source> {
    Vec2 size;
    Text file;                                         // read again when the graphics card has lost it
    Rect part = {0, 0, 1, 1};                          // of the file, as shares
    void (*touch_up)(Image&) = nullptr;                // what is done to its pixels, some rows at a time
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
    bool bind(int slot, uint8_t sampling, bool may_wait = false);   // false: nothing can be shown of it yet
    void leave_card();                                 // until it is drawn again
    bool lost() const { return context != graphics::context() || (!id && graphics::ready()); }

    void want();                                       // it will be drawn soon
    static void read_wanted();                         // ends the time that a frame has for reading
    static bool reading();                             // there is more to read
    static int64_t waits();                            // how often something was drawn without a picture that is still being read

private:
    void make(bool small_copies);
    bool send(bool may_wait);
    void fetch();
    bool read(bool may_wait);
    bool arrive();
    void write(const Image& rows, int from = 0);
    void write_what_was_read();

    bool wanted_ = false;
    bool missed_ = false;                              // something was painted without it
};
