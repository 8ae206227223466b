// Natives in every kind of relation, planets surveyed, a hundred people met.
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/natives/NativesLogic.h"
#include "rules/npc/FirstContactLogic.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/npc/NpcLogic.h"
#include "rules/system/OrbitalSurvey.h"
#include "rules/system/SurveyLogic.h"
#include "tests/late_game/late_game.h"

#include "base/text.h"
#include "rules/core/places.h"

namespace {

constexpr int64_t SYSTEMS = 36, ENCOUNTERS = 60;

void befriend(const Text& key, const Text& kind, Random& random) {
    static const List RELATIONS =
        List::of("collaboration", "protectorate", "alliance", "assimilated", "annexed", "untouched");
    Text status = kind == "ruins" ? Value("studied") : RELATIONS.at(random.whole(0, int64_t(RELATIONS.size()) - 1));
    NativesLogic::section().set(key, Record{{"v", 2},
                                            {"status", status},
                                            {"task", 0},
                                            {"last_tick_at", Clock::base_seconds()},
                                            {"uprising_check_at", Clock::base_seconds()},
                                            {"result", Record()}});
}

void survey(const Text& key, Place place, Random& random) {
    SurveyLogic::section().set(key, Record{{"deep", true},
                                           {"richness", SurveyLogic::richness_roll(place)},
                                           {"bio_level", random.whole(0, 5)},
                                           {"task_deep", 0},
                                           {"task_bio", 0}});
    OrbitalSurvey::debug_complete(place);
}

void meet_natives(Random& random) {
    for (int64_t system = 0; system < SYSTEMS; ++system) {
        int64_t bodies = int64_t(SystemGen::ensure(system).list("bodies").size());
        for (int64_t body = 0; body < bodies; ++body) {
            Text kind = word_of(NativesLogic::kind({system, body})), key = fmt("%d:%d", system, body);
            if (kind == "civ" || kind == "ruins") befriend(key, kind, random);
            if (kind != "none") survey(key, {system, body}, random);
        }
    }
}

void meet_people(Random& random) {
    for (int64_t i = 0; i < ENCOUNTERS; ++i) {
        List events = NpcEventLogic::events();
        NpcEventLogic::force_pending(events.at(i % int64_t(events.size())).record().text("id"));
        for (int64_t choice = random.whole(0, 1); NpcEventLogic::has_pending() && choice < 5; ++choice)
            NpcEventLogic::choose(choice);
        if (NpcEventLogic::has_pending()) NpcEventLogic::choose(0);
    }
}

late_game::Part natives(late_game::Turn::People, "natives", meet_natives);
late_game::Part people(late_game::Turn::People, "people", meet_people);

}
