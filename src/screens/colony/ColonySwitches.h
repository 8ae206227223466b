// Switches on the command line that bring the colony screen into a certain state, for whoever works on it.
#pragma once

class ColonyScreen;

struct ColonySwitches {
    // A cell is "2,3", a building its id:
    //   --colony-key=0:1  --colony-cell=  --colony-scroll=400  --colony-menu  --colony-card=mine  --colony-place=mine
    //   --colony-pick=mine (asks at once, at the cell if there is one)  --colony-upgrade=  --colony-demolish=
    //   --colony-snooze  --colony-fx=complete,2,3
    static void apply(ColonyScreen& screen);

private:
    static void choose(ColonyScreen& screen);
    static void ask(ColonyScreen& screen);
    static void play(ColonyScreen& screen);
};
