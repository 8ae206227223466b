// Keeps the missions moving: it asks every second, and after every change of the game, whether the step is done.
// Nobody sees it; the strip of guidance tells what it found.
#pragma once
#include "platform/tree/Node.h"

class MissionTracker : public Fluent<MissionTracker> {
protected:
    void build() override;

private:
    void refresh();
    void note_briefing();
};
