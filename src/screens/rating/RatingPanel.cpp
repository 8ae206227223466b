#include "screens/rating/RatingPanel.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Visible.h"
#include "kit/hub/HubWidgets.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/stats/StatsLogic.h"
#include "screens/profile/AvatarView.h"
#include "screens/rating/BoardsPanel.h"

using namespace palette;
using HubKit::fs;
using HubKit::u;

namespace {

using RatingLogic::Entry;

constexpr size_t TOP = 10, NEIGHBOURS = 2, PODIUM = 3;
constexpr double SETTLE = 1.1, REFRESH_SECONDS = 5;
constexpr Colour BRASS = Colour::hex(0xd9b36a), STONE = Colour::hex(0x8a93ab);
const Colour METALS[] = {Colour::hex(0xf3c64f), Colour::hex(0xc6d0e0), Colour::hex(0xd98b4f)};

Text face_of(const Entry& entry) {
    return entry.is_player ? AvatarLogic::current() : AvatarLogic::rival_avatar(entry.id);
}

Text name_of(const Entry& entry) {
    return entry.is_player ? fmt("%s · %s", tr("rating.you"), entry.name) : entry.name;
}

// Up, down or where it was yesterday.
void draw_marker(Canvas& canvas, Vec2 at, int64_t delta) {
    const float r = u(5);
    if (delta == 0) return canvas.disc(at, u(1.8), MUTED.with_alpha(0.6f));
    const float way = delta > 0 ? -1.0f : 1.0f;
    const Vec2 points[] = {{at.x - r, at.y - way * 0.6f * r}, {at.x + r, at.y - way * 0.6f * r}, {at.x, at.y + way * r}};
    canvas.polygon(points, delta > 0 ? CYAN : ORANGE);
}

// What each league weighs against.
void draw_weight(Canvas& canvas, const Text& league, Vec2 foot, float side) {
    auto at = [&](float x, float y) { return Vec2{foot.x + (x - 0.5f) * side, foot.y - (1 - y) * side}; };
    auto solid = [&](std::initializer_list<Vec2> shape, const Colour& colour) {
        const std::vector<Vec2> points(shape);
        canvas.polygon(points, colour.darkened(0.5f));
        UiKit::draw_glow_outline(canvas, points, colour, 1.6f, 0.6f, 3);
    };
    if (league == "feather") {
        const Vec2 quill[] = {at(0.2f, 1), at(0.45f, 0.72f), at(0.7f, 0.42f), at(0.85f, 0.2f)};
        solid({at(0.3f, 0.86f), at(0.36f, 0.5f), at(0.6f, 0.26f), at(0.88f, 0.14f), at(0.84f, 0.46f), at(0.62f, 0.72f)}, WHITE);
        canvas.polyline(quill, WHITE, 1.4f);
    } else if (league == "pebble")
        solid({at(0.16f, 0.94f), at(0.12f, 0.74f), at(0.3f, 0.56f), at(0.62f, 0.54f), at(0.86f, 0.7f), at(0.86f, 0.92f), at(0.7f, 1),
               at(0.3f, 1)}, STONE);
    else if (league == "brick") solid({at(0.06f, 1), at(0.06f, 0.62f), at(0.94f, 0.62f), at(0.94f, 1)}, Colour::hex(0xd9785a));
    else if (league == "anvil")
        solid({at(0.22f, 1), at(0.26f, 0.88f), at(0.4f, 0.8f), at(0.4f, 0.64f), at(0.2f, 0.58f), at(0, 0.44f), at(0, 0.38f),
               at(0.94f, 0.38f), at(0.94f, 0.56f),
               at(0.66f, 0.64f), at(0.66f, 0.8f), at(0.8f, 0.88f), at(0.84f, 1)}, STONE);
    else
        solid({at(0.3f, 1), at(0.12f, 0.84f), at(-0.08f, 0.5f), at(0.14f, 0.62f), at(0.5f, 0.7f), at(0.86f, 0.62f), at(1.08f, 0.5f),
               at(0.88f, 0.84f), at(0.7f, 1)}, CYAN);
}

// A beam balance: the player on one side, the next league on the other. Level means that they weigh the same.
class LeagueScales : public Fluent<LeagueScales> {
public:
    LeagueScales(const Text& avatar, const Text& league, double share, bool swings)
        : avatar_(avatar), league_(league), share_(float(share)), shown_(swings ? 0 : share_) {
        min_size(std::round(u(250)), std::round(u(168))).pointer(Pointer::Ignore);
    }

protected:
    void entered() override {                          // the player steps on, and the beam swings until it has found its place
        if (UiKit::reduce_motion()) shown_ = share_;
        if (shown_ == share_) return;
        animate().run(0, share_, SETTLE, [this](float value) {
            shown_ = value;
            redraw();
        }).ease(Ease::BackOut);
    }

    void draw(Canvas& canvas) override {
        const Vec2 pivot = {width() / 2, u(26)};
        const float arm = 0.36f * width(), tilt = 0.24f * (1 - shown_), foot = height() - u(6), hang = u(84);
        canvas.disc({pivot.x, 0.55f * height()}, 0.5f * width(), BRASS.with_alpha(0.1f), BRASS.with_alpha(0));
        UiKit::draw_glow_line(canvas, pivot, {pivot.x, foot}, BRASS.darkened(0.25f), 3, 0.3f);
        UiKit::draw_glow_line(canvas, {pivot.x - u(34), foot}, {pivot.x + u(34), foot}, BRASS, 3, 0.5f);
        const Vec2 left = pivot - Vec2::from_angle(tilt, arm), right = pivot + Vec2::from_angle(tilt, arm);
        UiKit::draw_glow_line(canvas, left, right, BRASS, 3, 0.7f);
        UiKit::draw_glow_circle(canvas, pivot, u(5), BRASS.lightened(0.3f), 0.8f);

        for (Vec2 end : {left, right}) {
            const Vec2 pan = {end.x, end.y + hang};
            const float half = u(36);
            canvas.line(end, {pan.x - half, pan.y}, BRASS.with_alpha(0.55f), 1.1f);
            canvas.line(end, {pan.x + half, pan.y}, BRASS.with_alpha(0.55f), 1.1f);
            std::vector<Vec2> bowl;
            for (int i = 0; i <= 14; ++i) {
                const float angle = float(PI) * float(i) / 14;
                bowl.push_back({pan.x + half * std::cos(angle), pan.y + u(11) * std::sin(angle)});
            }
            canvas.polygon(bowl, BRASS.darkened(0.55f));
            UiKit::draw_glow_outline(canvas, bowl, BRASS, 1.5f, 0.5f, 3);
        }
        const float side = u(50);
        Avatars::draw(canvas, avatar_, {left.x - side / 2, left.y + hang - side, side, side}, Avatars::Watch::Unknown, 0.4f);
        draw_weight(canvas, league_, {right.x, right.y + hang - 1}, u(48));
    }

private:
    Text avatar_, league_;
    float share_, shown_;
};

// One captain on a step of the podium.
class PodiumCard : public Fluent<PodiumCard> {
public:
    explicit PodiumCard(const Entry& entry) : entry_(entry), place_(int(entry.rank)) { accessible(name_of(entry)); }

protected:
    float content_width() override { return u(90); }
    float content_height(float) override { return std::round(u(place_ == 1 ? 208 : place_ == 2 ? 182 : 168)); }

    void draw(Canvas& canvas) override {
        const Colour metal = METALS[place_ - 1];
        const float middle = width() / 2, side = std::min(u(place_ == 1 ? 100 : 82), width() - u(10)), step = u(14) + side - u(12);
        const Rect block = {u(2), step, width() - u(4), height() - step};
        const Vec2 corners[] = {{block.x, block.y}, {block.right(), block.y}, {block.right(), block.bottom()},
                                {block.x, block.bottom()}};
        const Colour shades[] = {metal.mix(GRAPHITE, 0.62f).with_alpha(0.85f), metal.mix(GRAPHITE, 0.62f).with_alpha(0.85f),
                                 metal.mix(GRAPHITE, 0.9f).with_alpha(0.7f),
                                 metal.mix(GRAPHITE, 0.9f).with_alpha(0.7f)};
        canvas.polygon(corners, shades);
        UiKit::draw_glow_line(canvas, {block.x, block.y}, {block.right(), block.y}, metal, 1.8f, 0.8f);
        canvas.disc({middle, u(14) + side / 2}, 0.8f * side, metal.with_alpha(place_ == 1 ? 0.32f : 0.18f), metal.with_alpha(0));
        Avatars::draw(canvas, face_of(entry_), {middle - side / 2, u(6), side, side}, Avatars::Watch::Unknown,
                      place_ == 1 ? 0.8f : 0.2f);

        const Vec2 medal = {middle, u(6) + side};
        canvas.disc(medal, u(13), metal.lightened(0.35f), metal.darkened(0.35f));
        canvas.circle(medal, u(13), metal.darkened(0.55f), 1.5f);
        HubKit::draw_centered(canvas, UiKit::FONT_DISPLAY, medal, fmt("%d", place_), fs(14), metal.darkened(0.75f));
        const float room = width() - u(10), size = HubKit::fit_size(UiKit::FONT_DISPLAY, name_of(entry_), fs(16), room, fs(11));
        HubKit::draw_centered(canvas, UiKit::FONT_DISPLAY, {middle, medal.y + u(28)},
                              HubKit::ellipsize(UiKit::FONT_DISPLAY, name_of(entry_), size, room), size, WHITE);
        const Text score = StatsLogic::fmt_full(double(entry_.score));
        const Vec2 line = {middle, medal.y + u(48)};
        HubKit::draw_centered(canvas, UiKit::FONT_MONO, line, score, fs(14), metal.lightened(0.3f));
        draw_marker(canvas, {middle + UiKit::FONT_MONO.width(score, fs(14)) / 2 + u(12), line.y}, entry_.delta_24h);
    }

private:
    Entry entry_;
    int place_;
};

class RatingRow : public Fluent<RatingRow> {
public:
    explicit RatingRow(const Entry& entry) : entry_(entry) { accessible(name_of(entry)); }

protected:
    float content_height(float) override { return std::round(u(46)); }

    void draw(Canvas& canvas) override {
        const bool me = entry_.is_player;
        const float cy = height() / 2, side = u(36), face = u(52);
        HubKit::glass(canvas, area().grown(-0.5f), me ? 0.6f : 0, 0, u(9));
        if (me) HubKit::light_bar_v(canvas, area(), u(8), 1);
        const Text rank = fmt("#%d", entry_.rank), score = StatsLogic::fmt_full(double(entry_.score)),
            avatar = face_of(entry_);
        HubKit::draw_text(canvas, UiKit::FONT_MONO, face - u(10) - UiKit::FONT_MONO.width(rank, fs(13)), cy, rank, fs(13),
                          me ? WHITE : MUTED);
        Avatars::draw(canvas, avatar, {face, cy - side / 2, side, side}, Avatars::Watch::Unknown, me ? 0.6f : 0);
        const float right = width() - u(30), end = right - UiKit::FONT_MONO.width(score, fs(15));
        HubKit::draw_text(canvas, UiKit::FONT_MONO, end, cy, score, fs(15), me ? CYAN : WHITE);
        draw_marker(canvas, {width() - u(16), cy}, entry_.delta_24h);
        const float x = face + side + u(12);
        HubKit::draw_text(canvas, UiKit::FONT_DISPLAY, x, cy,
                          HubKit::ellipsize(UiKit::FONT_DISPLAY, name_of(entry_), fs(15), end - x - u(8)), fs(15),
                          me ? WHITE : Avatars::name_colour(avatar).mix(WHITE, 0.3f));
    }

private:
    Entry entry_;
};

}


void RatingPanel::build() {
    scale_ = named(meta().text("scale"), scale_);
    refresh();
    every(REFRESH_SECONDS, [this] {
        if (visible_in_tree()) refresh();
    });
    every(1, [this] {
        if (countdown_ && visible_in_tree()) countdown_->text(time_to_weighing());
    });
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text& section) {
        for (const char* ours : {"rating", "mega", "profile", "all"})
            if (section == ours) later_once("refresh", [this] { refresh(); });
    });
}

// Rivals grow by the minute. What can be pressed stays where it is meanwhile.
void RatingPanel::refresh() {
    const Economy::Look look;
    const std::vector<Entry> board = RatingLogic::board(scale_);
    const auto me = std::find_if(board.begin(), board.end(), [](const Entry& entry) { return entry.is_player; });
    const bool anew = frame_.anew(wide(), RatingLogic::check_claim(), RatingLogic::pending_reward().resources, me != board.end());
    if (anew) add_frame(me != board.end());

    List state = List::of(word_of(scale_), AvatarLogic::current());
    for (const Entry& entry : board) state.append(List::of(entry.id, entry.name, entry.score, entry.delta_24h));
    if ((!shown_.anew(state) && !anew) || me == board.end()) return;
    fill_player(*me);
    fill_lists(board, size_t(me - board.begin()));
}

void RatingPanel::add_frame(bool playing) {
    free_children();
    if (!playing) {
        HubWidgets::empty(*this, "shop.trophy", tr("rating.no_game"), tr("ui.hq.hint.rating"));
        return;
    }
    auto& page = add<Center>(Vec2{MOST, 0}).expand_x().add<Column>(std::round(u(10)));
    auto& card = page.add<HubKit::GlassBox>(14.0f, 0.35f).add<Box>(!wide(), std::round(u(18)));
    scales_ = &card.add<Column>().center();
    auto& words = card.add<Column>(std::round(u(7))).expand_x().center_y();
    player_ = &words.add<Column>(std::round(u(7)));
    add_reward(words);
    add_boards(page);
    lists_ = &page.add<Column>(std::round(u(10)));
    auto& boards = HubWidgets::btn(page, tr("boards.kicker"), "trophy").name("Boards").center_x();
    boards.pressed.connect(this, [this] { this->top().adopt(BoardsPanel::in_sheet()); });
}

void RatingPanel::fill_lists(const std::vector<Entry>& board, size_t place) {
    lists_->free_children();
    add_podium(*lists_, board);
    auto& lists = lists_->add<Box>(!wide(), std::round(u(14)));
    auto& top = lists.add<Column>(std::round(u(4))).expand_x();
    HubWidgets::sec(top, tr("rating.top10"));
    add_rows(top, board, PODIUM, TOP);
    if (place < TOP) return;

    auto& around = lists.add<Column>(std::round(u(4))).expand_x();
    HubWidgets::sec(around, tr("rating.around_you"));
    add_rows(around, board, std::max(place - NEIGHBOURS, TOP), place + NEIGHBOURS + 1);
}

void RatingPanel::fill_player(const Entry& me) {
    const RatingLogic::League league = RatingLogic::league();
    const bool top = league.next_id.empty();
    scales_->free_children();
    scales_->add<LeagueScales>(AvatarLogic::current(), top ? league.id : league.next_id, league.progress, !std::exchange(swung_, true));

    Node& words = *player_;
    words.free_children();
    auto& head = words.add<Row>(std::round(u(12)));
    UiKit::glow_text(HubKit::label(head, fmt("#%d", me.rank), 36, WHITE, true), CYAN, 0.7f).colour(WHITE);
    auto& who = head.add<Column>(std::round(u(1))).expand_x().center_y();
    HubKit::label(who, me.name, 19, Avatars::name_colour(AvatarLogic::current())).font(UiKit::FONT_DISPLAY).shorten();
    const Text place = tr("rating.league." + league.id) + " · " + fmt(tr("rating.rank_of"), league.rank, league.size);
    HubKit::label(who, place, 14, HubKit::TEXT_SOFT).shorten();
    HubKit::label(head, fmt_num(double(me.score)), 22, CYAN, true).center_y();
    auto& marker = head.add<Drawing>([delta = me.delta_24h](Canvas& canvas, Vec2 size) { draw_marker(canvas, size / 2, delta); });
    marker.min_size(u(12), u(12)).center_y();
    words.add<NeonProgress>(NEON_BLUE.mix(CYAN, 0.175f * float(league.index))).value(league.progress);
    const Text next = tr("rating.league." + league.next_id);
    const Text way = top ? tr("rating.max_league") : fmt(tr("rating.next_league"), next, nearest_whole(100 * league.progress));
    HubKit::label(words, way, 13, HubKit::TEXT_SOFT).font(UiKit::FONT_REGULAR).wrap();
}

void RatingPanel::add_reward(Node& in) {
    const Text refused = RatingLogic::check_claim();
    auto& reward = in.add<Flow>(std::round(u(6)));
    HubKit::label(reward, tr("rating.reward_head"), 13, MUTED).center_y();
    HubKit::reward_chips(reward, RatingLogic::pending_reward(), refused.empty());
    if (refused.empty()) {
        HubKit::claim_button(reward, tr("rating.claim"), [] { RatingLogic::claim(); }, "gift").name("Claim");
        return;
    }
    auto& status = HubKit::label(reward, refused == "claimed" ? tr("rating.claimed") : time_to_weighing(), 13, MUTED).center_y();
    countdown_ = refused == "claimed" ? nullptr : dynamic_cast<Label*>(&status);
}

Text RatingPanel::time_to_weighing() { return fmt(tr("rating.claim_in"), Clock::format_duration(RatingLogic::claim_seconds_left())); }

void RatingPanel::add_boards(Node& in) {
    std::vector<HubKit::Seg::Item> items;
    for (const RatingLogic::Scale scale : RatingLogic::SCALES)
        items.push_back({word_of(scale), tr("rating.board." + word_of(scale)), {}, {}});
    auto& choice = in.add<HubKit::Seg>();
    choice.items(std::move(items)).current(word_of(scale_));
    choice.picked.connect(this, [this](const Text& scale) {
        scale_ = named(scale, RatingLogic::Scale::Total);
        meta().set("scale", scale);
        later_once("refresh", [this] { refresh(); });
    });
}

void RatingPanel::add_podium(Node& in, const std::vector<Entry>& board) {
    auto& row = in.add<Center>(Vec2{std::round(u(620)), 0}).add<Row>(std::round(u(8)));
    for (size_t place : {1u, 0u, 2u}) row.add<PodiumCard>(board[place]).expand_x().align_y(Align::End);
}

void RatingPanel::add_rows(Node& in, const std::vector<Entry>& board, size_t from, size_t to) {
    for (size_t i = from; i < std::min(to, board.size()); ++i) in.add<RatingRow>(board[i]);
}
