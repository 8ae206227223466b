// Switches on the command line that bring the home screen into a certain state, for whoever works on it.
#pragma once

class SystemScreen;

namespace SystemSwitches {

// "--system-index=3", "--system-scan", "--system-select=2", "--system-star=hole", "--sys-zoom=2", "--no-radial",
// "--header-fold", "--pmenu-find=civ", "--pmenu-press=orbit", "--radial-hover=deep", "--radial-group=policy",
// "--space-open=ring", "--star-radial" and the like for "vessa", "station", "comet" and "mega", "--radial-focus=deck"
void apply(SystemScreen& screen);

}
