// What can be done with the things on a system map that are no worlds, for their command wheel.
#pragma once
#include "rules/cyber/CyberLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "screens/system/wheel/PlanetRadial.h"

namespace ObjectActions {

using Specs = std::vector<RadialSpec>;
using Info = PlanetRadial::Info;
using ChooseBody = std::function<void(int64_t)>;
using ShowWorks = std::function<void(const Text&)>;    // where yields and conditions stand beside the price

// Without an id: the star as a whole.
Specs star(int64_t system, const Text& star_id, const std::function<void()>& show_influence, const ShowWorks& show_works);
Info star_info(int64_t system, const Text& star_id);

Specs vessa(Place last_body, const ChooseBody& choose);                    // she may go to the world chosen last
Info vessa_info();
Specs sister(const VessaFleetLogic::Vessa& sister, const ChooseBody& choose);
Info sister_info(const VessaFleetLogic::Vessa& sister);

Specs half_ring(int64_t system, const ShowWorks& show_works);
Info half_ring_info(int64_t system);
Specs comet(int64_t system);
Info comet_info(int64_t system);
Specs megastructure(int64_t system);
Info megastructure_info(int64_t system);
Specs nexus_node(const Text& node);
Info nexus_info(const Text& node);
Specs pirates(const PirateLogic::Siege& lair, double win_chance, const std::function<void()>& open_window);   // the chance below 0: unknown
Info pirates_info(const PirateLogic::Siege& lair);
Battle::Forecast lair_odds(const Text& lair);          // of the next stage; fights it out, so ask rarely
Text chances(double win, double power, double seconds);    // of an attack: its outcome, our strength and how long it takes
Text machines_lore(const CyberLogic::Contact& contact);    // what is known of their type, and what this one has of its own
Text sortie_times(const CyberLogic::Contact& contact);     // of the flight and of the battle
void ask_to_attack(Node& host, const Text& contact, std::function<void(const Text& refusal)> ordered = {});
Specs machines(const Text& contact, const Battle::Forecast& odds, Node& host);         // the host asks, and shows their dossier
Info machines_info(const Text& contact);
Battle::Forecast machines_odds(const Text& contact);   // ask rarely too
Specs expedition();
Info expedition_info();

}
