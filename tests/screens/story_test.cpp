// Chapters as they are read, answered and paid for, without a display.
#include "base/text.h"
#include "platform/input/Robot.h"
#include "platform/sound/Speech.h"
#include "rules/core/Sim.h"
#include "rules/story/StoryLogic.h"
#include "screens/events/ChoiceButton.h"
#include "screens/story/ChapterReader.h"
#include "screens/story/StoryPages.h"
#include "screens/story/StoryPanel.h"

#include <gtest/gtest.h>

namespace {

std::string letters(size_t count, const char* letter = "a") {
    std::string text;
    for (size_t i = 0; i < count; ++i) text += letter;
    return text;
}

}

TEST(StoryPages, EndWhereASentenceDoes) {
    const std::string blank = "b " + letters(98), wide = letters(32, "字");
    struct { const char* why; std::string text; std::vector<size_t> pages; } cases[] = {
        {"an empty text is one empty page", "", {0}},
        {"what does not fit goes to the next page", blank + ". " + blank + ".", {101, 101}},
        {"a period inside a number is no end", blank + "3.5" + letters(100) + ".", {204}},
        {"an exclamation mark always is", blank + "!" + letters(100) + ".", {101, 101}},
        {"a blank line turns a page that holds enough", blank + ".\n\n" + letters(40) + ".", {101, 41}},
        {"but not one that is almost empty", "b a.\n\n" + letters(40) + ".", {47}},
        {"a scrap joins the page before it", blank + ".\n\n" + letters(20) + ".", {124}},
        {"scripts without blanks have shorter pages", wide + "。\n\n" + letters(19, "字") + "。", {33, 20}},
        {"closing quotes stay with their sentence", blank + ".» " + blank + ".", {102, 101}},
    };
    for (const auto& [why, text, pages] : cases) {
        std::vector<size_t> found;
        for (const Text& page : StoryPages::split(text)) found.push_back(text::length(text::trim(page)));
        EXPECT_EQ(found, pages) << why;
    }
}


TEST(StoryPanel, HasATitleWhereNothingAboveItNamesIt) {
    Sim::new_game(7);
    for (const bool embedded : {false, true}) {
        Stage stage;
        Robot robot(stage);
        auto panel = make<StoryPanel>();
        panel->meta().set("hub_embedded", embedded);
        Node& shown = stage.root().adopt(std::move(panel));
        robot.frames(2);
        ASSERT_FALSE(shown.children().empty());
        EXPECT_EQ(dynamic_cast<Label*>(shown.children()[0]) == nullptr, embedded);
    }
}

TEST(StoryPanel, PaysAndTakesAnAnswer) {
    Sim::new_game(7);
    for (const char* id : {"c01", "c02", "c03", "c04"}) StoryLogic::state().list("unlocked").append(id);
    Stage stage;
    Robot robot(stage);
    stage.resize({1280, 1000});
    stage.root().add<StoryPanel>().cover();
    robot.frames(5);
    ASSERT_TRUE(robot.press("Claim"));
    EXPECT_TRUE(StoryLogic::is_claimed("c04"));
    robot.frames(5);
    EXPECT_EQ(robot.find("Claim"), nullptr);

    ASSERT_TRUE(robot.press("Read"));
    robot.frames(5);
    ASSERT_TRUE(robot.press(*robot.find<ChoiceButton>()));
    EXPECT_EQ(StoryLogic::choice_of("c04"), "share_bread");
    robot.frames(5);
    EXPECT_EQ(robot.find<ChoiceButton>(), nullptr);
}

TEST(StoryPanel, OpensTheEarlierChapterThatStillPays) {
    Sim::new_game(7);
    for (const char* id : {"c01", "c02", "c03", "c04"}) StoryLogic::state().list("unlocked").append(id);
    for (const char* id : {"c01", "c03", "c04"}) StoryLogic::claim(id);
    Stage stage;
    Robot robot(stage);
    stage.resize({1280, 600});
    stage.root().add<Scroll>().cover().add<StoryPanel>();
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("Claim"));
    EXPECT_TRUE(StoryLogic::is_claimed("c02"));
}

TEST(StoryPanel, ShowsTheCurrentChapterFromItsRow) {
    Sim::new_game(7);
    for (const StoryLogic::Chapter& chapter : StoryLogic::chapters()) StoryLogic::state().list("unlocked").append(chapter.id);
    Stage stage;
    Robot robot(stage);
    stage.resize({1280, 600});
    auto& scroll = stage.root().add<Scroll>().cover();
    scroll.add<StoryPanel>();
    robot.frames(5);
    scroll.value(scroll.furthest());
    robot.frames(5);
    ASSERT_TRUE(robot.press(*stage.all<HubKit::ActionCard>().back()));
    robot.seconds(1);
    EXPECT_EQ(scroll.value().y, 0);
    EXPECT_NE(robot.find("ChapterLegend"), nullptr);
}

TEST(StoryPanel, LeadsFromTheLastAnswerToTheEnding) {
    Sim::new_game(7);
    for (const StoryLogic::Chapter& chapter : StoryLogic::chapters())
        if (chapter.id != "c24") StoryLogic::state().list("unlocked").append(chapter.id);
    Stage stage;
    Robot robot(stage);
    stage.resize({1280, 600});
    auto& scroll = stage.root().add<Scroll>().cover();
    scroll.add<StoryPanel>();
    robot.seconds(1);
    scroll.value(scroll.furthest());
    StoryLogic::choose("c23", "leave_chair");
    StoryLogic::advance();
    robot.seconds(1);
    EXPECT_NE(StoryLogic::ending(), "");
    EXPECT_EQ(scroll.value().y, 0);
}

TEST(ChapterReader, GoesFromTheSpokenLineToTheEnd) {
    Sim::new_game(7);
    Stage stage;
    Robot robot(stage);
    stage.resize({1280, 800});
    Handle<ChapterReader> reader = &ChapterReader::open(stage.root(), StoryLogic::chapter_def("c01"));
    robot.seconds(1);
    EXPECT_NE(robot.find("Listen"), nullptr);
    reader->back();
    EXPECT_EQ(reader->page(), 0);

    ASSERT_TRUE(robot.press("Next"));
    EXPECT_EQ(robot.find("Listen"), nullptr);
    int pages = 1;
    for (; reader && pages < 30; ++pages) {
        robot.seconds(1);
        if (reader) robot.press("Next");
    }
    EXPECT_GT(pages, 5);
    EXPECT_LT(pages, 30) << "the last page closes the reader";
}

TEST(ChapterReader, ReadsAloudWhereTheSystemHasAVoice) {
    Sim::new_game(7);
    Stage stage;
    Robot robot(stage);
    stage.resize({1280, 800});
    ChapterReader& silent = ChapterReader::open(stage.root(), StoryLogic::chapter_def("c02"));
    robot.seconds(1);
    EXPECT_FALSE(robot.press("ReadAloud"));
    silent.close();
    robot.seconds(1);

    Text heard = "nothing yet";
    speech::pretend({"Kid One", "Anna"}, [&](const Text& text) { heard = text; });
    ChapterReader& reader = ChapterReader::open(stage.root(), StoryLogic::chapter_def("c02"));
    robot.seconds(1);
    ASSERT_TRUE(robot.press("ReadAloud"));
    EXPECT_EQ(heard, robot.find<Label>("Page")->text());
    reader.next();
    EXPECT_EQ(heard, "") << "the page was turned";
    robot.press("ReadAloud");
    stage.tell_all(Notice::Paused);
    EXPECT_EQ(heard, "") << "nobody sees it";
    heard = "somebody else";
    reader.close();
    robot.seconds(1);
    EXPECT_EQ(heard, "somebody else") << "only its own voice is stopped";
    speech::pretend({});
}
