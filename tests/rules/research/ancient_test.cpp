#include "rules/research/AncientLogic.h"
#include "rules/core/Orders.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "tests/rules/economy/game.h"

using namespace AncientLogic;


TEST_F(ColonyGame, RareThingsAreCountedWhole) {
    EXPECT_EQ(gain("ancient_knowledge", 2.9999, "ruins"), 3);
    EXPECT_EQ(gain("tech_core", 0.5, "ruins"), 0);
    EXPECT_EQ(gain("metal", 0.5, "ruins"), 0.5);
    Sim::spend({{"ancient_knowledge", 2}});
    EXPECT_EQ(ak_total(), 3);   // what was spent has been gained all the same

    Random random(1);
    double paid = 0;
    for (int i = 0; i < 400; ++i)
        paid += grant_rewards({{"biomodule", Record{{"p", 0.5}, {"n", 2}}}}, "event", random).real("biomodule");
    EXPECT_NEAR(paid, 400, 60);

    EXPECT_TRUE(bio_once("survey_bio:0:1", 5, "survey_bio"));
    EXPECT_FALSE(bio_once("survey_bio:0:1", 5, "survey_bio"));
}


TEST_F(ColonyGame, WhatASecretCostsDoesNotHideItAgain) {
    for (Text known : ResearchLogic::node("cyb_warmroom").needs) Sim::state().record("research").list("done").append(known);
    hold("tech_core", 1);                              // from a chapter of the story
    ASSERT_TRUE(ResearchLogic::revealed("cyb_warmroom"));
    Sim::spend({{"tech_core", 1}});
    EXPECT_TRUE(ResearchLogic::revealed("cyb_warmroom"));
}


TEST_F(ColonyGame, ATechThatCannotBeGivenBringsKnowledge) {
    ResearchLogic::tree().replace({{"techs", List::of(Record{{"id", "free"}, {"requires", List()}},
                                                      Record{{"id", "far"}, {"requires", List::of("free", "none")}},
                                                      Record{{"id", "deep"},
                                                             {"requires", List::of("none")},
                                                             {"secret", true},
                                                             {"cost", Record{{"ancient_knowledge", 45}}}})}});
    EXPECT_EQ(tech_grant("free"), 0);
    EXPECT_TRUE(ResearchLogic::is_done("free"));
    EXPECT_EQ(tech_grant("free"), 0) << "known already";
    EXPECT_EQ(tech_grant("far"), 20);
    EXPECT_EQ(tech_grant("deep"), 22);

    set_discount("deep", "ak", 0.5);
    EXPECT_EQ(ResearchLogic::cost_of("deep").real("ancient_knowledge"), 23);
}


TEST_F(ColonyGame, AnAncientObjectIsDecodedOnce) {
    const Object object = spawn_object("x", 3);
    const Text id = object.id();
    Record reward = roll_chain(object);
    hold("energy", 100);
    hold("ancient_knowledge", 0);
    Clock::Task task = start_chain(id);
    EXPECT_EQ(check_chain(id), "busy");
    pass(chain_seconds());
    Orders::reconcile();
    Orders::settle(task);
    EXPECT_EQ(check_chain(id), "done");
    EXPECT_EQ(Sim::get_resource("ancient_knowledge"), reward.real("ancient_knowledge"));
    EXPECT_EQ(Value(roll_chain(object)), reward);
}


TEST_F(ColonyGame, TheArtifactDriftsByOnceBetweenDayThreeAndFive) {
    EXPECT_EQ(forced_event(), "");
    pass(5 * 86400);
    EXPECT_EQ(forced_event(), "drifting_artifact");
    mark_event_shown("drifting_artifact");
    EXPECT_EQ(forced_event(), "");
}


TEST_F(ColonyGame, BiocodeGoesStageByStage) {
    BiocodeLogic::track().replace(
        {{"stages", List::of(Record{{"id", "one"},
                                    {"cost", Record{{"science", 10}}},
                                    {"requires_materials", Record{{"water", 5}}},
                                    {"effects", Record{{"build_speed", 0.7}, {"unlock_synthesis", true}}}},
                             Record{{"id", "two"}, {"duration", 0}})}});
    hold("science", 9);
    hold("water", 4);
    EXPECT_EQ(BiocodeLogic::check_start(), "science");
    hold("science", 10);
    EXPECT_EQ(BiocodeLogic::check_start(), "materials");
    hold("water", 5);
    BiocodeLogic::start();
    EXPECT_EQ(BiocodeLogic::check_start(), "busy");
    EXPECT_EQ(BiocodeLogic::remaining_seconds(), 3600);

    Clock::cancel_task(BiocodeLogic::running_task().whole("id"));
    Orders::reconcile();
    Orders::reconcile();
    EXPECT_EQ(BiocodeLogic::level(), 1);
    EXPECT_DOUBLE_EQ(BiocodeLogic::bonus("build_speed"), 0.7);
    EXPECT_TRUE(BiocodeLogic::has("unlock_synthesis"));

    BiocodeLogic::start();   // takes no time
    EXPECT_EQ(BiocodeLogic::check_start(), "done");
    EXPECT_EQ(BiocodeLogic::state().whole("task"), 0);
}
