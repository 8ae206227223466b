// Names of ordinary systems: as crews read them off old star catalogues.
#include "rules/galaxy/GalaxyGen.h"

#include "base/text.h"

#include <array>

namespace GalaxyGen {

namespace {

constexpr std::array CATALOGS{"Wolf",   "Ross",     "Luyten", "Gliese", "Lalande",
                              "Struve", "Lacaille", "Giclas", "Cordoba", "Groombridge"};

constexpr std::array CODES{"HD", "HR", "GJ", "BD", "LHS", "SAO"};

constexpr std::array GREEK{"Alpha", "Beta",  "Gamma",  "Delta",  "Epsilon", "Zeta", "Eta",
                           "Theta", "Iota",  "Kappa",  "Lambda", "Sigma",   "Tau",  "Omega"};

constexpr std::array CONSTELLATIONS{"Lyrae",     "Cygni",    "Draconis", "Aquilae",      "Orionis",    "Pegasi",
                                    "Eridani",   "Ursae Majoris", "Cassiopeiae", "Scorpii", "Leonis", "Tauri",
                                    "Persei",    "Andromedae", "Bootis", "Herculis",     "Ophiuchi",   "Centauri",
                                    "Pavonis",   "Hydri",    "Fornacis", "Velorum",      "Carinae",    "Lupi"};

constexpr int64_t TRIES = 50;

template <size_t N> Text one_of(const std::array<const char*, N>& words, Random& rng) {
    return words[size_t(rng.whole(0, N - 1))];
}

Text draw_name(Random& rng) {
    switch (rng.whole(0, 2)) {
        case 0: {
            Text word = one_of(CATALOGS, rng);
            return fmt("%s-%d", word, rng.whole(2, 999));
        }
        case 1: {
            Text code = one_of(CODES, rng);
            return fmt("%s %d", code, rng.whole(100, 99999));
        }
        default: {
            Text letter = one_of(GREEK, rng);
            return fmt("%s %s", letter, one_of(CONSTELLATIONS, rng));
        }
    }
}

}


Text make_name(Random& rng, Names& used) {
    for (int64_t i = 0; i < TRIES; ++i) {
        Text name = draw_name(rng);
        if (used.insert(name).second) return name;
    }
    return fmt("Sys-%d", used.size());
}

}
