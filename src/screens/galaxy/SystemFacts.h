// What the galaxy screen says about one star system: card, wheel and map read the same words.
#pragma once
#include "base/colour.h"
#include "kit/Refusals.h"
#include "rules/galaxy/GalaxyLogic.h"

#include <vector>

struct SystemFacts {
    static SystemFacts of(int64_t system);

    int64_t index = -1;
    bool here = false, travelling = false;             // travelling: the mothership is under way, wherever to
    bool visited = false, known = false, wormhole = false;
    Text name, galaxy, star, star_icon;                // galaxy: only when it is not the home galaxy
    Text colonies;                                     // of the player, by name
    Text distance;                                     // "" in another galaxy
    int64_t danger = 0;                                // 0 to 3

    Text refusal;                                      // why we cannot fly there; "" when we can
    int64_t stop = -1;                                 // to make for first: a gate, or a star on the way
    std::vector<Text> fare;                            // what the trip takes, in the way it will be paid
    Text paid_by, vantorium, duration;                 // paid_by: "" when there is no choice

    bool can_be_reached() const { return !here && !travelling; }
    bool blocked() const { return can_be_reached() && !refusal.empty(); }
    Text danger_text() const;
    Refusal reason() const;                            // of the refusal, with that stop or the way to what is missing
    Text fare_text() const;                            // all of it in one line

    static Colour danger_colour(int64_t danger);
};

Refusal navigation_needed(int64_t level);              // "Needs navigation 4 · Research: Creases"
