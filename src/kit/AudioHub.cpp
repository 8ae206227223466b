#include "kit/AudioHub.h"

void AudioHub::sfx(const Text&) {}
