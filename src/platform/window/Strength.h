// Finds out what the device can do, so that no player has to: without a graphics card it is weak from the start, and else
// as soon as pictures take long. It gets another chance after a while, and a longer wait each time it fails.
#pragma once

class Strength {
public:
    void no_card() { weak_ = for_good_ = true; }
    void picture(double seconds);                      // since the last one, while the screen keeps moving
    bool weak() const { return weak_; }

private:
    static constexpr int PICTURES = 45;                // are judged together

    bool weak_ = false, for_good_ = false;
    int seen_ = 0, slow_ = 0, quick_ = 0;
    double rested_ = 0, wait_ = 60;                    // seconds since it became weak, and until the next chance
};
