// Texts read aloud by the voices of the system. A system may have none, which is no fault.
#pragma once
#include "base/values.h"

#include <functional>
#include <string>
#include <vector>

namespace speech {

// Who speaks on a desktop: the speech dispatcher, or what understands the same. Without it all is silent, as in tests.
void use_program(std::string name);

// "ja"; to choose from. The first question starts the service: ask again, its voices come some seconds later.
std::vector<Text> voices(const Text& language);

// Ends what is being spoken. All shares from 0 to 1 but pitch and rate, which are 1 for the voice's own.
void speak(const Text& text, const Text& voice, float volume = 1, float pitch = 1, float rate = 1);
void stop();

// Tests listen in place of the system. Silence is "". Without voices the system speaks again.
void pretend(std::vector<Text> voices, std::function<void(const Text&)> hear = {});

}
