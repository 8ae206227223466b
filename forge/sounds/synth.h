// What every sound of the game is made of: waves, noise, envelopes, filters, a small room.
// Times are seconds, pitches hertz. A ring is the time a sound takes to fall by 60 dB.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <initializer_list>
#include <numbers>
#include <vector>

namespace synth {

constexpr int RATE = 48000;

using Sound = std::vector<double>;      // samples; 1.0 is full scale

inline size_t frames(double seconds) { return size_t(std::lround(seconds * RATE)); }
inline double seconds(const Sound& sound) { return double(sound.size()) / RATE; }
inline double decibels(double level) { return 20 * std::log10(std::max(level, 1e-6)); }
inline double from_decibels(double level) { return std::pow(10, level / 20); }


// --- Sources ---

template <class Function>
Sound make(double length, Function at_time) {
    Sound sound(frames(length));
    for (size_t i = 0; i < sound.size(); ++i) sound[i] = at_time(double(i) / RATE);
    return sound;
}

inline double sine(double turns) { return std::sin(2 * std::numbers::pi * turns); }

// Counts the turns of a wave whose pitch moves.
class Turns {
public:
    double advance(double pitch) { return turns_ += pitch / RATE; }

private:
    double turns_ = 0;
};

class Noise {
public:
    explicit Noise(uint32_t seed) : state_(seed * 2654435761u + 1) {}

    double next() {
        state_ ^= state_ << 13;
        state_ ^= state_ >> 17;
        state_ ^= state_ << 5;
        return state_ / 2147483648.0 - 1;
    }

private:
    uint32_t state_;
};


// --- Envelopes ---

// From 0 to 1 along half a cosine, without a corner at either end.
inline double ease(double x) { return 0.5 - 0.5 * std::cos(std::numbers::pi * std::clamp(x, 0.0, 1.0)); }

inline double strike(double t, double attack, double ring) {
    return ease(t / attack) * std::exp(-6.9 * t / ring);
}

inline double swell(double t, double attack, double length, double release) {
    return ease(t / attack) * ease((length - t) / release);
}


// --- Filters and colour ---

// A state-variable filter: it stays calm while its pitch moves.
class Filter {
public:
    struct Bands { double low, band, high; };

    Bands pass(double x, double pitch, double sharpness = 0.7) {
        const double g = std::tan(std::numbers::pi * pitch / RATE), k = 1 / sharpness;
        const double a = 1 / (1 + g * (g + k)), rest = x - low_;
        const double band = a * band_ + a * g * rest;
        const double low = low_ + a * g * band_ + a * g * g * rest;
        band_ = 2 * band - band_;
        low_ = 2 * low - low_;
        return {low, k * band, x - k * band - low};
    }

private:
    double band_ = 0, low_ = 0;
};

inline Sound low_pass(Sound sound, double pitch) {
    Filter filter;
    for (double& x : sound) x = filter.pass(x, pitch).low;
    return sound;
}

inline Sound high_pass(Sound sound, double pitch) {
    Filter filter;
    for (double& x : sound) x = filter.pass(x, pitch).high;
    return sound;
}

// Rounds off what is louder than the ceiling, as a tired amplifier would.
inline Sound soften(Sound sound, double ceiling) {
    for (double& x : sound) x = ceiling * std::tanh(x / ceiling);
    return sound;
}


// --- Putting together ---

struct Part {
    double at, level;
    Sound sound;
};

inline Sound together(std::initializer_list<Part> parts) {
    Sound whole;
    for (const Part& part : parts) {
        const size_t start = frames(part.at);
        whole.resize(std::max(whole.size(), start + part.sound.size()));
        for (size_t i = 0; i < part.sound.size(); ++i) whole[start + i] += part.level * part.sound[i];
    }
    return whole;
}

// A small room: eight echoes that feed one another and lose their brightness on the way.
inline Sound room(const Sound& dry, double wet, double ring = 0.5) {
    constexpr std::array<size_t, 8> LENGTHS{557, 719, 877, 1061, 1277, 1481, 1693, 1933};
    std::array<Sound, 8> lines;
    std::array<double, 8> dull{};
    for (size_t n = 0; n < 8; ++n) lines[n].resize(LENGTHS[n]);

    Sound whole = dry;
    whole.resize(dry.size() + frames(ring));
    for (size_t i = 0; i < whole.size(); ++i) {
        double sum = 0;
        for (size_t n = 0; n < 8; ++n) {
            const double loss = std::exp(-6.9 * double(LENGTHS[n]) / (ring * RATE));
            dull[n] += 0.45 * (loss * lines[n][i % LENGTHS[n]] - dull[n]);
            sum += dull[n];
        }
        const double in = i < dry.size() ? dry[i] : 0;
        for (size_t n = 0; n < 8; ++n) lines[n][i % LENGTHS[n]] = in + dull[n] - sum / 4;
        whole[i] += wet * sum / 4;
    }
    return whole;
}

// Lays what rings past the end over the beginning, so that a loop has no seam.
inline Sound fold(Sound sound, double length) {
    const size_t size = frames(length);
    for (size_t i = size; i < sound.size(); ++i) sound[i % size] += sound[i];
    sound.resize(size);
    return sound;
}


// --- Level ---

// Loudness in LUFS (K-weighted) of the loudest stretch of the given length.
inline double loudness(const Sound& sound, double stretch) {
    Sound energy{0};
    double a1 = 0, a2 = 0, b1 = 0, b2 = 0;
    for (double x : sound) {
        const double a = x + 1.69065929318241 * a1 - 0.73248077421585 * a2;
        const double shelf = 1.53512485958697 * a - 2.69169618940638 * a1 + 1.19839281085285 * a2;
        a2 = a1, a1 = a;
        const double b = shelf + 1.99004745483398 * b1 - 0.99007225036621 * b2;
        const double weighted = b - 2 * b1 + b2;
        b2 = b1, b1 = b;
        energy.push_back(energy.back() + weighted * weighted);
    }
    const size_t window = frames(stretch);
    double most = 1e-12;
    for (size_t end = 0; end < energy.size(); end += 96)
        most = std::max(most, energy[end] - energy[end > window ? end - window : 0]);
    most = std::max(most, energy.back() - energy[energy.size() > window ? energy.size() - 1 - window : 0]);
    return -0.691 + 10 * std::log10(most / double(window));
}

inline double peak(const Sound& sound) {
    double most = 0;
    for (double x : sound) most = std::max(most, std::abs(x));
    return most;
}

// Takes off a constant offset and leaves both ends where they are.
inline Sound centre(Sound sound) {
    double sum = 0;
    for (double x : sound) sum += x;
    const double size = double(sound.size());
    for (size_t i = 0; i < sound.size(); ++i)
        sound[i] -= 2 * sum / size * ease(2 * std::min(double(i), size - double(i)) / size);
    return sound;
}

// Brings a sound to a loudness; peaks that would pass the ceiling are rounded off.
inline Sound level(Sound sound, double target, double stretch, double ceiling = from_decibels(-6.5)) {
    for (int round = 0; round < 12; ++round) {
        sound = centre(std::move(sound));
        const double gain = from_decibels(target - loudness(sound, stretch));
        for (double& x : sound) x *= gain;
        if (peak(sound) <= ceiling) break;
        sound = soften(std::move(sound), ceiling);
    }
    return sound;
}

// Takes off rumble and the silent tail, and lets both ends meet silence.
inline Sound trim(Sound sound) {
    sound = high_pass(std::move(sound), 35);
    const double silence = peak(sound) * from_decibels(-58);
    while (!sound.empty() && std::abs(sound.back()) < silence) sound.pop_back();
    const size_t in = frames(0.001), out = std::min(frames(0.03), sound.size() / 4);
    for (size_t i = 0; i < in && i < sound.size(); ++i) sound[i] *= ease(double(i) / double(in));
    for (size_t i = 0; i < out; ++i) sound[sound.size() - 1 - i] *= ease(double(i) / double(out));

    return sound;
}

}
