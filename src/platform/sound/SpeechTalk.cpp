#ifndef __EMSCRIPTEN__
#include "platform/sound/SpeechTalk.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <sys/socket.h>
#include <unistd.h>

namespace {

constexpr size_t NUMBER = 4;                            // "249-", and "249 " before the last line

// What the usual module offers and can't read: it says "Chinese letter, Chinese letter", or signs as English words.
constexpr const char* MODULE = "espeak";
constexpr std::string_view UNREADABLE[] = {"ja", "cmn"};

// Where a language is spoken in many ways, or has several names.
struct Habit {
    std::string_view language;
    std::vector<std::string_view> first;
};

const Habit HABITS[] = {
    {"en", {"en", "en-us", "en-gb"}},
    {"fr", {"fr", "fr-fr"}},
    {"pt", {"pt-br", "pt"}},
    {"zh", {"zh", "zh-cn", "cmn-latn-pinyin"}},
};

std::string plain(std::string tag) {
    for (char& letter : tag) letter = letter == '_' ? '-' : char(std::tolower(static_cast<unsigned char>(letter)));
    return tag;
}

std::vector<std::string_view> wanted_first(std::string_view language) {
    for (const Habit& habit : HABITS)
        if (habit.language == language) return habit.first;
    return {language};
}

std::string number(float share, float least, float most) {
    return std::to_string(std::lround(std::clamp(share, least, most)));
}

// A line with nothing but a full stop ends the text, so that each full stop at a beginning is doubled.
std::string as_data(std::string_view text) {
    std::string data;
    bool begins = true;
    for (char letter : text) {
        if (letter == '\r' || letter == '\0') continue;
        if (begins && letter == '.') data += '.';
        begins = letter == '\n';
        if (begins) data += '\r';
        data += letter;
    }
    return data + "\r\n.";
}

}


SpeechTalk::~SpeechTalk() { ::close(connection_); }

std::vector<SystemVoice> SpeechTalk::voices() {
    const std::vector<std::string> module = ask("GET OUTPUT_MODULE");
    const bool usual = !module.empty() && module.front().starts_with(MODULE);
    std::vector<SystemVoice> found;
    for (const std::string& line : ask("LIST SYNTHESIS_VOICES")) {
        const size_t name = line.find('\t'), language = line.find('\t', name + 1);
        if (name == line.npos || language == line.npos) continue;
        SystemVoice voice{line.substr(0, name), plain(line.substr(name + 1, language - name - 1))};
        if (!usual || std::ranges::find(UNREADABLE, voice.language) == std::end(UNREADABLE)) found.push_back(std::move(voice));
    }
    return found;
}

void SpeechTalk::speak(const SpokenText& spoken) {
    ask("SET SELF SYNTHESIS_VOICE " + spoken.voice);
    ask("SET SELF VOLUME " + number(spoken.volume * 200 - 100, -100, 100));
    ask("SET SELF PITCH " + number((spoken.pitch - 1) * 100, -100, 100));
    ask("SET SELF RATE " + number((spoken.rate - 1) * 200, -100, 100));          // the slowest takes twice as long
    if (!ask("SPEAK").empty()) ask(as_data(spoken.text));                         // refused, a text would be taken for orders
}

void SpeechTalk::stop() { ask("CANCEL SELF"); }

std::vector<std::string> SpeechTalk::fitting(const std::vector<SystemVoice>& voices, std::string_view language) {
    std::vector<std::string> names;
    const std::vector<std::string_view> first = wanted_first(language);
    for (std::string_view tag : first)
        for (const SystemVoice& voice : voices)
            if (voice.language == tag) names.push_back(voice.name);
    for (const SystemVoice& voice : voices)
        if (voice.language.starts_with(std::string(language) + "-") && std::ranges::find(first, voice.language) == first.end())
            names.push_back(voice.name);
    return names;
}

std::vector<std::string> SpeechTalk::ask(std::string line) {
    line += "\r\n";
    for (std::string_view left = line; !left.empty();) {
        const ssize_t sent = ::send(connection_, left.data(), left.size(), MSG_NOSIGNAL);
        if (sent <= 0) return {};
        left.remove_prefix(size_t(sent));
    }

    std::vector<std::string> answer;
    for (std::string heard; read_line(heard);) {
        if (heard.size() < NUMBER) return {};
        answer.push_back(heard.substr(NUMBER));
        if (heard[NUMBER - 1] == ' ') return heard.front() == '2' ? answer : std::vector<std::string>();
    }
    return {};
}

bool SpeechTalk::read_line(std::string& line) {
    size_t end;
    while ((end = received_.find('\n')) == received_.npos) {
        char more[4096];
        const ssize_t size = ::recv(connection_, more, sizeof more, 0);
        if (size <= 0) return false;
        received_.append(more, size_t(size));
    }
    line = received_.substr(0, end);
    received_.erase(0, end + 1);
    if (line.ends_with('\r')) line.pop_back();
    return true;
}
#endif
