// Gift codes: who types the right letters finds something in the bag. The game knows only salted digests of them, and whoever
// guesses has to wait. Owner of the section `gift`.
#pragma once
#include "base/catalogue.h"

namespace GiftCodeLogic {

Catalogue& catalogue();                                // data/gift_codes.json; tests replace it

Text normalize(const Text& typed);                     // "abcd-efgh " is ABCDEFGH
double pause_left();                                   // seconds until one may try again

enum class Status { Ok, NoGame, Empty, Pause, Bad, Expired, Used };
struct Result {
    Status status = Status::Bad;
    double wait = 0;                                   // seconds of a pause
    int64_t left = 0;                                  // tries until there is one
    Record items;
    double hours = 0;                                  // that these save
};
Result activate(const Text& typed);

}
