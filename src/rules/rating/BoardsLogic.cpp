#include "rules/rating/BoardsLogic.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "rules/achievements/AchievementLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/Net.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/stats/StatsLogic.h"

#include <algorithm>
#include <map>
#include <set>

namespace BoardsLogic {

namespace {

constexpr size_t LONGEST_TITLE = 40;
constexpr const char *OWN_TITLE = "ach.t.", *CAPTAINS_TITLE = "boards.title.";

bool before(const Row& a, const Row& b) { return a.score != b.score ? a.score > b.score : a.public_id < b.public_id; }

std::vector<Row> fresh_rows(const Text& board, Scope scope) {
    const std::vector<BoardCaptains::Captain>& captains = BoardCaptains::all();
    const std::vector<int64_t> scores = BoardCaptains::scores(BoardsLogic::board(board), Clock::base_seconds());
    std::vector<Row> rows;
    for (size_t i = 0; i < captains.size(); ++i)
        if (scope == Scope::AllWorlds || captains[i].server == ProfileLogic::server_id()) rows.push_back({captains[i], scores[i]});
    std::sort(rows.begin(), rows.end(), before);
    return rows;
}

// Kept for a minute of game time.
const std::vector<Row>& captains_rows(const Text& board, Scope scope) {
    struct Kept {
        Text of;
        std::vector<Row> rows;
    };
    static std::map<std::pair<Text, Scope>, Kept> all;
    Kept& kept = all[{board, scope}];
    const Text moment = canonical(List::of(BoardCaptains::made_for(), to_whole(Clock::base_seconds() / MINUTE), ProfileLogic::server_id()));
    if (kept.of != moment) kept = {moment, fresh_rows(board, scope)};
    return kept.rows;
}


// --- real players, as a backend tells of them. Nothing of it is trusted.

Text known_title(const Text& key) {
    const bool plain = std::all_of(key.view().begin(), key.view().end(), [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '_' || c == '.';
    });
    return plain && key.view().size() <= LONGEST_TITLE ? key : Text();
}

Row live_row(const Record& entry) {
    Row row;
    row.nick = text::clean(entry.text("nick"), size_t(ProfileLogic::LONGEST_NICK));
    const Value id = entry.get("public_id");
    row.public_id = id.is_text() ? id.text() : text::number(id.real());
    if (!SocialLogic::is_valid_id(row.public_id)) row.public_id = "0";
    row.who = row.public_id;
    row.server = text::clean(entry.text("server"), size_t(ProfileLogic::LONGEST_NICK));
    row.score = entry.whole("score");
    row.title = known_title(entry.text("title"));
    row.avatar = AvatarLogic::light(entry.text("avatar")).empty() ? Text() : entry.text("avatar");
    return row;
}

// The player's place as the backend counts it, when what it sent doesn't reach down to him; else 0.
int64_t add_live(std::vector<Row>& rows, const Text& board, Scope scope) {
    if (!Net::mp::active()) return 0;

    Net::mp::request_top(board, word_of(scope));
    const Record top = Net::mp::top_cache(board, word_of(scope));
    const List entries = top.list("entries");
    std::vector<Row> live;
    std::set<Text> ids;
    bool in_sight = int64_t(entries.size()) < Net::mp::TOP_LIMIT;
    for (Record entry : entries) {
        in_sight = in_sight || entry.flag("is_me");
        if (entry.empty() || entry.flag("is_me")) continue;
        live.push_back(live_row(entry));
        ids.insert(live.back().public_id);
    }
    std::erase_if(rows, [&](const Row& row) { return ids.contains(row.public_id); });
    const size_t captains = rows.size();
    rows.insert(rows.end(), live.begin(), live.end());
    std::sort(rows.begin() + int64_t(captains), rows.end(), before);
    std::inplace_merge(rows.begin(), rows.begin() + int64_t(captains), rows.end(),
                       [](const Row& a, const Row& b) { return a.score > b.score; });
    return in_sight ? 0 : top.record("me").whole("rank");
}

Row own_row(const Text& board) {
    Row row;
    row.nick = SocialLogic::my_nick();
    row.public_id = ProfileLogic::public_id();
    row.server = ProfileLogic::server_id();
    row.score = player_score(board);
    row.is_player = true;
    row.title = AchievementLogic::title();
    return row;
}

int64_t rank_beyond(const std::vector<Row>& rows, int64_t score, int64_t told) {
    int64_t captains = 0, players = 0;
    for (const Row& row : rows) {
        if (row.is_player) continue;
        if (row.is_bot) captains += row.score >= score;
        else players += row.score > score;
    }
    return captains + std::max(told, players + 1);
}

}


List boards_of(const Text& group) {
    List ids;
    for (const BoardCaptains::Board& one : boards())
        if (one.group == group) ids.append(one.id);
    return ids;
}


int64_t player_score(const Text& id) { return nearest_whole(StatsLogic::metric(board(id).metric)); }

int64_t player_rank(const Text& id, Scope scope) {
    for (const Row& row : full(id, scope))
        if (row.is_player) return row.rank;
    return 0;
}

std::vector<Row> full(const Text& id, Scope scope) {
    if (board(id).id.empty()) return {};

    std::vector<Row> rows = captains_rows(id, scope);
    const int64_t beyond = add_live(rows, id, scope);
    const Row own = own_row(id);
    auto place = std::find_if(rows.begin(), rows.end(), [&](const Row& row) { return row.score < own.score; });
    place = rows.insert(place, own);
    for (size_t i = 0; i < rows.size(); ++i) rows[i].rank = int64_t(i) + 1;
    if (beyond > 0) place->rank = rank_beyond(rows, own.score, beyond);
    return rows;
}

int64_t participants(Scope scope) {
    int64_t captains = 0, live = 0;
    for (const BoardCaptains::Captain& captain : BoardCaptains::all())
        captains += scope == Scope::AllWorlds || captain.server == ProfileLogic::server_id();
    if (Net::mp::active())
        for (const BoardCaptains::Board& one : boards())
            live = std::max(live, int64_t(Net::mp::top_cache(one.id, word_of(scope)).list("entries").size()));
    return captains + live + 1;
}


Text face_of(const Row& row) {
    if (row.is_player) return AvatarLogic::current();
    return row.avatar.empty() ? AvatarLogic::rival_avatar(row.who) : row.avatar;
}

Text title_text(const Text& key) {
    if (key.empty()) return {};
    return tr_or(CAPTAINS_TITLE + key, text::starts(key, OWN_TITLE) ? tr_or(key) : Text());
}

Record score_payload() {
    Record scores;
    for (const BoardCaptains::Board& one : boards())
        if (const int64_t score = player_score(one.id); score > 0) scores.set(one.id, score);
    return scores;
}

}
