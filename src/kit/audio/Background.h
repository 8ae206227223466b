// What hums under everything: the bridge at night, which steps back while somebody speaks, and the bed of a view.
#pragma once
#include "platform/sound/SoundPlayer.h"

class Background : public Node {
public:
    void want(bool on);
    void refresh();                                    // after a change of what may be heard
    void duck(bool on);
    void bed(const Text& file, bool on);

private:
    void build() override;

    Handle<SoundPlayer> ambience_, bed_;
    bool wanted_ = false;
    double level_ = 0;                                 // of the ambience, in decibels
    Text bed_file_;
};
