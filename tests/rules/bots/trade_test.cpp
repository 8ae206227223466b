#include "base/files.h"
#include "rules/bots/BotActions.h"
#include "rules/bots/BotChat.h"
#include "rules/bots/BotMemory.h"
#include "rules/bots/BotState.h"
#include "rules/bots/BotTrade.h"
#include "rules/economy/StorageLogic.h"
#include "rules/mind/BotMind.h"
#include "tests/rules/bots/captains.h"

namespace {

struct Trade : Captains {
    Trade() {
        for (const char* res : {"metal", "water", "energy"}) Sim::add_resource(res, 600 - Sim::get_resource(res));
    }

    static double held(const char* res) { return Sim::get_resource(res); }

    static Captain seller() {
        for (const Captain& captain : SocialLogic::captains())
            if (SocialLogic::is_online(captain) && BotState::stock_of(captain).whole("metal") >= 200) return captain;
        return {};
    }

    // The letter under which the button stands.
    static Record agree(const Captain& captain) {
        for (const char* message : {"buy 100 metal for water", "deal"}) {
            EXPECT_EQ(SocialLogic::dm_send(captain.id, message), "");
            pass(60);
        }
        return last_letter(captain).action;
    }

    static void start_again() {
        reset_catalogues();
        translations::set_locale("en");
        ASSERT_TRUE(Sim::load());
    }
};

}


TEST_F(Trade, IsPaidOnce) {
    const Captain captain = seller();
    const Record action = agree(captain);
    ASSERT_EQ(action.text("kind"), "trade");
    const int64_t price = action.record("give").whole("amt");
    EXPECT_EQ(BotActions::perform(captain.id, action), "");
    EXPECT_EQ(held("metal"), 670) << "of a hundred the tide keeps thirty";
    EXPECT_EQ(held("water"), 600 - price);
    EXPECT_TRUE(text::has(Sim::log_text(Sim::log().last()), tr("res.water"))) << Sim::log_text(Sim::log().last()).view();
    EXPECT_EQ(BotActions::perform(captain.id, action), "state");
    EXPECT_EQ(held("metal"), 670);
    EXPECT_EQ(BotMemory::rel(captain.id), 1);
    EXPECT_EQ(BotTrade::deals_left(), 2);

    start_again();
    EXPECT_EQ(held("metal"), 670);
    bool done = false;
    for (const ChatMessage& letter : SocialLogic::dm_messages(captain.id)) done = done || letter.action.text("state") == "done";
    EXPECT_TRUE(done);
}

TEST_F(Trade, TheLogNamesTheGoodsAlsoWhenTheTideKeptThemAll) {
    const Captain captain = seller();
    Record action = BotTrade::new_action(BotTrade::DealKind::Trade, captain.id, 1);
    action.set("give", Goods{"water", 1}.stored());
    action.set("get", Goods{"metal", 1}.stored());
    ASSERT_EQ(BotActions::perform(captain.id, action), "");
    EXPECT_TRUE(text::ends(Sim::log_text(Sim::log().last()), tr("res.metal") + " 0")) << Sim::log_text(Sim::log().last()).view();
}

// The program dies after the game was saved, before the profile was.
TEST_F(Trade, ACrashInTheMiddleCostsNobodyAnything) {
    const Captain captain = seller();
    const Record action = agree(captain);
    const auto profile = user::read("profile.json");
    ASSERT_TRUE(profile);
    ASSERT_EQ(BotActions::perform(captain.id, action), "");
    const double metal = held("metal"), water = held("water");

    user::write("profile.json", *profile);
    start_again();
    const Record again = last_letter(captain).action;
    ASSERT_EQ(again.text("state"), "open");
    EXPECT_EQ(BotActions::perform(captain.id, again), "");
    EXPECT_EQ(held("metal"), metal);
    EXPECT_EQ(held("water"), water);
    EXPECT_EQ(BotTrade::deals_left(), 2) << "but the books are kept";
}

TEST_F(Trade, HasLimits) {
    const Captain captain = seller();
    const Record stock = {{"metal", 5000}, {"water", 5000}, {"dark_matter", 9}};
    const int64_t most = BotTrade::volume_limit("metal");
    struct Case { Goods give, get; const char* code; };
    const Case all[] = {{{"water", 100}, {"metal", 100}, ""}, {{"water", 0}, {"metal", 100}, "bad"}, {{"metal", 9}, {"metal", 9}, "bad"},
                        {{"water", 100}, {"dark_matter", 1}, "protected"}, {{"water", most + 1}, {"metal", 100}, "volume"},
                        {{"water", 100}, {"metal", most + 1}, "volume"}, {{"volatiles", 190}, {"metal", 100}, "no_stock"},
                        {{"water", 100}, {"energy", 100}, "bot_stock"}};
    for (const Case& one : all)
        EXPECT_EQ(BotTrade::check({one.give, one.get}, Arch::Any, stock), one.code) << one.give.res.view() << one.get.res.view();

    Sim::add_resource("metal", StorageLogic::room("metal") - 69);
    EXPECT_EQ(BotTrade::check({{"water", 100}, {"metal", 100}}, Arch::Any, stock), "full");
    Sim::add_resource("metal", -1);
    EXPECT_EQ(BotTrade::check({{"water", 100}, {"metal", 100}}, Arch::Any, stock), "") << "what arrives counts";

    const Record action = agree(captain);
    pass(901);
    EXPECT_EQ(BotActions::perform(captain.id, action), "expired");
    BotMemory::section().set("trade", Record{{"day", utc_day(wall::now())}, {"n", 3}});
    EXPECT_EQ(BotTrade::check({{"water", 100}, {"metal", 100}}, Arch::Any, stock), "limit_day");
    pass(86400);
    EXPECT_EQ(BotTrade::deals_left(), 3);

    const auto gift = [&](int64_t seed) { return BotTrade::new_action(BotTrade::DealKind::GiftIn, captain.id, seed, {"water", 20}); };
    EXPECT_EQ(BotActions::perform(captain.id, gift(1)), "");
    EXPECT_EQ(BotActions::perform(captain.id, gift(2)), "expired") << "one in four days, however many are on offer";
}

TEST_F(Trade, CaptainsGiveAgainInANewGame) {
    const Captain captain = seller();
    ASSERT_EQ(BotActions::perform(captain.id, BotTrade::new_action(BotTrade::DealKind::GiftIn, captain.id, 1, {"water", 20})), "");
    EXPECT_FALSE(BotTrade::may_give());
    Sim::new_game(8);
    EXPECT_TRUE(BotTrade::may_give());
}

TEST_F(Trade, ADebtOutlivesGamesAndWorlds) {
    const Captain lender = captain(Arch::Donor).empty() ? captain(Arch::Mentor) : captain(Arch::Donor);
    const Text id = lender.id;
    const Record loan = BotTrade::new_action(BotTrade::DealKind::Loan, id, 1, {"water", 30});
    ASSERT_EQ(BotActions::perform(id, loan), "");
    EXPECT_EQ(held("water"), 630);
    EXPECT_EQ(BotMind::open_debts(lender), 1);

    start_again();
    ProfileLogic::profile().set("server", "largo");
    ProfileLogic::apply_server_slot();
    Sim::new_game(9);
    Sim::add_resource("water", 100);
    EXPECT_EQ(BotMind::open_debts(lender), 1);
    EXPECT_EQ(BotActions::perform(id, BotTrade::new_action(BotTrade::DealKind::GiftOut, id, 2, {"water", 29})), "");
    EXPECT_EQ(BotMind::open_debts(lender), 1) << "not quite";
    EXPECT_EQ(BotActions::perform(id, BotChat::reply(lender, "отдаю долг", BotChat::Channel::Letters).action), "");
    EXPECT_EQ(BotMind::open_debts(lender), 0) << "what was owed needn't be said";
}

TEST_F(Trade, WhoSleepsSaysThanksInTheNextWatch) {
    const Captain captain = seller();
    while (SocialLogic::is_online(captain)) pass(600);
    for (int64_t water : {30, 20})
        ASSERT_EQ(BotActions::perform(captain.id, BotTrade::new_action(BotTrade::DealKind::GiftOut, captain.id, 1, {"water", water})), "");
    EXPECT_TRUE(SocialLogic::dm_messages(captain.id).empty());
    EXPECT_EQ(SocialLogic::dm_send(captain.id, "hello, how are you?"), "");

    pass(SocialLogic::next_online(captain, wall::now()) - wall::now() + 600);
    EXPECT_EQ(SocialLogic::dm_messages(captain.id).size(), 4u) << "twice thanks, and an answer to the letter";
}

TEST_F(Trade, WhatASleeperOffersCanBeTakenInTheMorning) {
    const Captain captain = seller();
    const auto sleeps = [&] { return SocialLogic::next_online(captain, wall::now()) - wall::now(); };
    while (sleeps() < 5000) pass(600);
    for (const char* message : {"buy 100 metal for water", "deal"}) {
        ASSERT_EQ(SocialLogic::dm_send(captain.id, message), "");
        pass(2000);
    }
    ASSERT_TRUE(last_letter(captain).mine());
    pass(sleeps() + 3600);                             // the player comes later still
    EXPECT_EQ(BotActions::perform(captain.id, last_letter(captain).action), "");
}

TEST_F(Trade, AnOfferStaysInItsWorld) {
    const Captain captain = seller();
    const Record action = agree(captain);
    ProfileLogic::profile().set("server", "largo");
    EXPECT_EQ(BotActions::perform(captain.id, action), "expired");
}

TEST_F(Trade, HagglingComesToAnEnd) {
    const Captain captain = seller();
    const Record stock = BotState::stock_of(captain);
    auto say = [&](const char* message) {
        pass(30);
        return BotTrade::plan(captain, BotBrain::analyze(message, {Language::English, true}), stock, 1);
    };
    const TradePlan first = say("buy 100 metal for water");
    ASSERT_EQ(first.kind, TradePlan::Offer);
    EXPECT_EQ(first.get.amount, 100);
    const TradePlan next = say("too expensive");
    ASSERT_EQ(next.kind, TradePlan::Concede);
    EXPECT_LT(next.give.amount, first.give.amount);
    EXPECT_EQ(say("how about 10 water").kind, TradePlan::Refuse) << "nobody sells for a tenth";
    int pushes = 0;
    while (BotTrade::in_talks(captain.id) && pushes < 12) {
        say("cheaper");
        ++pushes;
    }
    EXPECT_LT(pushes, 10);
    EXPECT_EQ(BotMemory::rel(captain.id), -1);
    EXPECT_EQ(say("deal").kind, TradePlan::None);
}

TEST_F(Trade, ANewOfferIsNoPriceForTheOldOne) {
    const Captain captain{.id = "100001", .arch = Arch::Trader};
    const Record stock = {{"metal", 900}, {"water", 900}};
    TradePlan last;
    for (const char* message : {"200 energy for metal", "sell 100 metal for water"})
        last = BotTrade::plan(captain, BotBrain::analyze(message, {Language::English, true}), stock, 1);
    EXPECT_EQ(last.kind, TradePlan::Offer);
    EXPECT_EQ(last.give.res, "metal");
    EXPECT_EQ(last.get.res, "water");
}

TEST_F(Trade, WhoRepeatsWhatWasOfferedAgreesToIt) {
    const Captain captain{.id = "100001", .arch = Arch::Trader};
    auto say = [&](const Text& message) {
        return BotTrade::plan(captain, BotBrain::analyze(message, {Language::English, true}), {{"metal", 900}}, 1);
    };
    for (const char* answer : {"ok, {m} metal for {w} water", "ok, {w} water for {m} metal", "i'll take the metal"}) {
        say("buy 100 metal for water");
        const TradePlan offer = say("cheaper");
        const TradePlan plan = say(fill(answer, {{"m", offer.get.amount}, {"w", offer.give.amount}}));
        EXPECT_EQ(plan.kind, TradePlan::Fix) << answer;
        EXPECT_EQ(plan.give.amount, offer.give.amount);
        BotTrade::end_talks(captain.id);
    }
    const TradePlan offer = say("buy 100 metal for water");
    const TradePlan other = say(fmt("%d metal for %d energy", offer.get.amount, offer.give.amount));
    EXPECT_EQ(other.kind, TradePlan::Offer);
    EXPECT_EQ(other.give.res, "energy");
}

TEST_F(Trade, WhoFindsWhatWasOfferedTooMuchHasNotAgreedToIt) {
    const Captain captain{.id = "100001", .arch = Arch::Trader};
    auto say = [&](const Text& message) {
        return BotTrade::plan(captain, BotBrain::analyze(message, {Language::English, true}), {{"metal", 900}}, 1);
    };
    for (const char* answer : {"%d water is too much", "i don't have %d water", "не дам %d воды"}) {
        const int64_t asked = say("buy 100 metal for water").give.amount;
        const TradePlan next = say(fmt(answer, asked));
        EXPECT_EQ(next.kind, TradePlan::Concede) << answer;
        EXPECT_LT(next.give.amount, asked);
        BotTrade::end_talks(captain.id);
    }
}

TEST_F(Trade, WhoWantsToBuyWhatHeWasToPayWithBeginsAnew) {
    const Captain captain{.id = "100001", .arch = Arch::Trader};
    auto say = [&](const Text& message) {
        return BotTrade::plan(captain, BotBrain::analyze(message, {Language::English, true}), {{"metal", 900}, {"water", 900}}, 1);
    };
    for (const auto& [answer, wanted] : {std::pair{"buy %d water", "water"}, {"i'll buy it for %d water", "metal"},
                                         {"ok i'll buy, %d water", "metal"}}) {
        EXPECT_EQ(say(fmt(answer, say("buy 100 metal for water").give.amount)).get.res, wanted) << answer;
        BotTrade::end_talks(captain.id);
    }
}

TEST_F(Trade, ACaptainStandsByWhatItOffersInTheChat) {
    Captain captain;
    Terms offer;
    while (captain.id.empty()) {
        pass(300);
        for (const Captain& one : BotWorld::online_at(wall::now())) {
            const Terms told = BotWorld::standing_offer(one.id).offer;
            if (!BotTrade::check(told, one.arch, BotState::stock_of(one)).empty()) continue;
            captain = one;
            offer = told;
        }
    }
    auto asked_for = [&](const Text& message) {
        BotMemory::set_offer(captain.id, {}, "");
        BotChat::reply(captain, message, BotChat::Channel::Letters);
        BotTrade::end_talks(captain.id);
        const Terms last = BotMemory::last_offer(captain.id);
        return last.get == offer.get ? last.give.amount : 0;
    };
    const Text cargo = BotTrade::amount_text(offer.get, Language::English), price = BotTrade::amount_text(offer.give, Language::English);
    for (const Text& message : {"buy " + cargo, cargo + " for " + price, price + " for " + cargo})
        EXPECT_EQ(asked_for(message), offer.give.amount) << message.view();
    pass(BotTrade::action_seconds());
    EXPECT_NE(asked_for("buy " + cargo), offer.give.amount);
}

TEST_F(Trade, ACaptainNamesWhatRanOutAndNotWhatIsOffered) {
    const Captain captain{.id = "100001", .arch = Arch::Trader};
    for (const char* message : {"i can trade 50 metal for 20 titanium", "sell 100 metal for titanium", "buy 20 titanium for metal"}) {
        const Analysis heard = BotBrain::analyze(message, {Language::English, true});
        const TradePlan plan = BotTrade::plan(captain, heard, {{"metal", 900}}, 1);
        EXPECT_EQ(plan.kind, TradePlan::NoStock) << message << " " << heard.intent.view();
        EXPECT_EQ(plan.get.res, "titanium") << message;
    }
}

TEST_F(Trade, TheThirdOkClosesADealAsTheFirstDoes) {
    const Captain captain = seller();
    BotReply reply;
    for (const char* message : {"ok", "ok", "buy 100 metal for water", "ok"}) {
        reply = BotChat::reply(captain, message, BotChat::Channel::Letters);
        pass(60);
    }
    EXPECT_EQ(reply.action.text("kind"), "trade") << reply.text.view();
}

// Of six plasma none can be split: the same terms are a limit, not a concession.
TEST_F(Trade, NobodyConcedesNothing) {
    const Captain captain{.id = "100001", .arch = Arch::Trader};
    const Record stock = {{"plasma", 6}};
    TradePlan last;
    for (const char* message : {"200 energy for plasma", "more", "more", "more", "more"}) {
        Analysis heard = BotBrain::analyze(message, {Language::English, true});
        if (text::has(message, "more")) heard.intent = "T_COUNTER";
        const TradePlan plan = BotTrade::plan(captain, heard, stock, 1);
        EXPECT_FALSE(plan.kind == TradePlan::Concede && plan.get.amount == last.get.amount) << message;
        last = plan;
    }
}

// Of a single one the tide leaves nothing.
TEST_F(Trade, WhatIsPaidArrives) {
    const Captain captain{.id = "100001", .arch = Arch::Trader};
    const Record stock = {{"exotic", 900}, {"metal", 700}, {"water", 800}};
    Sim::add_resource("diamond", StorageLogic::cap("diamond"));
    struct Case { const char* message, *paid; };
    for (const auto& [message, paid] : {Case{"sell 30 metal", "water"}, {"sell 30 metal for exotic matter", ""}, {"buy 30 metal", "water"},
                                        {"buy 30 metal for diamond", ""}, {"buy 1 exotic matter", ""}, {"sell 200 metal", "exotic"}}) {
        const TradePlan plan = BotTrade::plan(captain, BotBrain::analyze(message, {Language::English, true}), stock, 1);
        EXPECT_EQ(plan.sells ? plan.give.res : plan.get.res, paid) << message;
        BotTrade::end_talks(captain.id);
    }
}

TEST_F(Trade, NobodySellsForASingleOneThatNeverArrives) {
    const Captain captain{.id = "100001", .arch = Arch::Trader};
    TradePlan last;
    for (const char* message : {"sell 200 metal for water", "for 1 water", "deal"})
        last = BotTrade::plan(captain, BotBrain::analyze(message, {Language::English, true}), {{"water", 900}}, 1);
    EXPECT_EQ(last.kind, TradePlan::Fix);
    EXPECT_GT(last.get.amount, 100);
}

TEST_F(Trade, WhoHasLittleLeftStillPaysNoMoreThanTheGoodsAreWorth) {
    const Captain captain{.id = "100001", .arch = Arch::Trader};
    Sim::add_resource("he3", 30);
    for (int64_t metal = 15; metal < 100; ++metal) {
        const Analysis heard = BotBrain::analyze("sell 30 he3 for metal", {Language::English, true});
        const TradePlan plan = BotTrade::plan(captain, heard, {{"metal", metal}}, 1);
        EXPECT_LE(BotTrade::quality(plan), 1) << plan.give.amount << " for " << plan.get.amount;
        BotTrade::end_talks(captain.id);
    }
}

TEST_F(Trade, ACaptainKeepsToThePriceItNamed) {
    const Captain captain{.id = "100001", .arch = Arch::Trader};
    Sim::add_resource("volatiles", 0.9 * StorageLogic::cap("volatiles") - held("volatiles"));
    for (int64_t metal : {9000, 130}) {
        TradePlan last;
        for (const char* message : {"sell volatiles for metal", "too expensive", "too expensive", "deal"})
            last = BotTrade::plan(captain, BotBrain::analyze(message, {Language::English, true}), {{"metal", metal}}, 1);
        EXPECT_EQ(last.kind, TradePlan::Fix) << metal;
        BotTrade::end_talks(captain.id);
    }
}

// Who asks about the game wants neither cargo nor a gift.
TEST_F(Trade, QuestionsAboutTheGameAreAnswered) {
    constexpr std::pair<const char*, const char*> ALL[] = {
        {"how much metal does a depot cost?", "card"}, {"can i have more than one colony?", "vessa"},
        {"what does the league give me?", "week"}, {"where do i find carbon?", "quarry"}, {"how do i get more energy?", "sun field"},
        {"how do i upgrade a building?", "colony"}, {"как долететь до другой звезды?", "звезд"},
        {"как поменять ник?", "лобби"}};
    for (const auto& [question, word] : ALL) {
        const BotReply reply = BotChat::reply(captain(Arch::Mentor), question, BotChat::Channel::Letters);
        EXPECT_TRUE(reply.action.empty() && text::has(text::lower(reply.text), word)) << question << ": " << reply.text.view();
        pass(900);
    }
    for (const char* talk : {"do you like music?", "are you content with your life?", "как живёшь?", "что ты сейчас делаешь?"}) {
        const Analysis heard = BotBrain::analyze(talk, {});
        EXPECT_TRUE(BotVoice::kb_answer(heard.tokens, heard.language, {}).empty()) << talk << ": no manual for small talk";
    }
}

// A hundred times there and back: nobody gets rich by going round in circles.
TEST_F(Trade, SwappingBackAndForthLoses) {
    for (const auto& [there, back] : {std::pair<Text, Text>{"metal", "water"}, {"energy", "volatiles"}, {"he3", "metal"}})
        for (size_t arch = 1; arch < WORDS<Arch>.size(); ++arch) {
            const Record stock = {{there, 100000}, {back, 100000}};
            const Captain captain{.id = fmt("%d", 100000 + arch), .arch = Arch(arch)};
            Analysis wish;
            wish.intent = "T_OFFER";
            wish.extract.res = there;
            wish.extract.res2 = back;
            wish.extract.amount = 50;
            Sim::add_resource(there, 100);
            const TradePlan plan = BotTrade::plan(captain, wish, stock, 1);
            if (plan.kind != TradePlan::Offer) continue;
            const double arrives = double(BotTrade::net_of(plan.get.amount)) * BotTrade::value(back);
            EXPECT_LT(arrives, 0.85 * double(plan.give.amount) * BotTrade::value(there)) << WORDS<Arch>[arch] << " " << there.view();
        }
}
