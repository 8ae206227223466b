// A field that is asked for by a misspelt name answers 0 or "", and nobody hears of it.
#include "base/catalogue.h"
#include "tests/house/quotations.h"

#include <algorithm>
#include <array>
#include <gtest/gtest.h>
#include <map>
#include <set>

namespace {

const std::set<std::string, std::less<>> WRITTEN_BY_OTHERS = {
    "Retry-After", "entries", "is_me",                 // a backend answers with them
    // may stand in a catalogue, and none needs them today
    "arch_traits", "build_tier", "consumes", "default_age", "different_role", "extract_mult",
    "min_day", "name_", "natives_age", "need_also", "race_id", "ship_tiers", "spread_runs", "tech_grant",
};

// 3D models and the backend's answers have fields of their own; the thinking characters are told things by games to come.
bool reads_others(const std::string& file) {
    constexpr std::array READERS = {"/later/Model.cpp", "/profile/Net", "/social/SocialNet.cpp", "/social/LiveLetters.cpp", "/src/minds/"};
    return std::any_of(READERS.begin(), READERS.end(), [&](const char* one) { return file.find(one) != file.npos; });
}

bool is_reading(std::string_view before) {
    constexpr std::array ASKING = {"flag(", "whole(", "real(", "text(", "list(", "record(", "get(", "has("};
    return std::any_of(ASKING.begin(), ASKING.end(), [&](std::string_view call) {
        if (!before.ends_with(call)) return false;
        before.remove_suffix(call.size());
        return before.ends_with('.') || before.ends_with("->");
    });
}

}


TEST(House, FieldsThatAreReadAreWrittenSomewhere) {
    std::map<std::string, std::string> read;           // and where
    std::set<std::string, std::less<>> written;
    for (auto& entry : std::filesystem::recursive_directory_iterator(packaged::path("src"))) {
        const std::string file = entry.path().string();
        if (!entry.is_regular_file() || file.ends_with(".md") || reads_others(file)) continue;
        each_quotation(file, [&](const std::string& said, std::string_view before) {
            if (is_reading(before)) read.emplace(said, file);
            else for (size_t from = 0, to; from <= said.size(); from = to + 1) {   // "arcs.*.pending_task" names three
                to = std::min(said.find('.', from), said.size());
                written.insert(said.substr(from, to - from));
            }
        });
    }
    each_quotation({"data", "assets"}, [&](const std::string& said, std::string_view) { written.insert(said); });

    EXPECT_GT(read.size(), 500u);
    for (const auto& [name, file] : read)
        EXPECT_TRUE(written.contains(name) || WRITTEN_BY_OTHERS.contains(name)) << name << " in " << file;
}


// A bonus that no rule asks for would be shown, and do nothing.
TEST(House, BonusesOfCataloguesAreReadByRules) {
    const std::set<std::string, std::less<>> PROMISING = {"effects", "bonus", "control", "mods"};
    std::set<std::string> promised, read;
    std::function<void(const Value&, bool)> gather = [&](const Value& value, bool bonuses) {
        for (const Value& item : value.list()) gather(item, bonuses);
        for (auto [key, item] : value.record()) {
            if (bonuses && item.is_number()) promised.insert(key.c_str());
            gather(item, PROMISING.contains(key.view()));
        }
    };
    for (const char* file : {"data/tech_tree.json", "data/biocode.json", "data/megastructures.json", "data/nexus.json",
                             "data/weekly_events.json"})
        gather(Catalogue(file).get(), false);
    each_quotation({"src/rules"}, [&](const std::string& said, std::string_view) { read.insert(said); });

    EXPECT_GT(promised.size(), 60u);
    for (const std::string& bonus : promised) EXPECT_TRUE(read.contains(bonus)) << bonus;
}
