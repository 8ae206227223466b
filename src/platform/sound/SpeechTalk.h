// What is said to the speech service of the desktop over a connection: one line asks, one or more lines answer.
#pragma once
#include <string>
#include <string_view>
#include <vector>

struct SystemVoice {
    std::string name, language;            // "Portuguese (Brazil)", "pt-BR"
};

struct SpokenText {
    std::string text, voice;
    float volume = 1, pitch = 1, rate = 1;
};

class SpeechTalk {
public:
    explicit SpeechTalk(int connection) : connection_(connection) {}        // which is its own
    ~SpeechTalk();
    SpeechTalk(const SpeechTalk&) = delete;

    std::vector<SystemVoice> voices();     // takes seconds
    void speak(const SpokenText& spoken);
    void stop();

    // Those that can read a language, "pt", the likeliest to please first.
    static std::vector<std::string> fitting(const std::vector<SystemVoice>& voices, std::string_view language);

private:
    std::vector<std::string> ask(std::string line);     // without their numbers; none if it was refused
    bool read_line(std::string& line);

    int connection_;
    std::string received_;
};
