#include "base/random.h"
#include "rules/bots/BotChat.h"
#include "rules/bots/BotMemory.h"
#include "rules/bots/BotState.h"
#include "rules/chat/ChatLogic.h"
#include "rules/core/Sim.h"
#include "rules/mind/BotMind.h"
#include "tests/rules/bots/captains.h"
#include "tests/samples.h"

#include <set>

namespace {

struct Stream : Captains {};

bool reads_whole(const Text& text) {
    return !text.empty() && !text::has(text, "{") && !text::has(text, "  ") && !text::has(text, " ,") && !text::has(text, "%s");
}

}


// Days of it, as somebody reads it who never closes the chat.
TEST_F(Stream, NobodyRunsOutOfWords) {
    const int64_t days = samples(2, 7);
    for (const char* locale : {"ru", "en", "de"}) {
        begin(locale);
        std::map<Text, int> posts, watches;
        std::vector<Text> said;
        for (int64_t slot = 0; slot < days * 144; ++slot, pass(BotWorld::SLOT)) {
            for (const Captain& captain : BotWorld::online_at(wall::now())) ++watches[captain.id];
            for (const BotWorld::Post& post : BotWorld::slot_messages(int64_t(wall::now() / BotWorld::SLOT))) {
                ++posts[post.from];
                ASSERT_TRUE(reads_whole(post.text)) << post.text.view();
                said.push_back(post.text);
            }
        }
        EXPECT_GT(said.size(), size_t(days) * 500) << locale;
        constexpr int LONG_ENOUGH = 60;                    // slots on watch
        for (const auto& [id, count] : watches)
            EXPECT_TRUE(count < LONG_ENOUGH || posts[id] > 0) << SocialLogic::bot(id).nick.view();

        // Of a phrase with figures or names in it the filled texts differ: the whole ones tell enough.
        std::map<Text, size_t> last;
        for (size_t i = 0; i < said.size(); ++i) {
            const auto before = last.find(said[i]);
            EXPECT_TRUE(before == last.end() || i - before->second > 200) << said[i].view();
            last[said[i]] = i;
        }
    }
}

TEST_F(Stream, AnAbsenceBringsOnlyTheLastMinutes) {
    EXPECT_GT(BotWorld::tick_light(), 0);
    const size_t before = ChatLogic::messages("global").size();
    pass(3 * 3600);
    const double now = wall::now();
    const int64_t delivered = BotWorld::tick_light();
    const ChatMessages all = ChatLogic::messages("global");
    EXPECT_EQ(all.size(), before + size_t(delivered));
    for (size_t i = before; i < all.size(); ++i) EXPECT_GT(all[i].t, now - 1200);
    EXPECT_EQ(BotWorld::tick_light(), 0) << "nothing comes twice";
}

TEST_F(Stream, APlayerIsAnswered) {
    BotWorld::tick_light();
    int answered = 0;
    for (int i = 0; i < 10; ++i, pass(120)) answered += BotWorld::on_player_message(fmt("hello everyone, day %d", i)) > 0;
    EXPECT_GE(answered, 6);

    const Captain called = BotWorld::online_at(wall::now()).at(0);
    int by_name = 0;
    for (int i = 0; i < 10; ++i, pass(120)) {
        BotWorld::on_player_message(fmt("%s, what should i build after the mine? %d", called.nick, i));
        pass(40);
        BotWorld::tick_light();
        const ChatMessages all = ChatLogic::messages("global");
        by_name += std::any_of(all.begin(), all.end(), [&](const ChatMessage& one) { return text::ends(one.id, "-" + called.id); });
    }
    EXPECT_GE(by_name, 6);
}

TEST_F(Stream, WhoTakesAnOfferIsAnsweredByWhoMadeIt) {
    int answers = 0;
    for (int i = 0; i < 1000 && answers < 5; ++i, pass(300)) {
        BotWorld::Post last;
        for (const Captain& captain : BotWorld::online_at(wall::now()))
            if (const BotWorld::Post post = BotWorld::standing_offer(captain.id); post.t > last.t) last = post;
        if (last.from.empty()) continue;
        BotMemory::world().set("pending", List());
        BotWorld::on_player_message("i'll take it");
        for (Record answer : BotMemory::world().list("pending")) {
            EXPECT_EQ(answer.text("from"), last.from);
            EXPECT_TRUE(text::has(answer.text("text"), "dm") || text::has(answer.text("text"), "pm")) << answer.text("text").view();
            ++answers;
        }
    }
    EXPECT_EQ(answers, 5);
}

TEST_F(Stream, ACryIsHeardEvenByTheOffended) {
    const Captain offended = captain(Arch::Mentor);
    for (int i = 0; i < 3; ++i, pass(5)) BotChat::reply(offended, "you are a stupid idiot", BotChat::Channel::Letters);
    ASSERT_GT(BotMind::silent_left(offended), 0);
    for (int i = 0; i < 20; ++i, pass(60)) {
        EXPECT_EQ(BotWorld::on_player_message(i % 2 ? "i want to die" : offended.nick + " i want to die"), 1);
        pass(30);
        const int64_t before = int64_t(ChatLogic::messages("global").size());
        EXPECT_GT(BotWorld::tick_light(), 0);
        EXPECT_GT(int64_t(ChatLogic::messages("global").size()), before);
    }
}

TEST_F(Stream, TheStoryOfTheClanGoesOnWithTheGame) {
    BotWorld::update_bm_stage();
    EXPECT_EQ(SocialLogic::bm_stage(), 0);
    pass(5 * 86400);
    BotWorld::update_bm_stage();
    const int64_t reached = SocialLogic::bm_stage();
    EXPECT_GT(reached, 0);
    Sim::new_game(8);
    BotWorld::update_bm_stage();
    EXPECT_EQ(SocialLogic::bm_stage(), 0);
    Sim::state().ensure_record("black_mirror").set("stage", reached);
    BotWorld::update_bm_stage();
    EXPECT_EQ(SocialLogic::bm_stage(), reached) << "it never goes back";
}

// A new player isn't left alone, and isn't flooded either.
TEST_F(Stream, CaptainsWriteFirstNowAndThen) {
    ProfileLogic::memory_only = true;
    for (int minute = 0; minute < 2 * 1440; ++minute) {
        pass(60);
        BotWorld::tick_light();
    }
    const Threads threads = SocialLogic::dm_threads();
    EXPECT_GE(threads.size(), 1u);
    size_t letters = 0;
    for (const Thread& thread : threads) letters += SocialLogic::dm_messages(thread.public_id).size();
    EXPECT_LE(letters, 6u) << "two a day";
}

TEST_F(Stream, CaptainsWriteAlsoInAGameThatBeginsTheSameDay) {
    const auto evening = [] {
        for (int minute = 0; minute < 240; ++minute) {
            pass(60);
            BotWorld::tick_light();
        }
        return SocialLogic::unread_total();
    };
    const int64_t first = evening();
    Sim::new_game(8);
    EXPECT_GT(evening(), first);
}
