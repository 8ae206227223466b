// Nothing that comes from a file, a peer or a translator can crash us. Runs under the sanitizers, too.
#include "base/files.h"
#include "base/preferences.h"
#include "base/random.h"
#include "base/text.h"
#include "base/translate.h"
#include "tests/samples.h"

#include <gtest/gtest.h>

namespace {

constexpr std::string_view TOKENS[] = {
    "{", "}", "[", "]", "\"", ",", ":", "\\u", "\\", "\n", "=", "%", "%d", "%999999999999d", "%.99999999f", "{name}", "%+0",
    "-", "1e999", "1e-999", "99999999999999999999999", "0.", "true", "null", "\xFF", "\xF0\x9F", "é", "\u202E", "\r\n", ";"};

std::string random_text(Random& random) {
    std::string text;
    for (int64_t i = random.whole(0, 40); i > 0; --i) {
        if (random.chance(0.7)) text += TOKENS[random.whole(0, std::size(TOKENS) - 1)];
        else text += char(random.whole(0, 255));
    }
    return text;
}

// Something real with a few bytes lost, changed or repeated.
std::string damaged(std::string text, Random& random) {
    size_t start = size_t(random.whole(0, int64_t(text.size())));
    text = text.substr(start > text.size() / 2 ? 0 : start, size_t(random.whole(0, 3000)));
    for (int64_t i = random.whole(1, 6); i > 0 && !text.empty(); --i) {
        auto at = size_t(random.whole(0, int64_t(text.size()) - 1));
        switch (random.whole(0, 3)) {
        case 0: text.erase(at, size_t(random.whole(1, 9))); break;
        case 1: text[at] = char(random.whole(0, 255)); break;
        case 2: text.insert(at, text.substr(at / 2, 50)); break;
        default: text.insert(at, TOKENS[random.whole(0, std::size(TOKENS) - 1)]);
        }
    }
    return text;
}

template <class Read> void try_all(const std::string& real, Read read) {
    Random random(1);
    for (int64_t i = 0; i < samples(4000, 400000); ++i) read(random.chance(0.5) ? random_text(random) : damaged(real, random));
}

}


TEST(DamagedInput, Json) {
    try_all(packaged::read("data/crew.json").value(), [](const std::string& text) {
        Value value = read_json(text);
        if (value.kind() == Kind::Nil) return;
        EXPECT_EQ(canonical(read_json(write_json(value))), canonical(value));
    });

    std::string deep;
    for (int i = 0; i < 1000000; ++i) deep += "{\"a\":[";
    EXPECT_EQ(read_json(deep).kind(), Kind::Nil);
}


TEST(DamagedInput, Preferences) {
    try_all("[window]\nx=3\nname=\"a b\"\n\"odd = key\"=2.5\n[audio]\nenabled=true\n", [](const std::string& text) {
        Record sections = preferences::read_ini(text);
        EXPECT_EQ(preferences::read_ini(preferences::write_ini(sections)), sections) << text;
    });
}


TEST(DamagedInput, Tables) {
    try_all(packaged::read("i18n/threats.csv").value(), [](const std::string& text) {
        translations::add_table("key,ru,en,de\n" + text);
        translations::add_table(text);
        for (std::string_view line : text::split(text, "\n")) tr(line.substr(0, line.find(',')));
    });
    translations::forget();
}


TEST(DamagedInput, Templates) {
    const Record named{{"name", "%s{name}"}, {"", 1}};
    try_all("Level %d of %d: {name}, %.1f %% done", [&](const std::string& text) {
        format(text, List::of(5, "x", 1e308, List::of(1)), named);
        text::upper(text::cut(text, 2, 9), "tr");
        text::words_upper(text::clean(text, 20));
        text::from_base64(text);
        text::trim(text, "é%\xFF");
    });
}
