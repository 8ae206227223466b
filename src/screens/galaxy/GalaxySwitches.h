// Switches on the command line that bring the galaxy screen into a certain state, for whoever works on it.
#pragma once

class GalaxyScreen;

namespace GalaxySwitches {

void before_load();                                    // "--nav=5", "--galaxy-shape=cartwheel", "--galaxy-known="
void after_load(GalaxyScreen& screen);                 // "--galaxy-select=7", "--galaxy-travel=7", "--galaxy-universe" ...

}
