// Measures finished sounds, prints a table and fails when one breaks the house rules.
#include "files.h"

#include <complex>
#include <cstdio>
#include <set>

using namespace synth;

constexpr double PEAK = -6, OFFSET = -70, END = -60, HARSH = -18, PHONE = -9, SEAM = 1.5;


// Power spectrum over the whole sound, in steps of RATE / 8192, about 6 Hz.
Sound spectrum(const Sound& sound) {
    constexpr size_t SIZE = 8192;
    Sound power(SIZE / 2);
    for (size_t start = 0; start < sound.size(); start += SIZE / 2) {
        std::vector<std::complex<double>> wave(SIZE);
        for (size_t i = 0; i < SIZE && start + i < sound.size(); ++i)
            wave[i] = sound[start + i] * ease(2.0 * double(std::min(i, SIZE - i)) / SIZE);
        for (size_t i = 1, j = 0; i < SIZE; ++i) {
            size_t bit = SIZE / 2;
            for (; j & bit; bit /= 2) j ^= bit;
            j ^= bit;
            if (i < j) std::swap(wave[i], wave[j]);
        }
        for (size_t half = 1; half < SIZE; half *= 2)
            for (size_t i = 0; i < SIZE; i += 2 * half)
                for (size_t k = 0; k < half; ++k) {
                    const auto turned = wave[i + k + half] * std::polar(1.0, -std::numbers::pi * double(k) / double(half));
                    wave[i + k + half] = wave[i + k] - turned;
                    wave[i + k] += turned;
                }
        for (size_t i = 0; i < SIZE / 2; ++i) power[i] += std::norm(wave[i]);
    }
    return power;
}

double band(const Sound& power, double from, double to) {
    double sum = 1e-12;
    for (size_t i = 1; i < power.size(); ++i) {
        const double pitch = double(i) * RATE / (2.0 * double(power.size()));
        if (pitch >= from && pitch < to) sum += power[i];
    }
    return sum;
}

// The loudest sixth of an octave between 2 and 5 kHz, against the whole sound.
double harshness(const Sound& power) {
    double most = 0;
    for (double pitch = 2000; pitch < 5000; pitch *= 1.06) most = std::max(most, band(power, pitch, pitch * 1.1225));
    return 10 * std::log10(most / band(power, 20, 20000));
}

// The pitch below which half of the energy lies.
double middle(const Sound& power) {
    double pitch = 20;
    while (band(power, 20, pitch) < band(power, 20, 20000) / 2) pitch *= 1.03;
    return pitch;
}

// Milliseconds from the first trace of a sound to half its height.
double attack(const Sound& sound) {
    const double height = peak(sound);
    size_t first = 0, half = 0;
    while (std::abs(sound[first]) < height * 0.05) ++first;
    while (std::abs(sound[half]) < height * 0.5) ++half;
    return 1000.0 * double(half - first) / RATE;
}

// The step from the last sample to the first, against the usual largest step of its surroundings.
double seam(const Sound& sound) {
    double usual = 1e-6;
    for (size_t i = 1; i < 4800; ++i) usual = std::max(usual, std::abs(sound[i] - sound[i - 1]));
    return std::abs(sound.front() - sound.back()) / usual;
}

int main(int count, char** arguments) {
    if (count != 2) return std::puts("check FOLDER: measures every sound below FOLDER"), 1;
    std::set<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(arguments[1]))
        if (entry.path().extension() == ".wav" || entry.path().extension() == ".mp3") files.insert(entry.path());

    int faults = 0;
    std::puts("sound                          length  attack    peak  loudness  offset    ends  2-5 kHz  middle   phone");
    std::puts("                                    s      ms    dBFS      LUFS    dBFS    dBFS       dB      Hz      dB");
    for (const auto& file : files) {
        const Sound sound = read_file(file.string());
        if (sound.empty()) { std::printf("%s is empty\n", file.c_str()), ++faults; continue; }
        const std::string name = file.stem().string();
        const bool loop = name.ends_with("_ambience") || name.ends_with("_bed");

        double sum = 0;
        for (double x : sound) sum += x;
        const Sound power = spectrum(sound);
        const double top = decibels(peak(sound)), offset = decibels(std::abs(sum / double(sound.size())));
        const double ends = decibels(std::max(std::abs(sound.front()), std::abs(sound.back()))), harsh = harshness(power);
        const double stretch = loop ? seconds(sound) : 0.2, loud = loudness(sound, stretch);
        const double small = loudness(high_pass(sound, 400), stretch) - loud;       // what a small speaker leaves of it
        const bool clean = top < PEAK && offset < OFFSET && harsh < HARSH && (loop ? seam(sound) < SEAM : ends < END && small > PHONE);
        faults += !clean;
        std::printf("%-30s %6.2f %7.0f %7.1f %9.1f %7.0f %7.0f %8.0f %7.0f %7.1f%s\n", name.c_str(), seconds(sound), attack(sound), top,
                    loud, offset, ends, harsh, middle(power), small, clean ? "" : "  <-- fault");
    }
    std::printf("%zu sounds, %d faults\n", files.size(), faults);
    return faults != 0;
}
