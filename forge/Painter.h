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

private:
    unsigned program(const std::string& name, const Record& recipe);
    unsigned scene(const Record& recipe, int width, int height);
    Image finish(unsigned scene, const Record& recipe, int width, int height);

    std::map<std::string, unsigned> programs_;
};
