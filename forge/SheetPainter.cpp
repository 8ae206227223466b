#include "forge/SheetPainter.h"

#include "base/colour.h"
#include "base/random.h"
#include "base/text.h"

#include <GLES3/gl3.h>

#include <cstdio>
#include <fstream>
#include <sstream>

namespace {

constexpr int FINE = 2;                                // painted larger and scaled down, which smooths the edges
constexpr const char* CORNERS = R"(#version 300 es
out vec2 v_uv;
void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 2 : 0, gl_VertexID == 2 ? 2 : 0);
    v_uv = vec2(corner.x, 1.0 - corner.y);
    gl_Position = vec4(corner * 2.0 - 1.0, 0, 1);
})";

std::string content(const std::string& file) {
    std::ifstream stream(file);
    std::stringstream text;
    text << stream.rdbuf();
    return text.str();
}

GLuint compile(GLenum kind, const std::string& source) {
    GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    char message[2000] = {};
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    if (*message) std::fprintf(stderr, "%s\n", message);
    return shader;
}

GLuint link(const std::string& fragment) {
    GLuint program = glCreateProgram();
    for (GLuint shader : {compile(GL_VERTEX_SHADER, CORNERS), compile(GL_FRAGMENT_SHADER, fragment)}) {
        glAttachShader(program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    return program;
}

void set_uniform(GLuint program, const Text& name, const Value& value) {
    GLint place = glGetUniformLocation(program, name.c_str());
    if (place < 0) return;
    if (value.kind() == Kind::Flag) return glUniform1i(place, value.flag());
    if (value.kind() == Kind::Text) {
        Colour colour = Colour::from(value.text());
        return glUniform3f(place, colour.r, colour.g, colour.b);
    }
    if (value.kind() != Kind::List) return glUniform1f(place, float(value.real()));
    List parts = value;
    glUniform3f(place, float(parts.at(0).real()), float(parts.at(1).real()), float(parts.at(2).real()));
}

void put_all(Record into, const Record& from) {
    for (auto [name, value] : from) into.set(name, value);
}

}

SheetPainter::SheetPainter(const std::string& folder)
    : shader_(content(folder + "small_things.glsl") + content(folder + "small_things.frag")),
      recipes_(read_json(content(folder + "small_things.json")).record()) {}

int64_t SheetPainter::stamp(const Text& sheet) const {
    return int64_t(hash_value(List::of(recipes_.record("defaults"), recipes_.record("things"), sheets().record(sheet), Text(shader_))));
}

// Two sheets may show the same things in other sizes.
List SheetPainter::cells(const Record& sheet) const {
    Text like = sheet.text("cells");
    return like.empty() ? sheet.list("cells") : sheets().record(like).list("cells");
}

Record SheetPainter::cell_recipe(const Record& sheet, const List& cell) const {
    Record recipe;
    put_all(recipe, recipes_.record("defaults"));
    put_all(recipe, sheet);
    put_all(recipe, recipes_.record("things").record(cell.at(0).text()));
    put_all(recipe, cell.at(2).record());
    recipe.set("things", cell.at(0));
    recipe.set("tint", cell.at(1));
    recipe.set("lens", recipe.real("lens") * recipe.real("zoom"));
    return recipe;
}

Image SheetPainter::paint(const Text& name) const {
    Record sheet = sheets().record(name);
    List cells = this->cells(sheet), size = sheet.list("cell");
    int width = int(size.at(0).whole()), height = int(size.at(1).whole()), columns = int(sheet.whole("columns", 1));
    int rows = (int(cells.size()) + columns - 1) / columns;
    Image all(width * columns, height * rows);
    for (int i = 0; i < int(cells.size()); ++i) {
        Image cell = paint_cell(cell_recipe(sheet, cells.at(i)), width, height);
        int x = i % columns * width, top = i / columns * height;
        for (int y = 0; y < height; ++y) std::copy_n(cell.at(0, y), size_t(width) * 4, all.at(x, top + y));
    }
    return all;
}

Image SheetPainter::paint_cell(const Record& recipe, int width, int height) const {
    const int wide = width * FINE, high = height * FINE;
    GLuint texture = 0, frame = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, wide, high);
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    glViewport(0, 0, wide, high);
    glDisable(GL_BLEND);

    std::string head = fmt("#version 300 es\nprecision highp float;  precision highp int;\n#define THINGS %s\n#define SKY %s\n",
                           recipe.text("things"), recipe.text("sky")).c_str();
    GLuint program = link(head + shader_);
    glUseProgram(program);
    for (auto [name, value] : recipe) set_uniform(program, name, value);
    glUniform1f(glGetUniformLocation(program, "aspect"), float(width) / float(height));
    glDrawArrays(GL_TRIANGLES, 0, 3);

    Image image(wide, high);
    for (int y = 0; y < high; ++y) glReadPixels(0, high - 1 - y, wide, 1, GL_RGBA, GL_UNSIGNED_BYTE, image.at(0, y));
    glDeleteProgram(program);
    glDeleteFramebuffers(1, &frame);
    glDeleteTextures(1, &texture);
    image.from_premultiplied();
    return image.resized(width, height);
}
