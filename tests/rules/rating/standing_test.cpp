// Where the player stands: in the league and on the leaderboards.
#include "base/numbers.h"
#include "base/translate.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/rating/BoardCaptains.h"
#include "rules/rating/BoardsLogic.h"
#include "rules/rating/RatingLogic.h"
#include "rules/stats/StatsLogic.h"
#include "tests/late_game/late_game.h"
#include "tests/playing.h"

#include <algorithm>
#include <set>

using BoardsLogic::Scope;
using RatingLogic::Scale;

namespace {

constexpr double DAY = 86400;

struct Standing : Playing {
    Standing() { StatsLogic::invalidate(); }

    static const RatingLogic::Entry& player(const std::vector<RatingLogic::Entry>& board) {
        return *std::find_if(board.begin(), board.end(), [](const auto& entry) { return entry.is_player; });
    }
};

}


// Rivals of the league are captains on the boards as well, and weigh the same there.
TEST_F(Standing, OnePlaceWhereverOneLooks) {
    late_game::build();
    StatsLogic::invalidate();
    for (const Scale scale : RatingLogic::SCALES) {
        const Text id = "power_" + word_of(scale);
        const std::vector<RatingLogic::Entry> league = RatingLogic::board(scale);
        const RatingLogic::Entry& me = player(league);
        EXPECT_EQ(me.rank, RatingLogic::player_rank(scale));
        EXPECT_EQ(me.score, BoardsLogic::player_score(id)) << id.view();
        EXPECT_EQ(me.score, nearest_whole(StatsLogic::metric(id))) << id.view();

        int64_t rank = 1, found = 0;
        for (const BoardsLogic::Row& row : BoardsLogic::full(id, Scope::AllWorlds)) {
            if (!text::starts(row.who, "rv_")) continue;
            ++found;
            rank += row.score >= me.score;
            const auto rival = std::find_if(league.begin(), league.end(), [&](const auto& entry) { return entry.id == row.who; });
            EXPECT_EQ(rival->score, row.score) << row.nick.view();
        }
        EXPECT_EQ(found, int64_t(RatingLogic::rivals().size()));
        EXPECT_EQ(rank, me.rank) << "among the same people the same place, on " << id.view();
    }
    EXPECT_EQ(RatingLogic::league().rank, RatingLogic::player_rank());
}

TEST_F(Standing, AWeekEndsWithOneReward) {
    EXPECT_EQ(RatingLogic::check_claim(), "not_ready");
    EXPECT_TRUE(RatingLogic::advance());
    EXPECT_FALSE(RatingLogic::advance());
    EXPECT_NEAR(RatingLogic::claim_seconds_left(), 7 * DAY, 1);

    Clock::skip(7 * DAY + 100);
    EXPECT_EQ(RatingLogic::check_claim(), "");
    const double metal = Sim::get_resource("metal");
    const Reward reward = RatingLogic::claim();
    EXPECT_EQ(Sim::get_resource("metal") - metal, reward.resources.real("metal"));
    EXPECT_GT(reward.resources.real("metal"), 0);
    EXPECT_TRUE(RatingLogic::claim().empty());
    EXPECT_EQ(RatingLogic::check_claim(), "claimed");
    EXPECT_NEAR(RatingLogic::claim_seconds_left(), 7 * DAY - 100, 1);

    for (int day = 0; day < 9; ++day) {
        Clock::skip(DAY);
        RatingLogic::advance();
    }
    EXPECT_EQ(Sim::state().record("rating").list("snaps").size(), 8u);
}

TEST_F(Standing, AWeekThatNeverWasEndsNoRewards) {
    RatingLogic::advance();
    Sim::state().record("rating").set("week_seen", 99999);
    RatingLogic::advance();
    Clock::skip(7 * DAY);
    RatingLogic::advance();
    EXPECT_EQ(RatingLogic::check_claim(), "");
}

TEST_F(Standing, WhoGrowsClimbsSinceYesterday) {
    RatingLogic::advance();
    EXPECT_EQ(player(RatingLogic::board(Scale::Economy)).delta_24h, 0);
    const int64_t before = RatingLogic::player_rank(Scale::Economy);
    for (Text id : Sim::ALL_RESOURCES) Sim::add_resource(id, 1e7);
    const int64_t now = RatingLogic::player_rank(Scale::Economy);
    EXPECT_LT(now, before);
    EXPECT_EQ(player(RatingLogic::board(Scale::Economy)).delta_24h, before - now);
}

TEST_F(Standing, CaptainsAreTheSamePeopleOnEveryDevice) {
    const std::vector<BoardCaptains::Captain>& all = BoardCaptains::all();
    EXPECT_EQ(all.size(), 270u);
    std::set<Text> ids;
    for (const BoardCaptains::Captain& captain : all) ids.insert(captain.public_id);
    EXPECT_EQ(ids.size(), all.size()) << "nobody stands there twice";
    EXPECT_EQ(BoardsLogic::participants(Scope::AllWorlds), 271);
    EXPECT_EQ(BoardsLogic::participants(Scope::World), 91);
}

TEST_F(Standing, EveryBoardHasItsPlaceForThePlayer) {
    for (const BoardCaptains::Board& board : BoardsLogic::boards()) {
        const Text& id = board.id;
        EXPECT_TRUE(has_tr("boards.name." + id)) << id.view();
        EXPECT_TRUE(StatsLogic::metric_ids().has(board.metric)) << id.view();
        for (const Scope scope : {Scope::World, Scope::AllWorlds}) {
            const std::vector<BoardsLogic::Row> rows = BoardsLogic::full(id, scope);
            ASSERT_EQ(int64_t(rows.size()), BoardsLogic::participants(scope));
            for (size_t i = 1; i < rows.size(); ++i) {
                EXPECT_GE(rows[i - 1].score, rows[i].score + rows[i - 1].is_player) << id.view() << ": the player stands behind equals";
            }
            EXPECT_EQ(rows[1].score == 0, board.span != BoardCaptains::Board::Span::All) << id.view() << ": all captains begin a week at 0";
        }
    }
    EXPECT_TRUE(BoardsLogic::full("no such", Scope::World).empty());
    EXPECT_EQ(BoardsLogic::title_text("ui.back"), "") << "only titles are shown as such";
}
