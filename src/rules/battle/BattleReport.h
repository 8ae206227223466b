// How a battle went, as saved games keep it. Its fields are named here and where BattleLogic makes them.
#pragma once
#include "base/text.h"
#include "base/typed_record.h"
#include "rules/battle/BattleTerms.h"

namespace Battle {

// What a round did to one side. Old battles only know how much damage the other one dealt.
struct Round : TypedRecord {
    using TypedRecord::TypedRecord;

    double hull(Side side) const { return of(side, "_hp"); }               // that was left
    double shield(Side side) const { return of(side, "_sh"); }
    double hull_lost(Side side) const { return of(side, "_hull"); }
    double absorbed(Side side) const { return of(side, "_abs"); }          // by its shields
    double dealt(Side side) const { return of(side, "_dmg"); }
    bool knows_hull(Side side) const { return has(word_of(side) + "_hp"); }
    bool knows_harm(Side side) const { return has(word_of(side) + "_hull") || has(word_of(side) + "_abs"); }

private:
    double of(Side side, const char* what) const { return real(word_of(side) + what); }
};

struct Rounds : List {
    Rounds() = default;
    Rounds(const List& rounds) : List(rounds) {}
    Round at(int64_t index) const { return List::at(index); }
};

struct Report : TypedRecord {
    using TypedRecord::TypedRecord;

    Kind kind() const { return named(text("kind"), Kind::Space); }
    Side player() const { return named(text("side", text("player")), ATTACKER); }
    Side winner() const { return named(text("winner"), NOBODY); }          // NOBODY after a draw
    Side retreat() const { return named(text("retreat"), NOBODY); }
    Side first_strike() const { return named(text("first_strike"), NOBODY); }
    bool spotted(Side side) const { return record("spot").flag(word_of(side)); }
    double share_left(Side side) const { return real(word_of(side) + "_left"); }
    Rounds rounds() const { return list("rounds"); }

    // How many ships of each kind. Those that were lost are damaged or destroyed.
    Record survivors(Side side) const { return of("survivors", side); }
    Record losses(Side side) const { return of("losses", side); }
    Record damaged(Side side) const { return of("damaged", side); }
    Record destroyed(Side side) const { return of("destroyed", side); }
    Record ranks(Side side) const { return of("ranks", side); }            // kind -> how many are green, and of ranks 1, 2 and 3
    Record rank_hits(Side side) const { return of("rank_hits", side); }    // kind -> the same of its damaged and destroyed ships
    Record promotions(Side side) const { return of("promotions", side); }  // kind -> how many rose from each rank
    Record shield(Side side) const { return of("shield", side); }          // {max, left, absorbed}

    Record loot() const { return record("loot"); }
    Record debris() const { return record("debris"); }                     // {res, mat}

    // Of a battle that stands in the books.
    int64_t number() const { return whole("seq"); }
    double at() const { return real("at"); }
    Text source() const { return text("source"); }                         // what it was about: "raid", "lair", "cyber" and so on
    Text faction() const { return text("faction"); }                       // of the enemy, as far as there is one
    Text target() const { return text("target"); }
    int64_t level() const { return whole("level"); }
    int64_t stage() const { return whole("stage"); }                       // of a lair, from 1
    bool held() const { return flag("won"); }                              // by a colony, also after a draw
    Record rewards() const { return record("rewards"); }
    Record trophy() const { return record("trophy"); }                     // what raiders had taken earlier
    Record stolen() const { return record("stolen"); }

private:
    Record of(const char* part, Side side) const { return record(part).record(word_of(side)); }
};

}
