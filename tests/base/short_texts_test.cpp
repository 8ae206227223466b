#include "base/short_texts.h"
#include "base/translate.h"

#include <gtest/gtest.h>

TEST(ShortTexts, Amounts) {
    const std::pair<double, const char*> cases[] = {
        {0, "0"},          {2.5, "3"},           {-2.5, "-3"},         {9999.4, "9999"},    {9999.5, "10000"},
        {10000, "10.0k"},  {-12345, "-12.3k"},   {999999, "1000.0k"},  {1234567, "1.2M"},   {-0.2, "0"},
    };
    for (auto& [amount, text] : cases) EXPECT_EQ(fmt_num(amount), text);
}


TEST(ShortTexts, Times) {
    const std::pair<double, const char*> cases[] = {
        {-5, "0:00"}, {59.01, "1:00"}, {125, "2:05"}, {3599.5, "1:00:00"}, {360000, "100:00:00"},
    };
    for (auto& [seconds, text] : cases) EXPECT_EQ(fmt_time(seconds), text);
}


TEST(ShortTexts, SharesAndSpeechAreWrittenAsInTheLanguage) {
    struct Case {
        const char *locale, *gain, *speech;
    };
    const Case cases[] = {
        {"en", "+2.5%", "“She said ‘no’.”"},
        {"fr", "+2,5\u00a0%", "«\u00a0She said “no”.\u00a0»"},
        {"tr", "+%2,5", "“She said ‘no’.”"},
        {"ja", "+2.5%", "「She said 『no』.」"},
    };
    for (const Case& c : cases) {
        translations::set_locale(c.locale);
        EXPECT_EQ(fmt_percent("+" + text::fixed(2.5, 1)), c.gain);
        EXPECT_EQ(quoted("She said " + quoted("no") + "."), c.speech);
    }
    translations::set_locale("en");
}
