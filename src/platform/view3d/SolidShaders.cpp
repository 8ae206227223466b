/*
 * Assembles the shaders of the 3D view from packaged files, compiles them by name and feeds them
 * the settings of materials. While the files are read, the comments behind uniform declarations
 * are gathered as notes, which give start values and texture sampling. `of` finds or builds a
 * Program, `compile` sorts its uniforms into known places and a list of values, and `take` fills
 * that list from a material. After a change of context a program is built again on its next use.
 */
#include "platform/view3d/SolidShaders.h"

#include "base/files.h"
#include "base/log.h"
#include "base/text.h"
#include "platform/graphics/ShaderNotes.h"
#include "platform/textures/TextureSource.h"

#include <map>

namespace solid_shaders {

namespace {

const Text FOLDER = "assets/shaders/view3d/";

// The text begins right after the bracket because GLSL wants #version before all else, so this
// also has to lead each stage.
constexpr const char* HEAD = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;

uniform mat4 model;         // from the part to the world
uniform mat4 view;          // from the world to the camera
uniform mat4 proj;          // from there to the picture
uniform vec3 camera;        // in the world
uniform float time;         // seconds, starts over after seven hours
uniform int quality;        // 0 phones, 1 middle, 2 everything
uniform vec2 pixels;        // size of the picture
)";

// The locations match the layout in Mesh::drawable.
constexpr const char* CORNERS = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 mesh_normal;
layout(location = 2) in vec2 mesh_uv;
)";

constexpr const char* RESULT = R"(
out vec4 frag;              // premultiplied
)";

using Notes = std::map<std::string, std::string>;   // what stands behind the declaration of each value

void note_values(std::string_view line, Notes& notes) {
    const size_t end = line.find(';');
    // Takes only declarations that start the line and end on it.
    if (!text::starts(line, "uniform ") || end == line.npos) return;
    // From "uniform float glow; // 0.5" come the name "glow" and the note "// 0.5".
    const std::string declared(line.substr(0, end)), name = declared.substr(declared.rfind(' ') + 1);
    const size_t comment = line.find("//", end);
    std::string& note = notes[name];
    // The first comment found for a name wins, even when stages or files declare it again.
    if (comment != line.npos && note.empty()) note = line.substr(comment);
}

// The file with all that it includes, once each.
void read_into(std::string& code, const Text& file, Notes& notes, std::vector<Text>& included) {
    if (std::find(included.begin(), included.end(), file) != included.end()) return;
    // Noted before reading, so that files which include each other come to an end.
    included.push_back(file);
    const auto source = packaged::read(FOLDER + file);
    if (!source) log_error_once("shader is missing: " + FOLDER + file);
    for (const Text& line : text::split(source ? *source : std::string(), "\n")) {
        constexpr std::string_view INCLUDE = "#include \"";
        if (text::starts(line, INCLUDE)) {
            // Paths count from FOLDER, also when the including file lies deeper.
            read_into(code, text::trim(line.view().substr(INCLUDE.size()), "\" "), notes, included);
            continue;
        }
        note_values(line, notes);
        code += line.view();
        code += '\n';
    }
}

std::string stage(const char* own, const Text& file, Notes& notes) {
    std::string code = std::string(HEAD) + own;
    // New for each stage, since both are compiled apart and each needs its own copy of an included
    // file. The notes are shared.
    std::vector<Text> included;
    read_into(code, file, notes, included);
    return code;
}

int parts_of(graphics::Uniform::Type type) {
    switch (type) {
        case graphics::Uniform::Real4: return 4;
        case graphics::Uniform::Real3: return 3;
        case graphics::Uniform::Real2: return 2;
        default: return 1;
    }
}

void sort_in(Program& program, const graphics::Uniform& uniform, const Notes& notes) {
    const std::pair<const char*, int*> frame[] = {{"model", &program.model},     {"view", &program.view},
                                                  {"proj", &program.projection}, {"camera", &program.camera},
                                                  {"quality", &program.quality}, {"pixels", &program.pixels},
                                                  {"lamps[0]", &program.lamps},  {"ambient", &program.ambient}};
    for (const auto& [name, place] : frame)
        if (uniform.name == name) {
            *place = uniform.place;
            return;
        }
    // No return here: "time" also goes into the values, so that a material can set it itself.
    if (uniform.name == "time") program.time = uniform.place;

    const auto note = notes.find(uniform.name);
    const std::string comment = note == notes.end() ? "" : note->second;
    // Slot -1 marks a value that is not a texture.
    Value value{uniform, shader_notes::initial(comment, parts_of(uniform.type)), 0, -1};
    if (uniform.type == graphics::Uniform::Sampler) {
        value.sampling = shader_notes::sampling(comment);
        // Samplers get slots 0, 1, 2 in the order they are reported. The slot is told to the
        // shader once; later only the textures in it change.
        value.slot = program.textures++;
        graphics::set_whole(uniform.place, value.slot);
    }
    program.values.push_back(std::move(value));
}

graphics::Source source_of(const Text& name, Notes& notes) {
    // A shader without corners of its own uses those of "surface".
    const bool own_corners = packaged::exists(FOLDER + name + ".vert");
    const std::string corners = stage(CORNERS, (own_corners ? name : Text("surface")) + ".vert", notes);
    return {std::string(name.view()), corners, stage(RESULT, name + ".frag", notes)};
}

void compile(Program& program, const Text& name) {
    // Starts afresh, so no places, slots or remembered material of an earlier context remain.
    program = Program();
    program.context = graphics::context();
    // The id stays 0, by which `of` knows to try again once graphics are ready.
    if (!graphics::ready()) return;

    Notes notes;
    std::string error;
    program.id = graphics::make_program(source_of(name, notes), error);
    program.broken = !program.id;
    if (program.broken) return log_error("shader " + name + " can't be built: " + error);

    // Before the loop, as `sort_in` sets sampler slots in the program in use.
    graphics::use_program(program.id);
    for (const graphics::Uniform& uniform : graphics::uniforms(program.id)) sort_in(program, uniform, notes);
}


// A setting as numbers, whatever kind the shader wants.
struct Numbers {
    // Numbers that a setting doesn't have stay 0: a Vec2 for a uniform of four gives x, y, 0, 0.
    float values[4] = {};

    explicit Numbers(const Material::Setting& setting) {
        if (auto* real = std::get_if<float>(&setting)) values[0] = *real;
        if (auto* whole = std::get_if<int>(&setting)) values[0] = float(*whole);
        if (auto* flag = std::get_if<bool>(&setting)) values[0] = *flag;
        if (auto* point = std::get_if<Vec2>(&setting)) fill({point->x, point->y});
        if (auto* colour = std::get_if<Colour>(&setting)) fill({colour->r, colour->g, colour->b, colour->a});
    }

    void fill(std::initializer_list<float> numbers) { std::copy(numbers.begin(), numbers.end(), values); }
};

void set(const Value& value, const float* numbers) {
    const graphics::Uniform& uniform = value.uniform;
    const bool whole = uniform.type == graphics::Uniform::Whole || uniform.type == graphics::Uniform::Flag;
    // Fractions are cut off: 2.7 for a whole uniform arrives as 2.
    if (whole)
        graphics::set_whole(uniform.place, int(numbers[0]));
    else
        graphics::set_reals(uniform.place, numbers, parts_of(uniform.type));
}

void bind(const Value& value, const Material& material) {
    // Stands in where a material has no texture or an empty one; white leaves a colour multiplied
    // with it as it is.
    static const Texture white = Texture::from(Image(1, 1, {1, 1, 1, 1}));
    const Texture texture = material.get<Texture>(value.uniform.name, white);
    (texture ? texture : white).source()->bind(value.slot, value.sampling);
}

}


void Program::take(const std::shared_ptr<Material>& next) {
    // A program keeps its uniforms between draws, so plain values are sent only when the material
    // or its version changed.
    const bool known = heard && material == next && version == next->version();
    for (const Value& value : values) {
        if (value.slot >= 0)
            bind(value, *next);   // others use the same slots
        else if (!known) {
            // A setting the material lacks goes back to the start value, or the previous
            // material's would stay.
            const Material::Setting* setting = next->find(Key(value.uniform.name));
            set(value, setting ? Numbers(*setting).values : value.initial.data());
        }
    }
    material = next;
    version = next->version();
    // Without graphics nothing arrived, so the next call sends all again.
    heard = graphics::ready();
}

// True when the picture changes by itself: the shader has a place for time and the material
// doesn't hold it fixed.
bool Program::runs(const Material& material) const { return time >= 0 && !material.find("time"); }

int64_t Program::pictures_of(const Material& material) const {
    // A sum to compare with an earlier one: versions 3 and 5 give 8, and 9 after one texture gets
    // a new picture.
    int64_t versions = 0;
    for (const Value& value : values) {
        const Texture texture = value.slot < 0 ? Texture() : material.get<Texture>(Key(value.uniform.name));
        if (texture) versions += texture.source()->version;
    }
    return versions;
}

Program& of(const Text& name) {
    // A map leaves its entries where they are when others are added, so the returned references
    // stay valid.
    static std::map<Text, Program> programs;
    const auto [found, fresh] = programs.try_emplace(name);
    Program& program = found->second;
    const bool lost = graphics::ready() && (program.context != graphics::context() || !program.id);
    // A shader that failed is left alone; its id stays 0, so it would otherwise be built and
    // logged at each call.
    if (fresh || (lost && !program.broken)) compile(program, name);
    return program;
}

std::vector<graphics::Source> sources() {
    std::vector<graphics::Source> all;
    for (const Text& file : packaged::list(FOLDER)) {
        // New for each shader, as the same name may have another note elsewhere.
        Notes notes;
        // Cuts off the 5 letters of ".frag": "glow.frag" becomes "glow".
        if (text::ends(file, ".frag")) all.push_back(source_of(file.view().substr(0, file.view().size() - 5), notes));
    }
    return all;
}

}
