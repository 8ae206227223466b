#include "base/translate.h"
#include "rules/core/Sim.h"
#include "rules/tutorial/Codex.h"
#include "rules/tutorial/TipLogic.h"

#include <gtest/gtest.h>

namespace {

struct CodexTest : testing::Test {
    void SetUp() override {
        translations::load();
        Sim::new_game(7);
    }
    void TearDown() override { translations::set_locale("en"); }
};

}

TEST_F(CodexTest, FindsWhatWasReadByItsTitle) {
    EXPECT_TRUE(Codex::search("", "tips").empty()) << "nothing was read yet";
    Text id = TipLogic::all_tips()[0].id;
    TipLogic::mark_seen(id);
    ASSERT_EQ(Codex::search("  ", "tips").size(), 1);
    EXPECT_EQ(Codex::search("", "tips")[0].id, id);
    EXPECT_TRUE(Codex::search("triple shift at noon").empty());

    struct {
        const char *locale, *typed, *id;
    } cases[] = {{"en", " DELTA", "delta_v"}, {"ru", "ШКАЛА", "kardashev"}, {"tr", "DELTA-V", "delta_v"}};
    for (auto& one : cases) {
        translations::set_locale(one.locale);
        auto found = Codex::search(one.typed, "terms");
        ASSERT_EQ(found.size(), 1) << one.typed;
        EXPECT_EQ(found[0].id, one.id);
    }
}

TEST_F(CodexTest, HasAnArticleForEverything) {
    for (const TipLogic::Tip& tip : TipLogic::all_tips()) TipLogic::mark_seen(tip.id);
    for (Text locale : {"ru", "en", "ja"}) {
        translations::set_locale(locale);
        for (const Codex::Entry& entry : Codex::entries()) {
            Text text = Codex::article(entry).text;
            EXPECT_FALSE(text.empty() || text::has(text, "tips.") || text::has(text, "ui.body"))
                << entry.id.c_str() << ": " << text.c_str();
        }
    }
    translations::set_locale("en");
    EXPECT_EQ(Codex::article({"stars", "star_o", {}, {}, {}}).text,
              "Class: Main sequence\nTemperature: 31000–50000 K\nMass: 17–60 M☉\nHabitability: ☆☆☆☆☆\n"
              "Hazards: Radiation, Stellar wind\nRich in: Energy, Plasma");
}
