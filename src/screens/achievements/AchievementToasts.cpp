#include "screens/achievements/AchievementToasts.h"

#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubKit.h"
#include "kit/widgets/NeonToast.h"
#include "platform/layout/Containers.h"
#include "platform/tree/Stage.h"
#include "rules/achievements/AchievementLogic.h"
#include "rules/core/Sim.h"
#include "screens/achievements/AchievementBadge.h"

#include <set>

using namespace palette;
using UiKit::px;

namespace {

constexpr int LAYER = 90;
constexpr double SECONDS = 4.6, LOOK_SECONDS = 0.5, TURN_SECONDS = 1;
constexpr float WIDEST = 430, HIGH = 94, BADGE = 64, INSET = 10, GAP = 8, RADIUS = 16, DROP = 30, RISE = 16;
constexpr double SLIDE = 0.38, FADE_IN = 0.2, BURST = 0.9, LEAVE = 0.18;
constexpr Colour NIGHT = {0.03f, 0.04f, 0.075f, 0.95f};

// What guides the player stays in sight: below it where there is room, over the top bar on phones.
size_t places() { return UiKit::is_handheld() ? 1 : 2; }

float top_of(Node& shell) {
    Node* below = UiKit::is_handheld() ? nullptr : shell.find("ToastTop");
    return px(GAP) + (below ? below->window_rect().y : 0);
}

}


class AchievementToasts::Card : public Fluent<Card> {
public:
    Card(const Text& id, size_t place) : place(place), id_(id), tier_(std::max<int64_t>(AchievementLogic::tier_of(id), 1)),
                                         colour_(AchievementBadge::rarity_colour(id, tier_)) {
        pointer(Pointer::Stop).cursor(Cursor::Hand).accessible(AchievementLogic::name_of(id));
    }

    const size_t place;
    Signal<> gone;

    // Also once a phone has been folded.
    void write() {
        free_children();
        auto& row = add<Margin>(px(INSET)).cover().add<Row>(px(12));
        row.add<AchievementBadge>(id_, px(BADGE), true);
        auto& words = row.add<Column>().expand_x().center_y();
        line(words, tr("ach.ui.toast"), UiKit::FONT_DISPLAY, 12, colour_);
        line(words, AchievementLogic::name_of(id_), UiKit::FONT_DISPLAY, 18, WHITE);
        line(words, points(), UiKit::FONT_MONO, 13, MUTED);
        const Text title = fill(tr("ach.ui.toast_title"), {{"t", AchievementLogic::title_text(id_)}});
        if (AchievementLogic::title_unlocked(id_) && tier_ >= AchievementLogic::get_def(id_).title_tier)
            line(words, title, UiKit::FONT_REGULAR, 12, LILAC.lightened(0.3f));
    }

protected:
    void build() override {
        write();
        after(SECONDS, [this] { leave(); });
        come_in();
    }

    void draw(Canvas& canvas) override {
        StyleBox glass;
        glass.fill = NIGHT;
        glass.border = colour_.with_alpha(0.75f);
        glass.glow = colour_.with_alpha(0.28f);
        glass.glow_size = px(14);
        canvas.box(glass.all_borders(px(1)).all_radii(px(RADIUS)), area());
        if (burst_ <= 0 || burst_ >= 1) return;

        const Vec2 middle = {px(INSET + BADGE / 2), height() / 2};
        const float radius = px(34 + 46 * burst_), left = 1 - burst_;
        canvas.circle(middle, radius, colour_.with_alpha(0.8f * left), px(2));
        canvas.circle(middle, 0.8f * radius, WHITE.with_alpha(0.4f * left), px(1));
    }

    bool input(const Event& event) override {
        if (event.kind == Event::Press) leave();
        return event.pointer();
    }

private:
    static void line(Node& in, const Text& text, const Font& font, float size, const Colour& colour) {
        in.add<Label>(text).style({font, px(size), colour}).shorten();
    }

    Text points() const {
        const AchievementLogic::Achievement& one = AchievementLogic::get_def(id_);
        const Text points = fill(tr("ach.ui.pts_n"), {{"n", one.tier(tier_).points}});
        if (one.tier_count() <= 1) return points;
        return fmt("%s %s  ·  %s", tr("ach.ui.tier_word"), AchievementLogic::roman(tier_), points);
    }

    void come_in() {
        if (UiKit::reduce_motion()) {
            animate().opacity(0, 1, UiKit::D_REDUCED);
            return;
        }
        animate().opacity(0, 1, FADE_IN);
        animate().motion({0, -px(DROP)}, {0, 0}, SLIDE).ease(Ease::BackOut);
        animate().run(0, 1, BURST, [this](float burst) {
            burst_ = burst;
            redraw();
        }).ease(Ease::CubicOut);
    }

    void leave() {
        if (std::exchange(leaving_, true)) return;

        pointer(Pointer::Ignore);
        if (!UiKit::reduce_motion()) animate().motion({0, -px(RISE)}, LEAVE).ease(Ease::CubicIn);
        animate().opacity(0, LEAVE).ease(Ease::CubicIn).done([this] {
            free();
            gone();
        });
    }

    Text id_;
    int64_t tier_;
    Colour colour_;
    float burst_ = 0;
    bool leaving_ = false;
};


AchievementToasts::AchievementToasts() : Fluent(LAYER) { name("AchievementToasts"); }

void AchievementToasts::present(Node& host, const List& achievements) {
    if (achievements.empty()) return;

    auto* layer = host.find<AchievementToasts>();
    if (!layer) layer = &host.add<AchievementToasts>();
    for (Text id : achievements) layer->waiting_.push_back(id);
    layer->show_next();
}

bool AchievementToasts::cover_notices() {
    const auto* shown = UiKit::is_handheld() ? stage().first_visible<AchievementToasts>() : nullptr;
    return shown && shown->child_count() > 0;
}

void AchievementToasts::build() {
    every(LOOK_SECONDS, [this] { show_next(); });
    Sim::state_changed.connect(this, [this](const Text& section) { if (section == "all") forget(); });
}

void AchievementToasts::forget() {
    waiting_.clear();
    free_children();
}

void AchievementToasts::show_next() {
    if (waiting_.empty() || turn_.running() || Navigator::current()->modal_open()) return;
    if (UiKit::is_handheld() && !NeonToast::visible_cards(ToastStack::host_of(*parent())).empty()) return;

    std::set<size_t> taken;
    for (Card* card : children<Card>()) taken.insert(card->place);
    for (size_t place = 0; place < places() && !waiting_.empty(); ++place) {
        if (taken.contains(place)) continue;
        auto& card = add<Card>(waiting_.front(), place);
        put(card);
        card.gone.connect(this, [this] {
            if (UiKit::is_handheld()) turn_ = after(TURN_SECONDS, [] {});
            show_next();
        });
        waiting_.pop_front();
    }
}

void AchievementToasts::put(Card& card) {
    const float room = stage().size().x;               // its own width isn't known when the first card comes
    const float wide = std::min(room - px(24), px(WIDEST)), high = px(HIGH);
    card.rect({std::round((room - wide) / 2), top_of(*parent()) + float(card.place) * (high + px(GAP)), wide, high});
}

void AchievementToasts::resized() {
    for (Card* card : children<Card>()) {
        card->write();
        put(*card);
    }
}
