// What is heard of a sortie: thirteen short cues on five players, so that a warning is never cut off by shots, and three
// sounds of the field's own.
#pragma once
#include "platform/sound/SoundPlayer.h"

#include <array>
#include <map>

class FieldSounds : public Fluent<FieldSounds> {
public:
    void cue(const Text& id);                          // "order", "shot", "hit" and so on; the same one again only after a pause
    void file(const Text& id);                         // "01-deployment", "02-harvester-delivery", "03-relay-secured"
    const List& played() const { return played_; }     // the last 64 clips

protected:
    void build() override;

private:
    static constexpr size_t PLAYERS = 5;
    std::array<Handle<SoundPlayer>, PLAYERS> players_;
    Handle<SoundPlayer> file_;
    std::map<Text, double> heard_;                     // seconds of the stage
    size_t fights_ = 0;
    bool soft_ = false;                                // the next shot
    List played_;
};
