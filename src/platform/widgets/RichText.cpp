#include "platform/widgets/RichText.h"

#include "base/text.h"

namespace {

// The name and value of the mark at the head of the text: "[color=#ff0000]" gives "color" and "#ff0000".
struct Mark {
    std::string_view name, value;
    size_t length = 0;
};

Mark mark_at(std::string_view text) {
    size_t end = text.find(']');
    if (text.empty() || text[0] != '[' || end == text.npos) return {};

    std::string_view inside = text.substr(1, end - 1);
    size_t equals = inside.find('=');
    if (equals == inside.npos) return {inside, {}, end + 1};
    return {inside.substr(0, equals), inside.substr(equals + 1), end + 1};
}

}

RichText::RichText(const Text& text) : text_(text) {
    pointer(Pointer::Ignore);
    read();
}

// An opening bracket becomes a mark of its own that stands for itself.
Text RichText::escape(std::string_view text) { return text::replace(text, "[", "[lb]"); }

RichText& RichText::text(const Text& text) {
    if (text == text_) return *this;

    text_ = text;
    read();
    content_changed();
    redraw();
    return *this;
}

void RichText::read() {
    plain_.clear();
    pieces_.clear();
    any_bold_ = false;

    Piece now{0, 0, false, style_.colour, {}};
    std::vector<Colour> colours;
    auto close = [&] {
        now.to = plain_.size();
        if (now.to > now.from) pieces_.push_back(now);
        now.from = now.to;
    };

    std::string_view rest = text_.view();
    while (!rest.empty()) {
        Mark mark = mark_at(rest);
        bool known = true;
        if (mark.name == "b" || mark.name == "/b") {
            close();
            now.bold = mark.name == "b";
            any_bold_ = any_bold_ || now.bold;
        } else if (mark.name == "color" && Colour::valid(mark.value)) {
            close();
            colours.push_back(now.colour);
            now.colour = Colour::from(mark.value);
        } else if (mark.name == "/color" && !colours.empty()) {
            close();
            now.colour = colours.back();
            colours.pop_back();
        } else if (mark.name == "url" || mark.name == "/url") {
            close();
            now.link = mark.value;
            pointer(Pointer::Pass);
        } else if (mark.name == "lb") {
            plain_ += '[';
        } else {
            known = false;
        }
        size_t taken = known ? mark.length : 1;
        if (!known) plain_ += rest[0];
        rest.remove_prefix(taken);
    }
    close();
}

Font RichText::font_of(const Piece& piece) const {
    Font font = style_.font;
    if (piece.bold && font.role == FontRole::Regular) font.role = FontRole::Bold;
    return font;
}

// Lines are broken as if all of it were as wide as its widest letters.
Font RichText::broken_font() const { return font_of({0, 0, any_bold_, {}, {}}); }

std::vector<RichText::Run> RichText::runs(float width) const {
    std::vector<Run> found;
    TextLines broken = break_text(broken_font(), style_.size, plain_, width);
    float pitch = style_.font.line_height(style_.size), top = 0;
    size_t at = 0;
    for (const Text& line : broken.lines) {
        at = std::min(plain_.find(line.view(), at), plain_.size());
        size_t end = at + line.view().size(), first = found.size();
        float x = 0;
        for (const Piece& piece : pieces_) {
            size_t from = std::max(piece.from, at), to = std::min(piece.to, end);
            if (from >= to) continue;
            Text part = std::string_view(plain_).substr(from, to - from);
            float wide = font_of(piece).width(part, style_.size);
            found.push_back({{x, top, wide, pitch}, top + style_.font.ascent(style_.size), part, &piece});
            x += wide;
        }
        float indent = align_ == Align::Begin ? 0 : (width - x) / (align_ == Align::End ? 1.0f : 2.0f);
        for (size_t i = first; i < found.size(); ++i) found[i].rect.x += indent;
        at = end;
        top += pitch;
    }
    return found;
}

float RichText::content_width() { return 0; }

float RichText::content_height(float width) {
    return std::ceil(text_height(broken_font(), style_.size, plain_, std::max(width, 1.0f)));
}

void RichText::draw(Canvas& canvas) {
    for (const Run& run : runs(width())) {
        canvas.text(font_of(*run.piece), {run.rect.x, run.baseline}, run.text, style_.size, run.piece->colour);
        if (run.piece->link.empty()) continue;
        float under = run.baseline + 2;
        canvas.line({run.rect.x, under}, {run.rect.right(), under}, run.piece->colour.faded(0.6f));
    }
}

const RichText::Run* RichText::link_at(const std::vector<Run>& runs, Vec2 point) const {
    for (const Run& run : runs)
        if (!run.piece->link.empty() && run.rect.has(point)) return &run;
    return nullptr;
}

bool RichText::input(const Event& event) {
    const bool moves = event.kind == Event::Move && !event.held;
    if (!moves && !event.release(Mouse::Left) && !event.press(Mouse::Left)) return false;

    auto shown = runs(width());
    const Run* run = link_at(shown, event.at);
    if (moves) cursor(run ? Cursor::Hand : Cursor::Arrow);
    if (!run || moves) return false;
    if (event.release(Mouse::Left) && !event.cancelled) link_pressed(run->piece->link);
    return true;
}
