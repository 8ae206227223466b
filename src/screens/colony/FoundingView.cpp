/*
 * Builds a centred card that lists the worlds of the current system and lets the player settle
 * one. Refreshing condenses what the list depends on into one text and rebuilds the rows only when
 * that text changes. Filling collects the scanned worlds with a refusal code for each, where an
 * empty code means settling is allowed, and those codes decide the button states and the reasons
 * shown. Pressing a button checks the world again before founding, then reports the new colony's
 * key through the signal.
 */
#include "screens/colony/FoundingView.h"

#include "base/translate.h"
#include "kit/NeonPanel.h"
#include "kit/NeonToast.h"
#include "kit/Navigator.h"
#include "kit/SysChip.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "screens/colony/BuildPieces.h"
#include "screens/colony/ColonyTexts.h"

using namespace build_pieces;
using UiKit::Role;

namespace {

constexpr float WIDEST = 820;

int64_t here() { return Sim::state().record("galaxy").whole("current_system"); }

}


void FoundingView::build() {
    auto& card = add<NeonPanel>(palette::NEON_BLUE).padding(26);
    card_ = &card;
    // Must be set before refresh(), which does nothing while there is no list.
    list_ = &card.add<Column>(12);
    refresh();
}

float FoundingView::content_height(float width) { return card_ ? card_->least_height(std::min(WIDEST, width)) : 0; }

void FoundingView::arrange(Vec2 size) {
    const float wide = std::min(WIDEST, size.x), high = card_->least_height(wide);
    // Centred both ways: a 1000 wide view gives an 820 card at x = 90. A card taller than the view
    // starts at 0, so its top is not pushed out of sight.
    place(*card_, {std::round((size.x - wide) / 2), std::max(0.0f, std::round((size.y - high) / 2)), wide, high});
}

void FoundingView::refresh() {
    if (!list_) return;

    // Before a game has started the record stays empty, so there are no bodies and here() is not
    // asked in the loop.
    const Record system = Sim::started() ? SystemGen::ensure(here()) : Record();
    Text now = translations::locale();
    int64_t index = 0;
    for (Record body : system.list("bodies")) {
        const bool seen = system.flag("scanned") || body.flag("scanned");
        // Two unscanned worlds give the locale followed by "|?|?"; scanning one swaps its "?" for
        // its id and refusal code, which forces a rebuild. Anything new the rows show that can
        // change on its own must be added here.
        now = now + "|" + (seen ? body.text("id") + ColonyLogic::check_surface_found(here(), index) : Text("?"));
        ++index;
    }
    // Done ahead of the early return, so the price chips are updated even when the rows stay.
    if (cost_) cost_->show_cost(ColonyLogic::FOUND_COST);
    if (now == std::exchange(shown_, now)) return;
    list_->free_children();
    fill(system);
}

void FoundingView::fill(const Record& system) {
    line(*list_, tr("colonyv5.no_base"), Role::H1, palette::CYAN);
    line(*list_, tr("colonyv5.no_base_sub"), Role::Body, palette::WHITE.with_alpha(0.85f));
    heading(*list_, tr("colonyv5.landing"));
    cost_ = &list_->add<CostChips>();
    cost_->show_cost(ColonyLogic::FOUND_COST);

    const List bodies = system.list("bodies");
    std::vector<int64_t> known;
    List refusals;
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i)
        if (system.flag("scanned") || bodies.at(i).record().flag("scanned")) {
            // known and refusals grow together: the same position in both means the same world,
            // while the value in known is its index in the system.
            known.push_back(i);
            refusals.append(ColonyLogic::check_surface_found(here(), i));
        }
    const int64_t unseen = int64_t(bodies.size()) - int64_t(known.size());
    // With five worlds and two known, the panel tells of three unseen and the two follow below.
    // With none known only the panel appears, and the return keeps refusals.at(0) from reading an
    // empty list.
    if (unseen > 0 || known.empty()) fill_scan(*list_, unseen, !known.empty());
    if (known.empty()) return;

    // The same reason everywhere is told once.
    const Text first = refusals.at(0);
    // A single world keeps its reason in its own row. An empty first code means that world can be
    // settled, so there is no shared refusal.
    bool common = known.size() > 1 && !first.empty();
    for (Text refusal : refusals) common = common && refusal == first;
    if (common) line(*list_, ColonyTexts::refusal(first), Role::Body, palette::MUTED);
    heading(*list_, tr("colonyui.bodies") + " — " + system.text("name"));

    // The first world without a refusal gets the primary button. This is a position in refusals,
    // not a body index: known {1, 3} with only the second allowed gives 1, which is body 3.
    const int64_t main = refusals.find("");
    for (size_t i = 0; i < known.size(); ++i)
        add_world(*list_, bodies.at(known[i]), known[i], refusals.at(int64_t(i)), !common, int64_t(i) == main);
}

void FoundingView::fill_scan(Node& column, int64_t unseen, bool any) {
    auto& panel = column.add<NeonPanel>(palette::CYAN).glow(0.4f).white_tick(false);
    auto& row = panel.add<Row>(12);
    row.upright_below(480);
    row.add<NeonEmojiIcon>("scan", 40.0f).center_y();
    auto& about = row.add<Column>(4).expand_x();
    line(about, any ? ::fill(tr("colonyv5.unknown_n"), {{"n", unseen}}) : tr("colonyv5.scan_first"), Role::Title);
    line(about, tr("colonyv5.scan_hint"), Role::Body, palette::MUTED);
    auto& go = button(row, tr("colonyv5.go_system"), "orbit", any ? NeonButton::Ghost : NeonButton::Primary, palette::NEON_BLUE);
    go.center_y();
    go.pressed.connect(this, [] { if (Navigator* navigator = Navigator::current()) navigator->show_screen("system"); });
    // Only when no world is listed; otherwise add_world() may claim the call to action for its own
    // button.
    if (!any) UiKit::set_cta(&go);
}

void FoundingView::add_world(Node& column, const Record& body, int64_t index, const Text& refusal, bool says_why, bool main) {
    const Text id = body.text("id"), role = ColonyLogic::role(id);
    auto& panel = column.add<NeonPanel>(palette::NEON_BLUE.with_alpha(0.6f)).cut(8).glow(0.3f).white_tick(false).padding(16);
    auto& row = panel.add<Row>(12);
    row.upright_below(480);
    row.add<NeonEmojiIcon>(ColonyTexts::role_emoji(role), 36.0f).center_y().tooltip(tr("colony.role." + role));
    auto& about = row.add<Column>(4).expand_x();
    line(about, body.text("name", id), Role::Title);
    auto& chips = about.add<Flow>(6);
    const Text kind = fmt("%s: %d/5", tr("colonyui.hab"), Data::get_entry(id).whole("habitability"));
    chips.add<SysChip>(Data::display_name(id), palette::MUTED).tooltip(kind);
    const List groups = ColonyLogic::body_groups(id);
    for (Text group : groups) chips.add<SysChip>(tr("res." + group), palette::CYAN, NeonEmoji::has(group) ? group : Text());
    if (groups.empty()) chips.add<SysChip>(tr("colonyui.no_resources"), palette::MUTED);
    if (says_why && !refusal.empty()) line(about, ColonyTexts::refusal(refusal), Role::Caption, palette::MUTED);

    auto& settle = button(row, tr("colonyv5.found_short"), "base", main ? NeonButton::Primary : NeonButton::Ghost, palette::NEON_BLUE);
    settle.name(fmt("found %d", index)).center_y();
    // The tooltip carries the reason even when says_why is false and the row leaves it out.
    settle.enabled(refusal.empty()).tooltip(refusal.empty() ? Text() : ColonyTexts::refusal(refusal));
    // index is captured by value, since the press comes long after this call has returned.
    settle.pressed.connect(this, [this, index] { found(index); });
    if (main) UiKit::set_cta(&settle);
}

void FoundingView::found(int64_t body) {
    // Checked again because the state may have moved on since the row was built. An empty key
    // after a passed check also counts as failure and is told as "resources".
    const Text code = ColonyLogic::check_surface_found(here(), body);
    const Text key = code.empty() ? ColonyLogic::found(here(), body) : Text();
    if (key.empty()) {
        NeonToast::toast(*this, ColonyTexts::refusal(code.empty() ? Text("resources") : code), palette::RED);
        return;
    }
    NeonToast::toast(*this, ::fill(tr("colonyui.founded"), {{"name", ColonyLogic::get_colony(key).text("name")}}), palette::LIME);
    founded(key);
}
