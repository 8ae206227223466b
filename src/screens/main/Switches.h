// What developers can ask the shell for on the command line. A release build has no switches.
#pragma once

class MainScreen;

namespace Switches {

// --screen=fleet  --hub=power  --storage=metal  --res-card=metal:50  --req-nav=tech:shared_walls
// --npc-event=kept_berth  --first-contact=biomorph  --toast-demo
void apply(MainScreen& shell);

}
