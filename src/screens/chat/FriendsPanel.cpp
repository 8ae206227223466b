#include "screens/chat/FriendsPanel.h"

#include "base/clock.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/Fields.h"
#include "kit/widgets/NeonToast.h"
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
    const bool hours = seconds >= 3600;
    return fmt(tr(hours ? "social.eta.hour" : "social.eta.min"), int(std::ceil(seconds / (hours ? 3600 : 60))));
}

// Captains say when they will answer.
People asked() {
    People asked = SocialLogic::outgoing();
    for (Person& person : asked)
        if (person.due > 0) person.about = fmt(tr("social.friends.answer_in"), wait_text(person.due - wall::now()));
    return asked;
}

// Who may come, go or change while the list is open.
People everybody() {
    People all = SocialLogic::friends();
    for (const People& others : {SocialLogic::incoming(), asked()}) all.insert(all.end(), others.begin(), others.end());
    return all;
}

}


void FriendsPanel::build() {
    auto& page = add<Center>(Vec2{std::round(u(WIDEST)), 1e6f}).add<Column>(std::round(u(12)));
    count_ = &HubKit::label(page, "", 13, MUTED);
    auto& search = UiKit::add_field(page, tr("social.friends.find_ph")).name("Search");
    search.text(query_);
    search.longest(40).written.connect(this, [this](const Text& typed) {
        const Text query = text::trim(typed);
        if (query == query_) return;                   // a press that settles the last word must meet what it was meant for
        query_ = query;
        settled_.restart(TYPING);
        fill();
    });
    settled_ = after(TYPING, [this] { SocialLogic::ask_around(query_); });
    list_ = &page.add<Column>(std::round(u(6)));
    fill();
    every(1, [this] { if (tell_news(*this) || people_ != everybody()) fill(); });
    SocialNet::changed.connect(this, [this] { later_once("fill", [this] { fill(); }); });
}

bool FriendsPanel::tell_news(Node& host) {
    const std::vector<FriendNews> notices = SocialLogic::take_notices();
    for (const auto& [id, kind, code] : notices) {
        if (kind == FriendNews::Kind::Error) tell(host, code);
        else NeonToast::toast(host, fmt(tr("social.req." + word_of(kind)), SocialLogic::person(id).nick),
                                     kind == FriendNews::Kind::Accepted ? LIME : MUTED);
    }
    return !notices.empty();
}

void FriendsPanel::fill() {
    people_ = everybody();
    list_->free_children();
    if (query_.empty()) add_people();
    else add_found();
}

Row& FriendsPanel::add_row(const Person& person) {
    auto& box = list_->add<HubKit::GlassBox>(6.0f, 0.35f).add<Row>(std::round(u(8)));
    box.upright_below(u(420));
    auto& row = box.add<PersonRow>(PersonRow::of(person), FACE).expand_x();
    row.pressed.connect(this, [this, id = person.public_id] { write(id); });
    return box.add<Row>(std::round(u(8))).center_y();
}

void FriendsPanel::add_found() {
    const People found = SocialLogic::find(query_);
    if (found.empty()) HubWidgets::empty(*list_, "users", tr("social.friends.find_none"), tr("social.friends.find_hint"));
    for (const Person& person : found) {
        const Text id = person.public_id, nick = person.nick;
        auto& answers = add_row(person);
        if (person.is_friend || person.blocked || SocialLogic::has_request(id)) continue;
        auto& add = HubWidgets::btn(answers, tr("social.friends.add"), "plus", true).expand_x().name("Add");
        add.pressed.connect(this, [this, id, nick] { tell(SocialLogic::add_friend(id), fmt(tr("social.friends.sent"), nick)); });
    }
}

void FriendsPanel::add_people() {
    const People friends = SocialLogic::friends();
    const auto awake = std::count_if(friends.begin(), friends.end(), [](const Person& person) { return person.online; });
    count_->text(fmt(tr("social.friends.sub"), int(awake), int(friends.size())));
    auto add = [this](const char* title, const People& people, auto add_one) {
        if (!people.empty()) HubWidgets::sec(*list_, tr(title));
        for (const Person& person : people) add_one(person);
    };
    add("social.friends.incoming", SocialLogic::incoming(), [this](const Person& person) {
        auto& answers = add_row(person);
        offer(answers, "social.friends.accept", [id = person.public_id] { return SocialLogic::accept_request(id); }, true);
        offer(answers, "social.friends.decline", [id = person.public_id] { return SocialLogic::decline_request(id), Text(); });
    });
    add("social.friends.outgoing", asked(), [this](const Person& person) {
        offer(add_row(person), "social.friends.withdraw", [id = person.public_id] { return SocialLogic::cancel_request(id), Text(); });
    });
    add_friends(friends);
    add("social.friends.tab.blocked", SocialLogic::blocked(), [this](const Person& person) {
        offer(add_row(person), "social.friends.unblock", [id = person.public_id] { return SocialLogic::unblock(id), Text(); });
    });
    add_invitation();
}

void FriendsPanel::offer(Node& in, const char* key, std::function<Text()> act, bool first) {
    HubWidgets::btn(in, tr(key), first ? "check" : "", first).expand_x().pressed.connect(this, [this, act] { tell(act()); });
}

void FriendsPanel::add_friends(const People& friends) {
    HubWidgets::sec(*list_, tr("social.friends.tab.list"), fmt("%d", int(friends.size())));
    if (friends.empty()) HubWidgets::empty(*list_, "users", tr("social.friends.empty"), tr("social.friends.empty_hint"));
    for (const Person& person : friends) {
        PersonRow::Look look = PersonRow::of(person);
        look.plate = true;
        list_->add<PersonRow>(look, FACE).pressed.connect(this, [this, id = person.public_id] { write(id); });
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

void FriendsPanel::tell(Node& host, const Text& error, const Text& done) {
    if (!error.empty()) NeonToast::toast(host, refusal_text(error, {"social.err"}), ORANGE);
    else if (!done.empty()) NeonToast::toast(host, done, LIME);
}

void FriendsPanel::tell(const Text& error, const Text& done) {
    tell(*this, error, done);
    later_once("fill", [this] { fill(); });
}
