// Words that the entries of all command wheels share.
#pragma once
#include "kit/Refusals.h"
#include "rules/core/Clock.h"
#include "screens/system/wheel/PlanetRadial.h"

Text price_of(const Record& cost, double seconds);     // "Takes 59 Science, 60 Energy · 49:22"

// The entry's work is under way: it can't be started again, and shows how far it is.
void show_work(RadialSpec& spec, double progress);
void show_work(RadialSpec& spec, const Clock::Task& task);             // nothing without one
void show_running(RadialSpec& spec, const Clock::Task& task, const Text& name);     // with the time that is left

Refusal with_price(const Refusal& why, const Text& price);             // what leads on stands last

// Refused or not, with the matching detail line.
void allow(RadialSpec& spec, const Text& refusal, const Text& if_allowed, const Refusal& if_refused);
