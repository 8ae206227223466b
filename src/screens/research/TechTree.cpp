#include "screens/research/TechTree.h"

#include "base/numbers.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "rules/research/ResearchLogic.h"

#include <algorithm>
#include <map>

using namespace palette;

namespace {

constexpr int TIERS = 5, CURVE_STEPS = 20;
constexpr float GAP = 12, BAR_ROOM = 14, LEAST_WIDTH = 200, TWO_IN_A_ROW = 380;
constexpr float THREE_IN_A_ROW = 310;                  // pixels of a phone on its side

struct Curve {
    Vec2 from, out, in, to;

    Vec2 at(float t) const {
        float s = 1 - t;
        return from * (s * s * s) + out * (3 * s * s * t) + in * (3 * s * t * t) + to * (t * t * t);
    }
};

}

TechTree::TechTree() : tiers_(TIERS) { pointer(Pointer::Pass); }

void TechTree::show_branch(const Text& branch) {
    free_children();
    cards_.clear();
    tiers_.assign(TIERS, {});
    for (const ResearchLogic::Tech& tech : ResearchLogic::nodes_of(branch)) {
        auto& card = add<TechCard>(tech).name(tech.id);
        card.pressed.connect(this, [this, id = tech.id] { picked(id); });
        cards_.push_back(&card);
        tiers_[size_t(clamp(tech.tier - 1, int64_t(0), int64_t(TIERS - 1)))].push_back(&card);
    }
    content_changed();
}

void TechTree::scale(const TextScale& scale) {
    scale_ = scale;
    content_changed();
}

void TechTree::refresh(const Text& selected) {
    for (TechCard* card : cards_) card->refresh(card->id() == selected, scale_);
    content_changed();                                 // what they say may need another line
}

TechCard* TechTree::card(const Text& id) const {
    auto found = std::find_if(cards_.begin(), cards_.end(), [&](const TechCard* card) { return card->id() == id; });
    return found == cards_.end() ? nullptr : *found;
}


float TechTree::content_height(float width) { return plan(width).height; }

void TechTree::arrange(Vec2 size) {
    plan_ = plan(size.x);
    for (auto& [card, rect] : plan_.places) place(*card, rect);
    redraw();
}

// Five columns are too narrow for names on a phone, however it is held.
bool TechTree::in_rows() const { return scale_.phone() || UiKit::is_flat_phone(); }

float TechTree::heading_height() const { return 1.6f * scale_.font(12) + 6; }

TechTree::Plan TechTree::plan(float width) const {
    Plan plan;
    if (cards_.empty()) return plan;

    float room = std::max(width - BAR_ROOM, LEAST_WIDTH);
    if (in_rows()) plan_rows(plan, room);
    else plan_columns(plan, room);
    return plan;
}

// Each column is centred on the highest. Cards stand where the middle of what they need is, so that links seldom cross.
void TechTree::plan_columns(Plan& plan, float width) const {
    float wide = (width - (TIERS - 1) * GAP) / TIERS, top = 8, block = 0;
    std::vector<float> heights;
    for (const Tier& tier : tiers_) {
        float height = tier.empty() ? 0 : -GAP;
        for (const TechCard* card : tier) height += card->height_at(wide, scale_) + GAP;
        heights.push_back(height);
        block = std::max(block, height);
    }

    std::map<Text, float> middles;
    auto wish = [&](const TechCard* card) {
        float sum = 0;
        int count = 0;
        for (Text need : card->needs()) {
            auto known = middles.find(need);
            if (known == middles.end()) continue;
            sum += known->second;
            ++count;
        }
        return count > 0 ? sum / float(count) : top + block / 2;
    };
    for (size_t i = 0; i < TIERS; ++i) {
        float x = float(i) * (wide + GAP), y = top + (block - heights[i]) / 2;
        plan.headings.push_back({{x, -heading_height(), wide, heading_height()}, TechTexts::tier(int64_t(i) + 1)});
        Tier ordered = tiers_[i];
        std::stable_sort(ordered.begin(), ordered.end(), [&](auto* a, auto* b) { return wish(a) < wish(b); });
        std::vector<std::pair<Text, float>> placed;
        for (TechCard* card : ordered) {
            float height = card->height_at(wide, scale_);
            plan.places.push_back({card, {x, y, wide, height}});
            placed.push_back({card->id(), y + height / 2});
            y += height + GAP;
        }
        middles.insert(placed.begin(), placed.end());
    }
    plan.height = top + block + 8;
}

void TechTree::plan_rows(Plan& plan, float width) const {
    size_t in_row = UiKit::is_flat_phone() && width >= UiKit::px(THREE_IN_A_ROW) ? 3 : width >= TWO_IN_A_ROW ? 2 : 1;
    float wide = (width - GAP * float(in_row - 1)) / float(in_row), y = 0;
    for (size_t i = 0; i < TIERS; ++i) {
        const Tier& tier = tiers_[i];
        if (tier.empty()) continue;

        if (plan.headings.empty()) y = -heading_height();
        plan.headings.push_back({{0, y, width, heading_height()}, TechTexts::tier(int64_t(i) + 1)});
        y += heading_height() + 6;
        for (size_t first = 0; first < tier.size(); first += in_row) {
            size_t end = std::min(first + in_row, tier.size());
            float height = 0;
            for (size_t k = first; k < end; ++k) height = std::max(height, tier[k]->height_at(wide, scale_));
            for (size_t k = first; k < end; ++k) plan.places.push_back({tier[k], {float(k - first) * (wide + GAP), y, wide, height}});
            y += height + GAP * scale_.unit();
        }
        y += 4;
    }
    plan.height = y + 6;
}


// Under the cards: their glass hides what passes behind them.
void TechTree::draw(Canvas& canvas) {
    for (const TechCard* card : cards_) {
        for (Text need : card->needs())
            if (const TechCard* from = this->card(need)) draw_link(canvas, *from, *card);
    }
    if (!in_rows()) return;
    for (const Heading& heading : plan_.headings) draw_heading(canvas, heading);
}

// That of a row leaves when the next one arrives.
void TechTree::draw_headings_in_view(Canvas& canvas, float scrolled) const {
    const float high = heading_height();
    for (size_t i = 0; i < plan_.headings.size(); ++i) {
        Heading heading = plan_.headings[i];
        heading.rect.y = std::max(heading.rect.y + high - scrolled, 0.0f);
        if (in_rows() && i + 1 < plan_.headings.size()) heading.rect.y = std::min(heading.rect.y, plan_.headings[i + 1].rect.y - scrolled);
        if (std::abs(heading.rect.y) < high) draw_heading(canvas, heading);
    }
}

void TechTree::draw_heading(Canvas& canvas, const Heading& heading) const {
    const Rect& rect = heading.rect;
    float size = scale_.font(12);
    Text title = heading.title;                        // what opens the tier is left out where there is no room
    if (UiKit::FONT_REGULAR.width(title, size) > rect.w - 4) title = text::split(title, " · ").front();
    Vec2 at = {rect.x + 2, rect.bottom() - 7};
    canvas.line({rect.x, rect.bottom()}, rect.end(), NEON_BLUE.with_alpha(0.28f), 1);
    canvas.text_outline(UiKit::FONT_REGULAR, at, title, size, 2, GRAPHITE.with_alpha(0.42f), Align::Begin, rect.w - 4);
    canvas.text(UiKit::FONT_REGULAR, at, title, size, MUTED.with_alpha(0.95f), Align::Begin, rect.w - 4);
}

void TechTree::draw_link(Canvas& canvas, const TechCard& from, const TechCard& to) const {
    bool begun = ResearchLogic::is_done(from.id()), whole = begun && ResearchLogic::is_done(to.id());
    Colour colour = whole ? CYAN.with_alpha(0.85f) : NEON_BLUE.with_alpha(begun ? 0.8f : 0.3f);
    float width = (whole ? 1.6f : begun ? 1.4f : 1.2f) * scale_.unit();

    Rect a = from.rect(), b = to.rect();
    bool down = in_rows() ? a.y != b.y : a.x == b.x;    // within a tier, from card to card
    if (down ? b.y < a.y : b.x < a.x) std::swap(a, b);
    Vec2 start = down ? Vec2{a.center().x, a.bottom()} : Vec2{a.right(), a.center().y};
    Vec2 end = down ? Vec2{b.center().x, b.y} : Vec2{b.x, b.center().y};
    Vec2 bend = down ? Vec2{0, std::max((end.y - start.y) / 2, 14.0f)} : Vec2{std::max((end.x - start.x) / 2, 10.0f), 0};
    Curve curve = {start, start + bend, end - bend, end};

    Vec2 points[CURVE_STEPS + 1];
    for (int i = 0; i <= CURVE_STEPS; ++i) points[i] = curve.at(float(i) / CURVE_STEPS);
    if (begun) canvas.glow_line(points, colour.faded(0.5f), {{width * 2, width * 5}, {0.3f, 0.14f}});
    canvas.polyline(points, colour, width);
    canvas.disc(end, 2 * scale_.unit(), colour);
}
