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
constexpr float LINE_HEIGHT = 1.2f;                    // times the letters
constexpr int DASHES = 12;

float small_size(float letters) { return std::max(letters - 1, 10.0f); }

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
    min_width(LEAST_WIDE);
    content_changed();
    accessible(title_, left_.empty() ? about_ : about_ + " · " + left_);
    redraw();
}

float SlotCard::least_high() const { return std::max(scale_.height(HIGH, 44), 4.4f * scale_.font(LETTERS)); }

float SlotCard::content_height(float width) {
    const Words words = this->words(width);
    return least_high() + LINE_HEIGHT * scale_.font(LETTERS) * std::max(words.more() + float(words.title.size()) - 2, 0.0f);
}

float SlotCard::ring_radius(float width) const { return std::min({least_high() / 2 - 10, 22 * scale_.unit(), 0.115f * width}); }

float SlotCard::words_left(float width) const { return 2 * (SIDE + ring_radius(width)) + 2; }

// No word is broken.
SlotCard::Words SlotCard::words(float width) const {
    const float letters = scale_.font(LETTERS), room = width - SIDE - words_left(width);
    Words words = {letters};
    for (const Text& word : text::split(title_, " ")) words.size = HubKit::fit_size(UiKit::FONT_BOLD, word, words.size, room);
    words.title = break_text(UiKit::FONT_BOLD, words.size, title_, room, 2).lines;
    words.about = break_text(UiKit::FONT_REGULAR, small_size(letters), about_, room, 2).lines;
    const float time = left_.empty() ? 0 : UiKit::FONT_MONO.width(left_, letters) + 8;
    words.apart = time > 0 && UiKit::FONT_REGULAR.width(words.about.back(), small_size(letters)) > room - time;
    return words;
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

    const float letters = scale_.font(LETTERS), middle = height() / 2, radius = ring_radius(width());
    draw_ring(canvas, {SIDE + radius + 2, middle}, radius);

    const Words words = this->words(width());
    const float left = words_left(width()), room = width() - SIDE - left;
    const float last = middle + (1.25f + 0.35f * float(words.title.size() - 1) + 0.6f * words.more()) * letters;
    const float second = last - LINE_HEIGHT * letters * words.more();
    const Colour ink = busy ? WHITE : WHITE.with_alpha(0.92f);
    for (size_t i = 0; i < words.title.size(); ++i) {
        const float above = (float(words.title.size() - i) + 0.15f) * 1.15f * letters;
        canvas.text(UiKit::FONT_BOLD, {left, second - above}, words.title[i], words.size, ink, Align::Begin, room);
    }
    for (size_t i = 0; i < words.about.size(); ++i)
        canvas.text(UiKit::FONT_REGULAR, {left, second + LINE_HEIGHT * letters * float(i)}, words.about[i], small_size(letters), MUTED);
    canvas.text(UiKit::FONT_MONO, {left, last}, left_, letters, CYAN, Align::End, room);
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
