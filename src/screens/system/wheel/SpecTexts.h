// Words that the entries of all command wheels share.
#pragma once
#include "screens/system/wheel/PlanetRadial.h"

RadialSpec spec_of(const Text& id, const Text& emoji, const Colour& accent, const Text& title);
RadialSpec label_of(const Text& id, const Text& title, const Colour& accent);

Text price_of(const Record& cost, double seconds);     // "Takes 59 Science, 60 Energy · 49:22"

// The entry's work is under way: it can't be started again, and shows how far it is.
void show_work(RadialSpec& spec, double progress, double seconds_left);

// Refused or not, with the matching detail line.
void allow(RadialSpec& spec, const Text& refusal, const Text& if_allowed, const Text& if_refused);
