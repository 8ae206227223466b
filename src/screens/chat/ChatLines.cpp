#include "screens/chat/ChatLines.h"

#include "base/clock.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/audio/VoiceVariants.h"
#include "kit/hub/HubWidgets.h"
#include "rules/core/Sim.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/social/SocialLogic.h"
#include "screens/chat/EmojiText.h"
#include "screens/main/LogToasts.h"

using namespace palette;
using HubKit::fs;
using HubKit::u;

namespace {

constexpr float FACE = 46, GAP = 10, WIDEST = 640, PAD_X = 14, PAD_Y = 8, HEAD = 22, TEXT = 15, NICK = 14;
constexpr float ROOM_FOR_OWN_FACE = 560;               // narrower ones leave the player's own face out
constexpr double SPOKEN = 2.4, FRAME = 0.05;

const Font& letters() { return UiKit::FONT_REGULAR; }

// Has an entry of the log read aloud; waves run outward meanwhile.
class VoiceButton : public Fluent<VoiceButton, HubKit::DrawnButton> {
public:
    explicit VoiceButton(const Text& key) {            // of the log entry
        focus(Focus::None);
        tooltip(tr("voice.log.listen")).accessible(tr("voice.log.listen"));
        pressed.connect(this, [this, key] {
            if (!VoiceVariants::request(key, true)) return;
            speaks_ = SPOKEN;
            steps(true);
        });
    }

protected:
    float content_width() override { return std::round(u(40)); }
    float content_height(float) override { return std::round(u(40)); }

    void step(double dt) override {
        speaks_ = std::max(speaks_ - dt, 0.0);
        waited_ += dt;
        if (waited_ < FRAME && speaks_ > 0) return;
        waited_ = 0;
        redraw();
        steps(speaks_ > 0);
    }

    void draw(Canvas& canvas) override {
        const Vec2 middle = area().center();
        const float radius = u(17);
        canvas.disc(middle, radius, speaks_ > 0 ? NEON_BLUE.with_alpha(0.4f) : HubKit::GLASS_ON);
        canvas.circle(middle, radius, HubKit::rovideze(2).with_alpha(0.5f + 0.4f * hover()), 1.2f);
        HubKit::draw_icon(canvas, "speaker", {middle - Vec2{u(9), u(9)}, Vec2{u(18), u(18)}}, speaks_ > 0 ? WHITE : HubKit::rovideze(2),
                          0.7f);
        for (int i = 0; speaks_ > 0 && !UiKit::reduce_motion() && i < 2; ++i) {
            const float way = float(std::fmod(1.2 * (SPOKEN - speaks_) + 0.5 * i, 1.0));
            canvas.circle(middle, radius + u(9) * way, HubKit::rovideze(2).with_alpha(0.5f * (1 - way)), 1.2f);
        }
    }

private:
    double speaks_ = 0, waited_ = 0;                   // seconds that are left
};

}

Text ChatTime::clock(double t) {
    const bool today = date_text(t) == date_text(wall::now());
    const Date date = local_date(t);
    return today ? fmt("%02d:%02d", date.hour, date.minute) : date_and_time(t);
}


ChatLine::ChatLine(const ChatMessage& message, bool follows)
    : message_(message), follows_(follows), mine_(message.mine()),
      avatar_(mine_ ? AvatarLogic::current() : message.avatar.empty() ? AvatarLogic::rival_avatar(message.from) : message.avatar) {
    message_.text = EmojiText::read(message.text);
    accessible(message.nick, message.text).focus(Focus::None); // else Tab takes all day to reach the field
    min_height(UiKit::for_thumb());
}

ChatLine::Measures ChatLine::measures(float width) const {
    const bool own_face = width >= u(ROOM_FOR_OWN_FACE);
    const float face = u(FACE + GAP), far = mine_ && !own_face ? u(40) : face;         // what stays free on the other side
    return {mine_ && !own_face ? 0 : face, std::min(u(WIDEST), width - face - far) - 2 * u(PAD_X), follows_ || mine_ ? 0 : u(HEAD)};
}

float ChatLine::content_height(float width) {
    const Measures place = measures(width);
    const float text = text_height(letters(), fs(TEXT), message_.text, place.text_room) + 2 * u(PAD_Y);
    return std::ceil(std::max(place.head + text, follows_ ? 0 : place.face > 0 ? u(FACE) : 0));
}

// Who speaks, and when.
void ChatLine::draw_head(Canvas& canvas, float x) const {
    const float cy = u(HEAD) / 2 - 1, size = fs(NICK), mark = BotBadge::diameter_for(size);
    float end = x + HubKit::draw_text(canvas, UiKit::FONT_DISPLAY, x, cy, message_.nick, size, Avatars::name_colour(avatar_));
    if (message_.is_bot) {
        BotBadge::draw_at(canvas, {end + u(6) + mark / 2, cy}, mark, BotBadge::ALPHA, message_.in_clan);
        end += u(6) + mark;
    }
    HubKit::draw_text(canvas, UiKit::FONT_MONO, end + u(8), cy, ChatTime::clock(message_.t), fs(11), MUTED);
}

void ChatLine::draw(Canvas& canvas) {
    const Measures place = measures(width());
    const float size = fs(TEXT), side = u(FACE);
    const TextLines text = break_text(letters(), size, message_.text, place.text_room);
    const Text clock = mine_ ? ChatTime::clock(message_.t) : Text();
    const float bubble = std::ceil(text.width + 2 * u(PAD_X)), x = mine_ ? width() - place.face - bubble : place.face;
    const Rect rect = {x, place.head, bubble, text.height + 2 * u(PAD_Y)};

    if (place.face > 0 && !follows_) Avatars::draw(canvas, avatar_, {mine_ ? width() - side : 0, 0, side, side},
                                                   Avatars::Watch::Unknown, 0.5f * hover());
    if (place.head > 0) draw_head(canvas, x + u(2));
    if (mine_) HubKit::draw_text(canvas, UiKit::FONT_MONO, x - u(8) - UiKit::FONT_MONO.width(clock, fs(11)), rect.center().y, clock,
                                 fs(11), MUTED);

    const Colour light = mine_ ? HubKit::rovideze(2) : Avatars::light(avatar_);
    StyleBox box;
    box.fill = mine_ ? NEON_BLUE.mix(GRAPHITE, 0.45f).with_alpha(0.62f) : HubKit::GLASS.mix_rgb(light, 0.1f).with_alpha(0.78f);
    box.border = light.with_alpha(mine_ ? 0.6f : 0.3f + 0.4f * hover());
    box.all_borders(1).all_radii(u(12));
    if (!follows_) box.radius[mine_ ? 1 : 0] = u(3);   // toward the face
    canvas.box(box, rect);

    const float pitch = text.height / float(std::max<size_t>(text.lines.size(), 1));
    float baseline = rect.y + u(PAD_Y) + (pitch - letters().line_height(size)) / 2 + letters().ascent(size);
    for (const Text& line : text.lines) {
        EmojiText::draw(canvas, letters(), {x + u(PAD_X), std::round(baseline)}, line, size, WHITE);
        baseline += pitch;
    }
}


void LogLine::build() {
    auto& row = add<Row>(std::round(u(10)));
    const std::optional<Toast> known = LogToasts::toast_for(entry_);   // icon and colour are those of its toast
    row.add<NeonIcon>(known ? known->icon : Text("journal"), u(34)).ring().colour(known ? known->accent : MUTED).center_y();
    HubKit::label(row, Sim::log_text(entry_), 15).font(UiKit::FONT_REGULAR).wrap().expand_x().center_y();
    HubKit::label(row, ChatTime::clock(t_), 11, MUTED, true).center_y();
    if (VoiceVariants::has_key(entry_.key())) row.add<VoiceButton>(entry_.key()).center_y();
    else row.add<Node>().min_width(std::round(u(40)));
}


TypingLine::TypingLine(const List& captains) {
    List names;
    for (Text id : captains) {
        avatars_.append(AvatarLogic::rival_avatar(id));
        names.append(SocialLogic::bot(id).nick);
    }
    names_ = listed(names);
    pointer(Pointer::Ignore);
}

void TypingLine::step(double dt) {
    if (UiKit::reduce_motion() || !visible_in_tree()) return;
    time_ += dt;
    waited_ += dt;
    if (waited_ < FRAME) return;
    waited_ = 0;
    redraw();
}

void TypingLine::draw(Canvas& canvas) {
    const float side = u(28), cy = height() / 2;
    float x = u(FACE) - side;
    for (Text avatar : avatars_) {
        Avatars::draw(canvas, avatar, {x, cy - side / 2, side, side});
        x += side + u(4);
    }
    x += u(6);
    for (int i = 0; i < 3; ++i) {
        const float wave = 0.5f + 0.5f * float(std::sin(5 * time_ - 0.9 * i));
        canvas.disc({x + u(4), cy - u(2) * wave}, u(3), HubKit::rovideze(2).with_alpha(0.35f + 0.6f * wave));
        x += u(11);
    }
    HubKit::draw_text(canvas, UiKit::FONT_REGULAR, x + u(6), cy, names_ + " " + tr("social.dm.typing"), fs(12), MUTED);
}
