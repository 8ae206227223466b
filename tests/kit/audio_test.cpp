// The hub as the game uses it, on a machine without a sound device: everything happens but the air doesn't move.
#include "base/clock.h"
#include "base/files.h"
#include "base/preferences.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/audio/AudioHub.h"
#include "kit/audio/GameSounds.h"
#include "kit/audio/PressSounds.h"
#include "kit/audio/VoiceQueue.h"
#include "kit/audio/VoiceVariants.h"
#include "kit/widgets/NeonButton.h"
#include "platform/input/Robot.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/sound/SoundOutput.h"
#include "platform/sound/SoundPlayer.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"

#include <gtest/gtest.h>

namespace {

using Answer = VoiceQueue::Answer;

struct Hub : testing::Test {
    Stage stage;
    Robot robot{stage};

    Hub() {
        preferences::reload();
        wall::pretend(1e9);
        VoiceVariants::forget();
        AudioHub::start(stage.root());
        robot.frames(2);
    }

    ~Hub() override { AudioHub::save_settings(); }     // nothing unsaved is left for the next test

    // Time for the players and for the clock that gaps are measured with.
    void pass(double seconds) {
        wall::advance(seconds);
        robot.seconds(seconds);
    }

    Text heard() {
        Text all = text::join(AudioHub::played_sfx(), " ");
        AudioHub::played_sfx().clear();
        return all;
    }

    Text said() {
        Text all = text::join(AudioHub::played_voice(), " ");
        AudioHub::played_voice().clear();
        return all;
    }
};

Record entry(const char* key, const Record& params = {}) { return {{"key", key}, {"params", params}}; }

Text lines(const GameSounds::Heard& heard) {
    List voices;
    for (const auto& line : heard.lines) voices.append(line.voice);
    return text::join(voices, " ");
}

}


TEST(VoiceQueue, ImportantLinesCutAndOthersWait) {
    VoiceQueue queue;
    EXPECT_EQ(queue.request("research_complete", 50, "research", 0), Answer::Play);
    EXPECT_EQ(queue.request("upgrade_complete", 50, "build", 2), Answer::Queued);
    EXPECT_EQ(queue.request("construction_complete", 50, "build", 5), Answer::Dropped);
    EXPECT_EQ(queue.request("colony_established", 60, "colony", 5), Answer::Play);
    EXPECT_EQ(queue.finished(14), "upgrade_complete");
    EXPECT_EQ(queue.finished(15), "");
}

TEST(VoiceQueue, NothingIsRepeatedAtOnce) {
    VoiceQueue queue;
    queue.request("construction_complete", 50, "build", 0);
    queue.request("recon_complete", 60, "recon", 0);
    queue.finished(1);
    EXPECT_EQ(queue.request("construction_complete", 50, "build", 4), Answer::Dropped);
    EXPECT_EQ(queue.request("construction_complete", 50, "build", 5.5), Answer::Play);
    queue.finished(6);
    EXPECT_EQ(queue.request("recon_complete", 60, "recon", 19), Answer::Dropped);
    queue.forget("recon_complete");
    EXPECT_EQ(queue.request("recon_complete", 60, "recon", 19), Answer::Play);
}

TEST(VoiceQueue, OnlyThreeWaitAndNoneForLong) {
    VoiceQueue queue;
    queue.request("speaking", 50, "", 0);
    int64_t priority[] = {40, 30, 45, 30};
    const char* names[] = {"a", "b", "c", "d"};
    for (int i = 0; i < 4; ++i) queue.request(names[i], priority[i], "", 1);
    EXPECT_EQ(queue.finished(2), "c");
    EXPECT_EQ(queue.finished(3), "a");
    EXPECT_EQ(queue.finished(13), "d");

    queue.request("late", 10, "", 20);
    EXPECT_EQ(queue.finished(32.5), "");
}


TEST(GameSounds, AQuarterOfASecondIsOneSound) {
    struct Case {
        std::vector<Text> kinds;
        const char* sfx;
        const char* lines;
    };
    const Case cases[] = {
        {{"construction", "research"}, "construction_chime", "construction_complete research_complete"},
        {{"timer", "threat_inbound"}, "attack_warning", "hostiles_inbound"},
        {{"construction", "orbital_ready"}, "construction_chime", "orbital_station_operational"},
        {{"orbital_ready", "construction"}, "construction_chime", "orbital_station_operational"},
        {{"credit", "nonsense"}, "resource_credit", ""},
        {{"power_critical", "ship", "colony"}, "construction_chime", "power_critical colony_established new_ship_ready"},
        {{}, "", ""},
    };
    for (const Case& c : cases) {
        GameSounds::Heard heard = GameSounds::resolve(c.kinds);
        EXPECT_EQ(heard.sfx, c.sfx);
        EXPECT_EQ(lines(heard), c.lines);
    }
}

TEST(GameSounds, TheLogTellsWhatToPlay) {
    const std::pair<Record, const char*> cases[] = {
        {entry("log.colony_built"), "construction"},
        {entry("log.battle_win", {{"repair_dispatch", true}}), "ships_sent_for_repairs"},
        {entry("log.battle_win", {{"repair_dispatch", false}}), ""},
        {entry("log.mission_step", {{"mission_complete", true}}), "bridge_mission"},
        {entry("log.mission_step", {{"mission_complete", false}}), "bridge_objective"},
        {entry("log.mission_step"), ""},
        {entry("log.expedition_done", {{"outcome", "anomaly"}}), "anomaly"},
        {entry("log.expedition_done", {{"outcome", "loot"}}), "expedition"},
    };
    for (auto& [logged, kind] : cases) EXPECT_EQ(GameSounds::kind_for_log(logged), kind) << logged;
}

// A sound that nobody made would be silent without a word.
TEST_F(Hub, EveryEventHasItsFiles) {
    for (const char* id : {"choice_resolved", "surface_victory", "repair_dispatch_soft", "evacuation_soft", "shield_hold",
                           "probe_lost_soft", "construction_chime", "major_discovery", "timer_complete", "vessa_departure",
                           "research_chime", "resource_credit", "harvest_credit", "attack_warning", "bridge_ambience",
                           "ui_confirm", "ui_close", "ui_decline", "tab_switch", "scroll_soft"})
        EXPECT_TRUE(Sound::load(AudioHub::sfx_path(id))) << id;
}


TEST_F(Hub, ClicksOfOneFrameAreOne) {
    for (const char* id : {"ui_confirm", "ui_close", "tab_switch"}) AudioHub::sfx(id);
    pass(0.05);
    EXPECT_EQ(heard(), "ui_close");

    AudioHub::sfx("ui_confirm");
    pass(0.05);
    AudioHub::sfx("ui_confirm");                       // too soon after the first
    AudioHub::sfx("construction_chime");
    pass(0.07);
    AudioHub::sfx("construction_chime");
    pass(0.07);
    EXPECT_EQ(heard(), "ui_confirm construction_chime construction_chime");
}

TEST_F(Hub, ButtonsClickByWhatTheyDo) {
    EXPECT_EQ(PressSounds::button_sound("BackButton", "", false), "ui_close");
    EXPECT_EQ(PressSounds::button_sound("", " × ", false), "ui_close");
    EXPECT_EQ(PressSounds::button_sound("CloseTab", "", true), "tab_switch");

    auto& column = stage.root().add<Column>(4);
    auto& plain = column.add<NeonButton>("Build");
    auto& tab = column.add<NeonButton>("Hull", NeonButton::Tab);
    auto& silent = column.add<NeonButton>("Volume");
    silent.meta().set("audio_skip", true);
    robot.frames(2);
    for (Node* button : std::initializer_list<Node*>{&plain, &tab, &silent}) {
        ASSERT_TRUE(robot.press(*button));
        pass(0.5);
    }
    EXPECT_EQ(heard(), "ui_confirm tab_switch");
}

TEST_F(Hub, AScrollGestureSoundsOnce) {
    auto& area = stage.root().add<Scroll>();
    area.rect({0, 0, 300, 200});
    area.add<Node>().min_size(200, 2000);
    robot.frames(2);
    for (int i = 0; i < 10; ++i) {
        robot.wheel({100, 100}, 1);
        pass(0.3);
    }
    EXPECT_EQ(heard(), "scroll_soft");
    pass(0.7);
    robot.wheel({100, 100}, 1);
    pass(0.1);
    EXPECT_EQ(heard(), "scroll_soft");
}


TEST_F(Hub, TheBridgeHumsFromTheStart) {
    auto* hum = stage.root().find<SoundPlayer>("Ambience");
    ASSERT_TRUE(hum && hum->playing());
    pass(2);
    EXPECT_EQ(hum->level(), 0);
    AudioHub::set_enabled(false);
    pass(1);
    EXPECT_TRUE(hum->playing());
    pass(0.2);
    EXPECT_FALSE(hum->playing());
    AudioHub::set_enabled(true);
    EXPECT_TRUE(hum->playing());
}

TEST_F(Hub, SettingsAreHeardAtOnceAndKept) {
    EXPECT_TRUE(AudioHub::is_enabled());
    EXPECT_EQ(AudioHub::volume("ambience"), 0.35);
    AudioHub::save_settings();
    EXPECT_FALSE(user::exists("ui_prefs.cfg"));

    AudioHub::set_volume("sfx", 0);
    EXPECT_TRUE(sound_output::muted(AudioHub::BUS_SFX));
    EXPECT_NEAR(sound_output::decibels(AudioHub::BUS_SFX), -60, 1e-9);
    AudioHub::set_volume("voice", 7);
    AudioHub::set_volume("nonsense", 0.1);
    AudioHub::set_enabled(false);
    EXPECT_TRUE(sound_output::muted(AudioHub::BUS_VOICE));
    AudioHub::sfx("construction_chime");
    AudioHub::event("research");
    pass(1);
    EXPECT_EQ(heard() + said(), "");

    AudioHub::save_settings();
    preferences::reload();
    EXPECT_FALSE(AudioHub::is_enabled());
    EXPECT_EQ(AudioHub::volume("voice"), 1);
}

TEST_F(Hub, OddSettingsFallBack) {
    preferences::set("audio", "enabled", 1);
    preferences::set("audio", "sfx", 1.7);
    preferences::set("audio", "voice", "loud");
    EXPECT_TRUE(AudioHub::is_enabled());
    EXPECT_EQ(AudioHub::volume("sfx"), 1);
    EXPECT_EQ(AudioHub::volume("voice"), 0.7);
}


TEST_F(Hub, TheHumStepsBackWhileTheShipSpeaks) {
    auto* hum = stage.root().find<SoundPlayer>("Ambience");
    pass(2);
    AudioHub::voice("construction_complete");
    AudioHub::voice("nobody_recorded_this", 100);
    pass(0.5);
    EXPECT_EQ(hum->level(), -9);
    pass(5);
    EXPECT_EQ(hum->level(), 0);
    EXPECT_EQ(said(), "construction_complete");

    AudioHub::voice("construction_complete", -1, "", true);
    AudioHub::set_volume("voice", 0);
    pass(1);
    EXPECT_EQ(hum->level(), 0);
    AudioHub::voice("research_complete");
    EXPECT_EQ(said(), "construction_complete");
}

TEST_F(Hub, OnlyThreatsInterruptANarration) {
    const Text file = AudioHub::voice_path("26_pirate_lair_cleared_A");
    List finished;
    Connection told = AudioHub::file_finished.connect([&](const Text& ended) { finished.append(ended); });

    EXPECT_FALSE(AudioHub::play_file("assets/audio/voice/nothing.mp3"));
    ASSERT_TRUE(AudioHub::play_file(file));
    pass(0.2);
    AudioHub::voice("research_complete", 99);
    AudioHub::voice("hull_breach");
    EXPECT_EQ(said(), "hull_breach");
    EXPECT_EQ(AudioHub::file_playing(), file);
    pass(10);
    EXPECT_EQ(said(), "research_complete");
    EXPECT_EQ(finished, List::of(file));

    AudioHub::voice("under_attack");
    ASSERT_TRUE(AudioHub::play_file(file));            // waits for the end of the threat
    AudioHub::voice("scan_complete");
    AudioHub::stop_file();
    EXPECT_EQ(said(), "under_attack");
    pass(5);
    EXPECT_EQ(said(), "scan_complete");

    AudioHub::play_file(file);
    AudioHub::voice("jump_complete");
    AudioHub::stop_file();                             // whoever waited speaks at once
    EXPECT_EQ(said(), "jump_complete");
    EXPECT_EQ(finished.size(), 1u);
    AudioHub::file_finished.disconnect(told);
}

TEST_F(Hub, TheGameIsHeardThroughItsLogAndItsTasks) {
    Sim::new_game(5);
    pass(9);
    heard();
    said();

    Sim::log_event("log.colony_built", {{"system", 1}});
    Sim::log_event("log.research_done", {{"tech", "x"}});
    pass(0.3);
    EXPECT_EQ(heard(), "construction_chime");
    EXPECT_EQ(said(), "construction_complete");
    pass(8);
    EXPECT_EQ(said(), "research_complete");

    for (int i = 0; i < 3; ++i) {
        Clock::task_finished({});
        pass(1);
    }
    EXPECT_EQ(heard(), "timer_complete");
}

TEST_F(Hub, PowerIsReportedOnceAMinute) {
    pass(61);
    for (bool critical : {false, true, false}) {
        AudioHub::power_state(critical);
        pass(5);
    }
    EXPECT_EQ(said(), "power_critical");
    pass(51);
    AudioHub::power_state(false);
    pass(1);
    EXPECT_EQ(said(), "power_restored");
}

TEST_F(Hub, VariantsTakeTurnsAndDoNotChatter) {
    for (int i = 0; i < 4; ++i) {
        EXPECT_TRUE(VoiceVariants::request("log.capture_done", true));
        pass(21);
    }
    EXPECT_EQ(said(), "07_capture_done_A 07_capture_done_B 07_capture_done_C 07_capture_done_A");
    EXPECT_FALSE(VoiceVariants::request("log.capture_done"));

    EXPECT_TRUE(VoiceVariants::request("log.survey_deep"));
    pass(5);
    EXPECT_FALSE(VoiceVariants::request("log.biocode_stage"));
    EXPECT_TRUE(VoiceVariants::request("log.renew.comet"));
    pass(61);
    said();

    for (const char* resource : {"metal", "metal", "water"}) {
        VoiceVariants::request_log(entry("log.storage_full", {{"res", resource}}));
        pass(61);
    }
    VoiceVariants::request_log(entry("log.moon_terminal", {{"level", 2}}));
    EXPECT_EQ(said(), "01_storage_full_A 01_storage_full_B");
}

// Every line exists in both languages, and whoever speaks neither hears English.
TEST(Voices, TheShipSpeaksTwoLanguages) {
    for (const char* shelf : {"operations", "alerts", "story", "cyber", "variants"}) {
        const Text english = "assets/audio/voice/" + Text(shelf), russian = "assets/audio/voice/ru/" + Text(shelf);
        EXPECT_EQ(packaged::list(english), packaged::list(russian));
        EXPECT_FALSE(packaged::list(english).empty());
    }
    translations::set_locale("ru");
    EXPECT_EQ(AudioHub::voice_path("hull_breach"), "assets/audio/voice/ru/alerts/hull_breach.mp3");
    translations::set_locale("de");
    EXPECT_EQ(AudioHub::voice_path("hull_breach"), "assets/audio/voice/alerts/hull_breach.mp3");
}
