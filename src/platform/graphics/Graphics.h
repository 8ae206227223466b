// The only door to the graphics driver: OpenGL ES 3.0, which the browser has as WebGL 2.
// Without a context, or muted, every call is counted and does nothing.
#pragma once
#include "base/geometry.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace graphics {

using Id = uint32_t;                                   // 0: none

void started();                                        // a context was made current
void ended();                                          // it is about to go, with all that was made in it
bool ready();                                          // there is a context, and it is not muted
int context();                                         // grows with each new one: what was made in an older is gone
bool software();                                       // the processor draws, there is no card
void mute(bool on);                                    // measures our own code without the driver

struct Counts {
    int64_t draws = 0, programs = 0, textures = 0, uploads = 0, bytes = 0;
    int64_t painted = 0;                               // pixels of the screen painted anew
    int64_t shown = 0;                                 // pictures put on the window
    int64_t held = 0;                                  // bytes of all pictures and targets there are now
};
const Counts& counts();
void count_painted(const Rect& pixels);


// Textures. Rows come from the top. Several layers make an array.
enum class Format : uint8_t { Colour, Coverage, Reals, Wholes };   // 4 bytes, 1 byte, 4 floats, 4 words a pixel
struct Shape {
    Format format = Format::Colour;
    int width = 0, height = 0, layers = 0;
    bool small_copies = false;                         // mipmaps
};
// WholeCopies: one of the small copies, never between two of them.
enum Sampling : uint8_t { Nearest = 1, RepeatX = 2, RepeatY = 4, NoSmallCopies = 8, WholeCopies = 32 };

Id make_texture(const Shape& shape);
void write_texture(Id texture, const Shape& shape, int x, int y, int width, int height, const void* pixels, int layer = 0);
void make_small_copies(Id texture);
void drop_texture(Id texture);
void bind_texture(int slot, Id texture, const Shape& shape, uint8_t sampling = 0);


// Geometry: quads of four corners each, split along the first and third.
struct Attribute { int place, count; enum Type : uint8_t { Real, Short, UnsignedShort, UnsignedInt, Share } type; int offset; };

Id make_quads(std::span<const Attribute> layout, int corner_bytes);
// `same`: bytes at the start that it has already.
void write_quads(Id quads, const void* corners, size_t bytes, bool often, size_t same = 0);
void drop_quads(Id quads);
void draw_quads(Id quads, size_t first, size_t count);


// Solid geometry: triangles between shared corners, written once.
enum class Faces : uint8_t { Both, Front, Back };

Id make_mesh(std::span<const Attribute> layout, int corner_bytes, std::span<const std::byte> corners,
             std::span<const uint32_t> triangles);
void drop_mesh(Id mesh);
void draw_mesh(Id mesh, Faces shown, bool hides);       // behind what is nearer; `hides` what comes later behind it


// Programs and their values.
struct Uniform {
    enum Type : uint8_t { Real, Real2, Real3, Real4, Matrix, Whole, Flag, Sampler, Other };
    std::string name;                                  // "lamps[0]" of a list
    Type type = Other;
    int place = -1;
};
struct Source { std::string name, vertex, fragment; };
Id make_program(const Source& source, std::string& error);
std::vector<Uniform> uniforms(Id program);
void use_program(Id program);
void set_reals(int place, const float* values, int count);
void set_rows(int place, const float* values, int rows);   // four reals each
void set_matrix(int place, const float* values);        // sixteen, column after column
void set_whole(int place, int value);


// Targets: pictures that are drawn into, smoothed with several samples a pixel or not.
Id make_target(int width, int height, int samples, bool with_depth = false);
void drop_target(Id target);
void draw_into(Id target, const float* clear_colour);   // without a colour it goes on where it stood
void confine(const Rect* pixels);                       // all drawing and clearing, until it is called without
void copy_target(Id target, Id texture, bool small_copies, const Rect* part = nullptr);   // whole pixels
bool fill_target(Id target, Id texture, const Rect& part);   // with what was copied from it; not where there are several samples
void settle_target(Id target);                          // puts its samples together, as far as drawing is confined; the rest is as it was
void show_target(Id target, int width, int height);     // on the window
bool read_target(Id target, int width, int height, uint8_t* pixels);   // four bytes a pixel, from the top
bool read_texture(Id texture, int width, int height, uint8_t* pixels);

}
