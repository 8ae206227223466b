// Rules refuse with a code, and views turn it into words: each code needs a text in the families that its views ask.
#include "base/files.h"
#include "base/translate.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <regex>
#include <set>

namespace {

struct Refuser {
    const char* source;                                // below src/rules
    List families;
    List shown_otherwise = {};                         // codes whose button is hidden, or says more than a refusal does
};

const Refuser REFUSERS[] = {
    {"asteroids/Harvests.cpp", List::of("p3.harv.err"), List::of("done")},
    {"battle/ExpeditionTargets.cpp", List::of("p3.exp.err", "fleet2.exp.err")},
    {"battle/ReconMissions.cpp", List::of("recon.err")},
    {"battle/ScoutLogic.cpp", List::of("ui.radial.scout_err")},
    {"bots/TradeRules.cpp", List::of("bots.err")},
    {"colony/ColonyDeposits.cpp", List::of("layer.err")},
    {"colony/ColonyLogic.cpp", List::of("col.err", "colony.err", "colonyui.err")},
    {"colony/ColonyPlacement.cpp", List::of("col.err", "colony.err", "colonyui.err")},
    {"colony/ColonyPeople.cpp", List::of("col.err", "colony.err")},
    {"colony/ColonyTasks.cpp", List::of("col.err", "colony.err", "colonyui.err")},
    {"control/CaptureLogic.cpp", List::of("colony.err")},
    {"control/ControlLogic.cpp", List::of("colony.err")},
    {"control/PlanetControl.cpp", List::of("colony.err")},
    {"cyber/CyberSorties.cpp", List::of("cyber.err")},
    {"factions/FactionActions.cpp", List::of("ui.fac.err")},
    {"factions/Strikes.cpp", List::of("ui.retal.err")},
    {"fleet/DevourerLogic.cpp", List::of("devour.err", "devour.evo.err")},
    {"fleet/FleetRepairs.cpp", {}, List::of("none", "slots")},
    {"fleet/FleetShipyard.cpp", List::of("fleet2.err", "p2.err", "starfleet.err"), List::of("yard")},
    {"fleet/StarLogic.cpp", List::of("starfleet.err"), List::of("max")},
    {"galaxy/GalaxyLogic.cpp", List::of("ui.galaxy.err"), List::of("nav")},
    {"materials/MaterialsLogic.cpp", List::of("mat.err"), List::of("locked")},
    {"mega/MegaAssaults.cpp", List::of("mega.err")},
    {"mega/Holdings.cpp", List::of("mega.err")},
    {"mega/NexusAssaults.cpp", List::of("nexus.err", "mega.err")},
    {"moons/MoonLogic.cpp", List::of("moon.err", "space.err")},
    {"natives/NativesIncome.cpp", List::of("ui.pmenu.perr")},
    {"natives/NativesPolicies.cpp", List::of("ui.pmenu.perr")},
    {"orbital/OrbitalLogic.cpp", List::of("orb.err"), List::of("none")},
    {"pirates/LairAssaults.cpp", List::of("pirates.lair.err")},
    {"power/PowerLogic.cpp", {}, List::of("cooldown", "same")},
    {"profile/ProfileLogic.cpp", List::of("ui.united.err")},
    {"rating/RatingLogic.cpp", {}, List::of("claimed", "not_ready")},
    {"research/AncientObjects.cpp", List::of("p3.obj.err"), List::of("done")},
    {"research/BiocodeLogic.cpp", List::of("bc.err"), List::of("done", "materials", "requires")},
    {"research/CosmologyLogic.cpp", {}, List::of("cooldown", "here", "range", "scanned", "tech")},
    {"research/ResearchTasks.cpp", List::of("ui.tech.err")},
    {"research/WormholeLogic.cpp", List::of("ui.cos.wh_err"), List::of("cooldown", "cost", "done")},
    {"shop/ItemEffects.cpp", List::of("shop.reason")},
    {"shop/ShopSales.cpp", List::of("shop.reason")},
    {"space/HalfRingLogic.cpp", List::of("space.err")},
    {"space/StationLogic.cpp", List::of("space.err")},
    {"shop/TaskSpeedUps.cpp", List::of("shop.reason")},
    {"system/OrbitalSurvey.cpp", List::of("ui.orbs.err")},
    {"system/SurveyLogic.cpp", List::of("ui.pmenu.serr")},
    {"united/Clan.cpp", List::of("ui.united.err")},
    {"united/Membership.cpp", List::of("ui.united.err")},
    {"vessa/SkinLogic.cpp", {}, List::of("applied", "coming", "funds", "locked", "owned", "trophy")},
    {"vessa/VessaDeck.cpp", List::of("vessa.err", "vessa.upgrade.err")},
    {"vessa/VessaDistricts.cpp", List::of("vessa.district.err")},
    {"vessa/VessaFleetLogic.cpp", List::of("vessa.deploy.err", "vessa.construct.err"), List::of("modules", "planets", "tech")},
    {"vessa/VessaOrbit.cpp", List::of("ui.pmenu.orbit_err", "vessa.err")},
};

bool has_words(const Refuser& rule, const std::string& code) {
    if (rule.shown_otherwise.has(code) || has_tr("refused." + code)) return true;
    for (Text family : rule.families)
        if (has_tr(family + "." + code)) return true;
    return false;
}

// What the checks of a source return in plain words: `return "busy"`, `busy ? "busy" : "slots"`.
std::set<std::string> codes_in(const std::string& path) {
    static const std::regex CHECK(R"(^Text (\w+::)?(check|can_)\w*\()"), CODE(R"re((return|\?|:) "([a-z_0-9]+)")re");
    std::set<std::string> codes;
    std::ifstream file(path);
    bool inside = false;
    for (std::string line; std::getline(file, line);) {
        inside = inside || std::regex_search(line, CHECK);
        const size_t answer = line.find("return ");
        if (inside && answer != line.npos) {
            const std::string said = line.substr(answer);
            for (std::sregex_iterator it(said.begin(), said.end(), CODE), end; it != end; ++it) codes.insert((*it)[2]);
        }
        if (!line.empty() && line.back() == '}' && line[0] != ' ') inside = false;
    }
    return codes;
}

}


TEST(House, EveryRefusalHasWords) {
    std::set<std::string> known, refusing;
    for (const Refuser& rule : REFUSERS) {
        known.insert(rule.source);
        for (const std::string& code : codes_in(packaged::path("src/rules/") + rule.source))
            EXPECT_TRUE(has_words(rule, code)) << rule.source << " refuses with " << code;
    }

    const std::filesystem::path rules = packaged::path("src/rules");
    for (auto& entry : std::filesystem::recursive_directory_iterator(rules))
        if (entry.path().extension() == ".cpp" && !codes_in(entry.path()).empty())
            refusing.insert(entry.path().lexically_relative(rules).generic_string());
    EXPECT_EQ(known, refusing) << "the first are those with texts above, the second those that refuse with a code";
}
