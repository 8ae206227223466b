// How goods look, in the bag and in the shop.
#pragma once
#include "kit/hub/HubWidgets.h"

namespace GoodsView {

Text reason(const Text& code);                         // why something can't be used or bought

Column& card(Node& in, const Text& id, const Text& count = {});                // a new card; buttons go below its text
void show_gains(Node& from, const Text& icon, const Text& title, const Record& gains);      // {items, resources}

// Buttons of which one is chosen; `pick` hears its id.
struct Choice { Text id, text; };
void choices(Node& in, const std::vector<Choice>& all, const Text& chosen, const std::function<void(const Text&)>& pick);

}
