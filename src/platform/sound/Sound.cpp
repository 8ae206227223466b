#include "platform/sound/Sound.h"

#include "base/files.h"
#include "platform/sound/SoundOutput.h"

#include <AL/al.h>
#include <unordered_map>

std::shared_ptr<Sound> Sound::load(const Text& file) {
    static std::unordered_map<Text, std::shared_ptr<Sound>, NameHash> known;
    auto [entry, is_new] = known.try_emplace(file);
    if (is_new && packaged::exists(file)) entry->second = read(file);
    return entry->second;
}

double Sound::seconds() const { return is_here() ? double(samples_.size()) / (double(rate_) * channels_) : 0; }

unsigned Sound::buffer() {
    if (buffer_ == 0 || device_ != sound_output::device()) {
        device_ = sound_output::device();
        alGenBuffers(1, &buffer_);
        alBufferData(buffer_, channels_ == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples_.data(),
                     ALsizei(samples_.size() * sizeof(short)), rate_);
    }
    return buffer_;
}
