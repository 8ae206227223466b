// Phones take shaders by the letter of OpenGL ES 3.0, where the renderer that paints our pictures forgives.
#include "base/files.h"
#include "platform/canvas/Shaders.h"
#include "platform/view3d/SolidShaders.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace {

std::string run(const std::string& command) {
    std::string said;
    if (FILE* answer = popen((command + " 2>&1").c_str(), "r")) {
        char line[400];
        while (std::fgets(line, sizeof line, answer)) said += line;
        if (pclose(answer) == 0) return "";
    }
    return said.empty() ? "could not be run" : said;
}

}


TEST(Shaders, keep_to_the_standard) {
    if (!run("glslangValidator --version").empty()) GTEST_SKIP() << "glslangValidator is not installed";
    std::vector<graphics::Source> all = shaders::sources();
    for (graphics::Source& source : solid_shaders::sources()) all.push_back(std::move(source));

    user::make_folder("shaders");
    std::string files;
    for (const graphics::Source& source : all) {
        const std::string name = "shaders/" + source.name + std::to_string(files.size());
        user::write(name + ".vert", source.vertex);
        user::write(name + ".frag", source.fragment);
        files += " '" + user::root() + "/" + name + ".vert' '" + user::root() + "/" + name + ".frag'";
    }
    EXPECT_EQ(run("glslangValidator" + files), "");
}
