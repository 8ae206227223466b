#include "screens/fleet/BattleReport.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonEmoji.h"
#include "kit/widgets/NeonIcon.h"
#include "platform/widgets/Picture.h"
#include "platform/widgets/Range.h"
#include "rules/battle/BattleLogic.h"
#include "rules/economy/ResSources.h"
#include "rules/economy/StorageLogic.h"
#include "rules/vessa/FleetSkins.h"
#include "screens/fleet/BattleTexts.h"

#include <set>

using namespace palette;
using UiKit::Role;

namespace {

constexpr float VERDICT = 38, ICON = 44, GAINS = 200, NARROW = 520, ROUND_WIDTH = 70, BAR_WIDTH = 40, BAR_HEIGHT = 8;
constexpr Vec2 SHIP = {46, 26};
constexpr double FIRST_DROP = 0.08, NEXT_DROP = 0.06;

int64_t sum(const Record& counts) {
    int64_t all = 0;
    for (auto [id, count] : counts) all += count.whole();
    return all;
}

int64_t sum(const List& counts) {
    int64_t all = 0;
    for (const Value& count : counts) all += count.whole();
    return all;
}

Label& add_line(Node& column, const Text& text, Role role, const Colour& colour) {
    return UiKit::style_label(column.add<Label>(text).wrap(), role, colour);
}

// Says nothing when there is nothing to put in.
void add_filled(Node& column, const char* key, const char* name, const Text& value, const Colour& colour) {
    if (!value.empty()) add_line(column, fill(tr(key), {{name, value}}), Role::Body, colour);
}

void add_fate(Node& row, const char* key, int64_t count, const Colour& colour) {
    row.add<Chip>(Chip::Content{.value = fill(tr(key), {{"n", count}}), .edge = colour, .value_colour = colour,
                                          .size = UiKit::readable(12), .mono = false});
}

// Begins full and drops to what was left.
void add_bar(Node& row, double left, const Colour& colour, double delay) {
    auto& bar = row.add<ProgressBar>().min_size(BAR_WIDTH, UiKit::readable(BAR_HEIGHT)).expand_x().center_y();
    bar.look(StyleBox{.fill = GRAPHITE_3, .border = LINE}.all_borders(1), StyleBox{.fill = colour});
    const float share = float(clamp(left, 0.0, 1.0));
    bar.value(UiKit::reduce_motion() ? share : 1);
    if (UiKit::reduce_motion()) return;
    bar.after(delay, [&bar, share] { UiKit::roll(bar, [&bar](float now) { bar.value(now); }, 1, share); });
}

}

BattleReport::BattleReport(const Battle::Report& battle)
    : Fluent(8), battle_(battle.copy()), own_(battle.player()), foe_(Battle::foe_of(own_)),
      outcome_(battle.winner() == Battle::NOBODY ? Draw : battle.winner() == own_ ? Won : Lost) {}

void BattleReport::build() { fill(); }

void BattleReport::translated() {
    free_children();
    fill();
}

void BattleReport::fill() {
    if (battle_.empty()) {
        add_line(*this, tr("p2.battle.empty"), Role::Body, MUTED);
        return;
    }
    add_head();
    add_counts();
    add_marks();
    add_lesson();
    add_sides();
    add_gains();
    add_goods();
    add_rounds();
}

void BattleReport::add_head() {
    constexpr const char* VERDICTS[] = {"p2.battle.win", "p2.battle.draw", "p2.battle.lose"};
    auto& head = add<Row>(8);
    if (outcome_ == Lost) UiKit::style_label(head.add<Label>("▼").center_y(), Role::Title, RED);
    const Colour colour = outcome_ == Won ? CYAN : WHITE;
    head.add<Label>(capitals(tr(VERDICTS[outcome_]))).wrap().expand_x()
        .style({UiKit::FONT_DISPLAY, UiKit::readable(VERDICT), colour, {0, 0, 0, 0}, 0, colour.with_alpha(0.35f), 14});

    const Text rounds = ::fill(tr("p2.battle.rounds"), {{"n", int64_t(battle_.rounds().size())}});
    add_line(*this, tr("p2.battle.kind." + word_of(battle_.kind())) + " · " + rounds, Role::Caption, MUTED);
    if (const Text source = BattleLogic::source_text(battle_); !source.empty()) add_line(*this, source, Role::Body, WHITE);
}

void BattleReport::add_gains() {
    auto add = [this](const char* key, const char* name, const Record& goods) {
        const Text told = BattleTexts::goods(goods);
        if (told.empty()) return;
        auto& row = this->add<Row>(8);
        auto& icons = row.add<Row>(8).center_y();
        for (auto [id, amount] : goods)
            if (const Text icon = StorageLogic::icon(id); NeonEmoji::has(icon)) icons.add<NeonIcon>(icon, UiKit::touchable(ICON));
        row.upright_below(icons.least_width() + UiKit::touchable(GAINS));
        add_line(row, ::fill(tr(key), {{name, told}}), Role::H2, CYAN).expand_x().center_y();
    };
    if (outcome_ == Won) add("p2.battle.loot", "res", battle_.loot());
    Record gained = battle_.rewards().copy();
    for (auto [id, amount] : battle_.trophy()) gained.add(id, amount.real());
    add("battle5.rewards", "v", gained);
}

void BattleReport::add_counts() {
    auto& chips = add<Flow>(8);
    auto add_count = [&](const char* icon, int64_t count, const char* caption, const Colour& colour) {
        const Colour shown = count > 0 ? colour : MUTED;
        chips.add<Chip>(Chip::Content{.value = fmt("%d", count), .caption = tr(caption), .icon = icon, .edge = shown,
                                                .value_colour = shown, .size = UiKit::readable(13)});
    };
    int64_t promoted = 0;
    for (auto [id, ranks] : battle_.promotions(own_)) promoted += sum(ranks.list());

    add_count("warning", sum(battle_.destroyed(own_)), "battle5.sum.dead", RED);
    add_count("build", sum(battle_.damaged(own_)), "battle5.sum.dock", ORANGE);
    add_count("flag", sum(battle_.losses(foe_)), "battle5.sum.kills", WHITE);
    if (promoted > 0) add_count("medal", promoted, "battle5.sum.promo", CYAN);
}

// What decided it, besides the guns.
void BattleReport::add_marks() {
    List marks;
    const Battle::Side retreat = battle_.retreat();
    if (battle_.spotted(own_)) marks.append("◎ " + tr("battle5.spot"));
    if (outcome_ == Draw && battle_.held()) marks.append("◆ " + tr("battle5.held"));
    if (battle_.first_strike() == own_) marks.append("◆ " + tr("p2.battle.first_strike"));
    if (retreat == own_) marks.append("◀ " + tr("p2.battle.retreat_you"));
    else if (retreat == foe_ && outcome_ == Draw) marks.append("◀ " + tr("p2.battle.retreat_att"));
    if (marks.empty()) return;
    auto& row = add<Flow>(14, 2);                      // none is torn from its sign where lines are short
    for (const Value& mark : marks) UiKit::style_label(row.add<Label>(mark.text()), Role::Body, CYAN);
}

void BattleReport::add_sides() {
    auto& sides = add<Row>(16);
    if (UiKit::is_phone()) sides.upright(true);
    else sides.upright_below(NARROW);
    for (const auto& [side, title, colour] : {std::tuple{own_, "p2.battle.you", WHITE}, std::tuple{foe_, "p2.battle.foe", MUTED}}) {
        auto& column = sides.add<Column>(6).expand_x();
        add_line(column, tr(title), Role::Title, colour.lightened(0.3f));
        add_side(column, side);
    }
}

void BattleReport::add_side(Node& column, Battle::Side side) const {
    std::set<std::string> keys;
    for (const Record& part : {battle_.survivors(side), battle_.losses(side)})
        for (auto [key, count] : part) keys.emplace(key.view());
    for (const std::string& key : keys) add_ships(column, side, key);

    const Record shield = battle_.shield(side);
    if (shield.real("max") <= 0) {
        add_line(column, tr("p2.battle.noshield"), Role::Caption, MUTED);
        return;
    }
    Record amounts;
    for (const char* part : {"absorbed", "left", "max"}) amounts.set(part, fmt_num(shield.real(part)));
    add_line(column, "◈ " + ::fill(tr("p2.battle.shield"), amounts), Role::Caption, CYAN);
}

// Raiders and pirates fly what their people build.
Texture BattleReport::picture_of(const Text& key) const {
    const bool foreign = text::starts(key, "raid_") || text::starts(key, "pirate_");
    int64_t tier = 0;
    text::read_whole(text::split(key, "_").back(), tier);
    const Text clan = battle_.faction().empty() ? "pirate" : battle_.faction();                // those on the way bear no name
    return Texture::load(foreign ? FleetSkins::enemy_texture(clan, tier) : FleetSkins::texture_for(key));
}

void BattleReport::add_ships(Node& column, Battle::Side side, const Text& key) const {
    const int64_t survived = battle_.survivors(side).whole(key), lost = battle_.losses(side).whole(key);
    const int64_t hurt = battle_.damaged(side).whole(key);
    const int64_t dead = battle_.destroyed(side).missing() ? lost : battle_.destroyed(side).whole(key);    // old battles tell only losses

    auto& fates = column.add<Flow>(6);
    if (const Texture picture = picture_of(key)) fates.add<TextureRect>(picture).min_size(SHIP.x, SHIP.y).center_y();
    const Text ships = ::fill(tr("p2.battle.row"), {{"name", BattleTexts::ship_name(key)}, {"n", survived + lost}});
    UiKit::style_label(fates.add<Label>(ships).center_y(), Role::Body);
    if (lost > 0 && survived > 0) add_fate(fates, "p2.battle.survived", survived, WHITE);      // else all or none did
    if (hurt > 0) add_fate(fates, "p2.battle.hurt", hurt, ORANGE);
    if (dead > 0) add_fate(fates, "p2.battle.dead", dead, RED);

    const List ranks = battle_.ranks(side).list(key);
    if (ranks.size() != 4 || sum(ranks) == ranks.at(0).whole()) return;
    const Text line = ::fill(tr("p2.rank.line"), {{"r1", ranks.at(1).whole()}, {"r2", ranks.at(2).whole()}, {"r3", ranks.at(3).whole()}});
    List worn;
    for (const Text& rank : text::split(line, "  "))
        if (!text::ends(rank, "×0")) worn.append(rank);
    const Text told = "▲ " + ::fill(tr("p2.battle.ranks"), {{"text", text::join(worn, "  ")}});
    UiKit::style_label(fates.add<Label>(told).center_y(), Role::Caption, CYAN);
}

void BattleReport::add_goods() {
    List wreckage;
    for (const char* kind : {"res", "mat"})
        if (const Text goods = BattleTexts::goods(battle_.debris().record(kind), 0); !goods.empty()) wreckage.append(goods);
    add_filled(*this, "p2.battle.debris", "res", listed(wreckage), MUTED);
    add_filled(*this, "battle5.stolen", "v", BattleTexts::goods(battle_.stolen()), MUTED);
}

// Whoever has not won wants to know what would have helped.
void BattleReport::add_lesson() {
    if (outcome_ == Won || battle_.held()) return;
    if (outcome_ == Draw && battle_.source() == "raid")
        add_line(*this, "◆ " + ::fill(tr("battle5.not_held"), {{"name", ResSources::building_name("fortress")}}), Role::Body, ORANGE);

    const BattleLogic::Lesson next = BattleLogic::lesson(battle_, foe_);
    if (next.foe == Battle::OTHER || next.answer == Battle::OTHER) return;
    const Record lines = {{"foe", tr("battle5.line." + word_of(next.foe))}, {"line", tr("battle5.line." + word_of(next.answer))}};
    add_line(*this, "◆ " + ::fill(tr("battle5.advice"), lines), Role::Body, CYAN);
}

void BattleReport::add_rounds() {
    add_line(*this, tr("p2.battle.rounds_hdr"), Role::Caption, MUTED);
    const Battle::Round first = battle_.rounds().at(0);
    auto left = [](const Battle::Round& round, Battle::Side side) { return round.hull(side) + round.shield(side); };
    const double own = std::max(left(first, own_) + first.dealt(foe_), 1.0), foe = std::max(left(first, foe_) + first.dealt(own_), 1.0);
    int64_t number = 0;
    for (const Battle::Round round : battle_.rounds()) {
        const double delay = FIRST_DROP + NEXT_DROP * double(number);
        auto& row = add<Row>(8);
        auto& name = row.add<Label>(::fill(tr("p2.battle.round"), {{"n", ++number}})).min_width(UiKit::readable(ROUND_WIDTH));
        UiKit::style_label(name, Role::Caption, MUTED);
        add_bar(row, left(round, own_) / own, NEON_BLUE, delay);
        add_bar(row, left(round, foe_) / foe, MUTED, delay);
    }
}
