#include "rules/planetary_ops/WorldKinds.h"

#include "base/numbers.h"
#include "rules/planetary_ops/Field.h"

#include <algorithm>

namespace WorldKinds {

namespace {

constexpr WorldKind ALL[] = {
    {"mars", {}, {"shaft_humans", "augmented"}, "ore_house", "ore_house", "dust_separator", "quorum", {{"metal", 60}},
     1.1f, Field::DEPOSIT, 12},
    {"ice", {"b_ice", "b_snowball", "m_icy_ocean", "m_subsurface_ocean", "b_rogue", "m_titan_like"},
     {"ice_humans", "augmented"}, "long_water", "quorum", "cryo_anchor", "quorum", {{"water", 70}},
     1.5f, {0.25f, 0.49f}, 0},
    {"earthlike", {"b_earthlike", "b_ocean", "b_delta_ocean", "b_super_earth", "c_circumbinary"},
     {"delta_humans", "imprints"}, "open_ports", "open_ports", "council_protocol", "quorum", {{"water", 50}, {"science", 20}},
     1.2f, Field::BASE, 8},
    {"vantor_planet", {"c_vantor_planet", "c_wd_planet", "b_lava", "m_volcanic"},
     {"machine", "coexistence"}, "capacitors", "capacitors", "pulse_cell", "veil", {{"plasma", 18}},
     1.4f, Field::RELAY, 14},
    {"iron", {"b_iron", "b_iron_frost", "b_machine", "b_chthonian"},
     {"augmented", "machine", "orbital_humans"}, "foundry_cities", "foundry_cities", "ferrite_mapper", "foundry", {{"titanium", 12}},
     0.8f, Field::DEPOSIT, 10},
    {"eyeball", {"b_eyeball"}, {"veil_life"}, "facet_keepers", "facet_keepers", "twilight_lens", "veil", {{"science", 40}},
     1.6f, Field::RELAY, 0},
    {"diamond", {"b_diamond", "b_carbon"},
     {"shaft_humans", "imprints"}, "vein_guild", "vein_guild", "spectral_sieve", "foundry", {{"diamond", 8}},
     0.7f, Field::DEPOSIT, 0},
};
static_assert(std::size(ALL) == COUNT);

using Landing::Service;
struct Helper { const char* people; Service service; };
constexpr Helper HELPERS[] = {
    {"shaft_humans", Service::Route},   {"ice_humans", Service::Route}, {"delta_humans", Service::Repair},
    {"orbital_humans", Service::Supply}, {"augmented", Service::Repair}, {"machine", Service::Supply},
    {"coexistence", Service::Route},    {"veil_life", Service::Route},  {"imprints", Service::Repair},
};

}


const WorldKind& of(int biome) { return ALL[clamp(biome, 0, COUNT - 1)]; }

int named(const Text& body_id) {
    for (int biome = 0; biome < COUNT; ++biome)
        for (const char* body : ALL[biome].bodies) if (body_id == body) return biome;
    return MARS;
}

Service service_of(const Text& people) {
    for (const Helper& helper : HELPERS) if (people == helper.people) return helper.service;
    return Service::None;
}

}
