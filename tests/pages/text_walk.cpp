#include "tests/pages/text_walk.h"

#include "base/files.h"
#include "base/text.h"
#include "platform/canvas/Compositor.h"
#include "platform/canvas/Recording.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Button.h"
#include "platform/widgets/Label.h"

#include <algorithm>
#include <optional>
#include <regex>

namespace {

constexpr float HIGH = 0.7f;                           // of a letter above its line, in its size
constexpr float SOLID = 0.55f, FAINT = 0.12f;          // opacity: hides what lies below; can hardly be seen
constexpr float TOUCH = 2;                             // units that letters may reach into each other
constexpr std::string_view DOTS = "…";

struct Written {
    Text text;
    Rect rect;
    float size;                                        // in units of the window
    bool hidden = false;
};

Text text_of(const TypesetLine& line) {
    std::string letters;
    for (const PlacedGlyph& glyph : line.glyphs) text::put(letters, glyph.character);
    return text::trim(letters);
}

// What a shape hides behind it; nothing for lines and thin air.
std::optional<Rect> covered_by(const Recording& recording, const Recording::Step& step, float opacity) {
    if (auto* box = std::get_if<Recording::Box>(&step.shape)) {
        if (recording.styles[box->style].fill.a * step.colour.a * opacity < SOLID) return {};
        return box->rect;
    }
    if (step.colour.a * opacity < SOLID) return {};
    if (auto* fill = std::get_if<Recording::Fill>(&step.shape)) return fill->rect;
    if (auto* image = std::get_if<Recording::Image>(&step.shape)) return image->adds ? std::optional<Rect>() : image->rect;
    auto* mesh = std::get_if<Recording::Mesh>(&step.shape);
    if (!mesh || mesh->points.count == 0) return {};
    const Vec2* points = recording.points.data() + mesh->points.first;
    Vec2 least = points[0], most = points[0];
    for (uint32_t i = 0; i < mesh->points.count; ++i) {
        least = {std::min(least.x, points[i].x), std::min(least.y, points[i].y)};
        most = {std::max(most.x, points[i].x), std::max(most.y, points[i].y)};
    }
    return Rect{least, most - least};
}

class Reader {
public:
    void read(const Recording& recording, const Transform& at, float opacity, const Rect& clip) {
        for (const Recording::Step& step : recording.steps) {
            const Transform here = at * step.frame;
            if (auto* use = std::get_if<Recording::Use>(&step.shape)) read(*use->recording, here, opacity * step.colour.a, clip);
            else if (auto* writing = std::get_if<Recording::Writing>(&step.shape)) write(*writing, here, opacity * step.colour.a, clip);
            else if (auto area = covered_by(recording, step, opacity)) hide(here.bounds(*area).clipped(clip));
        }
    }

    std::vector<Text> texts() const {
        std::vector<Text> all;
        for (const Written& one : written_)
            if (!one.hidden) all.push_back(one.text);
        return all;
    }

    std::vector<Text> findings() const {
        std::vector<Text> found;
        for (size_t i = 0; i < written_.size(); ++i) {
            const Written& one = written_[i];
            if (one.hidden) continue;
            if (is_cut(one.text)) found.push_back("cut: " + one.text);
            if (is_key(one.text)) found.push_back("no text: " + one.text);
            for (size_t j = i + 1; j < written_.size(); ++j) {
                const Rect both = one.rect.clipped(written_[j].rect);
                if (!written_[j].hidden && both.w > TOUCH && both.h > TOUCH && one.text != written_[j].text)
                    found.push_back("over each other: " + one.text + " | " + written_[j].text);
            }
        }
        return found;
    }

    std::vector<Text> smaller_than(float size, float scale) const {
        std::vector<Text> found;
        for (const Written& one : written_)
            if (!one.hidden && one.size < size) found.push_back(fmt("%.1f pixels high: ", one.size * scale) + one.text);
        return found;
    }

private:
    void write(const Recording::Writing& writing, const Transform& at, float opacity, const Rect& clip) {
        if (writing.look != Recording::Look::Letters || opacity < FAINT) return;
        const Rect letters = {0, -HIGH * writing.size, writing.line->width * writing.size, HIGH * writing.size};
        const Rect whole = at.bounds(letters), seen = whole.clipped(clip);
        const Text text = text_of(*writing.line);
        if (text.empty() || seen.w <= TOUCH || seen.h < 0.5f * whole.h) return;
        written_.push_back({text, seen, whole.h / HIGH});
    }

    void hide(const Rect& area) {
        for (Written& below : written_) {
            const Vec2 middle = below.rect.center();
            if (area.has(middle) && area.h >= below.rect.h) below.hidden = true;
            else if (area.y <= below.rect.y && area.bottom() >= below.rect.bottom()) cover_end(below.rect, area);
        }
    }

    // Notices may lie over the end of a line.
    static void cover_end(Rect& line, const Rect& area) {
        const float right = line.right();
        if (area.x > line.x && area.right() >= right) line.w = std::min(right, area.x) - line.x;
        if (area.x <= line.x && area.right() < right)
            line = {std::max(line.x, area.right()), line.y, right - std::max(line.x, area.right()), line.h};
    }

    // "ui.hub.title" is shown where its text is missing.
    static bool is_key(const Text& text) {
        static const std::regex key("[a-z][a-z0-9_]*([.][a-z0-9_]+)+");
        return std::regex_match(text.c_str(), key);
    }

    // Some sentences of the game end in dots by themselves.
    static bool is_cut(const Text& text) {
        if (!text::ends(text, DOTS)) return false;
        static const std::string all = [] {
            std::string texts;
            for (const Text& table : packaged::list("i18n")) texts += packaged::read("i18n/" + table).value();
            return texts;
        }();
        const std::string tail(text.view().substr(text.view().size() > 18 ? text.view().size() - 18 : 0));
        return all.find(tail) == std::string::npos;
    }

    std::vector<Written> written_;
};

Reader read(Stage& stage) {
    const Rect window({}, stage.size());
    Reader reader;
    for (const Drawn& drawn : stage.drawn())
        if (drawn.recording)
            reader.read(*drawn.recording, drawn.transform, drawn.tint.a, drawn.clip.empty() ? window : drawn.clip.clipped(window));
    return reader;
}

Text words_of(const Node& node) {
    if (auto* label = dynamic_cast<const Label*>(&node)) return label->text();
    return node.accessible_name().empty() ? dynamic_cast<const Button&>(node).text() : node.accessible_name();
}

// Most of it; what is higher than its page is read in parts.
bool in_sight(const Node& node) {
    constexpr float WIDE = 0.6f, HIGH = 0.5f;
    const Rect whole = node.window_rect(), seen = node.rect_on_screen();
    float page = stage().size().y;
    for (const Node* up = node.parent(); up; up = up->parent())
        if (dynamic_cast<const Scroll*>(up)) page = std::min(page, up->height());
    return seen.w >= WIDE * whole.w && seen.h >= HIGH * std::min(whole.h, page);
}

}


std::vector<Text> texts_in_sight(Stage& stage) { return read(stage).texts(); }

std::vector<Text> unreadable_texts(Stage& stage) { return read(stage).findings(); }

std::vector<Text> too_small_for_phones(Stage& stage) {
    constexpr float LETTERS = 11, THUMB = 40;
    const float pixel = 1 / stage.scale();             // sizes are whole units, which are a little less
    std::vector<Text> found = read(stage).smaller_than(LETTERS * pixel - 1.1f, stage.scale());
    for (Button* button : stage.all<Button>()) {
        const Rect whole = button->window_rect(), seen = button->rect_on_screen();
        const Node* under = stage.node_at(whole.center());
        if (!button->enabled() || seen.size() != whole.size() || !under || !button->contains(*under)) continue;
        const Text name = button->accessible_name().empty() ? button->text() : button->accessible_name();
        if (name.empty() || std::min(whole.w, whole.h) > THUMB * pixel - 1.1f) continue;   // without a name: a text that opens further
        found.push_back(fmt("%.0f×%.0f pixels to press: ", whole.w * stage.scale(), whole.h * stage.scale()) + name);
    }
    return found;
}

std::vector<Text> unreadable_texts_to_the_end(Stage& stage) {
    constexpr int FURTHEST = 12;                       // pages of a long list
    constexpr float STEP = 0.8f;
    std::vector<Text> all = unreadable_texts(stage);
    auto add = [&] {
        for (const Text& finding : unreadable_texts(stage))
            if (std::count(all.begin(), all.end(), finding) == 0) all.push_back(finding);
    };
    std::vector<Handle<Scroll>> scrolls;
    for (Scroll* scroll : stage.all<Scroll>())
        if (scroll->visible_in_tree()) scrolls.push_back(scroll);
    for (const Handle<Scroll>& scroll : scrolls) {
        const Vec2 before = scroll ? scroll->value() : Vec2();
        for (int page = 1; scroll && page < FURTHEST && scroll->value().y < scroll->furthest().y - 1; ++page) {
            scroll->value_y(scroll->value().y + STEP * scroll->page().y);
            for (int frame = 0; frame < 2; ++frame) stage.frame(1.0 / 60);
            add();
        }
        if (scroll) scroll->value(before);
    }
    return all;
}

std::vector<Text> out_of_reach(Stage& stage) {
    std::vector<Node*> hidden;
    auto look = [&](Node* node) {
        if (node->visible_in_tree() && node->width() > 1 && !words_of(*node).empty() && !in_sight(*node)) hidden.push_back(node);
    };
    for (Button* button : stage.all<Button>()) look(button);
    for (Label* label : stage.all<Label>()) look(label);
    std::vector<Text> found;
    for (Node* node : hidden) {
        for (Node* up = node->parent(); up; up = up->parent())
            if (auto* scroll = dynamic_cast<Scroll*>(up)) scroll->reveal(*node);
        if (node->in_tree() && !in_sight(*node)) found.push_back("out of reach: " + words_of(*node));  // long lists keep what is near
    }
    return found;
}
