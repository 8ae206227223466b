#include "rules/mind/BotMind.h"

#include "rules/core/Sim.h"

#include "base/catalogue.h"

namespace BotMind {

Catalogue& catalogue() {
    static Catalogue file("data/bots/mind.json");
    return file;
}

bool enabled() { return Sim::started() && !Sim::state().empty() && catalogue()().flag("enabled"); }

}
