// The speech service of the desktop: a process of the game's own, which ends with the game, and a thread that talks to
// it. It takes the service a second to start and some more to count its voices. Without it there are none.
#pragma once
#include "base/worker.h"
#include "platform/sound/SpeechTalk.h"

#include <condition_variable>
#include <mutex>
#include <optional>
#include <sys/types.h>

class SpeechService {
public:
    explicit SpeechService(std::string program);
    ~SpeechService();                      // at once, whatever is being done or said
    SpeechService(const SpeechService&) = delete;

    std::vector<std::string> voices(std::string_view language);        // those known so far
    void speak(SpokenText spoken);         // in place of what is being spoken
    void stop();

private:
    void work();
    void start(const std::string& folder);
    int connect(const std::string& folder);
    void give(std::optional<SpokenText> spoken);

    const std::string program_;
    std::mutex meeting_;                   // the threads share what follows
    std::condition_variable news_;
    std::vector<SystemVoice> voices_;
    std::optional<SpokenText> spoken_;     // silence, if there is none
    bool changed_ = false, ending_ = false;
    pid_t process_ = 0;
    Worker worker_;                        // the last one: it needs all others
};
