// What somebody does who lets the game lead him, with the orders that its screens offer. Whatever answers says whether
// something came of it.
#pragma once
#include "rules/core/Clock.h"
#include "rules/core/Destination.h"
#include "rules/core/places.h"

namespace guided {

// Gifts for a player who has enough of everything, so that the orders are what takes the time.
void stock_up();

// Where a link leads he gives the order that is due there.
bool follow(const Destination& link);
bool settle();                                         // on the way to one more colony

bool build_in(Place colony, const Text& id);
bool grow(Place colony);                               // as the colony itself advises
bool grow_all();
bool light_up();                                       // more power stations, where they are short of energy
bool study();                                          // the first tech that can be begun
void learn();                                          // and all others

// What comes without being ordered.
void answer_visitors();
void meet_chance(const Clock::Task& task);             // the event that may follow a trip or a scan
bool unpack();                                         // a chest
bool collect();                                        // what tasks of the day bring,
bool claim_week();                                     // goals of the week
bool listen();                                         // and chapters of the story

}
