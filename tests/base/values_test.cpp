#include "base/random.h"
#include "base/text.h"
#include "tests/samples.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {

std::vector<std::string> refused;

// What is refused is expected here instead of failing the test.
void expect_refusals() {
    refused.clear();
    on_refused_write = [](const char* what) { refused.push_back(what); };
}

const char* LONG_NAME = "a name of more than fifteen bytes";

}


TEST(Values, EveryReaderTakesEveryKind) {
    struct Case {
        Value value;
        bool flag;
        int64_t whole;
        double real;
        Text text;
    };
    // The defaults are true, 7, 7.5 and "-".
    const Case cases[] = {
        {Value(), true, 7, 7.5, "-"},
        {false, false, 7, 7.5, "-"},
        {-3, true, -3, -3, "-"},
        {INT64_MIN, true, INT64_MIN, -0x1p63, "-"},
        {-0.5, true, 0, -0.5, "-"},
        {-2.9, true, -2, -2.9, "-"},
        {1e300, true, INT64_MAX, 1e300, "-"},
        {-INFINITY, true, INT64_MIN, 7.5, "-"},
        {NAN, true, 0, 7.5, "-"},
        {"", true, 7, 7.5, ""},
        {"12", true, 7, 7.5, "12"},
        {LONG_NAME, true, 7, 7.5, LONG_NAME},
        {List::of(1), true, 7, 7.5, "-"},
        {Record{{"a", 1}}, true, 7, 7.5, "-"},
    };
    for (const Case& c : cases) {
        Record record{{LONG_NAME, c.value}};
        EXPECT_EQ(record.flag(LONG_NAME, true), c.flag) << c.value;
        EXPECT_EQ(record.whole(LONG_NAME, 7), c.whole) << c.value;
        EXPECT_EQ(record.real(LONG_NAME, 7.5), c.real) << c.value;
        EXPECT_EQ(record.text(LONG_NAME, "-"), c.text) << c.value;
        EXPECT_EQ(record.list(LONG_NAME).missing(), c.value.kind() != Kind::List);
        EXPECT_EQ(record.record(LONG_NAME).missing(), c.value.kind() != Kind::Record);
    }
}


TEST(Values, EqualityLooksAtContents) {
    Record ship{{"cost", Record{{"metal", 3}, {"water", 2}}}, {"crew", List::of("Ada", 2)}};
    Record same{{"crew", List::of("Ada", 2.0)}, {"cost", Record{{"water", 2}, {"metal", 3.0}}}};
    EXPECT_EQ(ship, same);
    EXPECT_FALSE(ship.same(same));
    EXPECT_TRUE(List::of(ship).has(same));

    same.record("cost").set("metal", 3.5);
    EXPECT_FALSE(ship == same);
    EXPECT_FALSE(Value("3") == Value(3));
    EXPECT_FALSE(Value(true) == Value(1));
}


TEST(Values, HandlesShareOneRecord) {
    Record fleet;
    Record ship = fleet.ensure_record("ship");
    ship.set("hull", 5);
    EXPECT_EQ(fleet.record("ship").whole("hull"), 5);

    Record twin = fleet.copy(), view = fleet.shallow_copy();
    ship.add("hull", 1);
    EXPECT_EQ(twin.record("ship").whole("hull"), 5);
    EXPECT_EQ(view.record("ship").whole("hull"), 6);

    view.set("name", "Spark");
    EXPECT_FALSE(fleet.has("name"));

    fleet.set("ship", 0);
    EXPECT_EQ(ship.whole("hull"), 6);   // whoever still holds it can go on
}


TEST(Values, AddingKeepsWholeNumbersWhole) {
    Record wallet;
    wallet.add("metal", 2);
    wallet.add("metal", 3);
    EXPECT_EQ(canonical(wallet.get("metal")), "5");
    EXPECT_EQ(wallet.get("metal").kind(), Kind::Whole);
    wallet.add("metal", 0.5);
    EXPECT_EQ(wallet.real("metal"), 5.5);
}


TEST(Values, ALoopSeesWhatWasThereWhenItBegan) {
    Record names;
    List numbers;
    for (int i = 0; i < 20; ++i) {
        names.set(fmt("%d", i), i);
        numbers.append(i);
    }

    int64_t seen = 0;
    for (auto [name, value] : names) {
        EXPECT_EQ(value.whole(), seen++);
        names.erase(fmt("%d", 19 - value.whole()));
        names.set("new", value);
    }
    for (Value number : numbers) {
        numbers.clear();
        seen -= number.whole() >= 0;
    }
    EXPECT_EQ(seen, 0);
    EXPECT_EQ(names.size(), 1u);
}


TEST(Values, WhatCannotBeWrittenIsRefused) {
    expect_refusals();
    Record section;
    section.list("done").append("tech");          // wants ensure_list
    EXPECT_EQ(refused.size(), 1u);

    Record catalogue{{"scout", Record{{"cost", Record{{"metal", 5}}}}}};
    freeze(catalogue);
    catalogue.record("scout").record("cost").add("metal", 1);
    EXPECT_FALSE(catalogue.erase("scout"));
    EXPECT_EQ(refused.size(), 3u);

    Record outer, inner;
    outer.set("inner", inner);
    inner.set("outer", List::of(Record{{"deep", outer}}));
    EXPECT_EQ(refused.size(), 4u);
    EXPECT_TRUE(inner.empty());

    // What comes from a catalogue is copied as it is stored, so the game can change it.
    section.set("ship", catalogue.record("scout"));
    section.record("ship").record("cost").add("metal", 1);
    EXPECT_EQ(section.record("ship").record("cost").whole("metal"), 6);
    EXPECT_EQ(catalogue.record("scout").record("cost").whole("metal"), 5);
    EXPECT_EQ(refused.size(), 4u);
}


TEST(Values, Lists) {
    List list = List::of("c", "a", "b", "a");
    list.insert(1, "x");
    list.insert(99, "end");
    EXPECT_EQ(canonical(list), R"(["c","x","a","b","a","end"])");

    EXPECT_TRUE(list.remove("a"));
    EXPECT_FALSE(list.remove("y"));
    list.set(0, 5);
    list.set(9, "beyond");
    list.erase(-1);
    EXPECT_EQ(canonical(list), R"([5,"x","b","a","end"])");
    EXPECT_EQ(list.at(5).kind(), Kind::Nil);

    list.sort([](const Value& a, const Value& b) { return a.view().size() < b.view().size(); });
    EXPECT_EQ(canonical(list), R"([5,"x","b","a","end"])");
}


// Against a plain row of pairs, with copies and loops open, around the size from which fields are indexed.
TEST(Values, RandomChangesAgreeWithAPlainModel) {
    using Model = std::vector<std::pair<std::string, int64_t>>;
    auto agree = [](const Record& record, const Model& model) {
        ASSERT_EQ(record.size(), model.size());
        size_t at = 0;
        for (auto [name, value] : record) {
            ASSERT_EQ(name, model[at].first);
            ASSERT_EQ(value.whole(), model[at++].second);
        }
        for (auto& [name, value] : model) ASSERT_EQ(record.whole(name, -1), value);
    };

    for (int64_t seed = 0; seed < samples(30, 1000); ++seed) {
        Random random(seed);
        int64_t names = random.whole(3, 60);
        Record record, before;
        Model model, model_before;
        for (int64_t step = 0; step < 300; ++step) {
            std::string name = (random.chance(0.2) ? "a rather long name " : "n") + std::to_string(random.whole(0, names));
            auto known = std::find_if(model.begin(), model.end(), [&](auto& field) { return field.first == name; });
            if (random.chance(0.4)) {
                ASSERT_EQ(record.erase(name), known != model.end());
                if (known != model.end()) model.erase(known);
            } else {
                record.set(name, step);
                if (known != model.end()) known->second = step;
                else model.emplace_back(name, step);
            }
            if (random.chance(0.02)) {
                before = random.chance(0.5) ? record.copy() : record.shallow_copy();
                model_before = model;
            }
        }
        agree(record, model);
        agree(before, model_before);
    }
}
