#include "screens/rating/BoardsPanel.h"

#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "kit/Visible.h"
#include "kit/widgets/Sheet.h"
#include "platform/tree/Stage.h"
#include "rules/core/Sim.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/rating/BoardsLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/stats/StatsLogic.h"
#include "screens/chat/PersonRow.h"
#include "screens/profile/AvatarView.h"
#include "screens/profile/LobbyDoors.h"

using namespace palette;
using BoardsLogic::Scope;
using HubKit::fs;
using HubKit::u;

namespace {

LobbyDoors::Offer door("rating", "trophy", BoardsPanel::in_sheet, [] {
    return fmt("#%d", BoardsLogic::player_rank(BoardsLogic::boards().front().id));
});

constexpr int64_t TOP = 50;
constexpr int ENTERING = 9;
constexpr float ROW = 54, LEAST_LIST = 210, BELOW = 16, SCOPE = 230;
constexpr double REFRESH_SECONDS = 60;

// As the player left it, until the program ends.
Text last_board = "power_total";
Scope last_scope = Scope::World;

struct Medal { Colour light, middle, dark; };
constexpr Medal MEDALS[] = {{Colour::hex(0xfff0b0), Colour::hex(0xe6b645), Colour::hex(0x86601c)},
                            {Colour::hex(0xf6f8fc), Colour::hex(0xaab5c8), Colour::hex(0x526078)},
                            {Colour::hex(0xf7c6a0), Colour::hex(0xc97b3c), Colour::hex(0x683716)}};

class BoardRow : public Fluent<BoardRow> {
public:
    BoardRow(const BoardsLogic::Row& row, bool pinned) : row_(row), pinned_(pinned) { pointer(Pointer::Ignore).accessible(row.nick); }

    void enter(int place) {
        if (UiKit::reduce_motion()) return;
        motion({u(14), 0}).opacity(0);
        animate().opacity(1, 0.2).delay(0.035 * place);
        animate().motion({0, 0}, 0.28).delay(0.035 * place).ease(Ease::CubicOut);
    }

protected:
    float content_height(float) override { return std::round(u(ROW)); }

    void draw(Canvas& canvas) override {
        const int64_t rank = row_.rank;
        const bool me = row_.is_player;
        const Medal* medal = !pinned_ && rank <= 3 ? &MEDALS[rank - 1] : nullptr;
        const Rect rect = area().grown(-1);
        const std::vector<Vec2> outline = UiKit::bevel(rect, u(8));
        if (medal) draw_precious(canvas, outline, *medal);
        else {
            canvas.polygon(outline, me ? CYAN.with_alpha(0.1f) : HubKit::GLASS);
            UiKit::draw_glow_outline(canvas, outline, me ? CYAN : HubKit::EDGE, 1, me ? 0.6f : 0, 2);
        }

        const float cy = height() / 2, cell = u(pinned_ ? 52 : 42), side = u(38);
        if (medal) draw_medal(canvas, {u(8) + cell / 2, cy}, std::min(0.36f * height(), u(15)), *medal, fmt("%d", rank));
        else {
            const Text place = pinned_ ? "#" + StatsLogic::fmt_full(double(rank)) : fmt("%d", rank);
            const float size = HubKit::fit_size(UiKit::FONT_MONO, place, fs(14), cell, 9);
            HubKit::draw_centered(canvas, UiKit::FONT_MONO, {u(8) + cell / 2, cy}, place, size, me ? CYAN : MUTED);
        }
        const Rect face = {u(14) + cell, cy - side / 2, side, side};
        Avatars::draw(canvas, BoardsLogic::face_of(row_), face, Avatars::Watch::Unknown, me ? 0.5f : 0);

        const Text score = StatsLogic::fmt_full(double(row_.score));
        const float end = width() - u(14) - UiKit::FONT_MONO.width(score, fs(16)), x = u(26) + cell + side;
        HubKit::draw_text(canvas, UiKit::FONT_MONO, end, cy, score, fs(16), medal ? medal->light : WHITE);
        const bool bot = row_.is_bot;
        const float mark = bot ? BotBadge::diameter_for(fs(14)) : 0;
        const Text name = row_.nick.empty() ? Text("—") : row_.nick;
        const Text nick = HubKit::ellipsize(UiKit::FONT_DISPLAY, name, fs(16), end - x - mark - u(16));
        const float after = x + HubKit::draw_text(canvas, UiKit::FONT_DISPLAY, x, cy - u(8), nick, fs(16),
                                                  me ? CYAN.mix(WHITE, 0.45f) : WHITE);
        if (bot) BotBadge::draw_at(canvas, {after + u(6) + mark / 2, cy - u(8)}, mark, BotBadge::ALPHA,
                                   SocialLogic::in_clan(SocialLogic::bot(row_.public_id)));
        const Text world = capitals(ProfileLogic::server_name(row_.server)),
            title = BoardsLogic::title_text(row_.title);
        const Text both = title.empty() ? world : fmt("%s · %s", world, title);
        const bool fits = title.empty() || UiKit::FONT_REGULAR.width(both, fs(12)) <= end - x - u(8);
        const Text below = fits ? both : title;
        HubKit::draw_text(canvas, UiKit::FONT_REGULAR, x, cy + u(11),
                          HubKit::ellipsize(UiKit::FONT_REGULAR, below, fs(12), end - x - u(8)), fs(12), MUTED);
    }

private:
    static void draw_precious(Canvas& canvas, const std::vector<Vec2>& outline, const Medal& medal) {
        const Colour metal = medal.middle.mix(medal.dark, 0.5f);
        float right = 1;
        for (Vec2 point : outline) right = std::max(right, point.x);
        std::vector<Colour> shades;
        for (Vec2 point : outline) shades.push_back(metal.with_alpha(0.34f - 0.29f * point.x / right));
        canvas.polygon(outline, HubKit::GLASS);
        canvas.polygon(outline, shades);
        UiKit::draw_glow_outline(canvas, outline, medal.middle.with_alpha(0.7f), 1, 0.5f, 2);
        canvas.line({outline[1].x + 4, outline[1].y}, {right - 12, outline[1].y}, medal.light.with_alpha(0.55f), 1);
    }

    static void draw_medal(Canvas& canvas, Vec2 center, float radius, const Medal& medal, const Text& rank) {
        std::vector<Vec2> rim;
        std::vector<Colour> shades;
        for (int i = 0; i < 32; ++i) {
            const Vec2 way = Vec2::from_angle(float(TAU) * float(i) / 32);
            rim.push_back(center + radius * way);
            shades.push_back(way.y < 0 ? medal.middle.mix(medal.light, -way.y) : medal.middle.mix(medal.dark, way.y));
        }
        canvas.polygon(rim, shades);
        canvas.circle(center, radius, medal.dark, 1.6f);
        canvas.arc(center, radius - 3, -2.6f, -1, medal.light.with_alpha(0.8f), 1.4f);
        HubKit::draw_centered(canvas, UiKit::FONT_DISPLAY, center, rank, fs(14), medal.dark.darkened(0.35f));
    }

    BoardsLogic::Row row_;
    bool pinned_;
};

}


BoardsPanel::BoardsPanel() : Fluent(std::round(u(10))) { name("BoardsPanel"); }

Owned<Node> BoardsPanel::in_sheet() { return Owned<Node>(new PanelSheet("lobby.w.rating", "trophy", [] { return make<BoardsPanel>(); })); }

void BoardsPanel::build() {
    fill();
    if (auto* page = above<Scroll>()) page->range_changed.connect(this, [this] { later_once("fit", [this] { fit_list(); }); });
    every(REFRESH_SECONDS, [this] {
        if (visible_in_tree() && list_->value().y < 1) fill_list();        // who reads further down is left in peace
    });
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text& section) {
        if (section == "profile" || section == "all") later_once("fill", [this] { fill(); });
    });
}

void BoardsPanel::fill() {
    free_children();
    if (BoardsLogic::board(last_board).id.empty()) last_board = BoardsLogic::boards().front().id;
    add_groups();
    add_head();
    list_ = &add<Scroll>().expand_y().min_height(std::round(u(LEAST_LIST)));
    own_ = &add<Column>();
    HubKit::note(*this, tr("boards.note"), MUTED);
    fill_list();
}

void BoardsPanel::add_scope(Node& row) {
    auto& choice = row.add<HubKit::Seg>().min_width(u(SCOPE)).expand_x(0).center_y();
    std::vector<HubKit::Seg::Item> items;
    for (const Scope scope : {Scope::World, Scope::AllWorlds})
        items.push_back({word_of(scope), tr("boards.scope." + word_of(scope)), {}, {}});
    choice.items(std::move(items)).current(word_of(last_scope));
    choice.picked.connect(this, [this](const Text& scope) {
        last_scope = named(scope, Scope::World);
        later_once("fill", [this] { fill(); });
    });
}

void BoardsPanel::add_groups() {
    const Text current = BoardsLogic::board(last_board).group;
    auto& scroll = add<Scroll>(Scrolling::WithoutBar, Scrolling::Off);
    auto& groups = scroll.add<Row>(std::round(u(6)));
    for (const auto& [id, icon] : BoardsLogic::groups()) {
        auto& tab = HubWidgets::btn(groups, tr("boards.group." + id), icon).active(id == current).expand_x();
        if (id != current) tab.pressed.connect(this, [this, id = id] { choose(BoardsLogic::boards_of(id).at(0).text()); });
        else scroll.later([&scroll, &tab] { scroll.reveal(tab); });
    }
    auto& chips = add<Flow>(std::round(u(6)));
    for (Text id : BoardsLogic::boards_of(current))
        HubWidgets::btn(chips, tr("boards.name." + id)).active(id == last_board).name(id).pressed.connect(this, [this, id] { choose(id); });
}

void BoardsPanel::choose(const Text& board) {
    last_board = board;
    later_once("fill", [this] { fill(); });
}

// What is measured, among how many, and whether captains of other worlds count.
void BoardsPanel::add_head() {
    auto& head = add<Row>(std::round(u(12))).upright_below(u(2 * SCOPE));
    auto& row = head.add<Row>(std::round(u(10))).expand_x().center_y();
    row.add<NeonIcon>(BoardsLogic::board(last_board).icon, u(34)).ring().center_y();
    auto& words = row.add<Column>(std::round(u(2))).expand_x().center_y();
    HubKit::label(words, tr("boards.desc." + last_board), 14, WHITE).font(UiKit::FONT_REGULAR).wrap();
    const Text count = StatsLogic::fmt_full(double(BoardsLogic::participants(last_scope)));
    const bool one_world = last_scope == Scope::World;
    HubKit::label(words, one_world ? fmt(tr("boards.scope.server_line"), ProfileLogic::server_name(ProfileLogic::server_id()), count)
                                   : fmt(tr("boards.scope.cross_line"), count), 12, MUTED).font(UiKit::FONT_REGULAR).shorten();
    add_scope(head);
}

void BoardsPanel::fill_list() {
    list_->free_children();
    own_->free_children();
    auto& rows = list_->add<Column>(std::round(u(4)));
    int place = 0;
    for (const BoardsLogic::Row& row : BoardsLogic::full(last_board, last_scope)) {
        if (row.is_player) own_->add<BoardRow>(row, true);
        if (row.rank > TOP || place >= TOP) continue;
        auto& shown = rows.add<BoardRow>(row, false);
        if (place++ < ENTERING) shown.enter(place - 1);
    }
}

// As high as leaves the player's own place in sight.
void BoardsPanel::fit_list() {
    auto* page = above<Scroll>();
    if (!page || !list_) return;

    const Rect list = list_->rect_in(*page), all = rect_in(*page);
    const float above = list.y + page->value().y, below = all.bottom() - list.bottom() + u(BELOW);
    list_->min_height(std::round(std::max(page->page().y - above - below, u(LEAST_LIST))));
}
