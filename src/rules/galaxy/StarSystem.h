// Stars, worlds and their systems as the saved game keeps them. These are its own rows, so that whoever holds one sees
// what changes. Their fields are named here and where they are made.
#pragma once
#include "base/terms.h"
#include "base/typed_record.h"

enum class StarKind : uint8_t { Ordinary, Giant, Neutron, WhiteDwarf, BrownDwarf, BlackHole, Vantor };   // as shaders count them
enum class BodyKind : uint8_t { Planet, Moon, Belt };
enum class Zone : uint8_t { Home, Arm, Core };         // of a galaxy, as far as its first system and its heart go

template <> inline constexpr std::array WORDS<StarKind>{"star", "giant", "neutron", "wd", "brown", "hole", "vantor"};
template <> inline constexpr std::array WORDS<BodyKind>{"planet", "moon", "belt"};
template <> inline constexpr std::array WORDS<Zone>{"home", "arm", "core"};

struct Star : TypedRecord {
    using TypedRecord::TypedRecord;

    Text id() const { return text("id"); }             // of the catalogue
    StarKind kind() const { return named(text("kind"), StarKind::Ordinary); }
    bool is_neutron() const { return kind() == StarKind::Neutron || kind() == StarKind::Vantor; }
    bool built() const { return flag("artificial"); }
    double kelvin() const { return real("temp_k", 5000); }
    double light(double unknown = 0) const { return real("lum", unknown); }    // as all that follows, in suns
    double mass() const { return real("mass", -1); }   // below 0: unknown
    double radius() const { return real("radius", 1); }
};

struct Body : TypedRecord {
    using TypedRecord::TypedRecord;

    Text id() const { return text("id"); }             // of the catalogue
    Text name() const { return text("name"); }
    BodyKind kind() const { return named(text("kind"), BodyKind::Planet); }
    bool is_planet() const { return kind() == BodyKind::Planet; }
    bool is_moon() const { return kind() == BodyKind::Moon; }
    bool is_belt() const { return kind() == BodyKind::Belt; }
    int64_t parent() const { return whole("parent", -1); }                  // of a moon; -1 for all others
    bool scanned() const { return flag("scanned"); }
    bool devoured() const { return flag("devoured"); }
    double orbit_au() const { return real("orbit_au", 1); }
    double moon_orbit() const { return real("moon_a"); }                    // in radii of its planet
    double radius() const { return real("radius_rel", 1); }                 // in those of the Earth
    double phase() const { return real("phase"); }
};

struct Bodies : List {
    Bodies() = default;
    Bodies(const List& rows) : List(rows) {}
    Body at(int64_t index) const { return List::at(index); }
};

struct StarSystem : TypedRecord {
    using TypedRecord::TypedRecord;

    Text name() const { return text("name"); }
    Text star_id() const { return text("star_id"); }
    Star star() const { return record("star"); }
    Bodies bodies() const { return list("bodies"); }
    bool scanned() const { return flag("scanned"); }
};

// A system as the list of its galaxy has it, visited or not.
struct SystemEntry : TypedRecord {
    using TypedRecord::TypedRecord;

    Text name() const { return text("name"); }
    Text star_id() const { return text("star_id"); }
    Text landmark() const { return text("landmark"); } // "" for most
    Zone zone() const { return named(text("zone"), Zone::Arm); }
    int64_t danger() const { return whole("danger"); } // 0 to 3
};

struct SystemEntries : List {
    SystemEntries() = default;
    SystemEntries(const List& rows) : List(rows) {}
    SystemEntry at(int64_t index) const { return List::at(index); }
};
