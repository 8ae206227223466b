// Reading sound files: with a library on the desktop, with the browser's own decoder there.
#include "base/files.h"
#include "base/log.h"
#include "base/text.h"
#include "platform/delivery/Delivery.h"
#include "platform/sound/Sound.h"

#ifdef __EMSCRIPTEN__

#include <emscripten.h>

namespace {

// Decodes a file that is here and passes its samples on; an unreadable one has none.
EM_JS(void, decode, (const char* path, void* taker), {
    const answer = (channels, rate) => {
        const frames = channels.length ? channels[0].length : 0;
        const samples = _malloc(Math.max(2, frames * channels.length * 2));
        const out = HEAP16.subarray(samples >> 1, (samples >> 1) + frames * channels.length);
        channels.forEach((channel, at) => {
            for (let i = 0; i < frames; ++i) out[i * channels.length + at] = Math.max(-1, Math.min(1, channel[i])) * 32767;
        });
        _sound_decoded(taker, samples, frames, channels.length, rate);
        _free(samples);
    };
    Module.decoder = Module.decoder || new OfflineAudioContext(2, 1, 44100);
    const file = FS.readFile(UTF8ToString(path));
    Module.decoder.decodeAudioData(file.buffer).then(
        (sound) => answer(Array.from({length: sound.numberOfChannels}, (_, at) => sound.getChannelData(at)), sound.sampleRate),
        () => answer([], 44100));
});

}

struct Sound::Decoded {
    Text file;
    std::shared_ptr<Sound> sound = std::make_shared<Sound>();

    void take(const short* samples, int frames, int channels, int rate) {
        const bool playable = frames > 0 && channels <= 2;
        if (playable) sound->samples_.assign(samples, samples + frames * channels);
        else log_warning(fmt("sound %s can't be read", file));
        sound->channels_ = std::max(1, channels);
        sound->rate_ = rate;
    }
};

extern "C" EMSCRIPTEN_KEEPALIVE void sound_decoded(void* taker, const short* samples, int frames, int channels, int rate) {
    std::unique_ptr<Sound::Decoded> decoded(static_cast<Sound::Decoded*>(taker));
    decoded->take(samples, frames, channels, rate);
}

std::shared_ptr<Sound> Sound::read(const Text& file) {
    auto* taker = new Decoded{file};
    std::shared_ptr<Sound> sound = taker->sound;
    delivery::send_for(std::string(file.view()), [taker] { decode(packaged::path(taker->file).c_str(), taker); });
    return sound;
}

#else

#include <sndfile.h>

std::shared_ptr<Sound> Sound::read(const Text& file) {
    SF_INFO info{};
    SNDFILE* source = sf_open(packaged::path(file).c_str(), SFM_READ, &info);
    if (!source) {
        log_warning(fmt("sound %s can't be read", file));
        return nullptr;
    }
    auto sound = std::make_shared<Sound>();
    sound->rate_ = info.samplerate;
    sound->channels_ = info.channels;

    // Compressed files only estimate their length, so it is read until nothing comes any more.
    constexpr sf_count_t BLOCK = 1 << 15;
    sf_count_t frames = 0;
    for (sf_count_t got = BLOCK; got == BLOCK; frames += got) {
        sound->samples_.resize(size_t((frames + BLOCK) * info.channels));
        got = sf_readf_short(source, sound->samples_.data() + frames * info.channels, BLOCK);
    }
    sound->samples_.resize(size_t(frames * info.channels));
    sf_close(source);

    bool playable = frames > 0 && info.channels <= 2;
    if (!playable) log_warning(fmt("sound %s is empty or has too many channels", file));
    return playable ? sound : nullptr;
}

#endif
