#include "screens/factions/ThreatsPanel.h"

#include "kit/hub/HubKit.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "screens/cyber/MachinesPanel.h"
#include "screens/factions/FactionCards.h"
#include "screens/factions/StrikeCards.h"
#include "screens/factions/ThreatOutlook.h"
#include "screens/pirates/PiratePanel.h"


ThreatsPanel::ThreatsPanel() : Fluent(HubKit::u(14)) { expand_x(); }

void ThreatsPanel::build() {
    ThreatLogic::demo_setup();
    add<ThreatOutlook>();
    add<MachinesPanel>();
    add<PiratePanel>();
    add<FactionCards>();
    add<StrikeCards>();
    add<RaidLog>();
    set_system(GalaxyLogic::current_index());
}

void ThreatsPanel::set_system(int64_t system) {
    if (std::exchange(system_, system) == system) return;
    for (CardSection* part : children<CardSection>()) part->set_system(system);
}
