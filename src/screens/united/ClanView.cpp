#include "screens/united/ClanView.h"

#include "base/clock.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonToast.h"
#include "platform/widgets/RichText.h"
#include "platform/window/Device.h"
#include "rules/core/Sim.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/social/SocialLogic.h"
#include "screens/chat/PersonRow.h"
#include "screens/chat/Wheel.h"
#include "screens/united/UnitedScreen.h"

using namespace palette;
using HubKit::fs;
using HubKit::u;

namespace {

constexpr int SEATS = int(UnitedLogic::MAX_MEMBERS);
constexpr float BESIDE = 1020, BESIDE_SMALL = 480;      // a head with the name beside the faces, large or small ones
constexpr float NAME = 330;                            // room for the tag and a long word beside it

// A member as a row shows them. Of players elsewhere no more is known than what they are called.
PersonRow::Look look_of(const UnitedLogic::Member& member) {
    if (!member.captain.empty()) return PersonRow::of(SocialLogic::person(member.captain));
    PersonRow::Look look{.nick = member.nick};
    if (member.nick != UnitedLogic::my_nick()) return look;
    const Text nick = UnitedLogic::is_local() ? SocialLogic::my_nick() : member.nick;      // players elsewhere don't hear of a new one
    look.avatar = AvatarLogic::current();
    look.nick = bracketed(nick, tr("ui.united.you"));
    look.watch = Avatars::Watch::On;
    return look;
}

}


ClanView::ClanView(bool wide) : Fluent(ClanLook::GAP), clan_(UnitedLogic::clan()), members_(UnitedLogic::members()), wide_(wide) {}

void ClanView::build() {
    add_head();
    if (!wide_) {
        add_actions(*this);
        add_members(*this);
        add_treasury(*this);
        return;
    }
    auto& row = add<Row>(ClanLook::GAP);
    add_members(row);
    auto& side = row.add<Column>(ClanLook::GAP).expand_x(2);
    add_treasury(side);
    add_actions(side);
}

void ClanView::add_head() {
    const UnitedLogic::Government& government = clan_.government;
    auto& all = ClanLook::add_panel(*this, clan_.colour).glow(1.1f).add<Column>(std::round(u(10)));
    auto& top = all.add<Row>(std::round(u(12))).upright_below(u(wide_ ? BESIDE : BESIDE_SMALL));      // else the faces stand below the name
    auto& row = top.add<Row>(std::round(u(wide_ ? 20 : 12))).expand_x();
    auto& frame = row.add<EmblemFrame>(wide_ ? 176.0f : 112.0f, wide_ ? 84.0f : 54.0f, SEATS).center_y();
    frame.show(clan_.emblem, clan_.colour, int(members_.size()));

    auto& words = row.add<Column>(std::round(u(10))).expand_x().center_y();
    auto& name = words.add<Box>(!wide_, std::round(u(wide_ ? 14 : 6)));
    name.upright_below(u(NAME));
    name.add<TagPlate>(clan_.tag, wide_ ? 34.0f : 24.0f, clan_.colour).align_x(Align::Begin).center_y();
    ClanLook::add_heading(name, clan_.name, clan_.colour, wide_ ? 28 : 21).expand_x().center_y();
    add_photograph(top);
    auto& column = wide_ ? words : all;

    auto& chips = column.add<Flow>(std::round(u(8)));
    chips.add<Chip>(government.name, government.accent, "flag").tooltip(government.about);
    chips.add<Chip>(fmt(tr("ui.united.members_count"), int(members_.size()), SEATS), CYAN, "users");
    chips.add<Chip>(fmt(tr("ui.united.since"), date_text(clan_.since, false)), MUTED, "clock");
    if (!government.id.empty()) ClanLook::add_terms(column, government, 14);
}

// The first of the clan as on a photograph: who leads stands in the middle, the others step back to both sides.
void ClanView::add_photograph(Node& in) {
    constexpr float SIDES[] = {132, 116, 116, 100, 100};
    const int64_t count = std::min(int64_t(members_.size()), int64_t(std::size(SIDES)));
    const float share = wide_ ? 1 : 0.54f;             // of these sizes
    auto& row = in.add<Row>(std::round(u(6)));
    if (!wide_) row.justify(Align::Center);
    auto add = [&](int64_t place) {
        const UnitedLogic::Member& member = members_[size_t(place)];
        const PersonRow::Look look = look_of(member);
        row.add<AvatarView>(look.avatar, std::round(u(share * SIDES[place]))).watch(look.watch).align_y(Align::End).tooltip(look.nick);
    };
    for (int64_t place = count - 1 - count % 2; place > 0; place -= 2) add(place);
    for (int64_t place = 0; place < count; place += 2) add(place);
}


void ClanView::add_members(Node& in) {
    auto& panel = ClanLook::add_panel(in, clan_.colour);
    panel.expand_x(3);
    auto& column = panel.add<Column>(std::round(u(6)));
    ClanLook::add_heading(column, bracketed(tr("ui.united.members"), fmt("%d/%d", int(members_.size()), SEATS)), clan_.colour);
    for (const UnitedLogic::Member& member : members_) {
        if (column.child_count() > 1) column.add<ColourRect>(clan_.colour.with_alpha(0.14f)).min_height(1).expand_x();
        add_member(column, member);
    }
    if (UnitedLogic::is_local() && UnitedLogic::can("invite")) add_guests(column);
}

void ClanView::add_member(Node& in, const UnitedLogic::Member& member) {
    const Text nick = member.nick;
    const UnitedLogic::Role role = UnitedLogic::role(member.role);
    const bool muted = UnitedLogic::muted_left(nick) > 0;
    PersonRow::Look look = look_of(member);
    look.icon = role.icon;
    look.icon_colour = role.accent;
    if (!wide_) look.line = muted ? joined({role.name, tr("ui.mod.muted_badge")}) : role.name;       // no room for chips beside the nick

    auto& row = in.add<Row>(std::round(u(8))).expand_x();
    row.add<PersonRow>(look, 46.0f).expand_x().pressed.connect(this, [captain = member.captain] {
        if (!captain.empty()) Navigator::go({"chat", "peer", captain});
    });
    if (wide_ && muted) row.add<Chip>(tr("ui.mod.muted_badge"), RED, "mute").center_y();
    if (wide_) row.add<Chip>(role.name, role.accent).center_y();
    if (UnitedLogic::check_mute(nick).empty()) {
        auto& mute = HubWidgets::btn(row, "", "mute").center_y().tooltip(tr("ui.mod.mute_title")).name("Mute");
        mute.pressed.connect(this, [this, nick, &mute] { choose_silence(nick, mute); });
    }
    if (!UnitedLogic::can("set_role") || nick == UnitedLogic::my_nick() || member.role == "leader") return;
    auto& assign = HubWidgets::btn(row, tr("ui.united.assign")).center_y().name("Role");
    assign.pressed.connect(this, [this, nick, &assign] { choose_role(nick, assign); });
}

// Friends who would take a seat.
void ClanView::add_guests(Node& in) {
    const People guests = UnitedLogic::guests();
    in.add<Node>().min_height(std::round(u(4)));
    HubWidgets::sec(in, tr("social.friends.title"));
    if (guests.empty()) {
        HubKit::note(in, tr("ui.united.no_guests"));
        HubWidgets::btn(in, tr("ui.screen.chat"), "chat").pressed.connect(this, [] { Navigator::go({"chat", "channel", "global"}); });
    }
    for (const Person& person : guests) {
        auto& row = in.add<Row>(std::round(u(8))).expand_x();
        row.add<PersonRow>(PersonRow::of(person), 46.0f).expand_x();
        auto& invite = HubWidgets::btn(row, tr("ui.united.invite"), wide_ ? "mail" : "", true).center_y().name("Invite");
        invite.pressed.connect(this, [this, id = person.public_id, nick = person.nick] {
            ClanLook::tell(*this, UnitedLogic::invite(id), fmt(tr("ui.united.seated"), nick), clan_.colour);
        });
    }
}

void ClanView::add_treasury(Node& in) {
    auto& column = ClanLook::add_panel(in, clan_.colour).add<Column>(std::round(u(10)));
    ClanLook::add_heading(column, tr("ui.united.treasury"), clan_.colour);
    auto& grid = column.add<Grid>(4, std::round(u(8)));
    for (const Text id : Sim::RESOURCES) {
        const double amount = clan_.treasury.real(id);
        const bool empty = amount <= 0;
        const Text icon = "res." + id, value = fmt_num(amount);
        const Colour tint = empty ? MUTED : palette::of_resource(id);
        grid.add<Drawing>([=](Canvas& canvas, Vec2 size) {
            const float side = u(44);
            UiKit::draw_bevel_box(canvas, {1, 1, size.x - 2, size.y - 2}, GRAPHITE_2.with_alpha(0.5f),
                                  tint.with_alpha(empty ? 0.2f : 0.45f), 9, 1, 0, UiKit::CUT_DIAG);
            HubKit::draw_glyph(canvas, icon, HubKit::tex(icon), {size.x / 2 - side / 2, u(8), side, side}, tint, 0.5f, empty);
            HubKit::draw_centered(canvas, UiKit::FONT_MONO, {size.x / 2, u(66)}, value, fs(15), empty ? MUTED : WHITE);
        }).min_height(std::round(u(82))).expand_x().tooltip(tr("res." + id));
    }
}

void ClanView::add_actions(Node& in) {
    auto& column = ClanLook::add_panel(in, NEON_BLUE).add<Column>(std::round(u(8)));
    auto add = [&](const char* key, NeonButton::Variant variant, const Colour& accent, const char* icon) -> NeonButton& {
        return column.add<NeonButton>(tr(key), variant, accent).emoji(icon, 20).text_size(UiKit::readable(16))
            .least_height(UiKit::touchable(52)).name(key);
    };
    add("ui.united.chat", NeonButton::Primary, NEON_BLUE, "chat")
        .pressed.connect(this, [] { Navigator::go({"chat", "channel", "united"}); });
    if (!UnitedLogic::is_local())                      // no code leads into a clan of this game alone
        add("ui.united.invite", NeonButton::Ghost, CYAN, "mail").enabled(UnitedLogic::can("invite"))
            .pressed.connect(this, [this] { invite(); });
    auto& rename = add("ui.united.rename", NeonButton::Ghost, MUTED, "settings");
    rename.enabled(UnitedLogic::can("rename")).tooltip(tr("ui.united.rename_hint"));
    rename.pressed.connect(this, [this] { NeonToast::toast(*this, tr("ui.united.rename_hint")); });
    add("ui.united.leave", NeonButton::Ghost, RED, "warning").pressed.connect(this, [this] { leave(); });
}


// --- what the player does

void ClanView::choose_role(const Text& nick, const Node& beside) {
    std::vector<Wheel::Choice> choices;
    const Handle<ClanView> view = this;
    for (const auto& [id, name, icon, accent] : UnitedLogic::roles())
        if (id != "leader") choices.push_back({icon, name, accent, [view, nick, id = id, done = labelled(nick, name)] {
            UnitedLogic::set_role(nick, id, [view, done](const Text& error) { if (view) ClanLook::tell(*view, error, done); });
        }});
    if (UnitedLogic::check_expel(nick).empty())
        choices.push_back({"warning", tr("ui.united.expel"), RED, [view, nick] { if (view) view->expel(nick); }});
    Wheel::open(*above<UnitedScreen>(), beside.window_rect(), std::move(choices));
}

void ClanView::choose_silence(const Text& nick, const Node& beside) {
    auto& page = *above<UnitedScreen>();               // this view is made anew before the answer comes
    auto pick = [page = Handle<UnitedScreen>(&page), nick](int64_t minutes) {
        const Text done = minutes > 0 ? fmt(tr("ui.mod.muted_done"), nick, minutes) : fmt(tr("ui.mod.unmuted_done"), nick);
        UnitedLogic::mute(nick, minutes, [page, done](const Text& error) { if (page) ClanLook::tell(*page, error, done); });
    };
    Wheel::open_silence(page, beside.window_rect(), UnitedLogic::muted_left(nick) > 0, pick);
}

void ClanView::expel(const Text& nick) {
    auto& page = *above<UnitedScreen>();
    NeonDialog::ask(page, {.title = tr("ui.united.expel"), .text = fmt(tr("ui.united.expel_q"), RichText::escape(nick)), .icon = "warning",
                           .danger = true, .ok = tr("ui.united.expel"), .cancel = tr("ui.united.leave_no")}, [&page, nick](bool yes) {
        if (yes) ClanLook::tell(page, UnitedLogic::expel(nick), fmt(tr("ui.united.expelled"), nick));
    });
}

void ClanView::invite() {
    if (int(members_.size()) >= SEATS) return ClanLook::tell(*this, "full");
    device::clipboard(UnitedLogic::invite_code());
    ClanLook::tell(*this, "", fmt(tr("ui.united.invite_copied"), UnitedLogic::invite_code()));
}

void ClanView::leave() {
    const char* question = UnitedLogic::is_local() ? "ui.united.close_q" : "ui.united.leave_confirm";
    auto& page = *above<UnitedScreen>();
    NeonDialog::ask(page, {.title = tr("ui.united.leave"), .text = tr(question), .icon = "warning", .danger = true,
                           .ok = tr("ui.united.leave_yes"), .cancel = tr("ui.united.leave_no")}, [&page](bool yes) {
        if (!yes) return;
        UnitedLogic::leave([page = Handle<UnitedScreen>(&page)](const Text& error) {
            if (page) ClanLook::tell(*page, error, tr("ui.united.left"), NEON_BLUE);
        });
    });
}
