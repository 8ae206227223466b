// Measuring without a display: widths, kerning, fallbacks and line ends.
#include "base/files.h"
#include "base/text.h"
#include "base/translate.h"
#include "platform/text/Symbols.h"
#include "platform/text/Typeset.h"

#include <gtest/gtest.h>
#include <set>

namespace {

const Font REGULAR;

std::string joined(const TextLines& lines) {
    std::string out;
    for (const Text& line : lines.lines) out += (out.empty() ? "" : "|") + std::string(line.view());
    return out;
}

}


TEST(Text, widths_follow_the_tables_of_the_font) {
    EXPECT_NEAR(REGULAR.width("HH", 100), 2 * REGULAR.width("H", 100), 0.01);
    EXPECT_LT(REGULAR.width("To", 100), REGULAR.width("T", 100) + REGULAR.width("o", 100) - 5);
    EXPECT_FLOAT_EQ(REGULAR.width("Колония", 22), 2 * REGULAR.width("Колония", 11));
    EXPECT_FLOAT_EQ(Font(FontRole::Regular, 1.5f).width("abc", 12), REGULAR.width("abc", 12) + 4.5f);
    EXPECT_FLOAT_EQ(Font(FontRole::Mono).width("1111", 10), Font(FontRole::Mono).width("0748", 10));
    EXPECT_NEAR(REGULAR.width("艦隊", 20), 40, 0.01);
}

TEST(Text, lines_end_where_a_reader_expects_it) {
    struct Case { const char* text; float width; const char* lines; };
    const Case cases[] = {
        {"one two three", 0, "one two three"},
        {"one\n\ntwo", 0, "one||two"},
        {"aaa bbb  ccc", 45, "aaa|bbb|ccc"},
        {"Kernkraft", 40, "Kern|kraft"},                  // too long alone
        {"艦隊は、進む。", 40, "艦隊|は、|進|む。"},     // no comma or full stop begins a line
        {"「艦」「隊」", 50, "「艦」|「隊」"},
        {"a\u00A0b c", 26, "a\u00A0b|c"},
        {"aa\U000F0000\U000F0001\U000F0002!", 40, "aa\U000F0000|\U000F0001|\U000F0002!"},     // room for pictures
        {"", 50, ""},
    };
    for (const Case& c : cases) EXPECT_EQ(joined(break_text(REGULAR, 16, c.text, c.width)), c.lines) << c.text;
}

TEST(Text, what_is_cut_says_so_and_fits) {
    const char* text = "The colony needs more water before winter comes";
    for (float width : {30.0f, 77.0f, 150.0f}) {
        const Text cut = shorten(REGULAR, 13, text, width);
        EXPECT_LE(REGULAR.width(cut, 13), width + 0.02f);
        EXPECT_TRUE(text::ends(cut, "…"));
        const TextLines two = break_text(REGULAR, 13, text, width, 2);
        EXPECT_EQ(two.lines.size(), 2u);
        EXPECT_LE(two.width, width + 0.02f);
    }
    EXPECT_EQ(shorten(REGULAR, 13, text, REGULAR.width(text, 13)), text);
}

TEST(Text, every_character_of_the_game_has_a_glyph_in_every_role) {
    std::set<char32_t> used;
    auto collect = [&](std::string_view text) { while (!text.empty()) used.insert(text::next(text)); };
    for (Text table : packaged::list("i18n")) collect(*packaged::read("i18n/" + table));
    collect("−×·•…–—‹›«»„“”’′「」『』：←↑→↓▲▼◀▸▾△▽●○◉◎◦◐◑◒◓◆◇◈□■⬡⬢⟁★☆✓✕✖✗☉⊕∞±≈γ©⁰¹²³⁴⁵⁶⁷⁸⁹⁻₂₃₄🔒");
    collect("😀👍🚀❤🤔");                                // from players

    for (int role = 0; role <= int(FontRole::Logo); ++role)
        for (char32_t c : used) {
            std::string character;
            text::put(character, c);
            const auto line = typeset(FontRole(role), character);
            const PlacedGlyph& placed = line->glyphs[0];
            EXPECT_FALSE(placed.face == FaceId::Symbols && placed.glyph == MISSING_SYMBOL) << character << " in role " << role;
        }
}
