// The two sections of the profile that SocialLogic keeps, healed on every access.
#pragma once
#include "base/clock.h"
#include "base/typed_record.h"

namespace SocialStore {

// Also what is due more than three days ahead: nobody sleeps for so long, so it was written while the device's clock was wrong.
inline bool has_come(double due) { return due <= wall::now() || due > wall::now() + 3 * 86400; }

struct Friends : TypedRecord {
    using TypedRecord::TypedRecord;
    List ids() const { return list("list"); }
    List incoming() const { return list("incoming"); } // {id, t}: captains who would like to be friends
    List outgoing() const { return list("outgoing"); } // {id, t, due}: whom the player has asked, and when they answer
    List blocked() const { return list("blocked"); }   // ids
    List notices() const { return list("notices"); }   // {id, kind, t}: answers that the player hasn't heard of
};
Friends friends();

struct Letters : TypedRecord {
    using TypedRecord::TypedRecord;
    Record threads() const { return record("threads"); }               // by captain: {msgs, unread, t}
    List queue() const { return list("queue"); }       // answers of captains that are still to come
    List reports() const { return list("reports"); }
};
Letters letters();
void hear_answers();                                   // of captains whom the player has asked to be friends

}
