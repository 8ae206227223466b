// The voice of the ship: espeak-ng reads voices.csv, and the ship gives it her walls.
#include "files.h"

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <set>

using namespace synth;

struct Language {
    const char* folder;
    const char* name;
};

constexpr Language LANGUAGES[] = {{"ru/", "ru"}, {"", "en-gb-x-rp"}};

// Whose lines begin so, and how they talk.
struct Speaker {
    const char* id;
    const char* throat;
    int speed, pitch;
    bool machine;
};

// The ship is a low woman's voice round D3, the note the hull hums; slow, and with half the usual melody. People of the
// crew stand in the room themselves.
constexpr Speaker SHIP{"", "f2", 138, 30, true};
constexpr Speaker CREW[] = {
    {"tamm_", "m3", 128, 28, false},
    {"adeyin_", "m7", 150, 42, false},
    {"salm_", "m5", 140, 55, false},
    {"okuri_", "f4", 146, 50, false},
    {"nona_", "f5", 120, 62, true},
};

constexpr double HULL_NOTE = 146.83, VOICE_LOUDNESS = -19, STRETCH = 0.2;
constexpr int VOICE_STEP = 2;                          // nothing of them is above 6 kHz

const std::set<std::string> ALERTS{
    "under_attack", "vessa_under_attack", "colony_under_attack", "raid_in_progress", "hostiles_inbound", "incoming_raid",
    "battle_report_ready", "raid_repelled", "power_critical", "hull_breach", "shields_down"};

const Speaker& speaker(const std::string& id) {
    for (const Speaker& one : CREW)
        if (id.starts_with(one.id)) return one;
    return SHIP;
}

std::string shelf(const std::string& id) {
    if (&speaker(id) != &SHIP) return "story";
    if (id[0] >= '0' && id[0] <= '9') return "variants";
    if (id.starts_with("cyber_") || id.starts_with("intercept_") || id.starts_with("legend_")) return "cyber";
    return ALERTS.contains(id) ? "alerts" : "operations";
}

std::vector<std::string> cells(const std::string& line) {
    std::vector<std::string> row{""};
    bool quoted = false;
    for (char c : line) {
        if (c == '"') quoted = !quoted;
        else if (c == ',' && !quoted) row.emplace_back();
        else if (c != '\r') row.back() += c;
    }
    return row;
}

// Warmer below, gentler where synthetic speech bites.
Sound warm(Sound sound) {
    Filter chest, bite, top;
    for (double& x : sound) {
        x += 0.35 * chest.pass(x, 260, 0.8).band;
        x -= 0.60 * bite.pass(x, 3100, 0.8).band;
        x = top.pass(x, 5600).low;
    }
    return high_pass(std::move(sound), 100);
}

// The hull answers on its own note, and a second speaker down the passage drifts a little behind.
Sound machine(const Sound& voice) {
    const size_t turn = frames(1 / HULL_NOTE);
    Sound hull(voice.size()), whole(voice.size());
    for (size_t i = 0; i < voice.size(); ++i) {
        hull[i] = voice[i] + (i >= turn ? 0.72 * hull[i - turn] : 0);
        const double behind = RATE * (0.013 + 0.0012 * sine(0.4 * double(i) / RATE));
        const size_t back = size_t(behind);
        const double part = behind - double(back);
        const double second = i > back ? (1 - part) * voice[i - back] + part * voice[i - back - 1] : 0;
        whole[i] = voice[i] + 0.30 * second + 0.12 * hull[i];
    }
    return whole;
}

// As espeak-ng says it; empty when that failed. Texts go through files: nothing in a line is a command.
Sound spoken(const std::string& line, const char* language, const Speaker& who, const std::filesystem::path& workshop) {
    const std::string text = (workshop / "line.txt").string(), raw = (workshop / "line.wav").string();
    std::ofstream(text) << "<prosody range=\"45%\">" << line << "</prosody>";
    const std::string speak = std::string("espeak-ng -m -g 2 -v ") + language + "+" + who.throat + " -s " + std::to_string(who.speed)
                            + " -p " + std::to_string(who.pitch) + " -f \"" + text + "\" -w \"" + raw + "\"";
    return std::system(speak.c_str()) == 0 ? read_file(raw) : Sound();
}

int main(int count, char** arguments) {
    if (count != 4) return std::puts("voice voices.csv WORKSHOP OUT: speaks every line into OUT"), 1;
    std::ifstream lines(arguments[1]);
    std::string line;
    std::getline(lines, line);
    while (std::getline(lines, line)) {
        const std::vector<std::string> row = cells(line);
        for (size_t n = 0; n < std::size(LANGUAGES) && n + 1 < row.size(); ++n) {
            const Sound plain = spoken(row[n + 1], LANGUAGES[n].name, speaker(row[0]), arguments[2]);
            if (plain.empty()) return std::puts("espeak-ng is missing or failed"), 1;

            const Sound warmed = warm(plain);
            const Sound voice = room(speaker(row[0]).machine ? machine(warmed) : warmed, 0.14, 0.35);
            const std::string file = std::string(arguments[3]) + "/" + LANGUAGES[n].folder + shelf(row[0]) + "/" + row[0] + ".mp3";
            if (!write_file(file, level(trim(voice), VOICE_LOUDNESS, STRETCH), VOICE_STEP)) return std::puts(file.c_str()), 1;
        }
    }
}
