// Who sits in a clan, who stands above whom, and whom of them the game plays.
#pragma once
#include "base/typed_record.h"
#include "rules/social/People.h"

namespace Ranks {

struct Seat : TypedRecord {                            // as saved
    using TypedRecord::TypedRecord;

    Text nick() const { return text("nick"); }
    Text role() const { return text("role"); }
    double since() const { return real("joined"); }
};
List seats();
Seat seat_of(const Text& nick);                        // missing for strangers
int64_t of(const Text& role);                          // 0 leads; a role that there isn't is the lowest
bool may(const Text& role, const Text& right);
Captain captain_called(const Text& nick);              // of a clan of this game; empty for the player and for strangers

}
