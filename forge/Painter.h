// Paints one picture after another with shaders, offscreen: the scene in fine light, then brush and print over it.
#pragma once
#include "base/values.h"
#include "platform/textures/Image.h"

#include <map>
#include <string>

class Painter {
public:
    static bool ready();                               // false: there are no graphics here

    // `recipe` names the shader ("paint"), defines in capitals and uniforms that begin with "u_".
    Image paint(const Record& recipe, int width, int height);

    // One shader over the whole picture; `v_uv` runs from the upper left. Colours come out straight, not premultiplied.
    Image fill(const std::string& shader, const Record& values, int width, int height);

private:
    unsigned linked(const std::string& vertex, const std::string& fragment);
    unsigned program(const std::string& name, const Record& recipe);
    unsigned scene(const Record& recipe, int width, int height);
    Image finish(unsigned scene, const Record& recipe, int width, int height);

    std::map<std::string, unsigned> programs_;
};
