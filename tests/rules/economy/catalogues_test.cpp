#include "base/catalogue.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/economy/ResSources.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/system/SystemLogic.h"

#include <gtest/gtest.h>
#include <set>

namespace {

using Ids = std::set<std::string>;

std::string plain(const Text& text) { return std::string(text.view()); }

Record file(const char* name) { return Catalogue(name).get(); }

// The names in every record that lies under one of these fields, at any depth.
void gather(const Value& value, const Ids& fields, Ids& found) {
    for (const Value& item : value.list()) gather(item, fields, found);
    for (auto [name, inner] : value.record()) {
        if (fields.contains(plain(name)))
            for (auto [id, amount] : inner.record()) found.insert(plain(id));
        gather(inner, fields, found);
    }
}

Ids gather(const std::vector<const char*>& files, const Ids& fields) {
    Ids found;
    for (const char* name : files) gather(file(name), fields, found);
    return found;
}

// All ids in a catalogue, whatever its layout.
void gather_ids(const Value& value, Ids& found) {
    for (const Value& item : value.list()) gather_ids(item, found);
    if (value.record().has("id")) found.insert(plain(value.record().text("id")));
    for (auto [name, inner] : value.record()) gather_ids(inner, found);
}

Ids ids_of(const std::vector<const char*>& files) {
    Ids found;
    for (const char* name : files) gather_ids(file(name), found);
    return found;
}

// Finishes every tech whose needs are met, again and again, until nothing moves.
Ids reach(bool secrets) {
    Ids done;
    for (bool moved = true; moved;) {
        moved = false;
        for (const ResearchLogic::Tech& tech : ResearchLogic::techs()) {
            bool open = (secrets || !tech.secret) &&
                        int64_t(done.size()) >= ResearchLogic::tier_gate(tech.tier);
            for (Text needed : tech.needs) open = open && done.contains(plain(needed));
            if (open && done.insert(plain(tech.id)).second) moved = true;
        }
    }
    return done;
}

void expect_known(const Ids& known, const Text& id, const Text& where) {
    EXPECT_TRUE(known.contains(plain(id))) << where.c_str() << " names \"" << id.c_str() << "\", which does not exist";
}

}


TEST(EconomyCatalogues, EveryTechCanBeReached) {
    Ids with_secrets = reach(true), open = reach(false);
    for (const ResearchLogic::Tech& tech : ResearchLogic::techs()) {
        std::string id = plain(tech.id);
        EXPECT_TRUE(with_secrets.contains(id)) << id << ": a circle, a gate or a missing tech keeps it closed";
        EXPECT_TRUE(tech.secret || open.contains(id)) << id << " is open but hangs on a secret";
    }
    EXPECT_EQ(with_secrets.size(), ResearchLogic::techs().size()) << "an id stands twice";
}


TEST(EconomyCatalogues, TechsNameOnlyWhatExists) {
    Ids ships = ids_of({"data/fleet_ships.json"}), vessas = ids_of({"data/vessa_types.json"});
    Ids buildings = ids_of({"data/colony_buildings.json", "data/space_structures.json"});
    Ids resources = ids_of({"data/resources.json"});
    const Ids conditions = {"",     "always",   "first_ak",   "first_ruin", "ak_30",      "first_tc",
                            "nav4", "mega_any", "devourer_1", "devourer_3", "devourer_4", "core_relic"};
    for (const ResearchLogic::Tech& tech : ResearchLogic::techs()) {
        Text id = tech.id;
        for (Text ship : tech.unlocks.ships) expect_known(ships, ship, id);
        for (Text vessa : tech.unlocks.vessas) expect_known(vessas, vessa, id);
        for (Text building : tech.unlocks.buildings) expect_known(buildings, building, id);
        for (auto [resource, amount] : tech.cost) expect_known(resources, resource, id);
        expect_known(conditions, tech.reveal, id);
        EXPECT_TRUE(ResearchLogic::branches().has(tech.branch)) << id.c_str();
        EXPECT_TRUE(has_tr(tech.name_key) && has_tr(tech.desc_key)) << id.c_str();
        for (auto [effect, value] : tech.effects) {
            std::string shown = plain(ResearchLogic::effect_text(effect, value.real()));
            EXPECT_TRUE(has_tr("ui.tech.fx." + effect)) << effect.c_str();
            EXPECT_FALSE(shown.ends_with("+0") || shown.ends_with("+0%") || shown.ends_with("−0%"))
                << id.c_str() << ": " << shown;
        }
    }
    for (auto [direction, techs] : ResearchLogic::tree()().record("legacy"))
        for (Text tech : techs.list()) EXPECT_FALSE(ResearchLogic::node(tech).empty()) << tech.c_str();
}


// Other rules ask for these techs and buildings by name.
TEST(EconomyCatalogues, WhatRulesNameExists) {
    for (const char* id :
         {"cyb_singularity",   "army_scout",   "army_escort",  "army_support",  "army_veil",    "army_quorum",
          "army_foundry",      "cos_cmb",      "eng_docks",    "spc_halfring",  "spc_gravlens", "cyb_upload",
          "eng_shipyard_auto", "mil_tactics",  "cyb_shipmind", "eng_frames",    "spc_maw",      "bio_leviathan",
          "mil_orbital_def",   "mil_fortress", "mil_aegis",    "eng_heavyyards"})
        EXPECT_FALSE(ResearchLogic::node(id).empty()) << id;
    for (const char* id : {"command_center", "colony_settlement", "life_dome", "cyborg_foundry", "habitat_module",
                           "landing_pad", "space_elevator", "power_solar", "alloy_smelter", "quanta_synth", "depot",
                           "shield_gen", "fortress", "kepler_scope"})
        EXPECT_FALSE(ColonyLogic::building(id).empty()) << id;
    for (Text id : ColonyLogic::RECOMMEND_ORDER) EXPECT_FALSE(ColonyLogic::building(id).empty()) << id.c_str();
    EXPECT_FALSE(MaterialsLogic::def("dark_matter").empty());
    for (const char* id : {"deuterium", "vantorium"}) EXPECT_FALSE(FuelLogic::def(id).missing()) << id;
}


TEST(EconomyCatalogues, BuildingsNameOnlyWhatExists) {
    Ids buildings = ids_of({"data/colony_buildings.json"}), resources = ids_of({"data/resources.json"}), groups;
    for (auto [group, tags] : ColonyLogic::catalogue()().record("resource_groups")) groups.insert(plain(group));

    for (Record entry : ColonyLogic::catalogue()().list("buildings")) {
        Text id = entry.text("id"), tech = entry.text("tech");
        Record effect = entry.record("effect");
        EXPECT_TRUE(ColonyLogic::CATEGORIES.has(entry.text("category"))) << id.c_str();
        EXPECT_TRUE(tech.empty() || ResearchLogic::node(tech).unlocks.buildings.has(id))
            << id.c_str() << " and " << tech.c_str();
        for (auto [other, percent] : entry.record("adjacency")) expect_known(buildings, other, id);
        for (Text other : entry.list("exclusive_with")) expect_known(buildings, other, id);
        for (const Record& amounts :
             {entry.record("cost"), effect.record("produces"), effect.record("mat_produces"), effect.record("fuel")})
            for (auto [resource, amount] : amounts) expect_known(resources, resource, id);
        for (auto [material, amount] : effect.record("mat_produces"))
            EXPECT_TRUE(ColonyLogic::is_material(material)) << id.c_str();
        if (entry.text("category") == "extraction") expect_known(groups, entry.text("needs_group"), id);
        EXPECT_TRUE(entry.flag("hidden") || has_tr("colony.b." + id + ".name")) << id.c_str();
    }
    for (auto [role, definition] : ColonyLogic::catalogue()().record("body_roles").record("roles"))
        for (Text body : definition.record().list("bodies")) EXPECT_TRUE(Data::has_entry(body)) << body.c_str();
    for (int64_t level = 1; level <= ColonyLogic::MAX_CC; ++level) {
        Text tech = ColonyLogic::building(ColonyLogic::CC_ID).effect_at(level).tech;
        EXPECT_TRUE(tech.empty() || !ResearchLogic::node(tech).empty()) << tech.c_str();
    }
}


TEST(EconomyCatalogues, CardsNameOnlyPricesThatAreAsked) {
    Sim::new_game(7);
    for (const StorageLogic::Resource& resource : StorageLogic::all_defs())
        for (const ResSources::Row& row : ResSources::uses(resource.id)) {
            const bool priced = row.kind == "build" && row.to.type == "building" && row.to.id != ColonyLogic::CC_ID;
            EXPECT_TRUE(!priced || ColonyLogic::build_cost(row.to.id).real(resource.id) > 0)
                << row.title.c_str() << ": " << resource.id.c_str();
        }
}


TEST(EconomyCatalogues, CardsLeadToWhatTheyNameItself) {
    Sim::new_game(7);
    SystemLogic::debug_mark_scanned(GalaxyLogic::current_index());
    for (const char* id : {"ancient_knowledge", "carbon", "water", "science", "superalloy"})
        for (const ResSources::Row& row : ResSources::sources(id)) {
            EXPECT_TRUE(row.kind != "ruins" || row.to.id == "system");
            EXPECT_TRUE(row.kind != "trade" || row.to.id == "faction_trade");
            EXPECT_TRUE(row.kind != "vessa" || row.to.type == "deck");
            EXPECT_TRUE(row.kind != "station" || OrbitalLogic::open_resources(Place::of(row.to.id)).has(id));
            EXPECT_TRUE(row.kind != "locked" || row.to.id == row.tech);
        }
    for (const ResSources::Row& row : ResSources::uses("biomodule")) EXPECT_TRUE(row.kind != "biocode" || row.to.id == "biocode");
}


TEST(EconomyCatalogues, EveryResourceHasASourceAndAUse) {
    const std::vector<const char*> files = {
        "data/colony_buildings.json", "data/space_structures.json", "data/orbital_stations.json",
        "data/megastructures.json",   "data/events.json",           "data/fleet_ships.json",
        "data/vessa_deck.json",       "data/tech_tree.json",        "data/materials.json",
        "data/biocode.json",          "data/galaxies.json"};
    Ids sources = gather(files, {"produces", "mat_produces", "yield_per_hour", "rewards", "claim_reward"});
    Ids uses = gather(files, {"cost", "recipe", "fuel", "materials", "requires_materials"});
    for (const MaterialsLogic::Material& material : MaterialsLogic::all())
        if (material.is_craftable()) sources.insert(plain(material.id));
    for (Text fuel : FuelLogic::fuel_ids()) uses.insert(plain(FuelLogic::res_of(fuel)));
    if (FuelLogic::vantorium_cfg().real("sample_on_arrival") > 0) sources.insert("vantorium");
    uses.insert("dark_matter");   // the shop takes nothing else

    for (Record resource : StorageLogic::catalogue()().list("resources")) {
        std::string id = plain(resource.text("id"));
        EXPECT_TRUE(sources.contains(id)) << id << " comes from nowhere";
        EXPECT_TRUE(uses.contains(id)) << id << " is of no use";
        for (Text source : resource.list("sources")) EXPECT_TRUE(has_tr("res.src." + source)) << source.c_str();
        for (Text use : resource.list("uses")) EXPECT_TRUE(has_tr("res.use." + use)) << use.c_str();
        EXPECT_TRUE(has_tr("res." + resource.text("id"))) << id;
    }
}
