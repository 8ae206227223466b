// What all painters share: shaders made into programs, uniforms set by name, and surfaces to paint on, offscreen.
#pragma once
#include "base/values.h"
#include "platform/textures/Image.h"

#include <string>

namespace brush {

// How every shader begins that brings no version of its own.
inline const std::string HEAD = "#version 300 es\nprecision highp float;\nprecision highp int;\n";

bool ready();                                          // false: there are no graphics here

// Made anew only if it has not been used for a while. One triangle covers the surface; `v_uv` runs from the upper left.
unsigned program(const std::string& fragment);
std::string with_defines(std::string source, const std::string& defines);   // right behind the version line

// As the shader declares it: a flag, a number, a list of numbers, or a colour as "#rrggbb". What it lacks is skipped.
void set(unsigned program, const Text& name, const Value& value);
void set_all(unsigned program, const Record& values, const char* prefix = "");

class Surface {
public:
    Surface(int width, int height, unsigned format = 0, bool mipmaps = false);   // 8 bits a channel when none is named
    ~Surface();
    Surface(const Surface&) = delete;

    void fill(unsigned program) const;                 // all of it, over whatever is there
    void show_in(unsigned program, const char* name, int slot = 0) const;
    Image upright() const;                             // the first row is the top one
    Image image() const;                               // rows as they lie in memory

private:
    int width_, height_;
    bool mipmaps_;
    unsigned texture_ = 0, frame_ = 0;
};

// One shader over a picture, upright.
Image paint(const std::string& fragment, const Record& values, int width, int height);

// A thing on clear ground, by a shader whose colours come out premultiplied. Painted larger, which smooths its edges.
Image thing(const std::string& fragment, const Record& values, int width, int height);

Image halved(const Image& fine);                       // in linear light, which keeps small lamps bright

}
