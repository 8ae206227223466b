// A running game in its home system as the galaxy has made it, with colonies as the test wants them.
#pragma once
#include "tests/playing.h"

class HomeGame : public Playing {
protected:
    void new_game() {
        Sim::new_game(7);
        next_body_ = 0;
    }

    // On the next body of the system, whatever it is: it counts as a second Earth.
    Place colony(const std::vector<const char*>& buildings, int64_t level = 1) { return colony_at(next_body_++, buildings, level); }
    Place colony_at(int64_t body, const std::vector<const char*>& buildings, int64_t level = 1) {
        return settle(body, "b_earthlike", buildings, level);
    }

private:
    int64_t next_body_ = 0;
};
