/*
 * Turns fragment shaders into linked programs, hands them values by uniform name and reads back
 * what they paint offscreen. A picture goes through `paint`: a surface is made, its program
 * fetched or compiled, the values set, the triangle drawn and the pixels read. GL's state is
 * shared by all of it: a bound texture, framebuffer or program stays until another call changes
 * it, so the order of calls matters. A graphics context has to be current before surfaces or
 * programs are made.
 */
#include "forge/Brush.h"

#include "base/colour.h"
#include "base/text.h"
#include "platform/graphics/Offscreen.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <vector>

namespace brush {

namespace {

constexpr size_t PROGRAMS_KEPT = 12;                   // compiled ones take up to 10 MB each
// Vertices 0, 1 and 2 land at (-1, -1), (3, -1) and (-1, 3), with no vertex buffer behind them.
// The y of `v_uv` is turned round: the upper left corner (-1, 1) becomes (0, 0).
constexpr const char* CORNERS =
    "#version 300 es\nout vec2 v_uv;\nout vec4 v_color;\n"
    "void main() { vec2 p = vec2(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1);"
    " v_uv = vec2(p.x, -p.y) * 0.5 + 0.5; v_color = vec4(1); gl_Position = vec4(p, 0, 1); }";

// A shader that does not compile is returned as well, once its log has gone to stderr; the caller
// gets no other sign.
GLuint compile(GLenum kind, const std::string& source) {
    GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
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
    for (GLuint shader : {compile(GL_VERTEX_SHADER, CORNERS), compile(GL_FRAGMENT_SHADER, fragment)}) {
        glAttachShader(made, shader);
        // Only marks the shader: GL keeps it while it is attached and frees it along with the
        // program.
        glDeleteShader(shader);
    }
    glLinkProgram(made);
    return made;
}

// GL lists an array under its first element, so `palette` is tried as `palette[0]` if the plain
// name finds nothing. A name that is not found counts as a float.
GLint type_of(GLuint program, const std::string& name) {
    GLuint index = GL_INVALID_INDEX;
    GLint type = GL_FLOAT;
    for (const std::string& known_as : {name, name + "[0]"}) {
        const char* text = known_as.c_str();
        if (index == GL_INVALID_INDEX) glGetUniformIndices(program, 1, &text, &index);
    }
    if (index != GL_INVALID_INDEX) glGetActiveUniformsiv(program, 1, &index, GL_UNIFORM_TYPE, &type);
    return type;
}

// What a recipe leaves out is 0, not what the recipe before has set.
void clear_values(GLuint program) {
    static constexpr float NOTHING[4 * 128] = {};
    GLint count = 0;
    glUseProgram(program);
    glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
    for (GLuint i = 0; i < GLuint(count); ++i) {
        char name[64];
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(program, i, sizeof name, nullptr, &size, &type, name);
        const GLint place = glGetUniformLocation(program, name);
        if (type == GL_FLOAT) glUniform1fv(place, size, NOTHING);
        if (type == GL_FLOAT_VEC2) glUniform2fv(place, size, NOTHING);
        if (type == GL_FLOAT_VEC3) glUniform3fv(place, size, NOTHING);
        if (type == GL_FLOAT_VEC4) glUniform4fv(place, size, NOTHING);
        // Samplers match none of these types, so they keep the slot that `show_in` gave them.
        if (type == GL_INT || type == GL_BOOL) glUniform1i(place, 0);
    }
}

// GL refuses a call that does not fit the uniform's type, so the declared type chooses the call
// and not the kind of the value: a flag for a float uniform goes out as 1.0 or 0.0.
void set_one(GLint place, GLint type, const Value& value) {
    int64_t whole = value.kind() == Kind::Flag ? value.flag() : value.whole();
    if (type == GL_FLOAT) glUniform1f(place, value.kind() == Kind::Flag ? float(whole) : float(value.real()));
    else if (type == GL_UNSIGNED_INT) glUniform1ui(place, GLuint(whole));
    else glUniform1i(place, GLint(whole));
}

// A vector, or several in a row.
void set_many(GLint place, GLint type, const std::vector<float>& numbers) {
    // The declared type says how the flat row is cut: 18 numbers for a vec3 array make 6 elements.
    // Numbers that fill no whole element are dropped, so 7 make 2.
    const GLsizei count = GLsizei(numbers.size());
    if (type == GL_FLOAT) glUniform1fv(place, count, numbers.data());
    if (type == GL_FLOAT_VEC2) glUniform2fv(place, count / 2, numbers.data());
    if (type == GL_FLOAT_VEC3) glUniform3fv(place, count / 3, numbers.data());
    if (type == GL_FLOAT_VEC4) glUniform4fv(place, count / 4, numbers.data());
}

// The light behind each of the 256 steps of a channel, which are spaced as eyes see.
const std::array<float, 256>& light() {
    static const std::array<float, 256> table = [] {
        std::array<float, 256> made{};
        for (size_t i = 0; i < made.size(); ++i) made[i] = std::pow(float(i) / 255, 2.2f);
        return made;
    }();
    return table;
}

}


bool ready() { return graphics::start_offscreen(); }

// Programs are looked up by their whole text, so another define means another program. The name
// returned belongs to `kept` and is deleted once enough others push it out; ask again for each
// picture instead of holding on to it.
unsigned program(const std::string& fragment) {
    static std::vector<std::pair<std::string, unsigned>> kept;              // the one used last stands last
    auto known = std::find_if(kept.begin(), kept.end(), [&](const auto& program) { return program.first == fragment; });
    if (known != kept.end()) {
        // With A, B, C kept, asking for A gives B, C, A, so the front is the one unused for
        // longest.
        std::rotate(known, known + 1, kept.end());
        clear_values(kept.back().second);
        return kept.back().second;
    }
    if (kept.size() == PROGRAMS_KEPT) {
        glDeleteProgram(kept.front().second);
        kept.erase(kept.begin());
    }
    kept.emplace_back(fragment, link(fragment));
    return kept.back().second;
}

std::string with_defines(std::string source, const std::string& defines) {
    // GLSL wants the version line first. Behind `#version 300 es` the line break has index 15, so
    // the defines go in at 16; without a line break they go to the very start.
    return source.insert(source.find('\n') + 1, defines);
}

// Uniform calls reach the program in use, so this one has to be in use already; `set_all` sees to
// that.
void set(unsigned program, const Text& name, const Value& value) {
    GLint place = glGetUniformLocation(program, name.c_str());
    if (place < 0) return;
    if (value.is_text()) {
        Colour colour = Colour::from(value.text());
        return glUniform3f(place, colour.r, colour.g, colour.b);
    }
    if (value.kind() != Kind::List) return set_one(place, type_of(program, name.c_str()), value);

    std::vector<float> numbers;
    for (const Value& part : value.list()) numbers.push_back(float(part.real()));
    set_many(place, type_of(program, name.c_str()), numbers);
}

void set_all(unsigned program, const Record& values, const char* prefix) {
    glUseProgram(program);
    for (auto [name, value] : values) set(program, prefix + name, value);
}


Surface::Surface(int width, int height, unsigned format, bool mipmaps) : width_(width), height_(height), mipmaps_(mipmaps) {
    glGenTextures(1, &texture_);
    glBindTexture(GL_TEXTURE_2D, texture_);
    int levels = mipmaps ? 1 + int(std::log2(std::max(width, height))) : 1;
    glTexStorage2D(GL_TEXTURE_2D, levels, format ? format : GL_RGBA8, width, height);
    // Integer textures cannot be filtered; with GL_LINEAR they would be incomplete and give no
    // usable values.
    GLint smooth = format == GL_RGBA32UI ? GL_NEAREST : GL_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmaps ? GL_LINEAR_MIPMAP_LINEAR : smooth);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glGenFramebuffers(1, &frame_);
    glBindFramebuffer(GL_FRAMEBUFFER, frame_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_, 0);
}

Surface::~Surface() {
    glDeleteFramebuffers(1, &frame_);
    glDeleteTextures(1, &texture_);
}

void Surface::fill(unsigned program) const {
    glBindFramebuffer(GL_FRAMEBUFFER, frame_);
    glViewport(0, 0, width_, height_);
    glDisable(GL_BLEND);
    glUseProgram(program);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    if (!mipmaps_) return;

    glBindTexture(GL_TEXTURE_2D, texture_);
    glGenerateMipmap(GL_TEXTURE_2D);
}

// Call it after all surfaces are made, since the constructor binds its own texture to the active
// slot and would push this one out of slot 0.
void Surface::show_in(unsigned program, const char* name, int slot) const {
    glUseProgram(program);
    glActiveTexture(GLenum(GL_TEXTURE0 + slot));
    glBindTexture(GL_TEXTURE_2D, texture_);
    glUniform1i(glGetUniformLocation(program, name), slot);
    glActiveTexture(GL_TEXTURE0);
}

Image Surface::image() const {
    Image image(width_, height_);
    glBindFramebuffer(GL_FRAMEBUFFER, frame_);
    glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, image.at(0, 0));
    return image;
}

Image Surface::upright() const {
    Image image(width_, height_);
    glBindFramebuffer(GL_FRAMEBUFFER, frame_);
    // GL counts rows from the bottom: of 4 rows, y = 0 fetches row 3.
    for (int y = 0; y < height_; ++y) glReadPixels(0, height_ - 1 - y, width_, 1, GL_RGBA, GL_UNSIGNED_BYTE, image.at(0, y));
    return image;
}


Image paint(const std::string& fragment, const Record& values, int width, int height) {
    Surface surface(width, height);
    unsigned brush = program(fragment);
    // Has to follow `program`, which sets a kept program back to zeros.
    set_all(brush, values);
    surface.fill(brush);
    return surface.upright();
}

Image thing(const std::string& fragment, const Record& values, int width, int height) {
    Image fine = paint(fragment, values, 2 * width, 2 * height);
    fine.from_premultiplied();
    return fine.resized(width, height);
}

Image halved(const Image& fine) {
    Image half(fine.width() / 2, fine.height() / 2);
    for (int y = 0; y < half.height(); ++y)
        for (int x = 0; x < half.width(); ++x) {
            const uint8_t *above = fine.at(2 * x, 2 * y), *below = fine.at(2 * x, 2 * y + 1);
            for (int i = 0; i < 3; ++i) {
                float sum = light()[above[i]] + light()[above[i + 4]] + light()[below[i]] + light()[below[i + 4]];
                // Two white and two black pixels give 2 / 4 = 0.5 of the light, which is step 186;
                // a plain mean of the steps would give 128.
                half.at(x, y)[i] = uint8_t(std::lround(255 * std::pow(sum / 4, 1 / 2.2f)));
            }
            // Alpha is a share and not light, so it is averaged directly. The 2 rounds: 255, 255,
            // 0, 0 gives 512 / 4 = 128.
            half.at(x, y)[3] = uint8_t((above[3] + above[7] + below[3] + below[7] + 2) / 4);
        }
    return half;
}

}
