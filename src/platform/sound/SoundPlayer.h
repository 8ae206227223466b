// Plays one sound at a time into a bus. Without a device it is silent, but takes the same time.
#pragma once
#include "platform/sound/Sound.h"
#include "platform/tree/Node.h"

class SoundPlayer : public Fluent<SoundPlayer> {
public:
    explicit SoundPlayer(const Text& bus);
    ~SoundPlayer() override;

    void play(std::shared_ptr<Sound> sound, bool loops = false);   // from its beginning; cuts what was playing
    void stop();
    void pause(bool paused);
    bool playing() const { return sound_ != nullptr; } // also while paused
    bool paused() const { return paused_; }

    double level() const { return level_; }            // decibels
    void level(double decibels);
    void pitch(double factor);
    Tween fade(double decibels, double seconds);       // evenly in decibels; ends the fade before it

    Signal<> finished;                                 // it has played to its end; not when it was stopped

protected:
    void step(double dt) override;

private:
    void start();
    void make_source();
    bool heard() const;                                // it has a source, and the device is still the same
    void apply_gain();
    bool at_end(double dt);

    Text bus_;
    std::shared_ptr<Sound> sound_;
    Tween fade_;
    double level_ = 0, pitch_ = 1;
    double played_ = 0;                                // seconds, counted only without a device
    bool loops_ = false, paused_ = false, started_ = false;
    unsigned source_ = 0, device_ = 0;
};
