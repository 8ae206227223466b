#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "rules/events/EventLogic.h"
#include "tests/samples.h"

#include <gtest/gtest.h>

namespace {

struct Events : testing::Test {
    void SetUp() override { Sim::new_game(7); }
    void TearDown() override { reset_catalogues(); }

    // An event with one choice and one outcome.
    static void plan(const Record& effects, const Record& requires_ = {}) {
        Record choice = {{"id", "yes"}, {"requires", requires_}, {"outcomes", List::of(Record{{"effects", effects}})}};
        EventLogic::catalogue().replace({{"events", List::of(Record{{"id", "e"}, {"choices", List::of(choice)}})}});
    }
    static void hold(const Text& id, double amount) { Sim::add_resource(id, amount - Sim::get_resource(id)); }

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
    auto event = [](const char* id, const Record& trigger, double weight = 1) { return Record{{"id", id}, {"trigger", trigger}, {"weight", weight}}; };
    EventLogic::catalogue().replace({{"events", List::of(event("any", {}), event("far", Record{{"where", "travel"}, {"value", "deep_space"}}),
                                                         event("later", Record{{"follow_up_only", true}}))}});
    auto found = [](const Record& context) {
        Text ids;
        for (Record event : EventLogic::candidates(context)) ids = ids + event.text("id") + " ";
        return ids;
    };
    EXPECT_EQ(found({{"kind", "travel"}, {"deep_space", true}}), "any far ");
    EXPECT_EQ(found({{"kind", "scan_system"}}), "any ");
    EventLogic::mark_seen("any");
    EXPECT_EQ(found({{"kind", "scan_system"}}), "");
    EXPECT_TRUE(EventLogic::context_for_task({{"kind", "travel_galaxy"}, {"payload", Record{{"to", 1}}}}).empty());
    EXPECT_TRUE(EventLogic::context_for_task({{"kind", "travel"}}).empty());
    EXPECT_EQ(EventLogic::pick(List::of(event("never", {}, 0)), rng), "");
}

// Nobody is left before an event that he cannot answer, and all that players read is there.
TEST_F(Events, OfTheGameCanBeAnswered) {
    translations::load();
    for (Record event : EventLogic::all_events()) {
        bool open = false;
        EXPECT_TRUE(has_tr(event.text("title_key")) && has_tr(event.text("text_key"))) << event.text("id").c_str();
        for (Record choice : event.list("choices")) {
            open |= choice.record("requires").empty() && !choice.list("outcomes").empty();
            EXPECT_TRUE(has_tr(choice.text("label_key"))) << choice.text("label_key").c_str();
            for (Record outcome : choice.list("outcomes")) {
                EXPECT_TRUE(has_tr(outcome.text("text_key"))) << outcome.text("text_key").c_str();
                Text next = outcome.record("effects").text("follow_up");
                EXPECT_TRUE(next.empty() || !EventLogic::get_event(next).missing()) << next.c_str();
            }
        }
        EXPECT_TRUE(open) << event.text("id").c_str();
    }
}
