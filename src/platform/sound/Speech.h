// Texts read aloud by the voices of the system. Browsers have them; elsewhere there are none, which is no fault.
#pragma once
#include "base/values.h"

#include <functional>
#include <vector>

namespace speech {

std::vector<Text> voices(const Text& language);        // "ja"; to choose from

// Ends what is being spoken. All shares from 0 to 1 but pitch and rate, which are 1 for the voice's own.
void speak(const Text& text, const Text& voice, float volume = 1, float pitch = 1, float rate = 1);
void stop();

// Tests listen in place of the system. Silence is "". Without voices the system speaks again.
void pretend(std::vector<Text> voices, std::function<void(const Text&)> hear = {});

}
