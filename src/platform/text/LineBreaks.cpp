// Where lines may end, and texts cut to a width.
#include "base/text.h"
#include "platform/text/Typeset.h"

namespace {

constexpr float TOLERANCE = 0.01f;                     // a text fits into the width that was measured for it
constexpr const char* ELLIPSIS = "…";

bool is_one_of(char32_t c, std::u32string_view set) { return set.find(c) != set.npos; }

bool is_han_or_kana(char32_t c) {
    return (c >= 0x2E80 && c <= 0x9FFF) || (c >= 0xF900 && c <= 0xFAFF) || (c >= 0xFF00 && c <= 0xFFEF) ||
           (c >= 0x20000 && c <= 0x3FFFF);
}

bool stands_alone(char32_t c) { return is_han_or_kana(c) || is_picture(c); }

bool may_not_begin(char32_t c) {
    return is_one_of(c, U"、。，！？：；）」』】》〉〕…ー・々〜％" U"ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ" U",.!?:;)]}%”’»›");
}

bool may_not_end(char32_t c) { return is_one_of(c, U"（「『【《〈〔([{“‘«‹"); }

bool is_blank(char32_t c) { return c == ' ' || c == '\t'; }

class Breaker {
public:
    Breaker(const Font& font, float size, std::string_view text)
        : font_(font), size_(size), text_(text), line_(typeset(font.role, text)), glyphs_(line_->glyphs) {}

    size_t count() const { return glyphs_.size(); }

    float width(size_t from, size_t to) const {
        if (from >= to) return 0;
        return (line_->end_of(to - 1) - glyphs_[from].x) * size_ + font_.spacing * float(to - from);
    }

    std::string_view part(size_t from, size_t to) const {
        const size_t begin = from < count() ? glyphs_[from].offset : text_.size();
        const size_t end = to < count() ? glyphs_[to].offset : text_.size();
        return text_.substr(begin, end - begin);
    }

    size_t without_blanks(size_t from, size_t to) const {
        while (to > from && is_blank(glyphs_[to - 1].character)) --to;
        return to;
    }

    // The glyph that begins the next line when this one begins at `from`.
    size_t next_line(size_t from, float room) const {
        size_t chance = from;
        for (size_t i = from; i < count(); ++i) {
            if (i > from && may_break_before(i)) chance = i;
            const bool fits = is_blank(glyphs_[i].character) || width(from, i + 1) <= room + TOLERANCE;
            if (!fits) return chance > from ? chance : std::max(i, from + 1);
        }
        return count();
    }

    size_t longest(size_t from, float room) const {
        size_t to = from;
        while (to < count() && width(from, to + 1) <= room + TOLERANCE) ++to;
        return to;
    }

private:
    bool may_break_before(size_t i) const {
        const char32_t left = glyphs_[i - 1].character, right = glyphs_[i].character;
        if (is_blank(right)) return false;
        if (is_blank(left)) return true;
        const bool apart = stands_alone(left) || stands_alone(right);
        if (!apart && left != '-') return false;       // nearly always, and cheaper than the lists that follow
        if (may_not_begin(right) || may_not_end(left)) return false;
        if (apart) return left != 0xA0 && right != 0xA0;
        return i > 1 && text::is_letter(glyphs_[i - 2].character) && text::is_letter(right);
    }

    const Font& font_;
    float size_;
    std::string_view text_;
    std::shared_ptr<const TypesetLine> line_;
    const std::vector<PlacedGlyph>& glyphs_;
};

void add_line(TextLines& out, const Font& font, float size, const Text& line) {
    out.width = std::max(out.width, font.width(line, size));
    out.lines.push_back(line);
}

// The rest of a text that has to end in this line.
Text cut_rest(const Font& font, float size, std::string_view rest, float width, bool ellipsis) {
    const std::string_view line = rest.substr(0, rest.find('\n'));
    if (!ellipsis) {
        const Breaker breaker(font, size, line);
        return breaker.part(0, breaker.without_blanks(0, width > 0 ? breaker.next_line(0, width) : breaker.count()));
    }
    const Text marked = line.size() < rest.size() ? Text(line) + ELLIPSIS : Text(line);
    return width > 0 ? shorten(font, size, marked, width) : marked;
}

}


TextLines break_text(const Font& font, float size, std::string_view text, float width, int at_most, bool ellipsis) {
    TextLines out;
    size_t paragraph = 0;
    while (paragraph <= text.size()) {
        const size_t end = std::min(text.find('\n', paragraph), text.size());
        const std::string_view line = text.substr(paragraph, end - paragraph);
        const Breaker breaker(font, size, line);
        size_t from = 0;
        do {
            const size_t next = width > 0 ? breaker.next_line(from, width) : breaker.count();
            const bool more = next < breaker.count() || end < text.size();
            if (more && at_most > 0 && int(out.lines.size()) + 1 == at_most) {
                const size_t begun = paragraph + size_t(breaker.part(from, from).data() - line.data());
                add_line(out, font, size, cut_rest(font, size, text.substr(begun), width, ellipsis));
                out.height = font.line_height(size) * float(out.lines.size());
                return out;
            }
            add_line(out, font, size, breaker.part(from, breaker.without_blanks(from, next)));
            from = next;
        } while (from < breaker.count());
        paragraph = end + 1;
    }
    out.height = font.line_height(size) * float(out.lines.size());
    return out;
}

Text shorten(const Font& font, float size, std::string_view text, float width) {
    if (font.width(text, size) <= width + TOLERANCE) return text;

    const Breaker breaker(font, size, text);
    size_t kept = breaker.longest(0, width - font.width(ELLIPSIS, size));
    while (true) {
        kept = breaker.without_blanks(0, kept);
        const Text cut = Text(breaker.part(0, kept)) + ELLIPSIS;
        if (kept == 0 || font.width(cut, size) <= width + TOLERANCE) return cut;
        --kept;
    }
}

float text_height(const Font& font, float size, std::string_view text, float width) {
    return break_text(font, size, text, width).height;
}
