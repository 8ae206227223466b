#include "screens/profile/WatchCard.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "platform/tree/Stage.h"
#include "rules/bots/BotWorld.h"
#include "rules/social/SocialLogic.h"
#include "screens/profile/AvatarView.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float FACE = 48, GAP = 7, EDGES = 48;            // of card and lobby
constexpr int FACES = 8, FACES_ON_PHONES = 6;
constexpr double VOICE_SECONDS = 7, VOICE_FADE = 0.5;

int faces_shown() {
    const int room = int((stage().size().x - u(EDGES - GAP)) / std::round(u(FACE + GAP)));
    return std::min(room, UiKit::is_phone() ? FACES_ON_PHONES : FACES);
}

}


// What somebody says, with a tail that points at their face.
class WatchCard::Voice : public Fluent<Voice, Margin> {
public:
    Voice() : Fluent(u(14), u(7), u(14), u(8)) {}

    void say(const Text& avatar, const Text& nick, const Text& words, float tail) {
        light_ = Avatars::light(avatar);
        tail_ = tail;
        nick_->text(nick).colour(Avatars::name_colour(avatar));
        words_->text(words);
        redraw();
    }

protected:
    void build() override {
        auto& column = add<Column>(std::round(u(1)));
        nick_ = &HubKit::label(column, "", 12).font(UiKit::FONT_DISPLAY).shorten();
        words_ = &HubKit::label(column, "", 15).font(UiKit::FONT_REGULAR);
        if (UiKit::is_phone()) words_->wrap().min_height(std::round(2.5f * HubKit::fs(15)));      // room for two lines, whoever speaks
        else words_->shorten();
    }

    void draw(Canvas& canvas) override {
        StyleBox box;
        box.fill = HubKit::GLASS.mix_rgb(light_, 0.1f).with_alpha(0.8f);
        box.border = light_.with_alpha(0.45f);
        box.all_borders(1).all_radii(u(10));
        canvas.box(box, area());
        const Vec2 points[] = {{tail_ - u(7), 1}, {tail_, -u(7)}, {tail_ + u(7), 1}};
        canvas.polygon(points, light_.mix(GRAPHITE, 0.55f));
        canvas.polyline(points, light_.with_alpha(0.6f), 1);
    }

private:
    Colour light_;
    float tail_ = 0;
    Handle<Label> nick_, words_;
};

WatchCard::WatchCard() : people_(SocialLogic::friends()) {
    const bool friends = !people_.empty();
    if (!friends) people_ = BotWorld::on_watch();
    for (const Person& person : people_) awake_ += person.online;
    count_ = friends ? fmt(tr("social.friends.sub"), awake_, people_.size()) : fmt(tr("ui.chat.online"), awake_);
    name("WatchCard").accessible(count_);
}

void WatchCard::build() {
    auto& column = add<Margin>(std::round(u(12)), std::round(u(12))).add<Column>(std::round(u(10)));
    auto& head = column.add<Row>(std::round(u(8)));
    head.add<Drawing>([](Canvas& canvas, Vec2 size) { Avatars::draw_lamp(canvas, size / 2, u(4), true); })
        .min_size(std::round(u(14)), std::round(u(14))).center_y();
    HubKit::label(head, count_, 15).font(UiKit::FONT_DISPLAY).shorten().expand_x().center_y();
    if (pointer() != Pointer::Ignore) head.add<Drawing>([](Canvas& canvas, Vec2 size) {
        const Vec2 points[] = {size / 2 + Vec2{-u(3), -u(5)}, size / 2 + Vec2{u(3), 0}, size / 2 + Vec2{-u(3), u(5)}};
        canvas.polyline(points, MUTED, 1.8f);
    }).min_size(std::round(u(14)), std::round(u(14))).center_y();
    faces_ = &column.add<Row>(std::round(u(GAP)));
    for (int i = 0; i < std::min(int(people_.size()), faces_shown()); ++i) {
        const Person& person = people_[size_t(i)];
        faces_->add<AvatarView>(person.avatar, std::round(u(FACE))).watch(person.online ? Avatars::Watch::On : Avatars::Watch::Asleep);
    }
    if (awake_ == 0 || UiKit::is_flat_phone()) return; // on its side a phone has no line left for words
    voice_ = &column.add<Voice>();
    say(0);
    every(VOICE_SECONDS, [this, turn = 0]() mutable {
        turn = (turn + 1) % std::min(awake_, faces_shown());
        if (visible_in_tree()) say(turn);
    });
}

void WatchCard::say(int turn) {
    const Person person = people_[size_t(turn)];
    auto speak = [this, turn, person] {
        const float tail = std::round(u(FACE)) / 2 + float(turn) * (std::round(u(FACE)) + std::round(u(GAP)));
        voice_->say(person.avatar, person.nick, person.about, tail);
    };
    int place = 0;
    for (auto* face : faces_->children<AvatarView>()) face->chosen(place++ == turn);
    if (UiKit::reduce_motion() || turn == 0) return speak();
    voice_->animate().opacity(0, VOICE_FADE / 2).done([this, speak] {
        speak();
        voice_->animate().opacity(1, VOICE_FADE);
    });
}

void WatchCard::draw(Canvas& canvas) { HubKit::glass(canvas, area().grown(-0.5f), 0.12f, hover(), u(10)); }
