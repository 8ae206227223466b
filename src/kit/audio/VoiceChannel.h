// The voice of the ship: single lines and long narrations share one channel, and the background steps back for them.
#pragma once
#include "kit/audio/VoiceQueue.h"
#include "platform/sound/SoundPlayer.h"

class VoiceChannel : public Node {
public:
    void say(const Text& id, int64_t priority, const Text& group, bool force);
    bool play_file(const Text& file);
    void stop_file();
    void silence();                                    // nothing speaks, nothing waits, nothing is remembered

    const Text& file() const { return file_; }
    bool speaks_line() const { return line_->playing(); }
    const List& played() const { return played_; }

    Signal<bool> speaking;                             // false: the channel has fallen silent

private:
    void build() override;
    void start(const Text& id);
    void start_next();
    void line_ended();
    void file_ended();

    VoiceQueue queue_;
    Handle<SoundPlayer> line_, narration_;
    Text file_;                                        // of the narration
    List played_;
};
