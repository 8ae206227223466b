#include "screens/united/NeighboursPanel.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "rules/bots/BotData.h"
#include "rules/bots/BotState.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/social/SocialLogic.h"
#include "screens/profile/AvatarView.h"
#include "screens/united/ClanWidgets.h"

using HubKit::u;

namespace {

constexpr Colour BRASS = palette::ORANGE;
constexpr float FACE = 52;

}

void NeighboursPanel::add_to(Node& in) {
    if (SocialLogic::bm_stage() > 0) in.add<NeighboursPanel>();
}

NeighboursPanel::NeighboursPanel() : Fluent(BRASS) { padding(20); }

void NeighboursPanel::build_panel() {
    auto& column = add<Column>(std::round(u(10)));
    ClanLook::add_caption(column, tr("ui.united.neighbours"));
    auto& head = column.add<Row>(std::round(u(12)));
    head.add<TagPlate>(BotData::clan_tag(), 22.0f, BRASS).center_y();
    ClanLook::add_heading(head, BotData::clan_name(), BRASS).expand_x().center_y();
    HubKit::label(column, tr(fmt("ui.united.story.%d", SocialLogic::bm_stage())), 14).font(UiKit::FONT_REGULAR).wrap();
    auto& faces = column.add<Flow>(std::round(u(6)));
    for (Record captain : BotState::server_captains()) {
        if (!SocialLogic::in_clan(captain)) continue;
        const Text id = captain.text("public_id"), nick = captain.text("nick");
        auto& face = faces.add<AvatarView>(AvatarLogic::rival_avatar(id), std::round(u(FACE))).clickable(true).tooltip(nick).accessible(nick);
        face.watch(SocialLogic::is_online(captain) ? Avatars::Watch::On : Avatars::Watch::Asleep);
        face.pressed.connect(this, [id] { Navigator::go({"chat", "peer", id}); });
    }
}
