#include "screens/research/TechCard.h"

#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Surfaces.h"
#include "kit/Type.h"
#include "kit/pictures/IllustrationAtlas.h"
#include "kit/widgets/NeonEmoji.h"
#include "kit/widgets/NeonIcon.h"
#include "platform/widgets/Picture.h"
#include "rules/research/ResearchLogic.h"

#include <array>

using namespace palette;
using Progress = TechFacts::State;

namespace {

constexpr float SIDE = 10, MARK_ROOM = 28, RING_EDGE = 3, LEAST_HEIGHT = 108, TITLE = 14, PHONE_TITLE = 15, SMALL = 11, SMALLEST = 9;
constexpr float LINE_HEIGHT = 1.3f, LEAST_PICTURE = 40;
constexpr float GLASS_CUT = 6;                         // the outline is round: a larger cut leaves bare corners
constexpr int USUAL_LINES = 2, MOST_LINES = 4, MOST_IN_TITLE = 4;
constexpr char32_t FIRST_BREAKABLE = 0x2e80;           // from here on letters may stand on a new line anywhere

struct Ink {
    Colour title, line;
};
Ink ink_of(Progress state) {
    switch (state) {
        case Progress::Done: return {WHITE.with_alpha(0.72f), LIME.with_alpha(0.85f)};
        case Progress::Poor: return {WHITE.with_alpha(0.82f), MUTED};
        case Progress::Locked: return {MUTED.with_alpha(0.95f), MUTED.with_alpha(0.8f)};
        case Progress::Hidden: return {MUTED.with_alpha(0.7f), MUTED.with_alpha(0.6f)};
        default: return {WHITE, MUTED};
    }
}

// On phones as large as the names of cards elsewhere.
float name_size(const TextScale& scale) { return UiKit::is_handheld() ? UiKit::readable(PHONE_TITLE) : scale.font(TITLE); }

// A word that would be torn apart at this size.
bool breaks_a_word(std::string_view text, float size, float width) {
    for (const Text& word : text::split(text, " ", false)) {
        std::string_view rest = word;
        if (text::next(rest) < FIRST_BREAKABLE && UiKit::FONT_BOLD.width(word, size) > width) return true;
    }
    return false;
}

// What is known already and can go further says how far it has come.
Text title_of(const Text& id) {
    const Text name = TechTexts::name(id);
    const int64_t level = ResearchLogic::level_of(id), most = ResearchLogic::max_level(id);
    if (!ResearchLogic::is_done(id) || !ResearchLogic::repeatable(id)) return name;
    return most > 0 ? fmt("%s  %d/%d", name, level, most) : fmt("%s  %d", name, level);
}

}

struct TechCard::Title {
    float size = TITLE;
    std::vector<Text> lines;
};

TechCard::TechCard(const ResearchLogic::Tech& tech) : id_(tech.id), needs_(tech.needs), opens_(tech.has_unlocks()) {
    name_ = title_of(id_);
    accessible(name_).steps(false);
}

void TechCard::build() {
    RovidezeGlass::behind_paint(*this, GLASS_CUT);
    light_ = &add<Drawing>([](Canvas& canvas, Vec2 size) {
        std::vector<Vec2> outline = UiKit::chamfer(Rect({}, size).grown(-1.5f), ResearchStrokes::Plate().cut);
        UiKit::draw_glow_outline(canvas, outline, NEON_BLUE, 1.4f, 0.35f, 2);
    });
    light_->cover().pointer(Pointer::Ignore).hide();
}

void TechCard::refresh(bool selected, const TextScale& scale) {
    facts_ = TechFacts::of(id_);
    name_ = title_of(id_);
    outside_ = List();
    const Text branch = ResearchLogic::node(id_).branch;
    for (Text need : needs_)
        if (!ResearchLogic::is_done(need) && ResearchLogic::node(need).branch != branch) outside_.append(need);
    selected_ = selected;
    scale_ = scale;
    accessible(name_, facts_.line);
    steps(pulses());
    light_->visible(pulses());
    redraw();
}

bool TechCard::pulses() const { return facts_.state == Progress::Available && opens_ && !UiKit::reduce_motion(); }

// Only the light changes: nothing is drawn anew for it.
void TechCard::step(double dt) {
    time_ += dt;
    if (visible_in_tree()) light_->opacity(0.5f + 0.5f * float(std::sin(2 * time_)));
}

// The largest size at which the name fits two lines; on phones three, before it gets smaller.
TechCard::Title TechCard::title_at(float width, const TextScale& scale) const {
    float room = std::max(width - (SIDE + MARK_ROOM + RING_EDGE) * scale.unit(), 20.0f), least = scale.font(SMALL);
    const size_t most = UiKit::is_handheld() ? USUAL_LINES + 1 : USUAL_LINES;
    for (float size = name_size(scale); size >= least; --size) {
        TextLines broken = break_text(UiKit::FONT_BOLD, size, name_, room);
        if (broken.lines.size() <= most && !breaks_a_word(name_, size, room)) return {size, broken.lines};
    }
    while (least > SMALLEST && breaks_a_word(name_, least, room)) --least;
    return {least, break_text(UiKit::FONT_BOLD, least, name_, room, MOST_IN_TITLE).lines};
}

float TechCard::height_at(float width, const TextScale& scale) const {
    float title = name_size(scale), small = scale.font(SMALL);
    float height = std::max(std::ceil(38 * scale.unit() + 2.5f * title + 2.6f * small), LEAST_HEIGHT);
    height += 1.25f * title * float(std::max(int(title_at(width, scale).lines.size()) - USUAL_LINES, 0));
    return height + LINE_HEIGHT * small * float(std::max(int(line_at(width, scale).size()) - USUAL_LINES, 0));
}


ResearchStrokes::Plate TechCard::plate() const {
    ResearchStrokes::Plate plate;
    switch (facts_.state) {
        case Progress::Available:
            plate.fill = plate.fill.over(NEON_BLUE.with_alpha(0.07f));
            plate.width = 1.4f;
            if (!opens_) break;
            plate.edge = NEON_BLUE.with_alpha(0.95f);
            plate.glow = pulses() ? 0.32f : 0.5f;
            break;
        case Progress::Poor: plate.edge = NEON_BLUE.with_alpha(0.5f); break;
        case Progress::Running:
            plate.fill = plate.fill.over(NEON_BLUE.with_alpha(0.12f));
            plate.edge = CYAN.with_alpha(0.85f);
            plate.width = 1.6f;
            plate.glow = 0.6f;
            break;
        case Progress::Done:
            plate.fill = GRAPHITE_2.with_alpha(0.86f);
            plate.edge = LIME.with_alpha(0.3f);
            break;
        case Progress::Hidden: plate.edge = LINE.with_alpha(0.8f); break;
        case Progress::Locked: break;
    }
    if (hovered() && !facts_.hidden()) plate.fill = plate.fill.lightened(0.05f);
    if (selected_) {
        plate.fill = plate.fill.over(CYAN.with_alpha(0.08f));
        plate.edge = CYAN;
        plate.width = 2;
        plate.glow = 1;
        plate.layers = 3;
    }
    return plate;
}

void TechCard::draw(Canvas& canvas) {
    ResearchStrokes::plate(canvas, area(), plate());
    draw_picture(canvas);
    draw_title(canvas);
    draw_line(canvas);
    draw_price(canvas);
    draw_mark(canvas);
    draw_outside_needs(canvas);
}

// In the lower corner, behind the words. What is far off is faint.
void TechCard::draw_picture(Canvas& canvas) {
    const float u = scale_.unit(), side = std::min(0.6f * height(), 0.36f * width());
    const Texture picture = facts_.hidden() || side < LEAST_PICTURE * u ? Texture() : IllustrationAtlas::texture("research", id_);
    if (!picture) return;
    const float light = facts_.state == Progress::Locked ? 0.22f : facts_.state == Progress::Done ? 0.6f : 0.95f;
    canvas.texture(picture, {width() - side - 8 * u, height() - side - 7 * u, side, side}, {1, 1, 1, light});
}

void TechCard::draw_title(Canvas& canvas) {
    Title title = title_at(width(), scale_);
    Vec2 at = Vec2{SIDE, 8} * scale_.unit() + Vec2{0, UiKit::FONT_BOLD.ascent(title.size)};
    for (const Text& line : title.lines) {
        canvas.text(UiKit::FONT_BOLD, at, line, title.size, ink_of(facts_.state).title);
        at.y += title.size * LINE_HEIGHT;
    }
}

std::vector<Text> TechCard::line_at(float width, const TextScale& scale) const {
    const float u = scale.unit(), room = std::max(width - 2 * SIDE * u, 10.0f);
    return break_text(UiKit::FONT_REGULAR, scale.font(SMALL), facts_.line, room, MOST_LINES).lines;
}

void TechCard::draw_line(Canvas& canvas) {
    if (facts_.line.empty()) return;

    float size = scale_.font(SMALL), u = scale_.unit();
    std::vector<Text> lines = line_at(width(), scale_);
    float baseline = height() - 8 * u - UiKit::FONT_REGULAR.descent(size) - float(lines.size() - 1) * size * LINE_HEIGHT;
    for (const Text& line : lines) {
        canvas.text(UiKit::FONT_REGULAR, {SIDE * u, baseline}, line, size, ink_of(facts_.state).line);
        baseline += size * LINE_HEIGHT;
    }
}

// Small chips along the foot; the first that has no room ends the row.
void TechCard::draw_price(Canvas& canvas) {
    struct Chip {
        Text text, icon;
    };
    const std::array<Chip, 3> chips{{{facts_.science, "research"}, {facts_.time, "hourglass"}, {facts_.left, "hourglass"}}};
    const float size = scale_.font(SMALL), u = scale_.unit(), high = 1.7f * size, edge = (UiKit::is_handheld() ? 4 : 7) * u;
    float x = SIDE * u;
    Colour ink = facts_.state == Progress::Poor ? WHITE.with_alpha(0.8f) : WHITE;
    for (const Chip& chip : chips) {
        if (chip.text.empty()) continue;
        float wide = UiKit::FONT_MONO.width(chip.text, size) + 2 * edge + size + 3 * u;
        if (x + wide > width() - 8 * u) break;

        Rect plate = {x, height() - 8 * u - high, wide, high};
        std::vector<Vec2> outline = UiKit::chamfer(plate, 7 * u);
        canvas.polygon(outline, GRAPHITE_3.with_alpha(0.9f));
        canvas.polyline(outline, NEON_BLUE.with_alpha(0.35f), u, true);
        NeonEmoji::draw(canvas, chip.icon, {x + edge, plate.center().y - size / 2, size, size}, 0, false, 0.6f);
        canvas.text(UiKit::FONT_MONO, {x + edge + 3 * u + size, plate.center().y + 0.36f * size}, chip.text, size, ink);
        x += wide + 5 * u;
    }
}

void TechCard::draw_mark(Canvas& canvas) {
    float u = scale_.unit();
    Rect mark = {width() - MARK_ROOM * u, 9 * u, 16 * u, 16 * u};
    if (facts_.state == Progress::Done) NeonIcon::draw_icon(canvas, "check", mark, LIME, 0.8f);
    if (facts_.state == Progress::Locked || facts_.hidden()) NeonIcon::draw_icon(canvas, "lock", mark, MUTED, 0.3f);
    if (facts_.state != Progress::Running) return;

    ResearchStrokes::ring(canvas, mark.center(), 10 * u, facts_.progress, CYAN, 2 * u);
    NeonEmoji::draw(canvas, "hourglass", mark.grown(-3 * u), 0, false);
    ResearchStrokes::bar(canvas, {12 * u, height() - 5 * u, width() - 24 * u, 2 * u}, facts_.progress);
}

Rect TechCard::outside_place(size_t index) const {
    const float u = scale_.unit();
    return {width() - (MARK_ROOM - 1) * u, (31 + 18 * float(index)) * u, 14 * u, 14 * u};
}

// What is still missing from another branch shows the sign of that one.
void TechCard::draw_outside_needs(Canvas& canvas) {
    for (size_t i = 0; i < outside_.size(); ++i) {
        const Text branch = ResearchLogic::node(outside_.at(int64_t(i))).branch;
        NeonIcon::draw_icon(canvas, TechBranch::icon(branch), outside_place(i), TechBranch::colour(branch), 0.4f);
    }
}

Text TechCard::tooltip_at(Vec2 point) const {
    for (size_t i = 0; i < outside_.size(); ++i)
        if (outside_place(i).grown(3).has(point)) return TechTexts::name(outside_.at(int64_t(i)));
    return {};
}
