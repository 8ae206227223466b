/*
 * Paints the grounds listed in `grounds.csv` in two passes. The first writes the shape into a
 * texture of whole numbers; the second reads that texture and lights it, and the result is read
 * back and halved in size. A caller takes the rows from `recipes` and the variants from
 * `pictures`, and gives both to `paint`, which needs a current graphics context. Programs stay in
 * `programs_` and serve later pictures too.
 */
#include "forge/GroundPainter.h"

#include "base/text.h"
#include "forge/Files.h"

#include <GLES3/gl3.h>

#include <cstdio>
#include <sstream>

namespace {

constexpr int FINE = 1024, STORED = 512;               // pixels a side: while painting, and in the file
// Both reach the shader as they stand, at the same length of about 1.27 and not 1.
constexpr float SUN_ON_GROUND[] = {-0.90f, -0.44f, 0.78f}, SUN_ON_DEPOSIT[] = {0.05f, -1.00f, 0.78f};
// Passes on nothing but the position, so the fragment shaders get no coordinates from here.
constexpr const char* CORNERS = "#version 300 es\nvoid main() { gl_Position = vec4(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1, 0, 1); }";

std::string source(const std::string& name) { return content(std::string(SOURCE_FOLDER) + "/forge/grounds/" + name); }

GLuint compile(GLenum kind, const std::string& code) {
    GLuint shader = glCreateShader(kind);
    const char* text = code.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;

    char message[2000];
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    std::fprintf(stderr, "%s\n", message);
    return shader;
}

GLuint link(const std::string& fragment) {
    GLuint made = glCreateProgram();
    glAttachShader(made, compile(GL_VERTEX_SHADER, CORNERS));
    glAttachShader(made, compile(GL_FRAGMENT_SHADER, fragment));
    glLinkProgram(made);
    return made;
}

// Making one also directs drawing to it: its framebuffer and the viewport stay set, and its
// texture stays bound to the active slot. So the one made last is the one drawn on and read from.
struct Target {
    GLuint texture = 0, frame = 0;

    explicit Target(GLenum format) {
        glGenTextures(1, &texture);
        glBindTexture(GL_TEXTURE_2D, texture);
        glTexStorage2D(GL_TEXTURE_2D, 1, format, FINE, FINE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
        glGenFramebuffers(1, &frame);
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        glViewport(0, 0, FINE, FINE);
        glDisable(GL_BLEND);
    }
    ~Target() {
        glDeleteFramebuffers(1, &frame);
        glDeleteTextures(1, &texture);
    }
    Target(const Target&) = delete;
};

GLint place(GLuint program, const char* name) { return glGetUniformLocation(program, name); }

// The cells are, in order, name, variants, shader, group, seed and six colours, so a row needs at
// least 11. `stoi` and `stoul` throw on a cell that does not start with a number.
GroundPainter::Recipe read_row(const std::string& row) {
    const std::vector<Text> cells = text::split(row, ",");
    GroundPainter::Recipe recipe;
    recipe.row = row;
    recipe.name = cells[0].c_str();
    for (const Text& number : text::split(cells[1], " ", false)) recipe.variants.push_back(std::stoi(number.c_str()));
    recipe.shader = cells[2].c_str();
    recipe.group = std::stoi(cells[3].c_str());
    recipe.seed = unsigned(std::stoul(cells[4].c_str()));
    for (size_t i = 0; i < 6; ++i) {
        const Colour colour = Colour::from(cells[5 + i]);
        recipe.palette[3 * i] = colour.r;
        recipe.palette[3 * i + 1] = colour.g;
        recipe.palette[3 * i + 2] = colour.b;
    }
    return recipe;
}

}


std::vector<std::pair<std::string, int>> GroundPainter::Recipe::pictures() const {
    // Variants 1 and 2 of a row `x` give `x_1` and `x_2`; without variants there is `x` alone,
    // painted as variant 0.
    if (variants.empty()) return {{name, 0}};
    std::vector<std::pair<std::string, int>> all;
    for (int variant : variants) all.emplace_back(name + "_" + std::to_string(variant), variant);
    return all;
}

std::vector<GroundPainter::Recipe> GroundPainter::recipes() {
    std::istringstream rows(source("grounds.csv"));
    std::vector<Recipe> all;
    std::string row;
    std::getline(rows, row);                           // the names of the columns
    while (std::getline(rows, row))
        if (!row.empty()) all.push_back(read_row(row));
    return all;
}

// One for each group: a software renderer runs every branch of a switch.
unsigned GroundPainter::program(const std::string& shader, int group) {
    // A new entry starts at 0, which GL never gives to a program. References into a map stay
    // valid, so the linked program can be stored through this one.
    unsigned& known = programs_[shader + std::to_string(group)];
    if (known) return known;

    const std::string recipe = source(shader);
    const size_t first = recipe.find('\n') + 1;
    // GLSL wants the version line first. The define comes before the patterns, so both they and
    // the rest of the shader see it.
    return known = link(recipe.substr(0, first) + "#define GROUP " + std::to_string(group) + "\n" + source("patterns.glsl") + recipe.substr(first));
}

Image GroundPainter::paint(const Recipe& recipe, int variant) {
    const Target form(GL_RGBA32UI);
    const GLuint shape = program(recipe.shader, recipe.group);
    glUseProgram(shape);
    // A kept program still holds the values of the picture before, so all of these are set anew
    // for each one.
    glUniform1f(place(shape, "size"), float(FINE));
    glUniform1i(place(shape, "variant"), variant);
    glUniform1ui(place(shape, "seed"), recipe.seed);
    glUniform3fv(place(shape, "palette"), 6, recipe.palette);
    glDrawArrays(GL_TRIANGLES, 0, 3);

    // Made only after the first draw, because making it turns drawing away from `form`.
    const Target lit(GL_RGBA8);
    unsigned& light = programs_["light"];
    if (!light) light = link(source("light.frag"));
    glUseProgram(light);
    glActiveTexture(GL_TEXTURE0);
    // `lit` has bound its own texture to this slot, so the shape has to be bound again.
    glBindTexture(GL_TEXTURE_2D, form.texture);
    glUniform1i(place(light, "form"), 0);
    glUniform3fv(place(light, "palette"), 6, recipe.palette);
    glUniform3f(place(light, "sun"), 1, 1, 1);
    glUniform3fv(place(light, "toSun"), 1, recipe.is_deposit() ? SUN_ON_DEPOSIT : SUN_ON_GROUND);
    glUniform1i(place(light, "layer"), recipe.is_deposit() ? 2 : 0);
    glDrawArrays(GL_TRIANGLES, 0, 3);

    Image image(FINE, FINE);
    glReadPixels(0, 0, FINE, FINE, GL_RGBA, GL_UNSIGNED_BYTE, image.at(0, 0));
    return image.resized(STORED, STORED);
}
