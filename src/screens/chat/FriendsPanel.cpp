#include "screens/chat/FriendsPanel.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/NeonToast.h"
#include "platform/layout/Scroll.h"
#include "rules/social/SocialLogic.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float WIDEST = 680;

}

void FriendsPanel::fill() {
    free_children();
    const List friends = SocialLogic::friends(), asking = SocialLogic::incoming();
    int awake = 0;
    for (Record person : friends) awake += person.flag("online");

    auto& page = add<Center>(Vec2{std::round(u(WIDEST)), 1e6f}).add<Column>(std::round(u(12)));
    auto& words = page.add<Column>(std::round(u(2)));
    UiKit::glow_text(HubKit::label(words, tr("social.friends.title"), 22, CYAN).font(UiKit::FONT_DISPLAY), CYAN, 0.6f);
    HubKit::label(words, fmt(tr("social.friends.sub"), awake, int(friends.size())), 13, MUTED);

    auto& list = page.add<Scroll>().expand_y().add<Column>(std::round(u(6)));
    if (!asking.empty()) HubWidgets::sec(list, tr("social.friends.incoming"));
    for (Record person : asking) add_request(list, person);
    add_friends(list, friends);
}

// Somebody knocks: the answer stands beside the face.
void FriendsPanel::add_request(Node& in, const Record& person) {
    auto& box = in.add<HubKit::GlassBox>(6.0f, 0.35f).add<Row>(std::round(u(8)));
    box.upright_below(u(420));
    box.add<PersonRow>(PersonRow::of(person), 52.0f).expand_x();
    auto& answers = box.add<Row>(std::round(u(8))).center_y();
    const Text id = person.text("public_id");
    auto& accept = answers.add<HubWidgets::Btn>(tr("social.friends.accept"), "check", true).expand_x();
    accept.pressed.connect(this, [this, id] { answer(id, true); });
    answers.add<HubWidgets::Btn>(tr("social.friends.decline")).expand_x().pressed.connect(this, [this, id] { answer(id, false); });
}

void FriendsPanel::add_friends(Node& in, const List& friends) {
    HubWidgets::sec(in, tr("social.friends.tab.list"), fmt("%d", int(friends.size())));
    if (friends.empty()) HubWidgets::empty(in, "users", tr("social.friends.empty"), tr("social.friends.empty_hint"));
    for (Record person : friends) {
        auto& row = in.add<PersonRow>(PersonRow::of(person), 52.0f).plate(true);
        row.pressed.connect(this, [this, id = person.text("public_id")] { write(id); });
    }
}

void FriendsPanel::answer(const Text& id, bool yes) {
    const Text error = yes ? SocialLogic::accept_request(id) : Text();
    if (!yes) SocialLogic::decline_request(id);
    if (!error.empty()) NeonToast::toast(*this, refusal_text(error, {"social.err"}), ORANGE);
    later_once("fill", [this] { fill(); });
}
