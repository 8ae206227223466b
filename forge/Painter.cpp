#include "forge/Painter.h"

#include "base/text.h"
#include "platform/graphics/Offscreen.h"

#include <GLES3/gl3.h>

#include <cstdio>
#include <fstream>
#include <sstream>

namespace {

// One triangle that covers the picture.
constexpr const char* CORNERS =
    "#version 300 es\nvoid main() { gl_Position = vec4(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1, 0, 1); }";
constexpr const char* CORNERS_WITH_UV =
    "#version 300 es\nout vec2 v_uv;\nvoid main() { vec2 p = vec2(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1);"
    " v_uv = vec2(p.x, -p.y) * 0.5 + 0.5; gl_Position = vec4(p, 0, 1); }";

std::string read(const std::string& name) {
    std::ifstream file(std::string(SOURCE_FOLDER) + "/forge/pictures/" + name + ".frag");
    std::stringstream text;
    text << file.rdbuf();
    return text.str();
}

bool is_define(const Text& key) { return !key.empty() && key.view()[0] >= 'A' && key.view()[0] <= 'Z'; }

// Right behind the version line, where shaders look for them.
std::string with_defines(std::string source, const Record& recipe) {
    std::string defines;
    for (auto [key, value] : recipe)
        if (is_define(key)) defines += fmt("#define %s %s\n", key, value).view();
    return source.insert(source.find('\n') + 1, defines);
}

GLuint compile(GLenum kind, const std::string& source) {
    GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char message[2000];
        glGetShaderInfoLog(shader, sizeof message, nullptr, message);
        std::fprintf(stderr, "%s\n", message);
    }
    return shader;
}

void set_uniform(GLuint program, const Text& name, const Value& value) {
    GLint place = glGetUniformLocation(program, name.c_str());
    if (value.kind() != Kind::List) return glUniform1f(place, float(value.real()));

    List parts = value;
    float numbers[4] = {};
    for (int i = 0; i < 4; ++i) numbers[i] = float(parts.at(i).real());
    if (parts.size() == 2) glUniform2fv(place, 1, numbers);
    if (parts.size() == 3) glUniform3fv(place, 1, numbers);
    if (parts.size() == 4) glUniform4fv(place, 1, numbers);
}

void use(GLuint program, const Record& recipe, int width, int height) {
    glUseProgram(program);
    for (auto [key, value] : recipe)
        if (text::starts(key, "u_")) set_uniform(program, key, value);
    glUniform2f(glGetUniformLocation(program, "u_size"), float(width), float(height));
    glUniform1i(glGetUniformLocation(program, "u_zero"), 0);
}

struct Target {
    GLuint texture = 0, frame = 0;

    Target(int width, int height, GLenum format, bool mipmaps) {
        glGenTextures(1, &texture);
        glBindTexture(GL_TEXTURE_2D, texture);
        int levels = mipmaps ? 1 + int(std::log2(std::max(width, height))) : 1;
        glTexStorage2D(GL_TEXTURE_2D, levels, format, width, height);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glGenFramebuffers(1, &frame);
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        glViewport(0, 0, width, height);
        glDisable(GL_BLEND);
    }
};

Image read_back(int width, int height) {
    Image image(width, height);
    for (int y = 0; y < height; ++y) glReadPixels(0, height - 1 - y, width, 1, GL_RGBA, GL_UNSIGNED_BYTE, image.at(0, y));
    return image;
}

void make_straight(Image& image) {
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) {
            uint8_t* pixel = image.at(x, y);
            for (int i = 0; i < 3 && pixel[3] > 0; ++i) pixel[i] = uint8_t(std::min(255, pixel[i] * 255 / pixel[3]));
        }
}

}

bool Painter::ready() { return graphics::start_offscreen(); }

unsigned Painter::program(const std::string& name, const Record& recipe) {
    return linked(CORNERS, with_defines(read(name), recipe));
}

unsigned Painter::linked(const std::string& vertex, const std::string& fragment) {
    auto known = programs_.find(fragment);
    if (known != programs_.end()) return known->second;

    GLuint made = glCreateProgram();
    glAttachShader(made, compile(GL_VERTEX_SHADER, vertex));
    glAttachShader(made, compile(GL_FRAGMENT_SHADER, fragment));
    glLinkProgram(made);
    return programs_[fragment] = made;
}

// Works in orbit have fine edges and are painted at twice the size.
unsigned Painter::scene(const Record& recipe, int width, int height) {
    Target target(width, height, GL_RGBA16F, true);
    use(program(std::string(recipe.text("paint").view()), recipe), recipe, width, height);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glBindTexture(GL_TEXTURE_2D, target.texture);
    glGenerateMipmap(GL_TEXTURE_2D);
    glDeleteFramebuffers(1, &target.frame);
    return target.texture;
}

Image Painter::finish(unsigned scene, const Record& recipe, int width, int height) {
    Target target(width, height, GL_RGBA8, false);
    GLuint brush = program("finish", {});
    use(brush, recipe, width, height);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, scene);
    glUniform1i(glGetUniformLocation(brush, "u_scene"), 0);
    glDrawArrays(GL_TRIANGLES, 0, 3);

    Image image = read_back(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) image.at(x, y)[3] = 255;
    glDeleteFramebuffers(1, &target.frame);
    glDeleteTextures(1, &target.texture);
    glDeleteTextures(1, &scene);
    return image;
}

Image Painter::paint(const Record& recipe, int width, int height) {
    int fine = recipe.text("paint") == "space_scene" ? 2 : 1;
    return finish(scene(recipe, width * fine, height * fine), recipe, width, height);
}

Image Painter::fill(const std::string& shader, const Record& values, int width, int height) {
    Target target(width, height, GL_RGBA8, false);
    GLuint program = linked(CORNERS_WITH_UV, shader);
    glUseProgram(program);
    for (auto [name, value] : values) set_uniform(program, name, value);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    glDrawArrays(GL_TRIANGLES, 0, 3);

    Image image = read_back(width, height);
    make_straight(image);
    glDeleteFramebuffers(1, &target.frame);
    glDeleteTextures(1, &target.texture);
    return image;
}
