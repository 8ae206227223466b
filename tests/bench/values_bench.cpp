#include "base/files.h"
#include "base/text.h"
#include "base/values.h"
#include "tests/bench/bench.h"

#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace {

using bench::Measure;

// Names like those of our catalogues, 5 to 14 letters long.
std::vector<Text> names(int count) {
    std::vector<Text> all;
    for (int i = 0; i < count; ++i) all.push_back(fmt(i % 2 ? "ore_%d" : "refinery_%d", i * 7));
    return all;
}

double lookup_ns(int fields) {
    Record record;
    std::vector<Text> all = names(fields);
    for (const Text& name : all) record.set(name, 1);

    return bench::nanoseconds([&] {
        int64_t sum = 0;
        for (const Text& name : all) sum += record.whole(name);
        bench::keep(sum);
    }) / fields;
}

// As large as the saved game of a player who has come far: our catalogues, four times.
std::string two_megabytes() {
    Record game;
    for (int i = 0; i < 4; ++i)
        for (const Text& file : packaged::list("data"))
            if (auto content = packaged::read("data/" + file)) game.set(fmt("%s %d", file, i), read_json(*content));
    return write_json(game);
}

double our_json_ms(const std::string& text) {
    return bench::milliseconds([&] { bench::keep(write_json(read_json(text)).size()); });
}

double rapidjson_ms(const std::string& text) {
    return bench::milliseconds([&] {
        rapidjson::Document document;
        document.Parse<rapidjson::kParseFullPrecisionFlag>(text.data(), text.size());
        rapidjson::StringBuffer out;
        rapidjson::Writer<rapidjson::StringBuffer> writer(out);
        document.Accept(writer);
        bench::keep(out.GetSize());
    });
}


Measure lookup_8("lookup_8_ns", "ns", [] { return lookup_ns(8); });
Measure lookup_500("lookup_500_ns", "ns", [] { return lookup_ns(500); });

Measure json_ratio("json_ratio", "times", [] {
    std::string text = two_megabytes();
    return our_json_ms(text) / rapidjson_ms(text);
});

Measure json("json_ms", "ms", [] { return our_json_ms(two_megabytes()); });

Measure copying("copy_ms", "ms", [] {
    Value game = read_json(two_megabytes());
    return bench::milliseconds([&] { bench::keep(game.copy().kind()); });
});

Measure formatting("format_ns", "ns", [] {
    return bench::nanoseconds([] { bench::keep(fmt("Level %d of %d, %.1f %% done", 3, 12, 41.7).empty()); });
});

}
