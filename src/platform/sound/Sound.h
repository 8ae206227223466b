// A packaged sound file in memory: WAV, MP3, Ogg or FLAC.
#pragma once
#include "base/values.h"

#include <memory>
#include <vector>

class Sound {
public:
    // Each file is looked up once in a run, missing ones too; null when there is none or it can't be read.
    static std::shared_ptr<Sound> load(const Text& file);

    bool is_here() const { return rate_ > 0; }         // in the browser it may still be on its way
    double seconds() const;                            // 0 until then

    struct Decoded;                                    // what the browser's decoder answers to

private:
    friend class SoundPlayer;
    static std::shared_ptr<Sound> read(const Text& file);   // in SoundFile.cpp
    unsigned buffer();                                 // of the device, made when first played

    std::vector<short> samples_;
    int rate_ = 0, channels_ = 0;
    unsigned buffer_ = 0, device_ = 0;
};
