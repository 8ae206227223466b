#include "screens/united/UnitedScreen.h"

#include "rules/core/Sim.h"
#include "rules/united/UnitedLogic.h"
#include "screens/united/ClanView.h"

void UnitedScreen::build() {
    scroll_ = &add<Scroll>().cover();
    page_ = &scroll_->add<Column>(ClanLook::GAP);
    was_wide_ = wide();
    fill();
    Sim::state_changed.connect(this, [this](const Text& section) {
        const bool muted = section == "chat" && UnitedLogic::has_united() && visible_in_tree();
        if (section == "united" || section == "all" || muted) later_once("fill", [this] { fill(); });
    });
}

void UnitedScreen::resized() {
    if (page_ && std::exchange(was_wide_, wide()) != wide()) later_once("fill", [this] { fill(); });
}

// Others have come on watch meanwhile, or become friends.
void UnitedScreen::shown() {
    if (page_ && UnitedLogic::has_united()) later_once("fill", [this] { fill(); });
}

void UnitedScreen::fill() {
    page_->free_children();
    if (std::exchange(founded_, UnitedLogic::has_united()) != UnitedLogic::has_united()) scroll_->value({});   // another page, from its top
    if (founded_) page_->add<ClanView>(wide());
    else page_->add<FoundingPage>(form_, wide());
}
