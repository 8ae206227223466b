#include "screens/chat/FriendsPanel.h"

#include "base/clock.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/Fields.h"
#include "kit/widgets/NeonToast.h"
#include "platform/layout/Scroll.h"
#include "platform/window/Device.h"
#include "rules/social/SocialLogic.h"
#include "rules/social/SocialNet.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float WIDEST = 680, FACE = 52;
constexpr double TYPING = 0.8;                         // seconds without a new letter

Text wait_text(double seconds) {
    if (seconds < 60) return tr("social.eta.soon");
    return seconds < 3600 ? fmt(tr("social.eta.min"), int(std::ceil(seconds / 60))) : fmt(tr("social.eta.hour"), int(std::ceil(seconds / 3600)));
}

}


void FriendsPanel::build() {
    auto& page = add<Center>(Vec2{std::round(u(WIDEST)), 1e6f}).add<Column>(std::round(u(12)));
    count_ = &HubKit::label(page, "", 13, MUTED);
    auto& search = UiKit::add_field(page, tr("social.friends.find_ph")).name("Search");
    search.longest(40).changed.connect(this, [this](const Text& typed) {
        query_ = text::trim(typed);
        settled_.restart(TYPING);
        fill();
    });
    settled_ = after(TYPING, [this] { SocialLogic::ask_around(query_); });
    list_ = &page.add<Scroll>().expand_y().add<Column>(std::round(u(6)));
    fill();
    every(1, [this] { if (tell_news(*this)) fill(); });
    SocialNet::changed.connect(this, [this] { later_once("fill", [this] { fill(); }); });
}

bool FriendsPanel::tell_news(Node& host) {
    const List notices = SocialLogic::take_notices();
    for (Record notice : notices) {
        const Text kind = notice.text("kind"), nick = SocialLogic::person(notice.text("id")).text("nick");
        if (kind == "error") NeonToast::toast(host, refusal_text(notice.text("code"), {"social.err"}), ORANGE);
        else NeonToast::toast(host, fmt(tr("social.req." + kind), nick), kind == "accepted" ? LIME : MUTED);
    }
    return !notices.empty();
}

void FriendsPanel::fill() {
    list_->free_children();
    if (query_.empty()) add_people();
    else add_found();
}

Row& FriendsPanel::add_row(const Record& person) {
    auto& box = list_->add<HubKit::GlassBox>(6.0f, 0.35f).add<Row>(std::round(u(8)));
    box.upright_below(u(420));
    auto& row = box.add<PersonRow>(PersonRow::of(person), FACE).expand_x();
    row.pressed.connect(this, [this, id = person.text("public_id")] { write(id); });
    return box.add<Row>(std::round(u(8))).center_y();
}

void FriendsPanel::add_found() {
    const List found = SocialLogic::find(query_);
    if (found.empty()) HubWidgets::empty(*list_, "users", tr("social.friends.find_none"), tr("social.friends.find_hint"));
    for (Record person : found) {
        const Text id = person.text("public_id"), nick = person.text("nick");
        auto& answers = add_row(person);
        if (person.flag("friend") || person.flag("blocked") || SocialLogic::has_request(id)) continue;
        auto& add = HubWidgets::btn(answers, tr("social.friends.add"), "plus", true).expand_x().name("Add");
        add.pressed.connect(this, [this, id, nick] { tell(SocialLogic::add_friend(id), fmt(tr("social.friends.sent"), nick)); });
    }
}

void FriendsPanel::add_people() {
    const List friends = SocialLogic::friends(), asking = SocialLogic::incoming(), asked = SocialLogic::outgoing();
    const List blocked = SocialLogic::blocked();
    int awake = 0;
    for (Record person : friends) awake += person.flag("online");
    count_->text(fmt(tr("social.friends.sub"), awake, int(friends.size())));

    if (!asking.empty()) HubWidgets::sec(*list_, tr("social.friends.incoming"));
    for (Record person : asking) add_request(person);
    if (!asked.empty()) HubWidgets::sec(*list_, tr("social.friends.outgoing"));
    for (Record person : asked) add_waiting(person);
    add_friends(friends);
    if (!blocked.empty()) HubWidgets::sec(*list_, tr("social.friends.tab.blocked"));
    for (Record person : blocked)
        HubWidgets::btn(add_row(person), tr("social.friends.unblock")).expand_x()
            .pressed.connect(this, [this, id = person.text("public_id")] {
                SocialLogic::unblock(id);
                tell("");
            });
    add_invitation();
}

// Somebody knocks: the answer stands beside the face.
void FriendsPanel::add_request(const Record& person) {
    const Text id = person.text("public_id");
    auto& answers = add_row(person);
    HubWidgets::btn(answers, tr("social.friends.accept"), "check", true).expand_x()
        .pressed.connect(this, [this, id] { tell(SocialLogic::accept_request(id)); });
    HubWidgets::btn(answers, tr("social.friends.decline")).expand_x().pressed.connect(this, [this, id] {
        SocialLogic::decline_request(id);
        tell("");
    });
}

// Captains say when they will answer, other players don't.
void FriendsPanel::add_waiting(const Record& person) {
    Record waiting = person;
    if (person.real("due") > 0) waiting.set("about", fmt(tr("social.friends.answer_in"), wait_text(person.real("due") - wall::now())));
    HubWidgets::btn(add_row(waiting), tr("social.friends.withdraw")).expand_x()
        .pressed.connect(this, [this, id = person.text("public_id")] {
            SocialLogic::cancel_request(id);
            tell("");
        });
}

void FriendsPanel::add_friends(const List& friends) {
    HubWidgets::sec(*list_, tr("social.friends.tab.list"), fmt("%d", int(friends.size())));
    if (friends.empty()) HubWidgets::empty(*list_, "users", tr("social.friends.empty"), tr("social.friends.empty_hint"));
    for (Record person : friends) {
        auto& row = list_->add<PersonRow>(PersonRow::of(person), FACE).plate(true);
        row.pressed.connect(this, [this, id = person.text("public_id")] { write(id); });
    }
}

void FriendsPanel::add_invitation() {
    HubWidgets::sec(*list_, tr("social.invite.title"));
    HubKit::note(*list_, tr("social.invite.hint"));
    HubWidgets::btn(*list_, tr("social.invite.copy"), "mail").pressed.connect(this, [this] {
        device::clipboard(SocialLogic::invite_text());
        NeonToast::toast(*this, tr("social.invite.copied"), LIME);
    });
}

void FriendsPanel::tell(const Text& error, const Text& done) {
    if (!error.empty()) NeonToast::toast(*this, refusal_text(error, {"social.err"}), ORANGE);
    else if (!done.empty()) NeonToast::toast(*this, done, LIME);
    later_once("fill", [this] { fill(); });
}
