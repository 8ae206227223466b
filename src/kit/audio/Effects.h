// Short sounds on six players in turn. Clicks of one frame are heard as one, and no sound stutters.
#pragma once
#include "platform/sound/SoundPlayer.h"

#include <array>
#include <unordered_map>

class Effects : public Node {
public:
    void play(const Text& id, double gain_db);
    const List& played() const { return played_; }

private:
    void build() override;
    void click(const Text& id);
    void play_now(const Text& id, double gain_db);

    static constexpr size_t PLAYERS = 6;
    std::array<Handle<SoundPlayer>, PLAYERS> players_;
    size_t next_ = 0;
    std::unordered_map<Text, int64_t, NameHash> started_;   // milliseconds
    Text click_;                                       // waits for the end of the frame
    List played_;
};

void remember_played(List& played, const Text& id);    // keeps the last 64
