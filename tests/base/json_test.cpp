#include "base/log.h"
#include "base/random.h"
#include "base/text.h"

#include <bit>
#include <cmath>
#include <gtest/gtest.h>

TEST(Json, ReadsOrRefuses) {
    const std::string deep = std::string(100, '[') + std::string(100, ']');
    const std::pair<std::string, const char*> cases[] = {
        {R"( {"b":1,"a":[true,null,"x\u0416\n"],"b":2.0} )", R"({"b":2,"a":[true,null,"xЖ\n"]})"},
        {"9223372036854775807", "9223372036854775807"},
        {"9223372036854775808", "9223372036854776000.0"},
        {"-0.0", "0"},
        {"1e2", "100"},
        {"\xEF\xBB\xBF{}", "{}"},
        {"0.1", "0.1"},
        {deep, deep.c_str()},
        {"\"\\ud83d\\ude80\"", "\"🚀\""},
    };
    for (auto& [text, expected] : cases) {
        Value value = read_json(text);
        EXPECT_NE(value.kind(), Kind::Nil) << text;
        EXPECT_EQ(canonical(value), expected);
    }

    const std::string refused[] = {"", "{", "[1,]", "{\"a\" 1}", "1 2", "nan", "1e999", "'a'", "\"\\ud83d\"", "[" + deep + "]"};
    for (auto& text : refused) {
        EXPECT_EQ(read_json(text).kind(), Kind::Nil) << text;
        EXPECT_FALSE(can_read_json(text)) << text;
    }
}


TEST(Json, NumbersComeBackAsTheyWere) {
    Random random(7);
    List numbers = List::of(3.0, 3, -0.1, 5e-324, 1.7976931348623157e308, INT64_MIN);
    while (numbers.size() < 5000) {
        uint64_t bits = uint64_t(random.raw()) << 32 | random.raw();
        if (auto real = std::bit_cast<double>(bits); std::isfinite(real)) numbers.append(real);
        numbers.append(int64_t(bits));
    }

    List back = read_json(write_json(numbers));
    EXPECT_EQ(back, numbers);
    EXPECT_EQ(back.at(0).kind(), Kind::Real);
    EXPECT_EQ(back.at(1).kind(), Kind::Whole);
}


TEST(Json, WhatIsNoNumberIsWrittenAsNothingAndNamed) {
    Record game{{"colonies", List::of(1, Record{{"pop", NAN}})}, {"speed", -INFINITY}};
    EXPECT_EQ(write_json(game), R"({"colonies":[1,{"pop":0.0}],"speed":0.0})");
    EXPECT_TRUE(logged::has("colonies[1].pop"));
    EXPECT_TRUE(logged::has("speed"));
    EXPECT_EQ(canonical(game), R"({"colonies":[1,{"pop":0}],"speed":0})");
}
