// Sound files of one channel. Names that end with ".mp3" are compressed.
#pragma once
#include "synth.h"

#include <filesystem>
#include <sndfile.h>

namespace synth {

// At the rate of the synthesis, along a smooth curve through the samples of the file; empty when unreadable.
inline Sound read_file(const std::string& path) {
    SF_INFO info{};
    SNDFILE* file = sf_open(path.c_str(), SFM_READ, &info);
    if (!file || info.channels != 1) return {};
    Sound old(size_t(info.frames) + 3);
    old.resize(size_t(sf_read_double(file, old.data(), info.frames)) + 3);
    sf_close(file);
    if (info.samplerate == RATE) return {old.begin(), old.end() - 3};

    return make(double(old.size() - 3) / info.samplerate, [&](double t) {
        const double place = t * info.samplerate, x = place - std::floor(place);
        const size_t i = std::min(size_t(place), old.size() - 3);
        const double a = old[i ? i - 1 : 0], b = old[i], c = old[i + 1], d = old[i + 2];
        return b + 0.5 * x * (c - a + x * (2 * a - 5 * b + 4 * c - d + x * (3 * (b - c) + d - a)));
    });
}

// Every so many samples one, without the pitches that so few can't hold. It reads on round the end: loops stay loops.
inline Sound thinned(const Sound& sound, int step) {
    const int reach = 24 * step;
    Sound filter;
    double sum = 0;
    for (int i = -reach; i <= reach; ++i) {
        const double x = 0.9 * i / step, wave = i ? std::sin(std::numbers::pi * x) / (std::numbers::pi * x) : 1;
        filter.push_back(wave * ease(1 - std::abs(double(i)) / (reach + 1)));
        sum += filter.back();
    }
    Sound few(sound.size() / size_t(step));
    const size_t size = sound.size();
    for (size_t n = 0; n < few.size(); ++n)
        for (size_t k = 0; k < filter.size(); ++k)
            few[n] += filter[k] / sum * sound[(n * size_t(step) + k + size * size_t(reach) - size_t(reach)) % size];
    return few;
}

inline bool write_file(const std::string& path, const Sound& sound, int step = 1) {
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    SF_INFO info{};
    info.samplerate = RATE / step;
    info.channels = 1;
    info.format = path.ends_with(".mp3") ? SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III : SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    if (!file) return false;
    const Sound samples = step == 1 ? sound : thinned(sound, step);
    const bool whole = sf_write_double(file, samples.data(), sf_count_t(samples.size())) == sf_count_t(samples.size());
    return sf_close(file) == 0 && whole;
}

}
