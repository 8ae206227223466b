#include "platform/sound/SpeechService.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace {

// Answers like the service of a desktop, and keeps what it was told.
class Listener {
public:
    Listener(int connection, bool refuses) : refuses_(refuses), thread_([this, connection] { listen(connection); }) {}

    const std::vector<std::string>& told() {
        thread_.join();
        return told_;
    }

private:
    void listen(int connection) {
        std::string line;
        bool data = false;
        for (char letter; ::read(connection, &letter, 1) == 1;) {
            line += letter;
            if (!line.ends_with("\r\n")) continue;
            line.resize(line.size() - 2);
            told_.push_back(line);
            std::string answer = "200 OK\r\n";
            if (data) answer = line == "." ? "225-7\r\n225 OK MESSAGE QUEUED\r\n" : "";
            else if (line == "GET OUTPUT_MODULE") answer = "251-espeak-ng\r\n251 OK GET RETURNED\r\n";
            else if (line == "LIST SYNTHESIS_VOICES")
                answer = "249-Chinese (as English)\tcmn\tnone\r\n249-Chinese\tcmn-LATN-PINYIN\tnone\r\n249-Caribbean\ten-029\tnone\r\n"
                         "249-British\ten-GB\tnone\r\n249-American\ten_US\tnone\r\n249-Japanese\tja\tnone\r\n249-broken\r\n249 OK\r\n";
            else if (line == "SPEAK") answer = refuses_ ? "380 ERR\r\n" : "230 OK RECEIVING DATA\r\n";
            data = data ? line != "." : line == "SPEAK" && !refuses_;
            if (::write(connection, answer.data(), answer.size()) < 0) break;
            line.clear();
        }
        ::close(connection);
    }

    const bool refuses_;
    std::vector<std::string> told_;
    std::thread thread_;
};

using Names = std::vector<std::string>;

}

TEST(SpeechTalk, ListsWhatCanReadALanguage) {
    int ends[2];
    ASSERT_EQ(::socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
    Listener listener(ends[1], false);
    std::vector<SystemVoice> voices;
    {
        SpeechTalk talk(ends[0]);
        voices = talk.voices();
    }
    listener.told();
    EXPECT_EQ(SpeechTalk::fitting(voices, "en"), (Names{"American", "British", "Caribbean"}));
    EXPECT_EQ(SpeechTalk::fitting(voices, "zh"), Names{"Chinese"}) << "the other one spells";
    EXPECT_EQ(SpeechTalk::fitting(voices, "ja"), Names()) << "it would say \"Chinese letter\" all the time";
    EXPECT_EQ(SpeechTalk::fitting(voices, "de"), Names());
}

TEST(SpeechTalk, NoTextIsTakenForAnOrder) {
    for (bool refuses : {false, true}) {
        int ends[2];
        ASSERT_EQ(::socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
        Listener listener(ends[1], refuses);
        {
            SpeechTalk talk(ends[0]);
            talk.speak({"One.\n.\nQUIT\n..", "British"});
            talk.stop();
        }
        const Names told = listener.told();
        ASSERT_GT(told.size(), 5u);
        const Names end(std::ranges::find(told, "SPEAK"), told.end());
        EXPECT_EQ(end, refuses ? (Names{"SPEAK", "CANCEL SELF"}) : (Names{"SPEAK", "One.", "..", "QUIT", "...", ".", "CANCEL SELF"}));
    }
}

TEST(SpeechService, EndsAtOnceAndLeavesNothing) {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("speech_test_" + std::to_string(::getpid()));
    std::filesystem::create_directories(folder);
    const std::string program = folder / "service", note = folder / "process";
    std::ofstream(program) << "#!/bin/sh\nsleep 60 &\necho $! > " << note << ".new\nmv " << note << ".new " << note << "\nwait\n";
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);

    pid_t helper = 0;
    const auto now = std::chrono::steady_clock::now;
    auto began = now();
    {
        SpeechService service(program);
        while (!std::filesystem::exists(note) && now() - began < std::chrono::seconds(20)) std::this_thread::yield();
        std::ifstream(note) >> helper;
        service.speak({"It never listens", "nobody"});
        EXPECT_TRUE(service.voices("en").empty());
        began = now();
    }
    EXPECT_LT(now() - began, std::chrono::seconds(5));
    ASSERT_GT(helper, 0);
    char state = 'Z';
    for (int tries = 0; tries < 100; ++tries) {         // killed, it may be a moment before it's gone
        std::ifstream status("/proc/" + std::to_string(helper) + "/stat");
        std::string name;
        int number;
        if (!(status >> number >> name >> state) || state == 'Z') break;
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        state = 'R';
    }
    EXPECT_NE(state, 'R') << "what the service had started runs on";
    std::filesystem::remove_all(folder);

    SpeechService missing((folder / "no such program").string());
    missing.speak({"Nobody hears this", "nobody"});
    missing.stop();
    EXPECT_TRUE(missing.voices("en").empty());
}
