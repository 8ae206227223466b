#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Data.h"
#include "rules/core/Orders.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/system/OrbitalSurvey.h"
#include "rules/system/SurveyBenefit.h"
#include "rules/system/SurveyLogic.h"
#include "tests/rules/system/planets.h"

namespace {

class Surveys : public PlanetGame {
protected:
    static Record cfg(const char* part) { return NativesLogic::data().record("survey").record(part); }
    static void research(const Text& direction, int64_t level) {
        ResearchLogic::data().set("done", List());
        ResearchLogic::data().record("levels").set(direction, level);
    }
    static Record levels(int64_t level) {
        Record all;
        for (Text section : OrbitalSurvey::sections()) all.set(section, level);
        return all;
    }
};

}


TEST_F(Surveys, ADeepSurveyFindsHowRichAPlanetIs) {
    int64_t world = planet("b_mars");
    double roll = SurveyLogic::richness_roll({0, world}), science = Sim::get_resource("science");
    double cost = SurveyLogic::deep_cost({0, world}).real("science");
    EXPECT_TRUE(roll >= 0.6 && roll <= 1.6);
    EXPECT_EQ(SurveyLogic::richness({0, world}), 1);

    Clock::Task task = SurveyLogic::start_deep({0, world});
    ASSERT_FALSE(task.empty());
    EXPECT_EQ(SurveyLogic::check_deep({0, world}), "busy");
    pass(SurveyLogic::deep_seconds({0, world}));
    Orders::reconcile();
    Orders::settle(task);
    EXPECT_EQ(SurveyLogic::richness({0, world}), roll);
    EXPECT_EQ(Sim::get_resource("science"), science - cost + SurveyLogic::deep_reward()) << "paid once";
    EXPECT_EQ(SurveyLogic::check_deep({0, world}), "done");
}

TEST_F(Surveys, LifeIsStudiedLevelByLevel) {
    int64_t world = planet("b_earthlike");
    double modules = Sim::get_resource("biomodule");
    for (int64_t level = 1; level <= 5; ++level) {
        double points = SurveyLogic::bio_points();
        EXPECT_EQ(SurveyLogic::bio_cost({0, world}).real("science"),
                  cfg("bio").record("cost_per_level").real("science") * double(level));
        ASSERT_FALSE(SurveyLogic::start_bio({0, world}).empty());
        pass(SurveyLogic::bio_seconds({0, world}));
        EXPECT_EQ(SurveyLogic::bio_level({0, world}), level);
        EXPECT_EQ(SurveyLogic::bio_points(), points + double(level) * 1.5 * cfg("bio").real("points_per_level"))
            << "half more where life is native";
    }
    EXPECT_EQ(SurveyLogic::check_bio({0, world}), "max_level");
    EXPECT_EQ(Sim::get_resource("biomodule"), modules + 5) << "for the first level only";
    EXPECT_EQ(SurveyLogic::bio_science_bonus(), 0.05);
    for (int i = 0; i < 6; ++i) SurveyLogic::section().set(fmt("9:%d", i), Record{{"bio_level", 5}});
    EXPECT_EQ(SurveyLogic::bio_science_bonus(), 0.25);
}

TEST_F(Surveys, FinishWhileTheGameIsClosedOrWithoutTheirTask) {
    int64_t world = planet("b_earthlike");
    SurveyLogic::start_deep({0, world});
    Clock::Task lost = SurveyLogic::start_bio({0, world});
    Clock::cancel_task(lost.whole("id"));
    ASSERT_TRUE(Sim::save());
    wall::advance(86400);
    ASSERT_TRUE(Sim::load());
    Orders::reconcile();
    EXPECT_TRUE(SurveyLogic::is_deep_done({0, world}));
    EXPECT_EQ(SurveyLogic::bio_level({0, world}), 1);
}

TEST_F(Surveys, ChecksNameTheFirstReason) {
    struct Case { const char* id; Record more; const char* deep; const char* bio; };
    const Case cases[] = {{"b_mars", {}, "", "no_life"},
                          {"b_earthlike", {}, "", ""},
                          {"b_earthlike", {{"scanned", false}}, "not_scanned", "not_scanned"},
                          {"b_earthlike", {{"devoured", true}}, "destroyed", "destroyed"},
                          {"m_exomoon", {{"kind", "moon"}}, "not_planet", "not_planet"}};
    for (const Case& c : cases) {
        int64_t world = planet(c.id, c.more);
        while (NativesLogic::kind({0, world}) != NativesLogic::Life::None && Text(c.id) == "b_mars") world = planet(c.id, c.more);
        EXPECT_EQ(SurveyLogic::check_deep({0, world}), c.deep) << c.id;
        EXPECT_EQ(SurveyLogic::check_bio({0, world}), c.bio) << c.id;
    }
    EXPECT_EQ(SurveyLogic::check_deep({0, 999}), "no_body");
    SystemGen::ensure(1).list("bodies").at(0).record().set("scanned", true);
    EXPECT_EQ(SurveyLogic::check_deep({1, 0}), "need_vessa");
    hold("science", 0);
    EXPECT_EQ(SurveyLogic::check_deep({0, planet("b_mars")}), "resources");
}


TEST_F(Surveys, ReportsGrowWithResearch) {
    EXPECT_EQ(OrbitalSurvey::cost().real("energy"), 15);
    research("planets", 6);
    EXPECT_EQ(OrbitalSurvey::current_level(), 5);
    EXPECT_EQ(OrbitalSurvey::cost().real("energy"), 75);
    research("planets", 0);
    research("resources", 4);
    EXPECT_EQ(OrbitalSurvey::section_level("general"), 1);
    EXPECT_EQ(OrbitalSurvey::section_level("resources"), 3);

    int64_t world = planet("b_mars");
    OrbitalSurvey::debug_complete({0, world});
    EXPECT_EQ(OrbitalSurvey::report_level({0, world}), 1);
    EXPECT_FALSE(OrbitalSurvey::can_refine({0, world}));
    research("life", 4);
    EXPECT_TRUE(OrbitalSurvey::can_refine({0, world}));
    OrbitalSurvey::debug_complete({0, world});
    EXPECT_EQ(OrbitalSurvey::stored_level({0, world}, "life"), 3);
    EXPECT_EQ(OrbitalSurvey::report_level({0, world}), 1);
}

TEST_F(Surveys, AScoutBringsTwoLevelsAtMost) {
    int64_t world = planet("b_mars");
    research("planets", 3);
    EXPECT_EQ(OrbitalSurvey::grant_capped({0, world}, 2), 2);
    EXPECT_EQ(OrbitalSurvey::grant_capped({0, world}, 2), 2);
    EXPECT_EQ(OrbitalSurvey::get_entry({0, world}).whole("runs"), 1);
    EXPECT_EQ(OrbitalSurvey::stored_level({0, world}, "anomalies"), 2);
}

TEST_F(Surveys, AReportHelpsTheKindOfWorkThatFitsTheBody) {
    int64_t giant = planet("b_hot_jupiter");
    EXPECT_EQ(SurveyBenefit::factor({0, giant}, SurveyBenefit::Kind::Gas), 1);
    OrbitalSurvey::debug_complete({0, giant});
    EXPECT_EQ(SurveyBenefit::factor({0, giant}, SurveyBenefit::Kind::Gas), 0.9);
    EXPECT_EQ(SurveyBenefit::factor({0, giant}, SurveyBenefit::Kind::Planet), 1);
    EXPECT_EQ(SurveyBenefit::kind({0, planet("b_ice_giant")}), SurveyBenefit::Kind::Ice);
    EXPECT_EQ(SurveyBenefit::kind({0, planet("s_belt_c", {{"kind", "belt"}})}), SurveyBenefit::Kind::None);
}


TEST_F(Surveys, RowsOpenWithTheLevels) {
    int64_t world = planet("b_earthlike");
    const int64_t open[] = {0, 4, 15, 19, 28, 33};
    for (int64_t level = 0; level <= 5; ++level) {
        const auto report = OrbitalSurvey::report({0, world}, levels(level));
        int64_t read = 0;
        for (const auto& section : report)
            for (const auto& row : section.rows) {
                read += row.open;
                EXPECT_EQ(row.value.empty(), !row.open) << row.id.view();
                EXPECT_FALSE(row.is_new);
            }
        EXPECT_EQ(read, open[level]) << level;
    }
}

TEST_F(Surveys, EveryWorldHasACompleteReportInEveryLanguage) {
    for (Text locale : translations::locales()) {
        translations::set_locale(locale);
        for (Record kind : Data::bodies()) {
            int64_t world = planet(kind.text("id"));
            for (const auto& section : OrbitalSurvey::report({0, world}, levels(5)))
                for (const auto& row : section.rows)
                    for (const char* raw :
                         {"orbs.", "res.", "mat.", "ui.", "dir.", "hazard.", "starinf.", "natives.", "%s", "%d"})
                        ASSERT_FALSE(row.value.empty() || text::has(row.value, raw) || text::has(row.label, raw))
                            << locale.view() << " " << kind.text("id").view() << " " << row.label.view() << ": "
                            << row.value.view();
        }
    }
}

TEST_F(Surveys, PhysicsOfBodies) {
    int64_t world = planet("b_earthlike", {{"orbit_au", 0.05}}),
            moon = planet("m_exomoon", {{"kind", "moon"}, {"orbit_au", 3.0}});
    EXPECT_TRUE(OrbitalSurvey::tidally_locked({0, world}));
    EXPECT_DOUBLE_EQ(OrbitalSurvey::day_hours({0, moon}), OrbitalSurvey::year_days({0, moon}) * 24);
    EXPECT_EQ(OrbitalSurvey::temperature_k({0, planet("unknown")}), 316);
    EXPECT_EQ(OrbitalSurvey::atmosphere({0, world}).pressure, "normal");
    EXPECT_FALSE(OrbitalSurvey::has_atmosphere({0, planet("b_iron")}));
}
