#include "screens/united/UnitedScreen.h"

#include "base/catalogue.h"
#include "base/terms.h"
#include "kit/widgets/Fields.h"
#include "kit/widgets/RadialMenu.h"
#include "platform/tree/Stage.h"
#include "rules/core/Sim.h"
#include "rules/social/SocialLogic.h"
#include "rules/united/UnitedLogic.h"
#include "screens/united/ClanView.h"

void UnitedScreen::build() {
    static const OnReset hook([] { form_ = {}; });
    scroll_ = &add<Scroll>().cover();
    page_ = &scroll_->add<Column>(ClanLook::GAP);
    fill();
    every(1, [this] { follow(); });
    Sim::state_changed.connect(this, [this](const Text& section) {
        const bool muted = section == "chat" && UnitedLogic::has_united() && visible_in_tree();
        if (muted || is_one_of(section, {"united", "profile", "all"})) later_once("fill", [this] { fill(); });
    });
}

void UnitedScreen::resized() {
    if (page_ && was_wide_ != wide()) later_once("fill", [this] { fill(); });
}

// Others have come on watch meanwhile, may speak again, or have become friends. Menus and questions hang on who is shown.
void UnitedScreen::follow() {
    if (!visible_in_tree() || !UnitedLogic::has_united() || stage().focus_kept() || find<RadialMenu>()) return;
    List people;
    for (const UnitedLogic::Member& member : UnitedLogic::members())
        people.append(List::of(SocialLogic::person(member.captain).online, UnitedLogic::muted_left(member.nick) > 0));
    for (const Person& guest : UnitedLogic::guests()) people.append(List::of(guest.public_id, guest.online));
    if (people_.anew(people)) fill();
}

void UnitedScreen::fill() {
    const UiKit::Writing writing(*page_);
    page_->free_children();
    was_wide_ = wide();                                // while it is hidden, a turned phone still gives it the old width
    if (std::exchange(founded_, UnitedLogic::has_united()) != UnitedLogic::has_united()) scroll_->value({});   // another page, from its top
    if (founded_) page_->add<ClanView>(was_wide_);
    else page_->add<FoundingPage>(form_, was_wide_);
}
