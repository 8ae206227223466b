#include "base/text.h"
#include "base/translate.h"
#include "tests/house/quotations.h"

#include <gtest/gtest.h>
#include <map>
#include <regex>
#include <set>

namespace {

// The first column of a table, without its heading. A comma outside quotes would shift a row into other languages.
std::vector<std::string> keys_of(std::string_view table) {
    std::vector<std::string> keys;
    bool quoted = false, at_start = true;
    std::string key;
    int commas = 0;
    for (char c : table) {
        if (c == '"') quoted = !quoted;
        commas += c == ',' && !quoted;
        if (c == '\n' && !quoted) {
            EXPECT_EQ(std::exchange(commas, 0), 10) << keys.back();
            at_start = true;
            key.clear();
        } else if (at_start && c == ',') {
            keys.push_back(key);
            at_start = false;
        } else if (at_start) {
            key += c;
        }
    }
    keys.erase(keys.begin());
    return keys;
}

// What has to be filled in: names in any order, "%s" and the like in theirs.
std::vector<std::string> placeholders(std::string_view text) {
    std::vector<std::string> in_order;
    std::multiset<std::string> names;
    for (size_t at = 0; (at = text.find_first_of("%{", at)) != text.npos;) {
        size_t end = text[at] == '{' ? text.find('}', at) : text.find_first_not_of("+.0123456789", at + 1);
        if (end == text.npos) break;
        std::string found(text.substr(at, end + 1 - at));
        if (text[at] == '{') names.insert(found);
        else if (std::string_view("sdfe").find(text[end]) != text.npos) in_order.push_back(found);
        at = found == "%%" || text[at] == '{' ? end + 1 : at + 1;
    }
    in_order.insert(in_order.end(), names.begin(), names.end());
    return in_order;
}

// What code and catalogues say between quotes: texts named whole, and beginnings that code completes.
struct Names {
    std::set<std::string, std::less<>> whole, beginnings;

    bool has(std::string_view key) const {
        for (size_t length = 1; length < key.size(); ++length)
            if (beginnings.contains(key.substr(0, length))) return true;
        return whole.contains(key);
    }

    // "stats.row." and "role.%s" begin texts; so does "ui.tech.err", a family of refusals.
    void add(const std::string& said) {
        whole.insert(said);
        const std::string start = said.substr(0, said.find('%'));
        const bool goes_on = start.size() < said.size() || start.ends_with('.') || start.ends_with('_');
        if (goes_on && start.find('.') != start.npos) beginnings.insert(start);
        if (said.ends_with("err") || said.ends_with("reason")) beginnings.insert(said + ".");
    }
};

}


TEST(House, EveryTextStandsInAllLanguagesWithTheSamePlaceholders) {
    std::map<std::string, std::string> homes;
    for (const Text& file : packaged::list("i18n")) {
        for (const std::string& key : keys_of(packaged::read("i18n/" + file).value())) {
            auto [home, is_new] = homes.emplace(key, file.view());
            EXPECT_TRUE(is_new) << key << " stands in " << home->second << " and in " << file.view();

            Record texts = translations::row(key);
            auto expected = placeholders(texts.text("en").view());
            for (auto [language, text] : texts) {
                EXPECT_FALSE(text.text().empty()) << key << " is missing in " << language.view();
                EXPECT_EQ(placeholders(text.text().view()), expected) << key << " in " << language.view();
            }
        }
    }
    EXPECT_GT(homes.size(), 7000u);
}

// A line must not begin with a sign: "Énergie" at its end, ": 20" on the next one.
TEST(House, FrenchSignsHoldOnToTheirWords) {
    const std::regex loose(" (?:[:;?!]|»|%%)|« |[[:alnum:]](?:[;?!]|: )");
    for (const Text& file : packaged::list("i18n"))
        for (const std::string& key : keys_of(packaged::read("i18n/" + file).value())) {
            const Text french = translations::row(key).text("fr");
            EXPECT_FALSE(std::regex_search(french.c_str(), loose)) << key << " lacks a hard space: " << french.c_str();
        }
}

// Each costs ten languages: what nothing names is left over, or a view has forgotten to say it.
TEST(House, EveryTextIsNamedInCodeOrCatalogues) {
    Names names;
    each_quotation({"src", "data", "web"}, [&](const std::string& said, std::string_view) { names.add(said); });
    for (const Text& file : packaged::list("i18n"))
        for (const std::string& key : keys_of(packaged::read("i18n/" + file).value()))
            EXPECT_TRUE(names.has(key)) << key << " in " << file.view();
}
