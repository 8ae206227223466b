#include "rules/rating/BoardCaptains.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/table.h"
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"

#include <algorithm>
#include <array>
#include <set>

namespace BoardCaptains {

namespace {

constexpr size_t PER_WORLD = 90;
constexpr double WEEK_DAYS = 7;
constexpr double WEAKEST = 0.04, STEEPNESS = 2.4;      // most are weak, a few come near 1
constexpr double HEAD_START = 45;
constexpr double LEAST_SPREAD = 0.82, SPREAD = 0.36, NOISE = 0.04;
constexpr double TITLED = 0.45, STRONG = 0.55, MIDDLING = 0.2;

constexpr std::array FIRST = {"Void", "Nova", "Iron", "Amber", "Ghost", "Pulse", "Orbit", "Rift", "Zenith", "Cinder", "Frost", "Helix",
                              "Quasar", "Echo", "Vanta", "Solar", "Lumen", "Argon", "Cobalt", "Drift", "Ion", "Karst", "Mira", "Onyx"};
constexpr std::array SECOND = {"Runner", "Hawk", "Warden", "Smith", "Pilot", "Reaper", "Seeker", "Mason", "Hunter", "Keeper", "Wolf",
                               "Rider", "Forge", "Wing", "Lancer", "Drake", "Sailor", "Fox", "Raven", "Vale", "Gate", "Spark", "Tide",
                               "Crow"};

Catalogue catalogue("data/boards.json");
Table<Group> all_groups(catalogue, "groups", [](const Record& row) -> Group { return {row.text("id"), row.text("icon")}; });
Table<Board> all_boards(catalogue, "boards", [](const Record& row) -> Board {
    return {row.text("id"), row.text("group"), row.text("icon"), row.text("metric"), row.text("base"),
            named(row.text("kind", "all"), Board::Span::Season), row.text("trait", "all"), row.real("s0"),
            std::max(row.real("tau", 30), 1.0), row.real("lin"), row.real("cap", 1)};
});


// --- the same captain scores the same on every device

using Salt = std::string;

Salt salt(std::initializer_list<std::string_view> parts) {
    Salt joined;
    for (std::string_view part : parts) {
        if (!joined.empty()) joined += '|';
        joined += part;
    }
    return joined;
}

// 0 <= x < 1.
double roll(const Salt& salt) {
    uint32_t x = fnv1a32(salt);
    x = (x ^ (x >> 15)) * 2246822519u;
    x = (x ^ (x >> 13)) * 3266489917u;
    x ^= x >> 16;
    return double(x & 0xffffff) / 0x1000000;
}


// Of the game, else of the player.
int64_t seed() {
    if (Sim::started()) return Sim::seed();
    const Text id = ProfileLogic::public_id();
    return id.empty() ? 1 : fnv1a32(salt({"profile", id}));
}


// --- who there is

class Muster {
public:
    Muster() : seed_(std::to_string(seed())), archetypes_(catalogue().record("archetypes")) {
        for (const ProfileLogic::Server& server : ProfileLogic::servers()) servers_.push_back({server.id, {}});
        for (auto [name, traits] : archetypes_) names_.push_back(name);
        used_.insert(ProfileLogic::public_id());
        add_known();
        add_league();
        for (World& world : servers_)
            for (int i = 0; world.captains.size() < PER_WORLD; ++i) add_stranger(world, i);
    }

    std::vector<Captain> all() const {
        std::vector<Captain> everybody;
        for (const World& world : servers_) everybody.insert(everybody.end(), world.captains.begin(), world.captains.end());
        return everybody;
    }

private:
    struct World {
        Text id;
        std::vector<Captain> captains;
    };

    void add_known() {
        for (const ::Captain& captain : SocialLogic::captains()) {
            if (captain.nick.empty() || text::length(captain.id) != 6 || !used_.insert(captain.id).second) continue;
            add(home_of(captain.server, captain.id), captain.id, captain.nick, word_of(captain.arch), captain.id).is_bot = captain.is_bot;
        }
    }

    void add_league() {
        size_t place = 0;
        for (const RatingLogic::Rival& rival : RatingLogic::rivals()) {
            World& world = servers_[place % servers_.size()];
            const Salt tag = "rv" + std::to_string(place++);
            if (world.captains.size() >= PER_WORLD) continue;
            add(world, new_id(world.id, tag), RatingLogic::name_of(rival), rival.archetype, rival.id).rival = rival;
        }
    }

    void add_stranger(World& world, int i) {
        const Salt number = std::to_string(i);
        const Text id = new_id(world.id, "g" + number);
        const Text arch = names_.empty() ? Text() : names_[fnv1a32(salt({"garch", world.id, number})) % names_.size()];
        add(world, id, new_nick(world.id, number), arch, id);
    }

    Captain& add(World& world, const Text& id, const Text& nick, const Text& arch, const Text& who) {
        Captain captain;
        captain.public_id = id;
        captain.nick = nick;
        captain.server = world.id;
        captain.who = who;
        captain.is_bot = true;
        captain.traits = traits_of(arch);
        captain.strength = WEAKEST + (1 - WEAKEST) * std::pow(roll(salt({"str", seed_, id})), STEEPNESS);
        captain.head_start = HEAD_START * roll(salt({"age", seed_, id}));
        captain.title = title_of(captain);
        world.captains.push_back(captain);
        return world.captains.back();
    }

    World& home_of(const Text& server, const Text& id) {
        for (World& world : servers_)
            if (world.id == server) return world;
        return servers_[fnv1a32(salt({"srv", id})) % servers_.size()];
    }

    Record traits_of(const Text& arch) const {
        if (names_.empty() || archetypes_.has(arch)) return archetypes_.record(arch);
        return archetypes_.record(names_[fnv1a32(salt({"arch", arch})) % names_.size()]);
    }

    Text title_of(const Captain& captain) const {
        if (roll(salt({"bt", seed_, captain.public_id})) > TITLED) return {};
        const char* tier = captain.strength > STRONG ? "high" : captain.strength > MIDDLING ? "mid" : "low";
        const List titles = catalogue().record("bot_titles").list(tier);
        return titles.empty() ? Text() : titles.at(fnv1a32(salt({"bt2", seed_, captain.public_id})) % titles.size()).text();
    }

    Text new_id(const Text& server, const Salt& tag) {
        for (int draw = 0;; ++draw) {
            const Text id = std::to_string(100000 + int64_t(900000 * roll(salt({"id", server, tag, std::to_string(draw)}))));
            if (used_.insert(id).second) return id;
        }
    }

    static Text new_nick(const Text& server, const Salt& number) {
        auto pick = [&](const char* part) { return fnv1a32(salt({"nick", server, number, part})); };
        const Text first = FIRST[pick("a") % FIRST.size()], second = SECOND[pick("b") % SECOND.size()];
        const uint32_t manner = pick("c");
        switch (manner % 5) {
            case 1: return first + "_" + second;
            case 2: return fmt("%s%s%d", first, second, 10 + manner % 90);
            case 3: return text::lower(first + second);
            case 4: return first + "." + second;
            default: return first + second;
        }
    }

    Salt seed_;
    Record archetypes_;
    std::vector<World> servers_;
    std::vector<Text> names_;
    std::set<Text> used_;
};


// --- what they score

// One board as it grows over time, for everybody.
class Curve {
public:
    Curve(const Board& board, double base_seconds)
        : board_(board), seconds_(std::max(base_seconds, 0.0)), seed_(std::to_string(seed())) {
        for (const RatingLogic::Scale scale : RatingLogic::SCALES)
            if (board.metric == "power_" + word_of(scale)) scale_ = scale;
        if (scale_) boosts_ = RatingLogic::boosts();
    }

    // Whoever stands on the scales of the league weighs the same here.
    double value(const Captain& captain) const {
        if (scale_ && captain.rival) return RatingLogic::rival_score(*captain.rival, *scale_, seconds_, boosts_);

        const double days = seconds_ / DAY + captain.head_start;
        const double shape = board_.start + (1 - board_.start) * (1 - std::exp(-days / board_.tau)) + board_.linear * days;
        const double spread = LEAST_SPREAD + SPREAD * roll(salt({"jit", seed_, captain.public_id, board_.id}));
        const double wavers = 1 + NOISE * RatingLogic::mood(days, [&](const Salt& week) {
            return roll(salt({"wn", seed_, captain.public_id, board_.id, week}));
        });
        return std::max(board_.most * captain.strength * captain.traits.real(board_.trait, 1) * spread * shape * wavers, 0.0);
    }

private:
    const Board& board_;
    std::optional<RatingLogic::Scale> scale_;          // of the boards that show the league's
    double seconds_;
    Salt seed_;
    RatingLogic::Boosts boosts_;
};

}


const std::vector<Board>& boards() { return all_boards.all(); }
const Board& board(const Text& id) { return all_boards.find(id); }
const std::vector<Group>& groups() { return all_groups.all(); }

const std::vector<Captain>& all() {
    static std::vector<Captain> captains;
    static Text known_for;
    if (const Text now = made_for(); now != known_for) {
        captains = Muster().all();
        known_for = now;
    }
    return captains;
}

Text made_for() {
    return canonical(List::of(seed(), ProfileLogic::public_id(), translations::locale(), catalogue.version()));
}

// Boards of a week or a season count what has been added since it began.
std::vector<int64_t> scores(const Board& board, double base_seconds) {
    std::vector<int64_t> all_scores;
    if (board.span == Board::Span::All) {
        const Curve now(board, base_seconds);
        for (const Captain& captain : all()) all_scores.push_back(nearest_whole(now.value(captain)));
        return all_scores;
    }
    const double period = DAY * catalogue().real(board.span == Board::Span::Week ? "week_days" : "season_days", WEEK_DAYS);
    const Board& base = BoardCaptains::board(board.base);
    const Curve now(base, base_seconds), then(base, std::floor(base_seconds / period) * period);
    for (const Captain& captain : all()) all_scores.push_back(nearest_whole(std::max(now.value(captain) - then.value(captain), 0.0)));
    return all_scores;
}

}
