#include "base/clock.h"
#include "base/sha256.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/shop/GiftCodeLogic.h"
#include "rules/shop/ShopLogic.h"

#include <gtest/gtest.h>

using GiftCodeLogic::Status;

namespace {

struct GiftCodes : testing::Test {
    GiftCodes() {
        wall::pretend(unix_time("2030-06-30T23:59:58"));
        Sim::new_game(7);
        auto code = [](const char* id, const char* letters, bool once) {
            return Record{{"id", id}, {"hash", sha256(Text("salt") + letters)}, {"once", once}, {"until", "2030-06-30"},
                          {"reward", Record{{"items", Record{{"skip_build_1h", 2}, {"finish_build", 1}}}}}};
        };
        const List codes = List::of(code("one", "ABCDEFGH", true), code("two", "AGAIN", false));
        GiftCodeLogic::catalogue().replace({{"salt", "salt"}, {"max_fails", 5}, {"pause_seconds", 60}, {"codes", codes}});
    }

    static Status type(const char* code) { return GiftCodeLogic::activate(code).status; }
};

}


TEST_F(GiftCodes, DigestsAreThoseOfEverybody) {
    EXPECT_EQ(sha256(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    EXPECT_EQ(sha256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(sha256("abcdbcdecdefdefgefghfghighijhijkijkljklmklmnlmnomnopnopq"),
              "248d6a61d20638b8e5c026930c3e6039a33ce45964ff2167f6ecedd419db06c1");
}

TEST_F(GiftCodes, AreReadHoweverTheyAreTyped) {
    for (const char* typed : {" abcd-efgh ", "ABCD EFGH", "abcd_efgh.", "abcd–efgh", "ab\u00a0cd\tefgh\n"})
        EXPECT_EQ(GiftCodeLogic::normalize(typed), "ABCDEFGH") << typed;
    EXPECT_EQ(type(" - – "), Status::Empty);

    const GiftCodeLogic::Result gift = GiftCodeLogic::activate("abcd efgh");
    EXPECT_EQ(gift.status, Status::Ok);
    EXPECT_EQ(gift.hours, 2);
    EXPECT_EQ(ShopLogic::owned("skip_build_1h"), 2);
    EXPECT_EQ(type("abcdefgh"), Status::Used);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(type("again"), Status::Ok);
    EXPECT_EQ(Sim::state().record("gift").list("used"), List::of("one", "two"));
    wall::advance(1);
    EXPECT_EQ(type("again"), Status::Ok) << "the last day counts";
    wall::advance(1);
    EXPECT_EQ(type("again"), Status::Expired);
}

TEST_F(GiftCodes, WhoGuessesHasToWait) {
    for (int64_t left : {4, 3, 2, 1}) EXPECT_EQ(GiftCodeLogic::activate("guess").left, left);
    const GiftCodeLogic::Result last = GiftCodeLogic::activate("guess");
    EXPECT_EQ(last.status, Status::Bad);
    EXPECT_EQ(last.wait, 60);
    wall::advance(-30);
    EXPECT_EQ(GiftCodeLogic::activate("abcdefgh").wait, 60) << "not longer, whatever the clock says";
    EXPECT_EQ(ShopLogic::inventory().size(), 0u);
    wall::advance(90);
    EXPECT_EQ(GiftCodeLogic::activate("guess").left, 4);
}
