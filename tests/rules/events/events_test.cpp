#include "base/text.h"
#include "base/translate.h"
#include "rules/events/EventLogic.h"
#include "tests/playing.h"
#include "tests/samples.h"

namespace {

struct Events : Playing {
    // An event with one choice and one outcome.
    static void plan(const Record& effects, const Record& requires_ = {}) {
        Record choice = {{"id", "yes"}, {"requires", requires_}, {"outcomes", List::of(Record{{"effects", effects}})}};
        EventLogic::catalogue().replace({{"events", List::of(Record{{"id", "e"}, {"choices", List::of(choice)}})}});
    }

    Random rng{5};
};

}

TEST_F(Events, TakeNoMoreThanThereIs) {
    plan({{"resources", Record{{"metal", -50}, {"water", 10}, {"plasma", -5}}}, {"science", 5}});
    hold("metal", 30), hold("plasma", 0);
    auto outcome = EventLogic::resolve("e", "yes", rng);
    ASSERT_TRUE(outcome);
    EXPECT_EQ(outcome->deltas, (Record{{"metal", -30}, {"water", 10}, {"science", 5}}));
    EXPECT_EQ(Sim::get_resource("metal"), 0);
}

TEST_F(Events, AskForWhatTheyCost) {
    plan({{"flag", "seen_it"}}, Record{{"resource", "energy"}, {"amount", 40}});
    hold("energy", 39.9);
    EXPECT_FALSE(EventLogic::resolve("e", "yes", rng));
    EXPECT_FALSE(EventLogic::has_flag("seen_it"));
    hold("energy", 40);
    EXPECT_TRUE(EventLogic::resolve("e", "yes", rng));
    EXPECT_TRUE(EventLogic::has_flag("seen_it"));
    EXPECT_TRUE(EventLogic::was_seen_recently("e"));
    EXPECT_FALSE(EventLogic::resolve("e", "no", rng));
}

TEST_F(Events, FitTheirOccasion) {
    auto event = [](const char* id, const Record& trigger) { return Record{{"id", id}, {"trigger", trigger}}; };
    EventLogic::catalogue().replace({{"events",
                                      List::of(event("any", {}), event("far", Record{{"where", "travel"}, {"value", "deep_space"}}),
                                                         event("later", Record{{"follow_up_only", true}}))}});
    auto found = [](const EventLogic::Occasion& occasion) {
        Text ids;
        for (const EventLogic::Event& one : EventLogic::candidates(occasion)) ids = ids + one.id + " ";
        return ids;
    };
    EXPECT_EQ(found({.trip = true, .deep_space = true}), "any far ");
    EXPECT_EQ(found({}), "any ");
    EventLogic::mark_seen("any");
    EXPECT_EQ(found({}), "");
    EXPECT_TRUE(EventLogic::context_for_task({{"kind", "travel_galaxy"}, {"payload", Record{{"to", 1}}}}).empty());
    EXPECT_TRUE(EventLogic::context_for_task({{"kind", "travel"}}).empty());
    EXPECT_EQ(EventLogic::pick({{.id = "never", .weight = 0}}, rng), "");
}

// Nobody is left before an event that he cannot answer, and all that players read is there.
TEST_F(Events, OfTheGameCanBeAnswered) {
    translations::load();
    for (const EventLogic::Event& event : EventLogic::all_events()) {
        bool open = false;
        EXPECT_TRUE(has_tr(event.title_key) && has_tr(event.text_key)) << event.id.c_str();
        for (const EventLogic::Choice& choice : event.choices) {
            open |= choice.need.empty() && !choice.results.empty();
            EXPECT_TRUE(has_tr(choice.label_key)) << choice.label_key.c_str();
            for (const EventLogic::Result& result : choice.results) {
                EXPECT_TRUE(has_tr(result.text_key)) << result.text_key.c_str();
                const Text next = result.effects.text("follow_up");
                EXPECT_TRUE(next.empty() || !EventLogic::get_event(next).empty()) << next.c_str();
            }
        }
        EXPECT_TRUE(open) << event.id.c_str();
    }
}
