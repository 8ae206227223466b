#include "base/text.h"
#include "base/translate.h"

#include <gtest/gtest.h>

TEST(Format, FillsTemplates) {
    const Record named{{"name", "{t} %d"}, {"t", 2.5}, {"n", 3.0}};
    struct Case {
        const char* pattern;
        List values;
        const char* expected;
    };
    const Case cases[] = {
        {"%s %d %+d %02d %03d", List::of("a", 3.9, 5, 7, -7), "a 3 +5 07 -07"},
        {"%.1f %.2f %.0e %.1e %%", List::of(0.25, 2, 12345, 0.00012), "0.2 2.00 1e+04 1.2e-04 %"},
        {"{name}: {n} of {t}, %d %%", List::of(4), "{t} %d: 3 of 2.5, 4 %"},
        {"%s", List::of("%s %n {name}"), "%s %n {name}"},
        {"Back in %s. Or {name}.", List::of("5 d."), "Back in 5 d. Or {t} %d."},
        {"100 % done, %d", List::of(1), "100 % done, 1"},
        {"%d and %d", List::of(1), "1 and "},
        {"no placeholder", List::of(1, 2), "no placeholder"},
        {"%d %.1f", List::of("many", "few"), "many few"},
        {"%s %s %s", List::of(0.1, 3.0, true), "0.1 3 true"},
        {"%d %n %x %", List(), "%d %n %x %"},
        {"{unknown} {", List(), "{unknown} {"},
        {"%d", List::of(1e300), "9223372036854775807"},
    };
    for (const Case& c : cases) EXPECT_EQ(format(c.pattern, c.values, named), c.expected) << c.pattern;
}


TEST(Texts, CountCodePoints) {
    EXPECT_EQ(text::length("Жук🚀"), 4u);
    EXPECT_EQ(text::cut("Жук🚀 летит", 1, 3), "ук🚀");
    EXPECT_EQ(text::cut("Жук🚀", -2), "к🚀");
    EXPECT_EQ(text::cut("ab", 5, 2), "");
    EXPECT_EQ(text::find("Жук и жук", "и"), 4);
    EXPECT_EQ(text::find("Жук и жук", "ук", 2), 7);
    EXPECT_EQ(text::length("a\xFF\xD0"), 3u);
    EXPECT_EQ(text::split("a,,б", ",").size(), 3u);
    EXPECT_EQ(text::split("a,,б", ",", false).size(), 2u);
    EXPECT_EQ(text::split("юг", "").at(1), "г");
    EXPECT_EQ(text::replace("a-b-c", "-", "→"), "a→b→c");
    EXPECT_EQ(text::trim(" \t\u3000да\u00a0\n"), "да");
    EXPECT_EQ(text::trim("«да»", "«»"), "да");
}


TEST(Texts, CaseFollowsTheLanguage) {
    EXPECT_EQ(text::upper("Straße, ёж, été"), "STRASSE, ЁЖ, ÉTÉ");
    EXPECT_EQ(text::upper("istanbul ılık"), "ISTANBUL ILIK");
    EXPECT_EQ(text::upper("istanbul ılık", "tr"), "İSTANBUL ILIK");
    EXPECT_EQ(text::lower("IŞIK İZ", "tr"), "ışık iz");
    EXPECT_EQ(text::lower("ЁЖ İ"), "ёж i");
    EXPECT_EQ(text::first_upper("éclair de feu"), "Éclair de feu");
    EXPECT_EQ(text::id_to_words("magnetic_alloy"), "Magnetic Alloy");
}


TEST(Texts, CleanedTextsCannotTurnTheLineAround) {
    EXPECT_EQ(text::clean("a\nb\u202Ec\u200Bd\x7F\xFF é"), "abcd é");
    EXPECT_EQ(text::clean("Жук🚀!", 4), "Жук🚀");
}


TEST(Texts, Numbers) {
    const std::pair<double, const char*> cases[] = {
        {3, "3"}, {-0.0, "0"}, {0.1, "0.1"}, {1e15, "1000000000000000.0"}, {1e21, "1e21"}, {-2.5e-7, "-2.5e-7"},
    };
    for (auto& [number, expected] : cases) {
        EXPECT_EQ(text::number(number), expected);
        EXPECT_EQ(text::number(number), canonical(number));
    }
    EXPECT_EQ(text::fixed(-0.04, 1), "0.0");
    EXPECT_EQ(text::trimmed(2.50, 2), "2.5");
    EXPECT_EQ(text::trimmed(100, 0), "100");
    const Text before = translations::locale();
    translations::set_locale("de");
    EXPECT_EQ(fmt("%.2f", 2.5) + " " + text::trimmed(2.50, 2) + " " + text::number(2.5), "2,50 2,5 2.5") << "players and programs";
    translations::set_locale(before);

    int64_t whole = 5;
    for (const char* text : {"", " 1", "1 ", "0x1", "1.0", "--1", "9223372036854775808"})
        EXPECT_FALSE(text::read_whole(text, whole)) << text;
    EXPECT_EQ(whole, 5);
    EXPECT_TRUE(text::read_whole("-12", whole));
    EXPECT_EQ(whole, -12);
}


TEST(Texts, Base64) {
    for (const std::string bytes : {"", "f", "fo", "foo", "\xFF\x00z"}) EXPECT_EQ(text::from_base64(text::base64(bytes).view()), bytes);
    EXPECT_EQ(text::base64("fo"), "Zm8=");
}
