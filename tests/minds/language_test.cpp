// What a thinking character makes of chat, in Russian and English.
#include "minds/CogLanguage.h"

#include "base/text.h"

#include <gtest/gtest.h>

namespace {

class Words : public testing::Test {
protected:
    ~Words() override { CogLanguage::set_filter({}); }

    void hear(const char* text, const char* who = "a", const char* hint = "") {
        CogLanguage::observe(bank, text, {who, hint}, now += 10);
    }
    void hear_often(int times) {
        for (int i = 0; i < times; ++i) hear("ok");
    }

    Record bank = CogLanguage::create();
    double now = 0;
};

}


TEST_F(Words, AreFoundInAnyText) {
    struct { const char* text; List words; } cases[] = {
        {"", {}},
        {"Ёлка don't 12345 a1 x я", List::of("елка", "dont", "a1", "я")},
        {"look: :smile: www.a.example (site.com) .com a@b", List::of("look", "com")},
        {"12 4 x 😀", {}},
        {"абвгдежзийклмнопрстуфхцчшщы да", List::of("да")},
    };
    for (const auto& [text, words] : cases) EXPECT_EQ(CogLanguage::tokenize(text), words) << text;
    std::string long_text;
    for (int i = 0; i < 70; ++i) long_text += "да ";
    EXPECT_EQ(CogLanguage::tokenize(long_text).size(), 64u);
}

TEST_F(Words, MeanSomething) {
    struct { const char *text, *intent, *topic; double val, confidence; } cases[] = {
        {"", "smalltalk", "", 0, 0},
        {"Привет!", "greet", "", 0.2, 0.57},
        {"Как дела?", "ask", "", 0, 0.27},
        {"не очень хорошо", "smalltalk", "", -0.336, 0.1},
        {"ненавижу", "insult", "", -0.5, 0.45 * 1.6 / 2.6 + 0.3},
        {":((", "smalltalk", "", -0.3, 0},
        {"пока", "bye", "", 0, 0.525},
        {"help my colony", "help_request", "base", 0, 0.45 * 1.6 / 2.6 + 0.3},
    };
    for (auto [text, intent, topic, val, confidence] : cases) {
        const CogLanguage::Understanding heard = CogLanguage::understand(bank, text);
        EXPECT_EQ(heard.intent, intent) << text;
        EXPECT_EQ(heard.topic, topic) << text;
        EXPECT_NEAR(heard.val, val, 1e-9) << text;
        EXPECT_NEAR(heard.confidence, confidence, 1e-9) << text;
    }
    EXPECT_NE(CogLanguage::understand(bank, "пока я не знаю что делать").intent, "bye");
    EXPECT_EQ(CogLanguage::understand(bank, "хахаха").trace, List::of("seed:joke<-хахаха", "seed:joke<-хахаха"));
    EXPECT_EQ(CogLanguage::understand(bank, "Как дела?").unknown, List::of("дела"));
}

TEST_F(Words, AreLearnedFromHowTheyAreUsed) {
    for (const char* meaning : {"smalltalk", "smalltalk", "smalltalk", "smalltalk", "smalltalk", "thanks"}) {
        EXPECT_EQ(CogLanguage::understand(bank, "спс").intent, meaning);
        hear("спс", "a", "thanks");
    }
    EXPECT_EQ(CogLanguage::understand(bank, "спс").trace, List::of("learned:thanks<-спс"));

    hear("да да да keel");
    EXPECT_EQ(bank.record("tok").record("да").whole("n"), 1);
    EXPECT_EQ(bank.record("bi").whole("да да"), 2);
    for (int i = 0; i < 2; ++i) hear("lantern");
    EXPECT_EQ(CogLanguage::curious_about(bank, "the lantern of Proxima спс, hello"), List::of("proxima", "lantern"));
}

TEST_F(Words, BecomeSayingsWhenSeveralUseThem) {
    hear("Всем привет! Как дела?");
    EXPECT_EQ(bank.record("phr").record("всем привет").text("intent"), "greet");
    EXPECT_EQ(bank.record("phr").record("как дела").text("intent"), "ask");
    for (int i = 0; i < 5; ++i) hear("Всем привет!");
    EXPECT_EQ(CogLanguage::stats(bank).reusable, 0u) << "one speaker is not the people";
    hear("Всем привет!", "b");
    EXPECT_EQ(CogLanguage::stats(bank).reusable, 1u);

    hear_often(300);
    int learned = 0;
    for (int i = 0; i < 400; ++i) {
        const Text line = CogLanguage::compose(bank, "greet", "", {{"openness", 1.0}}, fmt("%d", i), List::of("Good watch."));
        EXPECT_EQ(line, CogLanguage::compose(bank, "greet", "", {{"openness", 1.0}}, fmt("%d", i), List::of("Good watch.")));
        EXPECT_TRUE(line == "Всем привет" || line == "Good watch.") << line.view();
        learned += line == "Всем привет";
    }
    EXPECT_NEAR(learned, 100, 30);
    CogLanguage::set_filter([](const Text& text) { return !text::has(text, "привет"); });
    EXPECT_EQ(CogLanguage::stats(bank).reusable, 0u) << "what may not be said any more is not";
}

TEST_F(Words, ThatLeadElsewhereAreNeverPassedOn) {
    for (const char* text : {"write me on telegram", "my number 12345", "see site.com now", "call 12 34 567 please"})
        for (const char* who : {"a", "a", "b", "c"}) hear(text, who);
    EXPECT_TRUE(bank.record("phr").empty());
    EXPECT_TRUE(bank.record("tok").has("number"));
}

TEST_F(Words, AreForgotten) {
    hear("rare rare keel");
    for (int i = 0; i < 3; ++i) hear("often");
    CogLanguage::forget(bank, now + 7 * 86400);
    EXPECT_FALSE(bank.record("tok").has("rare"));
    EXPECT_TRUE(bank.record("tok").has("often"));
    EXPECT_TRUE(bank.record("phr").empty());

    for (int i = 0; i < 3100; ++i) hear(fmt("w%d", i).c_str());
    EXPECT_LE(bank.record("tok").size(), 3000u);
    EXPECT_GE(bank.record("tok").size(), 2700u);
}
