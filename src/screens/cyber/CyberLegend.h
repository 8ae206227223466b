// What the ninth district knows about the machines: a dossier of six pages, shown once after they have come, and after
// that one intercepted line for each new wave.
#pragma once
#include "kit/widgets/LegendWindow.h"
#include "rules/cyber/CyberLogic.h"

namespace CyberLegend {

bool seen();                                           // also while there is nothing to tell
bool should_show();
void mark_seen(bool log_it = true);
void gate(Node& from);                                 // shows it when it is time and nothing else is in the way
LegendWindow& open(Node& from, int page = 0);          // the open one when there is one
bool is_open();

Text intercept_key(const CyberLogic::Contact& contact);             // the line of a contact, always the same
void note_wave();                                      // announces each wave once; may be called at any time

}
