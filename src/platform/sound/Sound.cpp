#include "platform/sound/Sound.h"

#include "base/files.h"
#include "base/log.h"
#include "base/text.h"

#include <AL/al.h>
#include <sndfile.h>
#include <unordered_map>

std::shared_ptr<Sound> Sound::load(const Text& file) {
    static std::unordered_map<Text, std::shared_ptr<Sound>, NameHash> known;
    auto [entry, is_new] = known.try_emplace(file);
    if (is_new && packaged::exists(file)) entry->second = read(file);
    return entry->second;
}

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

double Sound::seconds() const { return double(samples_.size()) / (double(rate_) * channels_); }

unsigned Sound::buffer() {
    if (buffer_ == 0) {
        alGenBuffers(1, &buffer_);
        alBufferData(buffer_, channels_ == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples_.data(),
                     ALsizei(samples_.size() * sizeof(short)), rate_);
    }
    return buffer_;
}
