// How goods look, in the bag and in the shop.
#pragma once
#include "kit/hub/HubWidgets.h"
#include "rules/shop/ShopLogic.h"

namespace GoodsView {

Text reason(const Text& code);                         // why something can't be used or bought
Text icon_of(const Text& id);

Column& card(Node& in, const Text& id, const Text& count = {});                // a new card; buttons go below its text
void show_gains(Node& from, const Text& icon, const Text& title, const Reward& gains);

// Buttons of which one is chosen; `pick` hears its id.
struct Choice { Text id, text, icon; };
void choices(Node& in, const std::vector<Choice>& all, const Text& chosen, const std::function<void(const Text&)>& pick);

}
