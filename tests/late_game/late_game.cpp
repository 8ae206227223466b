#include "tests/late_game/late_game.h"

#include "base/catalogue.h"

#include <map>
#include <string>

namespace late_game {

namespace {

using Place = std::pair<Turn, std::string>;

std::map<Place, std::function<void(Random&)>>& parts() {
    static auto& all = *new std::map<Place, std::function<void(Random&)>>;
    return all;
}

}


Part::Part(Turn turn, const char* name, std::function<void(Random&)> build) {
    parts()[{turn, name}] = std::move(build);
}


void build(int64_t seed) {
    for (auto& [place, build] : parts()) {
        Random random(hash_text(place.second) ^ seed);   // a part that draws more leaves the others as they were
        build(random);
    }
    reset_caches();                                    // what was worked out while there was only half of it
}

}
