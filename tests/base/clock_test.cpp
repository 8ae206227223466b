#include "base/clock.h"
#include "base/text.h"

#include <gtest/gtest.h>

TEST(Calendar, KnowsDates) {
    const std::pair<double, const char*> cases[] = {
        {0, "1970-01-01 4"},          {951782399, "2000-02-28 1"},    {951782400, "2000-02-29 2"},
        {-1, "1969-12-31 3"},         {4107542400, "2100-03-01 1"},   {-62135596800, "0001-01-01 1"},
        {253402300799, "9999-12-31 5"}, {1e300, "9999-12-31 5"},
    };
    for (auto& [seconds, expected] : cases) EXPECT_EQ(fmt("%s %d", date_text(seconds, false), utc_date(seconds).weekday), expected);

    for (double seconds = -4e9; seconds < 9e9; seconds += 12345678) EXPECT_EQ(unix_time(utc_date(seconds)), seconds);
    EXPECT_EQ(unix_time("2000-02-29T00:00:05"), 951782405);
    for (const char* text : {"", "2000-2-29", "2000-13-01", "2000-01-01T25:00:00", "2000-01-01x"})
        EXPECT_EQ(unix_time(text, -7), -7) << text;
}


TEST(Calendar, LocalTimeFollowsTheZone) {
    wall::pretend(951782400 - 60);
    wall::pretend_zone(330);
    EXPECT_EQ(date_and_time(wall::now()), "29.02 05:29");
    EXPECT_EQ(short_date(wall::now(), false), "28.02.2000");
    EXPECT_EQ(utc_day(wall::now()), 11015);

    int64_t before = wall::milliseconds();
    wall::advance(90.5);
    EXPECT_EQ(wall::milliseconds() - before, 90500);
    EXPECT_EQ(date_and_time(wall::now(), false), "29.02 00:00");
}
