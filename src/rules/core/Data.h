// The catalogue of stars, bodies and phenomena.
#pragma once
#include "base/random.h"
#include "base/terms.h"
#include "base/typed_record.h"

enum class Family : uint8_t {
    None, Terrestrial, GasGiant, Moon, SmallBody, Dwarf, FreeFloating, Structure, Nebula, Anomaly,
    MainSequence, Evolved, Compact, BrownDwarf, Multiple, BlackHole, ActiveGalaxy, Forming, Hypothetical     // of stars
};

template <> inline constexpr std::array WORDS<Family>{
    "", "terrestrial", "gas_giant", "moon", "small_body", "dwarf", "free_floating", "structure", "nebula", "anomaly", "main_sequence",
    "evolved", "compact", "brown_dwarf", "multiple", "black_hole", "active_galaxy", "forming", "hypothetical"};

namespace Data {

struct Entry : TypedRecord {
    using TypedRecord::TypedRecord;

    Text id() const { return text("id"); }
    Family family() const { return named(text("class"), Family::None); }
    int64_t habitability() const { return whole("habitability"); }          // 0 to 5
    double rarity() const { return real("rarity"); }                        // the smaller, the rarer
    List hazards() const { return list("hazards"); }
    List resources() const { return list("resources"); }
    List kelvins() const { return list("temperature_k"); }                  // from, to
};

List stars();
List bodies();
List phenomena();

Entry get_entry(const Text& id);
bool has_entry(const Text& id);
Text display_name(const Text& id);         // in the player's language
Record pick_weighted(const List& entries, Random& random);   // by `rarity`, with one draw; empty when there is nothing

}
