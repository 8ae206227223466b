// Whoever is refused something learns what is missing, by names that stand on some screen, and what can never be met first.
#include "base/translate.h"
#include "platform/tree/Stage.h"
#include "rules/control/CaptureLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/moons/MoonLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/fleet/ShipTexts.h"
#include "screens/galaxy/SystemFacts.h"
#include "screens/space/SpaceTexts.h"
#include "screens/system/wheel/PlanetMenu.h"
#include "tests/late_game/late_game.h"
#include "tests/playing.h"

#include <map>

namespace {

const List LASTING = List::of("need_resource", "need_lifeless", "need_habitable", "no_land", "not_colonizable", "not_moon");

struct Refused {
    Text code;
    Refusal why;
};
using All = std::map<std::string, Refused>;            // by what was asked for

void ask_colonies(All& all) {
    for (Place at : ColonyLogic::keys())
        for (const ColonyLogic::Building& building : ColonyLogic::buildings()) {
            const Text id = building.id, code = ColonyLogic::building_code(at, id);
            if (ColonyTexts::is_blocked(code)) all[fmt("%s in %s", id, at.key()).c_str()] = {code, ColonyTexts::block_reason(at, id, code)};
        }
}

void ask_yard(All& all) {
    for (const FleetLogic::Ship& ship : FleetLogic::ships())
        if (const Text code = FleetLogic::check_build(ship.id); !code.empty() && code != "legacy")
            all[ship.id.c_str()] = {code, ShipTexts::refusal(ship.id, code)};
}

void ask_moon(All& all, Place at) {
    for (Text id : MoonLogic::building_ids())
        if (const Text code = MoonLogic::check_building(at, id); !code.empty() && code != "max")
            all[fmt("%s on %s", id, at.key()).c_str()] = {code, SpaceTexts::moon_refusal(code, id, at)};
}

void ask_wheel(All& all, const std::vector<RadialSpec>& specs, const Text& of) {
    for (const RadialSpec& spec : specs) {
        if (spec.disabled && !spec.progress) all[fmt("%s of %s", spec.id, of).c_str()] = {spec.id, {spec.sub, spec.way}};
        ask_wheel(all, spec.children, of);
    }
}

void ask_system(All& all, int64_t system, Node& host) {
    for (int64_t body = 0; body < int64_t(SystemGen::ensure(system).bodies().size()); ++body) {
        const Place at{system, body};
        PlanetMenu menu(host);
        menu.target(at);
        ask_wheel(all, menu.specs(), at.key());
        if (const Text code = CaptureLogic::check_capture(at); !code.empty())
            all["colony on " + std::string(at.key().view())] = {code, ColonyTexts::founding_refusal(at, code)};
        if (MoonLogic::is_target(SystemGen::body(at))) ask_moon(all, at);
    }
    if (const Text code = StarLogic::check_build(system); !code.empty()) all["arcs"] = {code, SpaceTexts::arc_refusal(code, system)};
    for (Text id : StationLogic::own_ids())
        if (const Text code = StationLogic::check_build({system, 0}, id); !code.empty())
            all[id.c_str()] = {code, SpaceTexts::station_refusal(code, id, system)};
}

void ask_stars(All& all) {
    for (int64_t star = 0; star < int64_t(GalaxyGen::ensure().size()); ++star)
        if (const SystemFacts facts = SystemFacts::of(star); !facts.refusal.empty())
            all[fmt("star %d", star).c_str()] = {facts.refusal, facts.reason()};
}

void ask_story(All& all) {
    for (const StoryLogic::Chapter& chapter : StoryLogic::chapters())
        for (Record part : StoryLogic::open_parts(chapter.unlock))
            all[fmt("%s: %s", chapter.id, canonical(part)).c_str()] = {part.text("type"), StoryLogic::hint(part)};
}

All ask_everything() {
    Stage stage;
    All all;
    ask_colonies(all);
    ask_yard(all);
    ask_system(all, GalaxyLogic::current_index(), stage.root());
    ask_stars(all);
    ask_story(all);
    return all;
}

// "Needs Hybrids, level 2": five techs each count for such a level, and no screen shows it.
bool names_hidden_level(const Text& text) {
    for (const char* direction : Sim::DIRECTIONS)
        for (const char* level : {", level", " level"})
            if (text::has(text, tr(Text("dir.") + direction) + level)) return true;
    return false;
}

void expect_help(const std::string& what, const Refused& refused) {
    const Text& said = refused.why.text;
    EXPECT_FALSE(said.empty() || said == tr("refused.other")) << what << " is refused without a word: " << refused.code.c_str();
    EXPECT_FALSE(text::has(said, "{") || text::has(said, "%d") || text::has(said, "%s")) << what << ": " << said.c_str();
    EXPECT_FALSE(names_hidden_level(said)) << what << ": " << said.c_str();
    if (refused.why.way.card != "tech") return;

    const Text tech = refused.why.way.id;
    EXPECT_FALSE(ResearchLogic::node(tech).empty() || ResearchLogic::is_done(tech)) << what << " leads to " << tech.c_str();
    EXPECT_TRUE(ResearchLogic::revealed(tech)) << what << " leads to a secret: " << tech.c_str();
}

class Refusals : public Playing {
protected:
    Refusals() { translations::load(); }

    static void learn(int64_t up_to_tier) {
        for (const ResearchLogic::Tech& tech : ResearchLogic::techs())
            if (tech.tier <= up_to_tier && !ResearchLogic::is_done(tech.id)) ResearchLogic::complete(tech.id);
    }
};

}


TEST_F(Refusals, NameWhatIsMissingAtEveryAge) {
    struct { const char* name; int64_t tier; bool late; } ages[] = {{"first day", 0, false}, {"second week", 2, false}, {"late", 0, true}};
    for (const auto& age : ages) {
        SCOPED_TRACE(age.name);
        if (age.late) late_game::build();
        else begin();
        SystemLogic::debug_mark_scanned(GalaxyLogic::current_index());
        if (!age.late) settle(3, "b_iron", {"mine"}, 2);
        learn(age.tier);

        const All now = ask_everything();
        EXPECT_GT(now.size(), 100u);
        for (const auto& [what, refused] : now) expect_help(what, refused);

        learn(9);
        for (const auto& [what, refused] : ask_everything()) {
            const bool by_research = refused.why.way.card == "tech" || List::of("tech", "need_tech", "research", "nav").has(refused.code);
            EXPECT_FALSE(by_research) << what << " can never be met: " << refused.why.text.c_str();
            const auto before = now.find(what);
            if (!LASTING.has(refused.code) || before == now.end()) continue;
            EXPECT_EQ(before->second.code, refused.code) << what << ": all research would have been in vain";
        }
    }
}

TEST_F(Refusals, LeadToColoniesOfTheStarThatTheyAreAbout) {
    const Place home = settle(3, "b_iron", {}, 1);
    const auto way = [](int64_t system) { return SpaceTexts::station_refusal("colony", "sp_shipyard", system).way; };
    EXPECT_EQ(way(home.system), (Destination{"colony", "cell", home.key() + "/2,2"}));
    EXPECT_TRUE(way(3).empty()) << "nobody lives there";
}

TEST_F(Refusals, LeadToTheShipThatHasToGrowOrToCome) {
    const Record sister{{"id", "k2"}, {"type", "vessa_frontier"}, {"level", 1}, {"state", "orbit"}, {"home_system", 5}};
    VessaFleetLogic::fleet().record("vessas").set("k2", sister);
    VessaFleetLogic::fleet().list("order").append("k2");
    for (const char* code : {"limit_vessa", "need_orbit"})
        EXPECT_EQ(ColonyTexts::founding_refusal({5, 0}, code).way, (Destination{"ship", "vessa", "k2"})) << code;
    for (const char* code : {"limit", "vessa"})        // of stations: the Vessa herself, also when a sister's card lies open
        EXPECT_EQ(SpaceTexts::orbital_refusal(code, 2).way, (Destination{"ship", "vessa", VessaFleetLogic::MAIN_ID})) << code;
}

// Raising the command centre makes no quarter larger, and what a world never allows isn't a matter of room.
TEST_F(Refusals, AFullQuarterSendsNobodyToTheCommandCentre) {
    SystemLogic::debug_mark_scanned(0);
    learn(9);
    VessaOrbit::place({0, 0});
    Place at;
    for (int64_t body = 0; body < 99 && !ColonyLogic::sector_rule(at); ++body) at = ColonyLogic::found({0, body}, true);
    const Text never = ColonyLogic::building_code(at, "colony_settlement");
    for (int64_t cell = 0; cell < 36; ++cell)
        ColonyLogic::get_colony(at).cells().ensure_record(Cell{cell % 6, cell / 6}.key()).set("module", "mine");
    Sim::state_changed("colonies");

    EXPECT_EQ(ColonyLogic::building_code(at, "depot"), "no_cell");
    EXPECT_TRUE(ColonyTexts::block_reason(at, "depot", "no_cell").way.card.empty());
    EXPECT_EQ(ColonyLogic::building_code(at, "colony_settlement"), never);
}
