#include "base/translate.h"
#include "rules/bots/BotVoice.h"

#include <gtest/gtest.h>

namespace {

SlotValues cargo() {
    SlotValues values;
    values.res = "energy";
    values.amount = 250;
    values.price = {"water", 40};
    values.n = 7;
    values.nick = "{price}";
    return values;
}

}


TEST(Voice, SlotsAreFilledAsPeopleSpeak) {
    constexpr std::pair<const char*, const char*> RUSSIAN[] = {
        {"куплю {amount} {res}", "куплю 250 энергии"}, {"нет {res}", "нет энергии"}, {"возьми {res}", "возьми энергию"},
        {"{res} кончается", "энергия кончается"}, {"{amount} {res} за {price}", "250 энергии за 40 воды"},
        {"комиссия {n}%", "комиссия 30%"}, {"{n} сделок в день", "3 сделок в день"}, {"до {n}% от предела", "до 10% от предела"},
        {"ещё {n} дней", "ещё 7 дней"}, {"привет, {nick}!", "привет, price!"}, {"{ничего} осталось", " осталось"}};
    for (const auto& [phrase, expected] : RUSSIAN) EXPECT_EQ(BotVoice::fill(phrase, cargo(), Language::Russian), expected);
    EXPECT_EQ(BotVoice::fill("{amount} {res}, {price}", cargo(), Language::English), "250 energy, 40 water");
}

TEST(Voice, WhoNamesTheFeeKnowsIt) {
    for (Language language : {Language::Russian, Language::English})
        for (int seed = 0; seed < 50; ++seed) {
            VoiceOptions options;
            options.seed = seed;
            options.values = cargo();
            options.must = {"комисс", "fee"};
            const Text line = BotVoice::say({"T_FEE_LIMIT"}, language, options).text;
            EXPECT_TRUE(text::has(line, "30%")) << line.view();
        }
}

TEST(Voice, NobodyClaimsToBeHuman) {
    for (const char* text : {"я не бот, я человек", "i’m human", "im not a bot"}) EXPECT_TRUE(BotVoice::claims_human(text)) << text;
    for (const char* text : {"я бот, а не человек", "я андроид, да", "i’m a bot, not a human"})
        EXPECT_FALSE(BotVoice::claims_human(text)) << text;
    for (Language language : {Language::Russian, Language::English})
        for (const char* intent : {"BOT_ARE_YOU", "BOT_REAL_PERSON", "BOT_PROVE", "BOT_WHO_MADE", "BOT_CAPTAIN_ROLE", "Q_BOT_ICON"})
            for (int seed = 0; seed < 40; ++seed) {
                VoiceOptions options;
                options.seed = seed;
                options.arch = Arch(seed % WORDS<Arch>.size());
                const Text answer = BotVoice::bot_check(intent, seed % 3, seed % 2, language, options).text;
                EXPECT_TRUE(BotVoice::says_bot(answer) && !BotVoice::claims_human(answer)) << answer.view();
            }
}

TEST(Voice, ACryIsAnsweredWhateverWasSaidBefore) {
    VoiceOptions options;
    for (int i = 0; i < 40; ++i) {
        const VoiceLine line = BotVoice::safety_reply(Language::Russian, options);
        ASSERT_FALSE(line.empty());
        EXPECT_TRUE(BotVoice::says_bot(line.text)) << line.text.view();
        options.recent.append(line.hash);
    }
}

TEST(Voice, NobodySendsPlayersForACodeOrAListOfClans) {
    for (Language language : {Language::Russian, Language::English})
        for (size_t arch = 0; arch < WORDS<Arch>.size(); ++arch) {
            VoiceOptions options;
            options.arch = Arch(arch);
            options.reply = true;
            options.must = {"код", "списо", "code", "list"};
            const Text line = BotVoice::say({"Q_CLAN", "U_JOIN_CLAN", "U_LEAVE"}, language, options).text;
            EXPECT_TRUE(line.empty()) << line.view();
        }
}

TEST(Voice, ButtonsAreCalledAsTheyAre) {
    translations::set_locale("ru");
    const Text answer = BotVoice::kb_answer({"как", "добавить", "в", "друзья"}, Language::Russian, {}).text;
    EXPECT_TRUE(text::has(answer, fmt("«%s»", text::lower(tr("social.friends.add"))))) << answer.view();
}

// Whoever the player meets is played by the game.
TEST(Voice, NobodyPromisesOtherPlayers) {
    for (Language language : {Language::Russian, Language::English}) {
        VoiceOptions options;
        options.must = {"живые игроки", "live players"};
        const Text line = BotVoice::say({"BOT_REAL_PERSON"}, language, options).text;
        EXPECT_TRUE(line.empty()) << line.view();
    }
}

TEST(Voice, KnowsWhereTheWeekAndPowerStand) {
    for (const std::vector<std::string>& asked : {std::vector<std::string>{"when", "does", "the", "week", "end"}, {"raise", "my", "power"}})
        EXPECT_TRUE(text::has(BotVoice::kb_answer(asked, Language::English, {}).text, "hq")) << asked[1];
    for (const std::vector<std::string>& asked : {std::vector<std::string>{"когда", "кончается", "неделя"}, {"как", "поднять", "мощь"}})
        EXPECT_TRUE(text::has(BotVoice::kb_answer(asked, Language::Russian, {}).text, "штаб")) << asked[1];
}

// Who sells never speaks like a buyer, and nobody offers what is gone.
TEST(Voice, TradersKeepToTheirSide) {
    const std::vector<const char*> buying = {"куплю", "беру ", "дороговато"}, selling = {"продаю", "отдам"};
    for (bool sells : {true, false})
        for (int seed = 0; seed < 200; ++seed) {
            VoiceOptions options;
            options.seed = seed;
            options.values = cargo();
            options.sells = sells;
            const Text line = BotVoice::say({"T_OFFER", "T_COUNTER", "T_CONCEDE"}, Language::Russian, options).text;
            ASSERT_FALSE(line.empty());
            for (const char* word : sells ? buying : selling)
                EXPECT_FALSE(text::has(line, word)) << line.view();
        }
}
