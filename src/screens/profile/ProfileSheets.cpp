#include "screens/profile/ProfileSheets.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/Fields.h"
#include "kit/widgets/NeonToast.h"
#include "kit/PhoneSizes.h"
#include "platform/tree/Stage.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"
#include "screens/profile/AvatarView.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float CUT = 14;

bool upright() { return stage().size().y > stage().size().x; }

// Worlds look different, so that they are known by sight. They take turns with the key art.
Texture view_of(int place) {
    constexpr const char* VIEWS[] = {"load_01", "load_02", "load_03", "load_07", "load_04"};
    return Texture::load(fmt("assets/art/keyart/%s.webp", VIEWS[place % 5]));
}

Text state_of(const ProfileLogic::Server& world) {
    if (world.id == ProfileLogic::server_id()) return tr("lobby.world.here");
    if (!world.open) return tr("lobby.world.closed");
    return tr(ProfileLogic::has_game(world.id) ? "lobby.world.saved" : "lobby.world.fresh");
}

List faces_in(const Text& world) {
    List faces;
    for (const Captain& captain : SocialLogic::captains())
        if (captain.server == world && SocialLogic::is_online(captain)) faces.append(AvatarLogic::rival_avatar(captain.id));
    return faces;
}

class WorldCard : public Fluent<WorldCard, HubKit::Pressable> {
public:
    WorldCard(const ProfileLogic::Server& world, int place)
        : id_(world.id), title_(world.name), state_(state_of(world)), view_(view_of(place)), here_(id_ == ProfileLogic::server_id()),
          open_(world.open) {
        name(id_).accessible(title_, state_);
    }

protected:
    void build() override {
        const float side = std::round(u(12));
        auto& column = add<Margin>(side, std::round(picture_height()) + side, side, side).add<Column>(std::round(u(5)));
        auto& title = HubKit::label(column, title_, 24).font(UiKit::FONT_DISPLAY);
        if (here_) UiKit::glow_text(title, CYAN, 0.6f);
        HubKit::label(column, state_, 14, here_ ? CYAN : HubKit::TEXT_SOFT).font(UiKit::FONT_REGULAR).wrap();
        column.add<FaceStack>(std::round(u(30)), upright() ? 7 : 6).faces(faces_in(id_));
        if (here_ || !open_) return;
        auto& go = HubWidgets::btn(column, tr("lobby.world.go"), "arrow", ProfileLogic::has_game(id_), true);
        go.pressed.connect(this, [this] { press(); });
    }

    void draw(Canvas& canvas) override {
        const Rect rect = area().grown(-1), picture = {rect.x, rect.y, rect.w, picture_height()};
        const std::vector<Vec2> outline = UiKit::bevel(rect, CUT, UiKit::CUT_DIAG), top = UiKit::bevel(picture, CUT, UiKit::CUT_TL);
        canvas.polygon(outline, HubKit::GLASS.mix(HubKit::GLASS_ON, here_ ? 0.8f : 0.3f * hover()));
        if (view_) {                                   // as much of it as covers the place, from the middle
            const float share = std::min(view_.size().x / picture.w, view_.size().y / picture.h);
            const Vec2 part = {picture.w * share / view_.size().x, picture.h * share / view_.size().y},
                from = (Vec2{1, 1} - part) / 2;
            std::vector<Vec2> places;
            std::vector<Colour> tints;
            for (Vec2 point : top) {
                const Vec2 at = (point - picture.position()) / picture.size();
                places.push_back(from + at * part);
                tints.push_back(Colour{1, 1, 1, 1}.mix(GRAPHITE, at.y > 0.5f ? 0.55f : 0.0f));
            }
            canvas.polygon(top, tints, places, view_);
        }
        UiKit::draw_glow_outline(canvas, outline, here_ ? CYAN : EDGE.mix(NEON_BLUE, hover()), here_ ? 1.8f : 1.1f,
                                 here_ ? 0.9f : 0.3f * hover());
    }

private:
    static float picture_height() { return u(upright() || UiKit::is_flat_phone() ? 74 : 170); }    // the way there stays in sight
    static constexpr Colour EDGE = Colour::hex(0x3a5584);

    Text id_, title_, state_;
    Texture view_;
    bool here_, open_;
};

}


WorldSheet::WorldSheet() : Fluent("lobby.world.title", "planet", 1000) { name("WorldSheet"); }

void WorldSheet::fill() {
    HubKit::label(*content, tr("lobby.world.hint"), 15, HubKit::TEXT_SOFT).font(UiKit::FONT_REGULAR).wrap();
    auto& row = content->add<Box>(upright(), std::round(u(10))).upright_below();
    int place = 0;
    for (const ProfileLogic::Server& world : ProfileLogic::servers())
        row.add<WorldCard>(world, place++).expand_x().pressed.connect(this, [this, id = world.id] { go_to(id); });
}

void WorldSheet::go_to(const Text& world) {
    if (world == ProfileLogic::server_id()) return close();

    const bool played = ProfileLogic::has_game(ProfileLogic::server_id());
    const Text refusal = ProfileLogic::change_server(world);
    if (refusal.empty()) {
        const Text moved = fmt(tr("lobby.world.moved"), ProfileLogic::server_name(world));
        if (played) NeonToast::push(*this, {.icon = "check", .text = moved, .accent = LIME});
        close();
    } else NeonToast::push(*this, {.icon = "warning", .text = tr("lobby.world." + refusal), .accent = ORANGE});
}


NickSheet::NickSheet() : Fluent("profile.title", "user", 520) { name("NickSheet"); }

void NickSheet::fill() {
    auto& row = content->add<Row>(std::round(u(14)));
    row.add<AvatarView>(AvatarLogic::current(), std::round(u(84))).center_y();
    auto& column = row.add<Column>(std::round(u(6))).expand_x().center_y();
    HubKit::label(column, tr("profile.nick"), 13, HubKit::TEXT_SOFT).font(UiKit::FONT_DISPLAY);
    auto& field = UiKit::add_field(column, tr("profile.nick_ph"), 18).longest(ProfileLogic::LONGEST_NICK).name("Nick");
    field.text(ProfileLogic::nick());
    refusal_ = &HubKit::label(*content, "", 14, ORANGE).font(UiKit::FONT_REGULAR).wrap();
    refusal_->hide();
    field_ = &field;
    field.entered_text.connect(this, [this](const Text&) { save(); });
    auto& button = foot->add<NeonButton>(tr("profile.nick_save"), NeonButton::Primary, NEON_BLUE).text_size(UiKit::readable(16));
    button.least_height(UiKit::touchable(50)).pressed.connect(this, [this] { save(); });
}

void NickSheet::come_in(Node& panel) {
    Sheet::come_in(panel);
    later([this] { field_->grab_focus(); });           // once the press that opened this is over
}

void NickSheet::save() {
    const Text refusal = ProfileLogic::check_nick(field_->text());
    if (refusal.empty()) {
        ProfileLogic::set_nick(field_->text());
        return close();
    }
    field_->grab_focus();
    const Text reason = refusal_text(refusal, {"ui.united.err"});
    refusal_->text(refusal == "name_len" ? fmt(reason, ProfileLogic::SHORTEST_NICK, ProfileLogic::LONGEST_NICK) : reason).show();
}
