#include "platform/sound/Speech.h"

#include <utility>

#ifdef __EMSCRIPTEN__
#include "base/text.h"
#include <cstdlib>
#include <emscripten.h>

// The names in lines of their own; whoever asks frees them.
EM_JS(char*, voice_names, (const char* language), {
    const wanted = UTF8ToString(language);
    const known = window.speechSynthesis ? speechSynthesis.getVoices() : [];
    return allocateUTF8(known.filter(voice => voice.lang.startsWith(wanted)).map(voice => voice.name).join("\n"));
});

EM_JS(void, speak_aloud, (const char* text, const char* name, float volume, float pitch, float rate), {
    if (!window.speechSynthesis) return;
    const speech = new SpeechSynthesisUtterance(UTF8ToString(text));
    const wanted = UTF8ToString(name);
    speech.voice = speechSynthesis.getVoices().find(voice => voice.name == wanted) || null;
    speech.volume = volume;
    speech.pitch = pitch;
    speech.rate = rate;
    speechSynthesis.cancel();
    speechSynthesis.speak(speech);
});

namespace {

std::vector<Text> system_voices(const Text& language) {
    char* names = voice_names(std::string(language.view()).c_str());
    const std::vector<Text> found = text::split(names, "\n", false);
    std::free(names);
    return found;
}

void system_speak(const Text& text, const Text& voice, float volume, float pitch, float rate) {
    speak_aloud(std::string(text.view()).c_str(), std::string(voice.view()).c_str(), volume, pitch, rate);
}

void system_stop() {
    EM_ASM({ if (window.speechSynthesis) speechSynthesis.cancel(); });
}

#else
#include "platform/sound/SpeechService.h"

namespace {

std::string program;

SpeechService& service() {
    static SpeechService one(program);
    return one;
}

std::vector<Text> system_voices(const Text& language) {
    if (program.empty()) return {};
    const std::vector<std::string> names = service().voices(language.view());
    return {names.begin(), names.end()};
}

void system_speak(const Text& text, const Text& voice, float volume, float pitch, float rate) {
    if (!program.empty()) service().speak({std::string(text.view()), std::string(voice.view()), volume, pitch, rate});
}

void system_stop() {
    if (!program.empty()) service().stop();
}

#endif

std::vector<Text> pretended;
std::function<void(const Text&)> listener;

}


void speech::use_program([[maybe_unused]] std::string name) {
#ifndef __EMSCRIPTEN__
    program = std::move(name);
#endif
}

std::vector<Text> speech::voices(const Text& language) { return pretended.empty() ? system_voices(language) : pretended; }

void speech::speak(const Text& text, const Text& voice, float volume, float pitch, float rate) {
    if (listener) listener(text);
    else system_speak(text, voice, volume, pitch, rate);
}

void speech::stop() {
    if (listener) listener("");
    else system_stop();
}

void speech::pretend(std::vector<Text> voices, std::function<void(const Text&)> hear) {
    pretended = std::move(voices);
    listener = std::move(hear);
}
