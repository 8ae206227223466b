#include "screens/research/SlotCard.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/Surfaces.h"
#include "kit/Type.h"
#include "kit/widgets/NeonEmoji.h"
#include "rules/research/ResearchLogic.h"
#include "screens/research/ResearchStrokes.h"
#include "screens/research/TechFacts.h"

using namespace palette;

namespace {

constexpr float LETTERS = 13, HIGH = 76, LEAST_WIDE = 150, SIDE = 12;
constexpr int DASHES = 12;

}

SlotCard::SlotCard() { pointer(Pointer::Pass); }

void SlotCard::build() { RovidezeGlass::behind_paint(*this, 6); }

void SlotCard::show_task(const Clock::Task& task, const TextScale& scale) {
    scale_ = scale;
    tech_ = task.empty() ? Text() : ResearchLogic::task_tech(task);
    Text branch = ResearchLogic::node(tech_).branch;
    title_ = task.empty() ? tr("ui.research.slot_empty") : TechTexts::name(tech_);
    about_ = task.empty() ? tr("ui.research.slot_free") : branch.empty() ? Text() : TechBranch::name(branch);
    left_ = task.empty() ? Text() : Clock::format_duration(Clock::task_remaining(task));
    progress_ = task.empty() ? 0 : Clock::task_progress(task);
    icon_ = TechBranch::icon(branch);
    min_size(LEAST_WIDE, std::max(scale.height(HIGH, 44), 4.4f * scale.font(LETTERS)));
    accessible(title_, left_.empty() ? about_ : about_ + " · " + left_);
    redraw();
}

void SlotCard::draw(Canvas& canvas) {
    bool busy = !tech_.empty(), lit = hovered();
    ResearchStrokes::Plate plate;
    if (busy) plate.fill = plate.fill.over(NEON_BLUE.with_alpha(0.11f));
    if (lit) plate.fill = plate.fill.lightened(0.05f);
    plate.edge = busy ? CYAN.with_alpha(0.8f) : lit ? NEON_BLUE.with_alpha(0.7f) : LINE;
    plate.width = busy ? 1.4f : 1.2f;
    plate.glow = busy ? 0.55f : 0;
    ResearchStrokes::plate(canvas, area(), plate);

    float u = scale_.unit(), letters = scale_.font(LETTERS), small = std::max(letters - 1, 10.0f), middle = height() / 2;
    float radius = std::min({middle - 10, 22 * u, 0.115f * width()});
    Vec2 ring = {SIDE + radius + 2, middle};
    draw_ring(canvas, ring, radius);

    float left = ring.x + radius + SIDE, room = width() - SIDE - left, second = middle + 1.25f * letters;
    const Colour ink = busy ? WHITE : WHITE.with_alpha(0.92f);
    float title = letters;                             // no word is broken
    for (const Text& word : text::split(title_, " ")) title = HubKit::fit_size(UiKit::FONT_BOLD, word, title, room);
    const std::vector<Text> lines = break_text(UiKit::FONT_BOLD, title, title_, room, 2).lines;
    if (lines.size() > 1) second += 0.35f * letters;
    for (size_t i = 0; i < lines.size(); ++i)
        canvas.text(UiKit::FONT_BOLD, {left, second - (float(lines.size() - i) + 0.15f) * 1.15f * letters}, lines[i], title, ink,
                    Align::Begin, room);
    float time = left_.empty() ? 0 : UiKit::FONT_MONO.width(left_, letters) + 8;
    if (time > 0) canvas.text(UiKit::FONT_MONO, {left, second}, left_, letters, CYAN, Align::End, room);
    if (UiKit::FONT_REGULAR.width(about_, small) <= room - time) canvas.text(UiKit::FONT_REGULAR, {left, second}, about_, small, MUTED);
}

void SlotCard::draw_ring(Canvas& canvas, Vec2 center, float radius) {
    if (!tech_.empty()) {
        float side = 1.16f * radius;
        ResearchStrokes::ring(canvas, center, radius, progress_, CYAN, 3 * scale_.unit());
        NeonEmoji::draw(canvas, icon_, {center - Vec2{side, side} / 2, {side, side}}, 0, false);
        return;
    }
    float width = 2 * scale_.unit(), arm = 0.42f * radius, part = float(TAU) / DASHES;
    for (int i = 0; i < DASHES; ++i) {
        canvas.arc(center, radius, part * float(i), part * (float(i) + 0.55f), NEON_BLUE.with_alpha(0.7f), width);
    }
    canvas.line(center - Vec2{arm, 0}, center + Vec2{arm, 0}, CYAN, width);
    canvas.line(center - Vec2{0, arm}, center + Vec2{0, arm}, CYAN, width);
}
