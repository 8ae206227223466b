// What a player missed while he was away: what was lost, what ended, what came in and which stores are full.
// Owner of the section `away`, the game as he last saw it.
#pragma once
#include "base/text.h"
#include "rules/core/Destination.h"

#include <vector>

namespace Absence {

constexpr double LEAST = 1800;                         // seconds away that are worth a summary; a lost raid always is
constexpr double BREAK = 120;                          // after which any loss or alarm is, since its notice has gone unseen

struct Line {
    Text icon, text;
    Destination to;
    bool lost = false;
    double comes_at = 0;                               // the text counts down to it

    Text told() const;
};

void see();                                            // somebody looks at the game
void expect_back();                                    // nobody does: what he changes before he reads the news is no part of them
double away();                                         // seconds since then
bool is_due();
std::vector<Line> lines();                             // the worst first; empty when nothing has happened

// While the time away is lived through.
double still_away();                                   // seconds until the return
bool is_old_news();                                    // what happens now is for lines(), not for a notice or a sound

}
