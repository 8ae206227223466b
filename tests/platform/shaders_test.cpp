// Phones take shaders by the letter of OpenGL ES 3.0, where the renderer that paints our pictures forgives.
#include "base/files.h"
#include "platform/canvas/Shaders.h"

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
    user::make_folder("shaders");
    const std::string folder = user::root() + "/shaders/";
    std::string files;
    for (const shaders::Source& source : shaders::sources()) {
        const std::string file = std::string(source.name.view()) + std::to_string(files.size()) + ".frag";
        user::write("shaders/" + file, source.fragment);
        user::write("shaders/all.vert", source.vertex);
        files += " '" + folder + file + "'";
    }
    EXPECT_EQ(run("glslangValidator '" + folder + "all.vert'" + files), "");
    const std::string first = files.substr(0, files.find(' ', 1));
    EXPECT_EQ(run("glslangValidator -l '" + folder + "all.vert'" + first), "");
}
