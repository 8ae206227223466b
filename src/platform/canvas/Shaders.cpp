/*
 * Puts together the GLSL for the canvas's quads, builds programs from it and keeps them for reuse.
 * ordinary() picks fixed pieces by what a batch holds, while of() reads a material's file through
 * ShaderFile, which turns its uniforms into values from the node table. Both ways meet in
 * source_of(), which adds the shared vertex stage and clip code, and in compile(), where connect()
 * ties the samplers to their texture slots. The programs live in static tables, and a working one
 * is built again once the graphics context has changed. sources() gives the same texts without
 * building them.
 */
#include "platform/canvas/Shaders.h"

#include "base/files.h"
#include "base/log.h"
#include "base/text.h"
#include "platform/graphics/ShaderNotes.h"

#include <algorithm>
#include <map>

namespace {

// The version line has to be the very first thing in a shader, so the text begins right behind the
// bracket and any #define is joined on after it. A fragment stage has no default precision for
// float, usampler2D and sampler2DArray, and would not compile without these lines.
constexpr const char* HEAD = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;
precision highp usampler2D;
precision highp sampler2DArray;
)";

// The node table holds four texels a row, 64 rows abreast: matrix; place, start of its marks, clip radius;
// centre and half size of the clip; tint. The values of a material lie in the rows behind; where it draws by itself, the
// first come from here, since software renderers read a table slowly for each pixel.
constexpr const char* VERTEX = R"(
layout(location = 0) in vec2 place;
layout(location = 1) in ivec2 across;
layout(location = 2) in uvec2 ids;      // node, mark
layout(location = 3) in vec4 colour;
layout(location = 4) in uint record;

uniform sampler2D nodes;
uniform usampler2D marks;
uniform vec2 view;                      // pixels
uniform int first_row;

out vec2 v_uv, v_screen, node_spot;
out vec4 v_color;
flat out vec4 node_clip;
flat out vec2 node_form;                // radius of the clip, row
#ifdef VALUES
flat out vec4 values[VALUES];
#else
flat out vec4 shade, back, one, two;
flat out vec3 origin;                   // of the shape's frame in pixels, and a number more
flat out ivec4 run;                     // segments of a stroke: first seen, first own, end of its own, end of those seen
flat out ivec3 what;                    // kind, what the kind needs, record
#endif

vec4 mark(int at) { return uintBitsToFloat(texelFetch(marks, ivec2(at & 1023, at >> 10), 0)); }

void main() {
    int row = int(ids.x) + first_row, kind = int(ids.y & 15u), more = int(ids.y >> 4);
    ivec2 at = ivec2((row & 63) * 4, row >> 6);
    vec4 m = texelFetch(nodes, at, 0), o = texelFetch(nodes, at + ivec2(1, 0), 0);
    node_clip = texelFetch(nodes, at + ivec2(2, 0), 0);
    node_form = vec2(o.w, row);
    vec4 tint = texelFetch(nodes, at + ivec2(3, 0), 0);

    node_spot = vec2(dot(m.xz, place), dot(m.yw, place)) + o.xy;
    v_screen = node_spot / view;
    v_uv = vec2(across) / 32767.0;
    v_color = colour * tint;
    gl_Position = vec4(v_screen * 2.0 - 1.0, 0.0, 1.0);

#ifdef VALUES
    for (int i = 0; i < VALUES; i++) {
        int texel = (row + 1) * 4 + i;
        values[i] = texelFetch(nodes, ivec2(texel & 255, texel >> 8), 0);
    }
#else
    shade = tint;
    int start = int(record) + int(o.z);
    what = ivec3(kind, more, start);
    origin = vec3(0.0);
    back = one = two = vec4(0.0);
    run = ivec4(0);
    if (kind == 1) {
        v_uv = vec2(across);
        what.z = int(record);
    } else if (kind == 6) {
        one = mark(start);
        two = mark(start + 1);
    } else if (kind != 0) {
        vec4 f = mark(start), g = mark(start + 1);
        origin = vec3(vec2(dot(m.xz, g.xy), dot(m.yw, g.xy)) + o.xy, g.w);
        what.y = int(g.z);
        vec4 w = vec4(m.x * f.x + m.z * f.y, m.y * f.x + m.w * f.y, m.x * f.z + m.z * f.w, m.y * f.z + m.w * f.w);
        back = vec4(w.w, -w.y, -w.z, w.x) / (w.x * w.w - w.y * w.z);
        one = mark(start + 2);
        two = mark(start + 3);
        int own = start + 4 + more;
        run = ivec4(own - (across.y & 127), own, own + across.x, own + across.x + (across.y >> 7));
    }
#endif
}
)";

// What every fragment stage begins with.
constexpr const char* CLIP = R"(
in vec2 v_uv, v_screen, node_spot;
in vec4 v_color;
flat in vec4 node_clip;
flat in vec2 node_form;
out vec4 frag;

float box_distance(vec2 p, vec2 half_size, float radius) {
    p = abs(p) - half_size + radius;
    return length(max(p, 0.0)) + min(max(p.x, p.y), 0.0) - radius;
}
float finest_level(vec2 dx, vec2 dy) { return 0.5 * log2(max(max(dot(dx, dx), dot(dy, dy)), 1e-12)); }
vec2 pixel_center() { return floor(node_spot) + 0.5; }
float clip_cover() { return clamp(0.5 - box_distance(pixel_center() - node_clip.xy, node_clip.zw, node_form.x), 0.0, 1.0); }
)";

// Both end in a line break, because a #define must have its line to itself once joined() has put
// the pieces together. They have to come before SHAPE, whose #ifdefs ask for them.
constexpr const char *WITH_MEASURED = "#define WITH_MEASURED\n", *WITH_PICTURES = "#define WITH_PICTURES\n";

// `back` is the inverse of the shape's matrix in pixels, by which local() takes a pixel into the
// shape's frame. In stacked(), a first stroke of half width 2 covers a pixel at distance 2 by (2 -
// 1.5) / 1 = 0.5, and one of half width 0.1 covers its middle by 0.2, so hairlines grow faint
// instead of breaking up. stroke() also walks the neighbours of its stretch and discards pixels
// nearer to one of those. Equal distances go to the earlier segment, so two stretches do not both
// paint the pixels at their joint.
constexpr const char* SHAPES = R"(
flat in vec4 shade, back, one, two;
flat in ivec4 run;
flat in ivec3 what;
flat in vec3 origin;

uniform usampler2D marks;
uniform sampler2DArray letters;

uvec4 raw(int at) { return texelFetch(marks, ivec2(at & 1023, at >> 10), 0); }
vec4 number(int at) { return uintBitsToFloat(raw(at)); }
vec2 point(int at) { return uintBitsToFloat(raw(at).xy); }
vec4 unpacked(uint c) { return vec4(c & 255u, c >> 8 & 255u, c >> 16 & 255u, c >> 24) / 255.0; }
vec4 pre(vec4 c) { return vec4(c.rgb * c.a, c.a); }

// The pixel in the frame of the shape, and the pixels of one unit along a direction there.
vec2 local() { vec2 w = pixel_center() - origin.xy; return vec2(dot(back.xz, w), dot(back.yw, w)); }
float pixels_along(vec2 way) { return 1.0 / length(vec2(dot(way, back.xy), dot(way, back.zw))); }

// Up to four strokes on top of each other, as far from their middle line as `d` pixels. The first has a sharp edge, each
// further one fades over the distance to the one inside it, so that halos show no steps.
float stacked(float d, vec4 half_widths, vec4 strengths) {
    vec4 soft = max(vec4(0.5), vec4(0.0, half_widths.yzw - half_widths.xyz) * 0.5);
    vec4 covered = clamp((min(d + soft, half_widths) - max(d - soft, -half_widths)) / (2.0 * soft), 0.0, 1.0);
    vec4 left = 1.0 - strengths * covered;
    return 1.0 - left.x * left.y * left.z * left.w;
}

float line_distance(vec2 p, vec2 way) { return abs(way.x * p.y - way.y * p.x) / length(way); }

vec4 stroke(vec4 c) {
    vec2 p = local(), a = point(run.x), nearest = a;
    float least = 1e20;
    int own = run.x;
    for (int i = run.x; i < run.w; i++) {
        vec2 b = point(i + 1), way = b - a, q = p - a;
        float t = dot(q, way), l = dot(way, way);
        q = t <= 0.0 ? q : t >= l ? p - b : q - way * (t / l);
        l = dot(q, q);
        if (l < least) { least = l; own = i; nearest = q; }
        a = b;
    }
    if (own < run.y || own >= run.z) discard;

    float d = sqrt(least), px = pixels_along(d > 0.0 ? nearest / d : vec2(1, 0)), cut = 1.0;
    vec4 widths = one * px;
    a = point(own);
    vec2 way = point(own + 1) - a;
    float t = dot(p - a, way) / max(dot(way, way), 1e-9);
    if (what.y == 1 && (t <= 0.0 || t >= 1.0)) {                // sharp joints, square ends
        int joint = own + int(t >= 1.0);
        vec2 q = p - point(joint), before = point(joint) - point(joint - 1), after = point(joint + 1) - point(joint);
        float lengths = length(before) * length(after);
        if (lengths == 0.0) {
            vec2 along = normalize(way);
            float past = abs(dot(q, along)) * pixels_along(along);
            d = line_distance(q, way);
            cut = clamp(0.5 - past, 0.0, 1.0);
        } else if (dot(after, before) > -0.6 * lengths) d = max(line_distance(q, before), line_distance(q, after));
    } else if (what.y == 1) {
        bool first = point(own - 1) == a, last = point(own + 2) == a + way;
        float l = length(way), px_way = pixels_along(way / l);
        if (first) cut = clamp(0.5 + t * l * px_way, 0.0, 1.0);
        if (last) cut = min(cut, clamp(0.5 + (1.0 - t) * l * px_way, 0.0, 1.0));
    } else if (what.y == 2) {                                   // width and colour change along the line
        t = clamp(t, 0.0, 1.0);
        uvec4 e = raw(own), f = raw(own + 1);
        widths *= mix(uintBitsToFloat(e.z), uintBitsToFloat(f.z), t);
        c *= mix(unpacked(e.w), unpacked(f.w), t);
    }
    return pre(c) * stacked(d * px, widths, two) * cut;
}

vec4 arc(vec4 c) {
    vec4 form = number(what.z + 4), ends = number(what.z + 5);
    vec2 p = local();
    float l = length(p);
    vec2 way = l > 0.0 ? p / l : vec2(1, 0);
    float d = abs(l - form.x);
    vec2 turned = vec2(dot(p, form.yz), abs(form.y * p.y - form.z * p.x));
    if (form.w == 0.0 && ends.y * turned.x < ends.x * turned.y) {
        vec2 q = turned - form.x * ends.xy;
        d = length(q);
    }
    float px = pixels_along(way);
    return pre(c) * stacked(d * px, one * px, two);
}

vec4 disc(vec4 c) {
    vec2 p = local();
    float l = length(p), px = pixels_along(l > 0.0 ? p / l : vec2(1, 0));
    float cover = clamp(0.5 - (l - 1.0) * px, 0.0, 1.0) * min(1.0, 3.1416 * px * px);
    return pre(mix(c, one * shade, min(l, 1.0))) * cover;
}

// Distance from an outline whose corners are round or cut straight.
float outline(vec2 p, vec2 half_size, float corner, bool straight) {
    if (!straight) return box_distance(p, half_size, corner);
    vec2 q = abs(p) - half_size;
    return max(max(q.x, q.y), (q.x + q.y + corner) * 0.70710678);
}

vec4 box(vec4 fill) {
    vec4 borders = number(what.z + 4), edge = number(what.z + 5), glow = number(what.z + 6);
    vec2 p = local();
    bool straight = what.y == 1;
    float reach = origin.z, px = inversesqrt(abs(back.x * back.w - back.y * back.z));
    float corner = p.y < 0.0 ? (p.x < 0.0 ? two.x : two.y) : (p.x < 0.0 ? two.w : two.z);
    float d = outline(p, one.xy, corner, straight), cover = clamp(0.5 - d * px, 0.0, 1.0);

    vec4 c = pre(fill);
    float widest = max(max(borders.x, borders.y), max(borders.z, borders.w));
    if (widest > 0.0) {
        vec2 middle = (borders.xy - borders.zw) * 0.5, inner = one.xy - (borders.xy + borders.zw) * 0.5;
        vec2 beside = vec2(p.x < 0.0 ? borders.x : borders.z, p.y < 0.0 ? borders.y : borders.w);
        float smaller = max(0.0, corner - max(beside.x, beside.y) * (straight ? 0.58578644 : 1.0));
        float core = clamp(0.5 - outline(p - middle, inner, smaller, straight) * px, 0.0, 1.0);
        vec4 frame = pre(edge * shade);
        c = mix(frame + c * (1.0 - frame.a), c, core);
    }
    c *= cover;
    if (reach > 0.0) {
        float f = clamp(1.0 - d / reach, 0.0, 1.0);
        c += pre(glow * shade) * (f * f * (1.0 - cover));
    }
    return c;
}

// Light letters on a dark ground look thin: their edges gain a little.
vec4 letter(vec4 c) {
    float a = textureLod(letters, vec3(v_uv / 1024.0, float(what.z)), 0.0).r, light = dot(c.rgb, vec3(0.3, 0.59, 0.11));
    return pre(c) * (a + 0.25 * light * light * a * (1.0 - a));
}
)";

// The switches are there because GLSL ES 3.00 wants a constant index for an array of samplers.
// uv_dx and uv_dy must be set before picture() runs, since derivatives are undefined once pixels
// take different branches. For a cell from 10 to 42 at level 0.6, texel is 2 and uv stays between
// 11 and 41, half a texel of the smaller copy inside. Taking the middle into both bounds keeps
// them in order when a cell is smaller than such a texel. A two.z of 0 means no cell, and uv is
// left alone.
constexpr const char* READ_PICTURES = R"(
uniform sampler2D picture0, picture1, picture2, picture3, picture4, picture5, picture6, picture7;

vec2 uv_dx, uv_dy;                      // taken before the ways part

// With a level of its own: software renderers take three times as long to find one for each pixel.
vec4 read_picture(vec2 uv, float level) {
    switch (what.y >> 8) {
        case 0: return textureLod(picture0, uv, level);
        case 1: return textureLod(picture1, uv, level);
        case 2: return textureLod(picture2, uv, level);
        case 3: return textureLod(picture3, uv, level);
        case 4: return textureLod(picture4, uv, level);
        case 5: return textureLod(picture5, uv, level);
        case 6: return textureLod(picture6, uv, level);
    }
    return textureLod(picture7, uv, level);
}

vec2 picture_size() {
    switch (what.y >> 8) {
        case 0: return vec2(textureSize(picture0, 0));
        case 1: return vec2(textureSize(picture1, 0));
        case 2: return vec2(textureSize(picture2, 0));
        case 3: return vec2(textureSize(picture3, 0));
        case 4: return vec2(textureSize(picture4, 0));
        case 5: return vec2(textureSize(picture5, 0));
        case 6: return vec2(textureSize(picture6, 0));
    }
    return vec2(textureSize(picture7, 0));
}

// A cell of an atlas is read by whole texels of the smaller copy in use, so that no neighbour shines in.
vec4 picture(vec2 at) {
    vec2 uv = one.xy + at * one.zw, size = picture_size(), scale = one.zw * size;
    float level = finest_level(uv_dx * scale, uv_dy * scale);
    if (two.z > 0.0) {
        float texel = exp2(ceil(max(0.0, level)));
        vec2 low = ceil(two.xy / texel) * texel + 0.5 * texel, high = floor(two.zw / texel) * texel - 0.5 * texel;
        vec2 middle = (two.xy + two.zw) * 0.5;
        uv = clamp(uv * size, min(low, middle), max(high, middle)) / size;
    }
    return read_picture(uv, level);
}

vec4 image(vec4 c) {
    vec4 read = picture(v_uv) * vec4(c.rgb * c.a, c.a);
    return (what.y & 1) == 1 ? vec4(read.rgb, 0.0) : read;
}
)";

// A software renderer works through every branch, so what a batch does not hold is left out of its program.
constexpr const char* SHAPE = R"(
vec4 shape(vec4 c) {                    // premultiplied
#ifdef WITH_PICTURES
    uv_dx = dFdx(v_uv);
    uv_dy = dFdy(v_uv);
    if (what.x == 6) return image(c);
#endif
#ifdef WITH_MEASURED
    switch (what.x) {
        case 2: return stroke(c);
        case 3: return arc(c);
        case 5: return box(c);
    }
#endif
    return what.x == 1 ? letter(c) : what.x == 4 ? disc(c) : pre(c);
}
)";

// Large areas are mostly a single picture.
constexpr const char* ONE_PICTURE = R"(
flat in vec4 one, two;
flat in ivec3 what;

uniform sampler2D picture0;

void main() {
    vec2 uv = one.xy + v_uv * one.zw, size = vec2(textureSize(picture0, 0));
    float level = finest_level(dFdx(uv) * size, dFdy(uv) * size);
    if (two.z > 0.0) {                  // see picture()
        float texel = exp2(ceil(max(0.0, level)));
        vec2 low = ceil(two.xy / texel) * texel + 0.5 * texel, high = floor(two.zw / texel) * texel - 0.5 * texel;
        vec2 middle = (two.xy + two.zw) * 0.5;
        uv = clamp(uv * size, min(low, middle), max(high, middle)) / size;
    }
    frag = textureLod(picture0, uv, level) * vec4(v_color.rgb * v_color.a, v_color.a) * clip_cover();
    if ((what.y & 1) == 1) frag.a = 0.0;
}
)";

// v_color already holds the corner's colour times the tint of the node, so no shape data is read
// here. Colours leave premultiplied, as from the other programs, so that batches drawn by
// different programs blend alike.
constexpr const char* AREAS = R"(
void main() { frag = vec4(v_color.rgb * v_color.a, v_color.a) * clip_cover(); }
)";

// shape() gives premultiplied colour, so the clip has to scale all four parts together. That also
// fades pictures which leave with an alpha of 0.
constexpr const char* ORDINARY = R"(
void main() { frag = shape(v_color) * clip_cover(); }
)";

// Materials may ask what would be drawn without them, and read the drawn picture at any place.
constexpr const char* FILTER = R"(
vec4 drawn() { return shape(v_color); }
vec4 picture_at(vec2 uv) { uv_dx = dFdx(v_uv); uv_dy = dFdy(v_uv); return what.x == 6 ? picture(uv) : vec4(0.0); }
)";

// material_code() renames the main() of a material to paint() by a #define, which must be lifted
// here or this main() would be renamed too. load_values() has to run before paint(), since the
// former uniforms are plain globals without a value until then. The clip comes last, when the
// material has written frag.
constexpr const char* PAINT_MAIN = R"(
#undef main
void main() {
    load_values();
    paint();
    frag *= clip_cover();
}
)";


// Reads a shader file: takes out what the canvas declares itself, and turns single values into variables that come from
// the node table, so that many nodes with values of their own are one draw.
class ShaderFile {
public:
    // Goes through the source line by line, in order, as the places of the values depend on what
    // was declared before them. A missing line break at the end turns into the size of the rest,
    // so the last line is taken as well.
    explicit ShaderFile(std::string_view source) {
        for (std::string_view rest = source; !rest.empty();) {
            const size_t end = std::min(rest.find('\n'), rest.size());
            take(rest.substr(0, end));
            rest.remove_prefix(std::min(end + 1, rest.size()));
        }
    }

    // The loader stands behind the file's own text because it assigns the globals declared there,
    // and ahead of PAINT_MAIN, which calls it.
    std::string code() const { return code_ + loader(); }

    // So many fours of values come with the corners; no device takes less beside what each pixel needs to know.
    int brought_values() const { return is_filter() ? 0 : std::min((floats + 3) / 4, 9); }
    // Looks through the text that take() has left, so a mention in a comment does not count. A
    // filter needs the vertex stage to send the shape's data, which it does only without VALUES;
    // so brought_values() is 0 for it, and the loader fetches the values for each pixel instead.
    bool is_filter() const { return code_.find("drawn()") != std::string::npos || code_.find("picture_at(") != std::string::npos; }

    // Complete once the constructor is done, in the order of the file, with one entry for each
    // name even where several share a declaration.
    std::vector<shaders::Value> values;
    std::vector<shaders::Sampler> samplers;
    // The floats given out so far, which is also the place of the next value.
    int floats = 0;

private:
    // HEAD and CLIP hold the version, the precisions, the inputs and `frag` already; a second
    // version line or a second declaration of the same name would not compile.
    static bool is_our_own(std::string_view line) {
        for (std::string_view start : {"#version", "precision ", "in ", "out "})
            if (text::starts(line, start)) return true;
        return false;
    }

    // Copies a line without its comment and swaps the uniforms in it for what declare() writes.
    // Code before, between and after them stays in its place, so a line may hold several.
    void take(std::string_view line) {
        if (is_our_own(line)) return;
        // The comment is not lost: it goes to declare(), where shader_notes reads initial values
        // and sampling from it. Declarations on the same line share it.
        const size_t comment = std::min(line.find("//"), line.size());
        std::string_view rest = line.substr(0, comment);
        while (true) {
            const size_t begin = rest.find("uniform ");
            if (begin == std::string_view::npos) break;
            // A declaration is expected to end on its line. Without a semicolon the rest of the
            // line is taken, and declare() adds the semicolon itself.
            const size_t end = std::min(rest.find(';', begin), rest.size());
            code_ += rest.substr(0, begin);
            // The 8 is the length of "uniform " with its space.
            declare(rest.substr(begin + 8, end - begin - 8), line.substr(comment));
            rest.remove_prefix(std::min(end + 1, rest.size()));
        }
        code_ += rest;
        // The line break must stay even for lines left empty, as preprocessor lines need one on
        // both sides.
        code_ += '\n';
    }

    // Takes what stands between "uniform" and the semicolon. From "highp vec2 a, b" come the words
    // vec2, a and b, the text "highp vec2 a, b;" in the code, and two values at 0 and 2, which
    // leaves floats at 4.
    void declare(std::string_view declaration, std::string_view comment) {
        std::vector<Text> words = text::split(text::replace(declaration, ",", " "), " ", false);
        std::erase_if(words, [](const Text& word) { return word == "highp" || word == "mediump" || word == "lowp"; });
        // Without a type and at least one name nothing is written, and the declaration vanishes
        // from the code.
        if (words.size() < 2) return;
        const Text type = words[0];
        const bool samples = text::starts(type, "sampler");
        // Samplers cannot come from a table and stay uniforms. The rest loses the word, because a
        // uniform cannot be assigned and load_values() has to do just that.
        code_ += (samples ? "uniform " : "") + std::string(declaration) + ";";
        for (size_t i = 1; i < words.size(); ++i) {
            if (samples) {
                samplers.push_back({words[i], shader_notes::sampling(comment)});
                continue;
            }
            // Types other than the three vectors take one float; loader() turns it back into an
            // int or a bool.
            const int parts = type == "vec2" ? 2 : type == "vec3" ? 3 : type == "vec4" ? 4 : 1;
            // Values are packed without gaps, so one may begin in the middle of a texel. `at` must
            // be read before floats grows by the parts of this value.
            values.push_back({words[i], parts, floats, shader_notes::initial(comment, parts)});
            types_.push_back(type);
            floats += parts;
        }
    }

    std::string loader() const {
        const int brought = brought_values();
        std::string out = "\nuniform sampler2D nodes;\n";
        // This must be as long as VALUES in the vertex stage, or the two stages do not link; both
        // lengths come from brought_values().
        if (brought > 0) out += "flat in vec4 values[" + std::to_string(brought) + "];\n";
        out += "void load_values() {\n    int at = (int(node_form.y) + 1) * 4;\n";
        for (int texel = 0; texel * 4 < floats; ++texel) {
            const std::string n = std::to_string(texel);
            out += "    vec4 v" + n + " = ";
            // The first fours arrive with the corners and cost no table read for the pixel; those
            // beyond them are fetched.
            out += texel < brought ? "values[" + n + "];\n"
                                   : "texelFetch(nodes, ivec2((at + " + n + ") & 255, (at + " + n + ") >> 8), 0);\n";
        }
        for (size_t i = 0; i < values.size(); ++i) {
            std::string parts;
            // Names the parts one by one, since a value may lie across two texels: a vec3 at 2
            // becomes v0.z, v0.w, v1.x.
            for (int part = values[i].at; part < values[i].at + values[i].parts; ++part)
                parts += (parts.empty() ? "v" : ", v") + std::to_string(part / 4) + "." + "xyzw"[part % 4];
            const std::string type(types_[i].view());
            // The table holds floats, so a bool is whatever differs from 0 and other types go
            // through their constructor, as in int(v0.x).
            out += "    " + std::string(values[i].name.view()) + " = " + (type == "bool" ? parts + " != 0.0" : type + "(" + parts + ")") +
                   ";\n";
        }
        return out + "}\n";
    }

    std::string code_;
    // Runs beside `values`, entry for entry, and must grow together with it: loader() takes the
    // type of a value by its index.
    std::vector<Text> types_;
};

// Expects a program that was built without error. Looks up its uniforms once and stores the
// texture slots in it, so that drawing has only to bind textures to those slots.
void connect(shaders::Program& program) {
    const std::vector<graphics::Uniform> found = graphics::uniforms(program.id);
    auto place = [&](std::string_view name) {
        for (const auto& uniform : found)
            if (uniform.name == name) return uniform.place;
        // Quite usual: the programs declare different uniforms, and a driver may drop those it
        // finds unused.
        return -1;
    };
    // Uniforms are set on the program in use, so this has to come before the first set_whole().
    graphics::use_program(program.id);
    program.view = place("view");
    program.first_row = place("first_row");
    graphics::set_whole(place("nodes"), shaders::NODES);
    graphics::set_whole(place("marks"), shaders::MARKS);
    graphics::set_whole(place("letters"), shaders::LETTERS);
    // Eight pictures from slot 3 on fill the slots up to 10, right below FIRST_SAMPLER.
    for (int i = 0; i < shaders::PICTURES; ++i) graphics::set_whole(place("picture" + std::to_string(i)), shaders::FIRST_PICTURE + i);
    // The slot of a material's sampler follows from its place in the file, so textures must be
    // bound in the order of program.samplers.
    for (size_t i = 0; i < program.samplers.size(); ++i)
        graphics::set_whole(place(program.samplers[i].name), shaders::FIRST_SAMPLER + int(i));
}

// The views may point to temporaries of the calling expression, such as file.code(), which live
// until the copy is made.
std::string joined(std::initializer_list<std::string_view> parts) {
    std::string whole;
    for (std::string_view part : parts) whole += part;
    return whole;
}

// The two special programs are asked for first because their numbers are no sets of bits: Areas is
// 5 and would pass for Measured.
std::string ordinary_code(shaders::Needs needs) {
    if (needs == shaders::OnePicture) return ONE_PICTURE;
    if (needs == shaders::Areas) return AREAS;
    const bool measured = needs & shaders::Measured, pictures = needs & shaders::Pictures;
    // GLSL wants names declared before their use: READ_PICTURES needs `what`, `one` and `two` from
    // SHAPES, and SHAPE calls functions of both.
    return joined({measured ? WITH_MEASURED : "", pictures ? WITH_PICTURES : "", SHAPES, pictures ? READ_PICTURES : "", SHAPE, ORDINARY});
}

// A filter may lie over a shape of any kind, so it gets all the ordinary code in front of its own.
// INSIDE is there for the file to test with #ifdef.
std::string material_code(const ShaderFile& file, bool inside) {
    const std::string all = file.is_filter() ? joined({WITH_MEASURED, WITH_PICTURES, SHAPES, READ_PICTURES, SHAPE, FILTER}) : "";
    return joined({inside ? "#define INSIDE\n" : "", all, "\n#define main paint\n", file.code(), PAINT_MAIN});
}

// With a count of 0, VALUES is not defined at all, and the vertex stage sends the data of the
// shapes instead of a material's values.
graphics::Source source_of(const std::string& fragment, const Text& name, int values) {
    const std::string brings = values > 0 ? "#define VALUES " + std::to_string(values) + "\n" : "";
    return {std::string(name.view()), joined({HEAD, brings, VERTEX}), joined({HEAD, CLIP, fragment})};
}

graphics::Source source_of(const ShaderFile& file, const Text& name, bool inside) {
    return source_of(material_code(file, inside), name, file.brought_values());
}

void compile(shaders::Program& program, const graphics::Source& source) {
    // Noted before the outcome is known, so that a program that fails is not built again at the
    // next call in the same context.
    program.context = graphics::context();
    std::string error;
    program.id = graphics::make_program(source, error);
    program.broken = !error.empty();
    if (program.broken) log_error("shader " + source.name + " can't be built: " + error);
    else connect(program);
}

// Fills in the values, samplers and rows even while graphics is not ready, so a material can be
// laid out before it can be drawn. A missing file marks the program as broken, and of() then
// leaves it alone.
void prepare(shaders::Program& program, const Text& name, bool inside) {
    const Text path = "assets/shaders/" + name + ".frag";
    const auto source = packaged::read(path);
    if (!source) {
        program.broken = true;
        log_error_once("shader is missing: " + path);
        return;
    }
    const ShaderFile file(*source);
    program.values = file.values;
    program.samplers = file.samplers;
    // A row is four texels of four floats, rounded up: 16 floats take one row, 17 take two, none
    // take none.
    program.rows = (file.floats + 15) / 16;
    if (graphics::ready()) compile(program, source_of(file, name, inside));
}

}


// Goes by the declared name alone, so a file that declares `backdrop` counts even if it does not
// sample it.
bool shaders::Program::reads_backdrop() const {
    return std::any_of(samplers.begin(), samplers.end(), [](const Sampler& sampler) { return sampler.name == "backdrop"; });
}

// A shader that declares no `pad` has no rim, whatever the material holds. The initial value from
// the file serves as the fallback, so an initial pad of 12 gives 6.
float shaders::Program::faint_rim(const Material& material) const {
    for (const Value& value : values)
        if (value.name == "pad") return material.get<float>("pad", value.initial[0]) / 2;
    return 0;
}

shaders::Program& shaders::ordinary(Needs needs) {
    // Areas is the highest of the needs, which gives each of them a place; a need added behind it
    // would have to set the size.
    static Program programs[Areas + 1];
    Program& program = programs[needs];
    // Before graphics is ready the caller gets a program that is not built yet. Afterwards this
    // builds it once for each context, as ids from a lost context mean nothing in the new one.
    if (!graphics::ready() || program.context == graphics::context()) return program;

    compile(program, source_of(ordinary_code(needs), "canvas", 0));
    return program;
}

// Keeps the two variants of a shader apart, as INSIDE makes them different programs. A map does
// not move its entries, so a reference stays good while others are added.
shaders::Program& shaders::of(const Text& shader, bool inside) {
    static std::map<Text, Program> programs[2];
    const auto [found, fresh] = programs[inside].try_emplace(shader);
    Program& program = found->second;
    // Also true for a program that was prepared before graphics was ready, which is how it gets
    // built later.
    const bool lost = graphics::ready() && program.context != graphics::context();
    // A broken program is not tried again, not even in a new context, so its error is not logged
    // at every call.
    if (fresh || (lost && !program.broken)) prepare(program, shader, inside);
    return program;
}

// Goes through the same source_of() as the real programs, so what tests see is what gets built. A
// new entry in Needs has to be added to the list here.
std::vector<graphics::Source> shaders::sources() {
    std::vector<graphics::Source> all;
    for (Needs needs : {Plain, Measured, Pictures, All, OnePicture, Areas}) all.push_back(source_of(ordinary_code(needs), "canvas", 0));
    for (const Text& file : packaged::list("assets/shaders"))
        for (bool inside : {false, true})
            if (text::ends(file, ".frag")) all.push_back(source_of(ShaderFile(*packaged::read("assets/shaders/" + file)), file, inside));
    return all;
}
