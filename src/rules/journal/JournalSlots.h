// The places in the journal, found or not: one for each thing in the catalogue, and one for each star and body that
// has a name of its own. For the journal's own rules.
#pragma once
#include "base/random.h"
#include "base/terms.h"
#include "rules/galaxy/StarSystem.h"
#include "rules/journal/JournalLogic.h"

#include <set>
#include <unordered_map>
#include <vector>

namespace JournalSlots {

enum class Source : uint8_t { None, Star, Body, Moon, Comet, Rule, Ruin, Mega, Extra, Debris, Landmark, Named };
Source source_of(const Text& kind);                    // as the catalogue says it; none of what isn't there
bool is_own_kind(const Text& body);                    // worlds and comets of the sky's catalogue

struct Slot {
    Text id = {}, category = {}, kind = {};
    Source source = Source::None;                      // that of the kind, or one of the two last
    Place at = {};
    Text thing = {};                                   // the type of an ancient object, or a megastructure
    List facts = {};

    bool is_named() const { return source == Source::Named; }
};

class Slots {
public:
    void add(Slot slot);
    const Slot* find(const Text& id) const;            // null when there is none
    auto begin() const { return slots_.begin(); }
    auto end() const { return slots_.end(); }
    bool empty() const { return slots_.empty(); }

private:
    std::vector<Slot> slots_;
    std::unordered_map<Text, size_t, NameHash> places_;
};

const Slots& catalogued();
const Slots& named();
const Slot* find(const Text& id);                      // in either

Text id_of(const Text& kind);                          // "stars:star_m", the plain slot of a kind
Text star_id(int64_t system);                          // of the named slots
Text body_id(Place at);
bool is_told_landmark(const Text& landmark);           // the first harbour and the Nexus have no slots of their own

// What the slots are made from.
std::set<int64_t> known_systems();
StarSystem contents(int64_t system);                   // as saved, else as the seed would make them; never saved here
StarSystem saved(int64_t system);
Random random(const Text& key);                        // the same in each run of one game

}

template <> inline constexpr std::array WORDS<JournalSlots::Source>{"", "star", "body", "moon", "comet", "rule", "ruin", "mega", "extra",
                                                                    "debris", "landmark", "named"};
