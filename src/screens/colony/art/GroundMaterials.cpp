/*
 * Chooses the painted ground of a colony and the overlay for what its buildings dig up. For the
 * ground, candidates lists the entries that suit a body, pick takes one by a hash of the colony's
 * place, adds a variant number where there are several, and texture loads the file. For deposits,
 * module_deposit finds a building's resource and overlay_texture turns that into a picture. The
 * tables hold entries without variant numbers, and all_names expands them into the full list of
 * names.
 */
#include "screens/colony/art/GroundMaterials.h"

#include "base/random.h"
#include "base/text.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Data.h"
#include "rules/materials/MaterialsLogic.h"

namespace {

// A finished name with its number, so it goes to texture directly and doesn't differ between
// colonies.
constexpr const char* DECK = "a_deck_2";

List of(std::string_view names) {
    List list;
    for (const Text& name : text::split(names, " ")) list.append(name);
    return list;
}

// Grounds that were painted several times: their numbers.
const Record VARIANTS = {
    {"a_lava", of("1 2 3 4 5 6 7 8")},   {"a_basalt", of("1 2 3 4 5 6 7 8")},    {"a_sulfur", of("1 2 4 5 6 7 8")},
    {"a_sand", of("1 2 3 4 5 6 7 8")},   {"a_rust", of("1 2 3 4 5 6 7 8")},      {"a_mars", of("2 3 4 5 6 7 8")},
    {"a_carbon", of("1 2 3 4 5 6 7 8")}, {"a_regolith", of("2 3 4 6 7 8")},      {"a_ice", of("1 2 3 4 5 6 7 8")},
    {"a_moon", of("1 2 3 4 5 6 7 8")},   {"a_icecrack", of("4 5 7 8")},          {"a_grass", of("1 2 3 4 5 6 7 8")},
    {"a_snow", of("1 2 3 4 5 6 7 8")},   {"a_moss", of("1 3 4 5 7 8")},          {"a_darkrust", of("1 2 3 4 5 6 7 8")},
    {"a_swamp", of("2 4 5 6 7 8")},      {"a_crystal", of("1 2 3 4 5 6 7 8")},   {"a_shallows", of("1 2 3 4 5 6 7 8")},
    {"a_salt", of("1 2 3 5 6 7 8")},     {"a_delta", of("1 2 3")},               {"a_deck", of("1 2 3 4 5 6 7 8")},
    {"a_frostiron", of("1 2 3")},        {"a_brineice", of("1 2 3")},
};

const Record BY_BODY = {
    {"b_earthlike", of("a_grass g06 g30 g47")},     {"b_silicate", of("a_moss g30")},
    {"b_machine", of("a_deck")},                    {"b_ocean", of("a_shallows")},
    {"b_delta_ocean", of("a_delta")},               {"b_desert", of("a_sand g03 g20")},
    {"b_mars", of("a_mars g03 g20 g27 g41")},       {"b_venus", of("a_basalt g14")},
    {"b_lava", of("a_lava g01 g36")},               {"b_chthonian", of("a_basalt a_darkrust g36")},
    {"b_iron", of("g05 a_rust")},                   {"b_iron_frost", of("a_frostiron")},
    {"b_carbon", of("g26 a_carbon")},               {"b_diamond", of("a_crystal g25")},
    {"b_ice", of("a_ice g04 g22")},                 {"b_snowball", of("a_snow g33")},
    {"b_eyeball", of("a_snow a_basalt")},           {"b_super_earth", of("a_basalt g23")},
    {"b_sub_earth", of("g00 a_regolith")},          {"b_rogue", of("a_icecrack")},
    {"m_icy_ocean", of("a_icecrack")},              {"m_subsurface_ocean", of("a_brineice")},
    {"m_volcanic", of("g34 a_sulfur")},             {"m_captured", of("g02 a_regolith")},
    {"m_titan_like", of("gen_methane g07")},        {"m_exomoon", of("a_swamp a_moss")},
    {"d_dwarf_planet", of("a_salt a_moon a_ice")},  {"c_circumbinary", of("g23 g13")},
    {"c_vantor_planet", of("a_basalt a_rust")},     {"c_wd_planet", of("a_moon a_carbon a_darkrust")},
};

const Record BY_CLASS = {
    {"gas_giant", of("a_deck")},
    {"moon", of("m0 m1 m2 m3 m4 m5 m6 m7 m8 m9 m10 a_regolith a_moon")},
    {"dwarf", of("a_salt a_moon")},
    {"free_floating", of("a_icecrack")},
};

// The keys are the terrain names that ColonyGround passes as kind. "ore" must stay, since
// candidates falls back on it for an unknown kind.
const Record BY_KIND = {
    {"green", of("g06 g30 g47")}, {"desert", of("g03 g20 g27 g41 g14")},           {"ice", of("g04 g22 g33 g21 g46")},
    {"lava", of("g01 g36")},      {"ore", of("g05 g23 g24 g13 g00 g37 g44 g45")}, {"deck", of("a_deck")},
};

const Record DEPOSITS = {{"metal", "ore_metal"},   {"water", "ore_water"},   {"volatiles", "ore_volatiles"}, {"he3", "ore_energy"},
                         {"energy", "ore_energy"}, {"exotic", "ore_plasma"}, {"plasma", "ore_plasma"}};
const Record MATERIALS = {{"metal", "ore_rare_metal"}, {"stone", "ore_stone"}, {"base", "ore_carbon"},      {"gas", "ore_gas"},
                          {"alloy", "ore_alloy"},      {"composite", "ore_alloy"}, {"premium", "ore_premium"}};
const List NO_DEPOSIT = List::of("energy", "science", "plasma");

void add_names(List& names, const List& entries) {
    for (Text entry : entries) {
        List all;
        // An entry with variants becomes one name for each number, "a_delta" for example a_delta_1
        // to a_delta_3; one without is itself the name. Names already in the list are skipped, as
        // the tables share many entries.
        for (Text number : VARIANTS.list(entry)) all.append(entry + "_" + number);
        if (all.empty()) all.append(entry);
        for (Text name : all)
            if (!names.has(name)) names.append(name);
    }
}

}


List GroundMaterials::candidates(const Text& body_id, const Text& kind) {
    // From the particular to the general: the body itself, then its family, then the kind of
    // terrain. The kind therefore has no effect on a body that has its own row.
    if (BY_BODY.has(body_id)) return BY_BODY.list(body_id);
    const Text type = word_of(Data::get_entry(body_id).family());
    if (BY_CLASS.has(type)) return BY_CLASS.list(type);
    return BY_KIND.list(BY_KIND.has(kind) ? kind : Text("ore"));
}

Text GroundMaterials::pick(const Text& body_id, Place colony, const Text& kind) {
    const List all = candidates(body_id, kind);
    // The same place gives the same ground each time. For "b_venus" with its two entries a
    // remainder of 0 means a_basalt and 1 means g14. Adding an entry to a row can change the
    // ground of existing colonies.
    const Text entry = all.at(hash_text(colony.key()) % int64_t(all.size()));
    const List numbers = VARIANTS.list(entry);
    // g14 has no variants and is returned as it is; a_basalt gets a number, as in a_basalt_3. The
    // entry goes into this second hash so that the number doesn't simply follow from the first
    // choice.
    return numbers.empty() ? entry : entry + "_" + numbers.at(hash_text(colony.key() + "|" + entry) % int64_t(numbers.size())).text();
}

Texture GroundMaterials::texture(const Text& name) {
    return name.empty() ? Texture() : Texture::load(fmt("assets/art/ground/%s.webp", name));
}

Texture GroundMaterials::body_texture(const Text& body_id, Place colony, const Text& kind) {
    return texture(pick(body_id, colony, kind));
}

Texture GroundMaterials::deck_texture() { return texture(DECK); }


Text GroundMaterials::deposit_overlay(const Text& resource) {
    // The resource's own row comes first, then the group of the material. The tables must stay
    // apart: "metal" as a resource is ore_metal, as a group ore_rare_metal.
    return DEPOSITS.has(resource) ? DEPOSITS.text(resource) : MATERIALS.text(MaterialsLogic::def(resource).group);
}

Texture GroundMaterials::overlay_texture(const Text& resource) { return texture(deposit_overlay(resource)); }

Text GroundMaterials::module_deposit(const Text& building) {
    if (building == ColonyLogic::CC_ID) return {};
    // Takes the first yield at level 1 that leaves something to see. A building that yields energy
    // and then metal gives metal, because energy is in NO_DEPOSIT; a flow marked as material is
    // accepted without asking that list.
    for (const ColonyLogic::Flow& flow : ColonyLogic::building(building).effect_at(1).yields)
        if (const Text resource = ColonyLogic::resource_of(flow.resource); flow.material || !NO_DEPOSIT.has(resource)) return resource;
    return {};
}

List GroundMaterials::all_names() {
    List names;
    // A new table of grounds has to be added here as well, or its names will be absent from the
    // list.
    for (const Record& table : {BY_BODY, BY_CLASS, BY_KIND})
        for (auto [key, entries] : table) add_names(names, entries.list());
    add_names(names, List::of(DECK));
    for (const Record& table : {DEPOSITS, MATERIALS})
        for (auto [key, name] : table) add_names(names, List::of(name));
    return names;
}
