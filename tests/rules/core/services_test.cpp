// What views ask of the core: language, names of the heavens, notices, waiting windows, skies.
#include "base/clock.h"
#include "base/files.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Loc.h"
#include "rules/core/ModalQueue.h"
#include "rules/core/Sim.h"
#include "rules/core/SkyLogic.h"
#include "rules/core/ToastHub.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/tutorial/TipLogic.h"

#include <gtest/gtest.h>

namespace {

class Toasts : public testing::Test {
protected:
    Toasts() { ToastHub::clock_override = 100; }
    ~Toasts() override {
        ToastHub::clock_override = -1;
        ToastHub::reset_tip_clock();
        TipLogic::tour_active = false;
    }

    void submit(const Text& group, const Text& text, int64_t tier = ToastHub::TIER_INFO) {
        hub_.submit({.title = group, .text = text, .group = group, .priority = tier});
    }

    // Waits until cards come, and says what is on them.
    List cards_after(double seconds) {
        ToastHub::clock_override += seconds;
        List shown;
        for (const Toast& card : hub_.tick()) shown.append(fmt("%s|%s|%d", card.title, card.text, card.count));
        return shown;
    }

    ToastHub hub_;
};

}


TEST_F(Toasts, GatherForAWhileByUrgency) {
    for (auto [tier, window] : {std::pair{ToastHub::TIER_INFO, 6.0}, {ToastHub::TIER_FEEDBACK, 1.5}, {ToastHub::TIER_ALERT, 1.0}}) {
        submit("a", "b", tier);
        EXPECT_TRUE(cards_after(window - 0.01).empty()) << tier;
        EXPECT_EQ(cards_after(0.01).size(), 1u) << tier;
        ToastHub::clock_override += 100;
    }
}


TEST_F(Toasts, KeepTheirDistance) {
    int shown = 0;
    for (int second = 0; second < 60; ++second) {
        submit("a", "b");
        shown += int(cards_after(1).size());
    }
    EXPECT_EQ(shown, 4);
}


TEST_F(Toasts, BecomeFewCards) {
    for (Text text : {"a", "b", "b", "c"}) submit("one", text);
    EXPECT_EQ(canonical(cards_after(6)), R"(["one|a\nb ×2\n1 more|1"])");

    ToastHub::clock_override += 100;
    submit("one", "same");
    submit("one", "same");
    EXPECT_EQ(canonical(cards_after(6)), R"(["one|same|2"])");

    ToastHub::clock_override += 100;
    for (Text group : {"a", "b", "c", "d", "e", "f"}) submit(group, "text");
    submit("a", "text");
    for (Text group : {"x", "y", "z"}) submit(group, "alert", ToastHub::TIER_ALERT);
    EXPECT_EQ(canonical(cards_after(1)),
              R"(["x|alert|1","y|alert|1","News: 8|a ×2 · b · c · d · 3 more\nThe rest is in the chat, Watch log|1"])");
    EXPECT_EQ(hub_.pending_count(), 0);
}


TEST_F(Toasts, WaitForTheTourUnlessUrgent) {
    TipLogic::tour_active = true;
    submit("a", "b", ToastHub::TIER_FEEDBACK);
    EXPECT_TRUE(cards_after(50).empty());
    submit("c", "d", ToastHub::TIER_ALERT);
    EXPECT_EQ(cards_after(0).size(), 2u);
}


TEST_F(Toasts, LeaveRoomForTips) {
    wall::pretend(1.9e9);
    Clock::reset();
    EXPECT_TRUE(hub_.tip_allowed());
    submit("a", "b");
    EXPECT_FALSE(hub_.tip_allowed());
    cards_after(6);
    EXPECT_FALSE(hub_.tip_allowed());
    ToastHub::clock_override += 12;
    EXPECT_TRUE(hub_.tip_allowed());

    ToastHub::mark_tip();
    ToastHub::clock_override += 1000;
    EXPECT_FALSE(hub_.tip_allowed()) << "one in a young game";
    wall::advance(1800);
    Clock::advance_to_now();
    EXPECT_TRUE(hub_.tip_allowed());
}


TEST(ModalQueue, OpensOneAtATime) {
    Text opened;
    auto open = [&](const char* name) { return [&opened, name] { opened = opened + name; }; };
    auto view = std::make_unique<Owner>();
    ModalQueue::enqueue("gone", view.get(), open("gone "));
    ModalQueue::enqueue("npc", open("npc "));
    ModalQueue::enqueue("npc", open("again "));
    ModalQueue::enqueue("legend", open("legend "));
    view.reset();

    EXPECT_FALSE(ModalQueue::pump(true));
    EXPECT_TRUE(ModalQueue::pump(false));
    EXPECT_EQ(opened, "");
    EXPECT_TRUE(ModalQueue::pump(false));
    EXPECT_EQ(opened, "npc ");
    EXPECT_EQ(canonical(ModalQueue::pending()), R"(["legend"])");
    EXPECT_TRUE(ModalQueue::pump(false));
    EXPECT_FALSE(ModalQueue::pump(false));
}


TEST(Loc, ChoosesTheLanguage) {
    struct Case {
        const char* settings;
        const char* system;
        const char* chosen;
    };
    const Case cases[] = {
        {nullptr, "pt_BR.UTF-8", "pt"}, {nullptr, "it_IT", "en"},        {nullptr, "ru", "ru"},
        {nullptr, "", "en"},            {R"({"locale":"it"})", "de", "en"}, {R"({"locale":"ja"})", "de", "ja"},
        {"[]", "de-AT", "de"},
    };
    Owner listener;
    Text heard;
    Loc::locale_changed.connect(&listener, [&](const Text& code) { heard = code; });
    for (const Case& c : cases) {
        user::remove("settings.json");
        if (c.settings) user::write("settings.json", c.settings);
        Loc::start(c.system);
        EXPECT_EQ(Loc::locale(), c.chosen);
        EXPECT_EQ(heard, c.chosen);
        EXPECT_EQ(read_json(*user::read("settings.json")).record().text("locale"), c.chosen);
    }
}


TEST(Loc, TheLastChoiceCountsInWhateverOrderTablesArrive) {
    std::vector<std::function<void()>> under_way;
    const auto usual = std::exchange(Loc::send_for, [&](const std::string&, const std::function<void()>& arrived) {
        under_way.push_back(arrived);
    });
    for (const char* language : {"ja", "tr", "de"}) Loc::set_locale(language);
    for (int table : {2, 0, 1}) under_way[size_t(table)]();
    EXPECT_EQ(Loc::locale(), "de");
    Loc::send_for = usual;
    Loc::set_locale("en");
}

// A page that begins without a connection has the texts of the last language alone.
TEST(Loc, AChoiceWaitsForItsTexts) {
    Loc::set_locale("de");
    const auto usual = std::exchange(Loc::send_for, [](const std::string&, const std::function<void()>&) {});
    Loc::set_locale("ja");
    EXPECT_EQ(read_json(*user::read("settings.json")).record().text("locale"), "de");
    translations::set_locale("en");
    Loc::start("en");
    EXPECT_EQ(Loc::locale(), "de");
    Loc::send_for = usual;
    Loc::start("en");
    EXPECT_EQ(Loc::locale(), "ja");
    Loc::set_locale("en");
}


TEST(Data, PicksByRarityWithOneDraw) {
    List entries = List::of(Record{{"id", "often"}, {"rarity", 3}}, Record{{"id", "never"}, {"rarity", 0}},
                            Record{{"id", "seldom"}, {"rarity", 1}});
    Random random(7), alike(7);
    int often = 0;
    for (int i = 0; i < 4000; ++i) {
        Text id = Data::pick_weighted(entries, random).text("id");
        EXPECT_NE(id, "never");
        often += id == "often";
        alike.raw();
    }
    EXPECT_NEAR(often, 3000, 100);
    EXPECT_EQ(random.raw(), alike.raw());
    EXPECT_TRUE(Data::pick_weighted({}, random).empty());
}


TEST(Data, NamesWhatIsInTheSky) {
    EXPECT_TRUE(Data::has_entry("star_g"));
    EXPECT_EQ(Data::display_name("unheard_of"), "unheard_of");
    for (const List& list : {Data::stars(), Data::bodies(), Data::phenomena()})
        for (Record entry : list) EXPECT_NE(Data::display_name(entry.text("id")), entry.text("id"));
}


TEST(DebugArgs, GiveTheFirstValue) {
    DebugArgs::set(List::of("--locale=de", "--locale=fr", "--toasts"));
    EXPECT_EQ(DebugArgs::value("--locale="), "de");
    EXPECT_TRUE(DebugArgs::has("--toasts"));
    EXPECT_FALSE(DebugArgs::has("--toast"));
    DebugArgs::set({});
}


TEST(Sky, IsTheSameAtEveryVisit) {
    auto look = [](const SkyLogic::Sky& sky) {
        return fmt("%s %.3f %.3f %d", sky.neb_a.to_hex(), sky.seed, sky.meteor_period, sky.feature);
    };
    EXPECT_EQ(look(SkyLogic::make("star_g", 5, 0, 3)), look(SkyLogic::make("star_g", 5, 0, 3)));
    EXPECT_NE(look(SkyLogic::make("star_g", 5, 0, 3)), look(SkyLogic::make("star_g", 5, 0, 4)));
    EXPECT_EQ(SkyLogic::make("star_g", 5, 2, 3).feature, 11);
    EXPECT_EQ(look(SkyLogic::make("star_g", 5, 0, 3)), "3c1e4e 7.312 49.237 0") << "saved games would see another sky";

    for (int64_t index = 0; index < 500; ++index) {
        SkyLogic::Sky sky = SkyLogic::make("star_o", 5, 0, index);
        for (const Colour& colour : {sky.neb_a, sky.neb_b, sky.neb_c}) EXPECT_LE(colour.value(), 0.5501f);
        EXPECT_TRUE(sky.neb_strength >= 0.2 && sky.neb_strength <= 1.3 && sky.seed >= 1 && sky.seed < 9);
    }
}


TEST(Sky, OtherGalaxiesLookDifferent) {
    Sim::new_game(5);
    int64_t away = int64_t(GalaxyGen::ensure_extras().size()) - 1;
    EXPECT_EQ(SkyLogic::sky_for(0).galaxy, 0);
    EXPECT_GT(SkyLogic::sky_for(away).galaxy, 0);
    EXPECT_EQ(SkyLogic::sky_for(away).feature, 11);
    EXPECT_EQ(SkyLogic::sky_for(-1).star_id, SkyLogic::DEFAULT_STAR);
}


TEST(Sky, EveryStarHasOne) {
    for (Record star : Data::stars()) EXPECT_TRUE(SkyLogic::covered_ids().has(star.text("id"))) << star.text("id").view();
}
