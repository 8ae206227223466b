#include "platform/graphics/Graphics.h"

#include <GLES3/gl3.h>
#include <array>
#include <unordered_map>

#ifdef __EMSCRIPTEN__
#include <emscripten/html5.h>
#endif

namespace graphics {

namespace {

struct QuadBuffer { GLuint array = 0, buffer = 0; size_t bytes = 0; };
struct TriangleBuffer { GLuint array = 0, corners = 0, order = 0; GLsizei count = 0; };
struct Target {
    GLuint drawn = 0, pixels = 0, depth = 0, resolved = 0, resolved_pixels = 0;
    int width = 0, height = 0, samples = 0;
    bool settled = false;                              // its samples are put together and given up

    int64_t bytes() const {
        const int64_t pixels = int64_t(width) * height;
        return pixels * 4 * (samples > 1 ? samples * (depth ? 2 : 1) + 1 : depth ? 2 : 1);
    }
};
struct Bound { Id texture = 0; uint8_t sampling = 0; };

constexpr int SLOTS = 16;

bool started_ = false, muted = false;
int contexts = 0;
Counts counted;

GLuint halving[2] = {};                                // frames to read from and to draw into
GLuint corner_order = 0;                               // 0 1 2 0 2 3 for every quad, never rewritten
size_t ordered_quads = 0;
std::unordered_map<Id, QuadBuffer> quad_buffers;
std::unordered_map<Id, TriangleBuffer> meshes;
std::unordered_map<Id, Target> targets;
std::unordered_map<Id, int64_t> texture_bytes;
Rect confined;                                         // empty: nothing is
std::unordered_map<int, GLuint> samplers;
std::array<Bound, SLOTS> bound;
Id next_id = 0, program_in_use = 0;

struct GlFormat { GLint inside; GLenum outside, type; };

GlFormat gl_format(Format format) {
    switch (format) {
        case Format::Coverage: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
        case Format::Reals: return {GL_RGBA32F, GL_RGBA, GL_FLOAT};
        case Format::Wholes: return {GL_RGBA32UI, GL_RGBA_INTEGER, GL_UNSIGNED_INT};
        case Format::Colour: break;
    }
    return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
}

GLenum kind_of(const Shape& shape) { return shape.layers > 0 ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D; }

bool is_data(Format format) { return format == Format::Reals || format == Format::Wholes; }

int64_t bytes_of(const Shape& shape) {
    const int64_t pixel = is_data(shape.format) ? 16 : shape.format == Format::Colour ? 4 : 1;
    const int64_t all = int64_t(shape.width) * shape.height * std::max(shape.layers, 1) * pixel;
    return shape.small_copies ? all * 4 / 3 : all;
}

int levels_of(const Shape& shape) {
    int levels = 1;
    if (shape.small_copies)
        for (int side = std::max(shape.width, shape.height); side > 1; side /= 2) ++levels;
    return levels;
}

// The last slot is for uploads, so that they disturb nothing.
void take_upload_slot(GLenum kind, Id texture) {
    glActiveTexture(GL_TEXTURE0 + SLOTS - 1);
    glBindTexture(kind, texture);
}

GLuint sampler_for(const Shape& shape, uint8_t sampling) {
    const bool sharp = (sampling & Nearest) || is_data(shape.format), small = shape.small_copies && !(sampling & NoSmallCopies);
    const int key = (sampling & ~NoSmallCopies) | (sharp ? Nearest : 0) | (small ? 16 : 0);
    GLuint& sampler = samplers[key];
    if (sampler) return sampler;

    glGenSamplers(1, &sampler);
    const GLint plain = sharp ? GL_NEAREST : GL_LINEAR,
                blended = sampling & WholeCopies ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, !small ? plain : sharp ? GL_NEAREST_MIPMAP_NEAREST : blended);
    glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, plain);
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, sampling & RepeatX ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, sampling & RepeatY ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    return sampler;
}

void order_corners(size_t quads) {
    if (quads <= ordered_quads) return;
    ordered_quads = std::max<size_t>(quads * 3 / 2, 16384);
    std::vector<uint32_t> order;
    order.reserve(ordered_quads * 6);
    for (uint32_t corner = 0; corner < ordered_quads * 4; corner += 4)
        for (uint32_t next : {0u, 1u, 2u, 0u, 2u, 3u}) order.push_back(corner + next);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, corner_order);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(order.size() * 4), order.data(), GL_STATIC_DRAW);
}

void describe(const Attribute& attribute, int stride) {
    const void* offset = reinterpret_cast<const void*>(intptr_t(attribute.offset));
    const GLuint place = GLuint(attribute.place);
    glEnableVertexAttribArray(place);
    switch (attribute.type) {
        case Attribute::Real: glVertexAttribPointer(place, attribute.count, GL_FLOAT, GL_FALSE, stride, offset); break;
        case Attribute::Share: glVertexAttribPointer(place, attribute.count, GL_UNSIGNED_BYTE, GL_TRUE, stride, offset); break;
        case Attribute::Short: glVertexAttribIPointer(place, attribute.count, GL_SHORT, stride, offset); break;
        case Attribute::UnsignedShort: glVertexAttribIPointer(place, attribute.count, GL_UNSIGNED_SHORT, stride, offset); break;
        case Attribute::UnsignedInt: glVertexAttribIPointer(place, attribute.count, GL_UNSIGNED_INT, stride, offset); break;
    }
}

GLuint compile(GLenum stage, const std::string& source, std::string& error) {
    const GLuint shader = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint fine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
    if (fine) return shader;

    char log[2000] = {};
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    error += log;
    glDeleteShader(shader);
    return 0;
}

Uniform::Type uniform_type(GLenum type) {
    switch (type) {
        case GL_FLOAT: return Uniform::Real;
        case GL_FLOAT_VEC2: return Uniform::Real2;
        case GL_FLOAT_VEC3: return Uniform::Real3;
        case GL_FLOAT_VEC4: return Uniform::Real4;
        case GL_FLOAT_MAT4: return Uniform::Matrix;
        case GL_INT: return Uniform::Whole;
        case GL_BOOL: return Uniform::Flag;
        case GL_SAMPLER_2D: return Uniform::Sampler;
        default: return Uniform::Other;
    }
}

// Several samples a pixel cannot be read: they are put together into an ordinary picture first.
GLuint resolved(const Target& target) {
    if (target.samples <= 1) return target.drawn;
    if (target.settled) return target.resolved;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target.drawn);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target.resolved);
    glBlitFramebuffer(0, 0, target.width, target.height, 0, 0, target.width, target.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    return target.resolved;
}

GLuint pixel_store(GLuint frame, int width, int height, int samples, bool depth = false) {
    const GLenum format = depth ? GL_DEPTH_COMPONENT24 : GL_RGBA8;
    GLuint store = 0;
    glGenRenderbuffers(1, &store);
    glBindRenderbuffer(GL_RENDERBUFFER, store);
    if (samples > 1) glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
    else glRenderbufferStorage(GL_RENDERBUFFER, format, width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, depth ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, store);
    return store;
}

// The smaller copies of a picture, made anew where it has changed: exactly there while its sides can be halved.
void halve(Id texture, int width, int height, Rect part) {
    glDisable(GL_SCISSOR_TEST);
    for (GLint level = 0; std::max(width, height) > 1; ++level) {
        const int next_width = std::max(width / 2, 1), next_height = std::max(height / 2, 1);
        const bool even = width % 2 == 0 && height % 2 == 0;
        const int x = even ? int(part.x) / 2 : 0, y = even ? int(part.y) / 2 : 0;
        const int right = even ? std::min((int(part.right()) + 1) / 2, next_width) : next_width;
        const int bottom = even ? std::min((int(part.bottom()) + 1) / 2, next_height) : next_height;
        glBindFramebuffer(GL_READ_FRAMEBUFFER, halving[0]);
        glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, level);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, halving[1]);
        glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, level + 1);
        if (even) glBlitFramebuffer(2 * x, 2 * y, 2 * right, 2 * bottom, x, y, right, bottom, GL_COLOR_BUFFER_BIT, GL_LINEAR);
        else glBlitFramebuffer(0, 0, width, height, 0, 0, next_width, next_height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
        part = {float(x), float(y), float(right - x), float(bottom - y)};
        width = next_width;
        height = next_height;
    }
    if (!confined.empty()) glEnable(GL_SCISSOR_TEST);
}

bool silent() { return muted || !started_; }

}


void started() {
    started_ = true;
    ++contexts;
    quad_buffers.clear();
    meshes.clear();
    targets.clear();
    texture_bytes.clear();
    counted.held = 0;
    samplers.clear();
    bound = {};
    program_in_use = 0;
    ordered_quads = 0;
    glGenBuffers(1, &corner_order);
    glGenFramebuffers(2, halving);
    glDisable(GL_DITHER);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
}

void ended() { started_ = false; }

bool ready() { return !silent(); }

int context() { return contexts; }

bool software() {
    if (!started_) return false;
    GLenum asked = GL_RENDERER;
#ifdef __EMSCRIPTEN__
    constexpr GLenum BEHIND_THE_BROWSER = 0x9246;
    if (emscripten_webgl_enable_extension(emscripten_webgl_get_current_context(), "WEBGL_debug_renderer_info")) asked = BEHIND_THE_BROWSER;
#endif
    const auto* name = reinterpret_cast<const char*>(glGetString(asked));
    const std::string renderer = name ? name : "";
    for (const char* known : {"llvmpipe", "softpipe", "SwiftShader", "Software", "Microsoft Basic Render"})
        if (renderer.find(known) != std::string::npos) return true;
    return false;
}

void mute(bool on) {
    muted = on;
    program_in_use = 0;                                // the driver may have missed the last one
}

const Counts& counts() { return counted; }

void count_painted(const Rect& pixels) { counted.painted += int64_t(pixels.w) * int64_t(pixels.h); }


Id make_texture(const Shape& shape) {
    if (silent()) return 0;
    GLuint texture = 0;
    glGenTextures(1, &texture);
    take_upload_slot(kind_of(shape), texture);
    const GLenum inside = GLenum(gl_format(shape.format).inside);
    if (shape.layers > 0) glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels_of(shape), inside, shape.width, shape.height, shape.layers);
    else glTexStorage2D(GL_TEXTURE_2D, levels_of(shape), inside, shape.width, shape.height);
    counted.held += texture_bytes[texture] = bytes_of(shape);
    return texture;
}

void write_texture(Id texture, const Shape& shape, int x, int y, int width, int height, const void* pixels, int layer) {
    ++counted.uploads;
    counted.bytes += int64_t(width) * height * (is_data(shape.format) ? 16 : shape.format == Format::Colour ? 4 : 1);
    if (silent() || !texture) return;
    const GlFormat format = gl_format(shape.format);
    take_upload_slot(kind_of(shape), texture);
    if (shape.layers > 0) glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, x, y, layer, width, height, 1, format.outside, format.type, pixels);
    else glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, format.outside, format.type, pixels);
}

void make_small_copies(Id texture) {
    if (silent() || !texture) return;
    take_upload_slot(GL_TEXTURE_2D, texture);
    glGenerateMipmap(GL_TEXTURE_2D);
}

void drop_texture(Id texture) {
    if (!started_ || !texture) return;
    for (Bound& slot : bound)
        if (slot.texture == texture) slot = {};
    if (const auto known = texture_bytes.find(texture); known != texture_bytes.end()) {
        counted.held -= known->second;
        texture_bytes.erase(known);
    }
    glDeleteTextures(1, &texture);
}

void bind_texture(int slot, Id texture, const Shape& shape, uint8_t sampling) {
    if (silent() || slot < 0 || slot >= SLOTS - 1) return;
    Bound& now = bound[size_t(slot)];
    if (now.texture == texture && now.sampling == sampling) return;
    now = {texture, sampling};
    ++counted.textures;
    glActiveTexture(GLenum(GL_TEXTURE0 + slot));
    glBindTexture(kind_of(shape), texture);
    glBindSampler(GLuint(slot), sampler_for(shape, sampling));
}


Id make_quads(std::span<const Attribute> layout, int corner_bytes) {
    if (silent()) return 0;
    QuadBuffer made;
    glGenVertexArrays(1, &made.array);
    glGenBuffers(1, &made.buffer);
    glBindVertexArray(made.array);
    glBindBuffer(GL_ARRAY_BUFFER, made.buffer);
    for (const Attribute& attribute : layout) describe(attribute, corner_bytes);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, corner_order);
    glBindVertexArray(0);
    quad_buffers[++next_id] = made;
    return next_id;
}

void write_quads(Id quads, const void* corners, size_t bytes, bool often, size_t same) {
    ++counted.uploads;
    counted.bytes += int64_t(bytes - same);
    if (!quads) return;
    QuadBuffer& buffer = quad_buffers[quads];
    if (silent()) buffer.bytes = 0;                    // it has missed something
    if (silent()) return;
    glBindBuffer(GL_ARRAY_BUFFER, buffer.buffer);
    if (same > 0 && bytes <= buffer.bytes) {
        if (bytes == same) return;                     // browsers take no bytes for all that is left of the memory
        glBufferSubData(GL_ARRAY_BUFFER, GLintptr(same), GLsizeiptr(bytes - same), static_cast<const std::byte*>(corners) + same);
        return;
    }
    buffer.bytes = bytes;
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(bytes), corners, often ? GL_DYNAMIC_DRAW : GL_STATIC_DRAW);
}

void drop_quads(Id quads) {
    const auto found = quad_buffers.find(quads);
    if (!started_ || found == quad_buffers.end()) return;
    glDeleteVertexArrays(1, &found->second.array);
    glDeleteBuffers(1, &found->second.buffer);
    quad_buffers.erase(found);
}

void draw_quads(Id quads, size_t first, size_t count) {
    ++counted.draws;
    if (silent() || !quads) return;
    glBindVertexArray(quad_buffers[quads].array);
    order_corners(first + count);
    glDrawElements(GL_TRIANGLES, GLsizei(count * 6), GL_UNSIGNED_INT, reinterpret_cast<const void*>(first * 24));
    glBindVertexArray(0);
}


Id make_mesh(std::span<const Attribute> layout, int corner_bytes, std::span<const std::byte> corners,
             std::span<const uint32_t> triangles) {
    ++counted.uploads;
    counted.bytes += int64_t(corners.size() + triangles.size_bytes());
    if (silent()) return 0;
    TriangleBuffer made;
    made.count = GLsizei(triangles.size());
    glGenVertexArrays(1, &made.array);
    glGenBuffers(1, &made.corners);
    glGenBuffers(1, &made.order);
    glBindVertexArray(made.array);
    glBindBuffer(GL_ARRAY_BUFFER, made.corners);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners.size()), corners.data(), GL_STATIC_DRAW);
    for (const Attribute& attribute : layout) describe(attribute, corner_bytes);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, made.order);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(triangles.size_bytes()), triangles.data(), GL_STATIC_DRAW);
    glBindVertexArray(0);
    meshes[++next_id] = made;
    return next_id;
}

void drop_mesh(Id mesh) {
    const auto found = meshes.find(mesh);
    if (!started_ || found == meshes.end()) return;
    const GLuint buffers[] = {found->second.corners, found->second.order};
    glDeleteVertexArrays(1, &found->second.array);
    glDeleteBuffers(2, buffers);
    meshes.erase(found);
}

void draw_mesh(Id mesh, Faces shown, bool hides) {
    ++counted.draws;
    const auto found = meshes.find(mesh);
    if (silent() || found == meshes.end()) return;
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(hides ? GL_TRUE : GL_FALSE);
    if (shown == Faces::Both) glDisable(GL_CULL_FACE);
    else glEnable(GL_CULL_FACE);
    glCullFace(shown == Faces::Back ? GL_FRONT : GL_BACK);
    glBindVertexArray(found->second.array);
    glDrawElements(GL_TRIANGLES, found->second.count, GL_UNSIGNED_INT, nullptr);
    glBindVertexArray(0);
}


Id make_program(const Source& source, std::string& error) {
    if (silent()) return 0;
    const GLuint first = compile(GL_VERTEX_SHADER, source.vertex, error), second = compile(GL_FRAGMENT_SHADER, source.fragment, error);
    if (!first || !second) return 0;

    const GLuint program = glCreateProgram();
    glAttachShader(program, first);
    glAttachShader(program, second);
    glLinkProgram(program);
    glDeleteShader(first);
    glDeleteShader(second);
    GLint fine = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &fine);
    if (fine) return program;

    char log[2000] = {};
    glGetProgramInfoLog(program, sizeof log, nullptr, log);
    error += log;
    glDeleteProgram(program);
    return 0;
}

std::vector<Uniform> uniforms(Id program) {
    std::vector<Uniform> found;
    GLint count = 0;
    if (program && started_) glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char name[200] = {};
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(program, GLuint(i), sizeof name, nullptr, &size, &type, name);
        found.push_back({name, uniform_type(type), glGetUniformLocation(program, name)});
    }
    return found;
}

void use_program(Id program) {
    if (program == program_in_use) return;
    ++counted.programs;
    program_in_use = program;
    if (!silent()) glUseProgram(program);
}

void set_reals(int place, const float* values, int count) {
    if (silent() || place < 0) return;
    switch (count) {
        case 1: glUniform1fv(place, 1, values); break;
        case 2: glUniform2fv(place, 1, values); break;
        case 3: glUniform3fv(place, 1, values); break;
        default: glUniform4fv(place, 1, values);
    }
}

void set_rows(int place, const float* values, int rows) {
    if (!silent() && place >= 0) glUniform4fv(place, rows, values);
}

void set_matrix(int place, const float* values) {
    if (!silent() && place >= 0) glUniformMatrix4fv(place, 1, GL_FALSE, values);
}

void set_whole(int place, int value) {
    if (!silent() && place >= 0) glUniform1i(place, value);
}


Id make_target(int width, int height, int samples, bool with_depth) {
    if (silent()) return 0;
    Target made;
    made.width = width;
    made.height = height;
    made.samples = samples;
    glGenFramebuffers(1, &made.drawn);
    made.pixels = pixel_store(made.drawn, width, height, samples);
    if (with_depth) made.depth = pixel_store(made.drawn, width, height, samples, true);
    if (samples > 1) {
        glGenFramebuffers(1, &made.resolved);
        made.resolved_pixels = pixel_store(made.resolved, width, height, 1);
    }
    counted.held += made.bytes();
    targets[++next_id] = made;
    return next_id;
}

void drop_target(Id target) {
    const auto found = targets.find(target);
    if (!started_ || found == targets.end()) return;
    const GLuint frames[] = {found->second.drawn, found->second.resolved};
    const GLuint stores[] = {found->second.pixels, found->second.depth, found->second.resolved_pixels};
    glDeleteFramebuffers(2, frames);
    glDeleteRenderbuffers(3, stores);
    counted.held -= found->second.bytes();
    targets.erase(found);
}

void draw_into(Id target, const float* clear_colour) {
    if (silent() || !target) return;
    Target& into = targets[target];
    into.settled = false;
    glBindFramebuffer(GL_FRAMEBUFFER, into.drawn);
    glViewport(0, 0, into.width, into.height);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);       // colours come premultiplied
    if (!clear_colour) return;
    glClearBufferfv(GL_COLOR, 0, clear_colour);
    if (!into.depth) return;
    const float far_away = 1;
    glDepthMask(GL_TRUE);
    glClearBufferfv(GL_DEPTH, 0, &far_away);
}

void confine(const Rect* pixels) {
    if (silent()) return;
    confined = pixels ? *pixels : Rect();
    if (!pixels) return glDisable(GL_SCISSOR_TEST);
    glEnable(GL_SCISSOR_TEST);
    glScissor(GLint(pixels->x), GLint(pixels->y), GLsizei(pixels->w), GLsizei(pixels->h));
}

void copy_target(Id target, Id texture, bool small_copies, const Rect* part) {
    if (silent() || !target || !texture) return;
    Target& from = targets[target];
    glBindFramebuffer(GL_READ_FRAMEBUFFER, resolved(from));
    take_upload_slot(GL_TEXTURE_2D, texture);
    const Rect copied = part ? *part : Rect(0, 0, float(from.width), float(from.height));
    const GLint x = GLint(copied.x), y = GLint(copied.y);
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, x, y, x, y, GLsizei(copied.w), GLsizei(copied.h));
    if (small_copies) halve(texture, from.width, from.height, copied);
}

bool fill_target(Id target, Id texture, const Rect& part) {
    if (silent() || !target || !texture || targets[target].samples > 1) return false;
    const GLint x = GLint(part.x), y = GLint(part.y), right = GLint(part.right()), bottom = GLint(part.bottom());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, halving[0]);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    glDisable(GL_SCISSOR_TEST);                        // a mere copy is the quickest
    glBlitFramebuffer(x, y, right, bottom, x, y, right, bottom, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    if (!confined.empty()) glEnable(GL_SCISSOR_TEST);
    return true;
}

// Samples that are given up need not travel between the card's tiles and its memory.
void settle_target(Id target) {
    if (silent() || !target) return;
    Target& settled = targets[target];
    if (settled.samples > 1) {
        resolved(settled);
        const GLenum samples = GL_COLOR_ATTACHMENT0;
        glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 1, &samples);
    }
    settled.settled = true;
}

void show_target(Id target, int width, int height) {
    ++counted.shown;
    if (silent() || !target) return;
    const Target& from = targets[target];
    glBindFramebuffer(GL_READ_FRAMEBUFFER, resolved(from));
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, from.width, from.height, 0, height, width, 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

bool read_target(Id target, int width, int height, uint8_t* pixels) {
    if (silent() || !target) return false;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, resolved(targets[target]));
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    return true;
}

bool read_texture(Id texture, int width, int height, uint8_t* pixels) {
    if (silent() || !texture) return false;
    GLuint frame = 0;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    glDeleteFramebuffers(1, &frame);
    return true;
}

}
