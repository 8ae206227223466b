#include "screens/research/ControlPanel.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Visible.h"
#include "kit/widgets/NeonProgress.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "screens/research/ChipGroup.h"
#include "screens/vessa/VessaHullArt.h"

using namespace palette;

namespace {

constexpr float HULL = 60;
constexpr const char* RESOURCES[] = {"metal",  "water",   "energy",            "volatiles", "he3",   "science",
                                     "exotic", "biomodule", "ancient_knowledge", "diamond",   "carbon"};

void add_text(Node& column, const Text& text, float size, const Colour& colour, const Font& font = UiKit::FONT_REGULAR) {
    column.add<ScaledLabel>(size, colour, font).wrap().text(text);
}

}

void ControlPanel::build() {
    UiKit::on_visible(*this, Sim::state_changed, [this] { later_once("refresh", [this] { refresh(); }); });
    refresh();
}

void ControlPanel::translated() { refresh(); }

void ControlPanel::notified(Notice notice) {
    if (notice != Notice::WindowResized) return;
    shown_ = {};
    refresh();
}

void ControlPanel::refresh() {
    visible(Sim::started());
    if (!Sim::started() || !shown_.anew(Sim::events())) return;

    free_children();
    add_text(*this, tr("ui.control.title"), 18, WHITE, UiKit::FONT_DISPLAY);
    add_text(*this, tr("ui.control.hint_v4"), 13, MUTED);
    for (const VessaFleetLogic::Vessa& vessa : VessaFleetLogic::vessas()) {
        if (int64_t home = vessa.home(); home >= 0) add_ship(vessa, home);
    }
    add_bonuses();
    add_text(*this, fmt(tr("ui.control.cap"), nearest_whole(VessaFleetLogic::passive_cap() * 100)), 13, MUTED);
}

void ControlPanel::add_ship(const VessaFleetLogic::Vessa& vessa, int64_t system) {
    int64_t used = ControlLogic::used(system), limit = ControlLogic::limit(system);
    bool room = ControlLogic::remaining(system) > 0;
    float u = TextScale::now().unit();
    StyleBox box;
    box.fill = room ? NEON_BLUE.with_alpha(0.12f) : GRAPHITE.with_alpha(0.5f);
    box.border = room ? NEON_BLUE.with_alpha(0.5f) : LINE;
    box.all_borders(1).all_radii(10 * u).all_margins(12 * u);

    auto& row = add<Panel>(box).add<Row>(14 * u);
    const Texture hull = VessaHullArt::of(vessa);
    row.add<TextureRect>(hull).min_size(HULL * u, HULL * u).center_y().visible(bool(hull));
    auto& card = row.add<Column>(6 * u).expand_x().center_y();
    add_text(card, tr("vessa.type." + vessa.type), 15, WHITE, UiKit::FONT_BOLD);
    auto& line = card.add<Row>(8);
    line.add<ScaledLabel>(13, MUTED).shorten().text(GalaxyGen::ensure().at(system).name()).expand_x();
    line.add<ScaledLabel>(13, room ? CYAN : ORANGE, UiKit::FONT_MONO).text(fmt("%d / %d", used, limit));
    auto& bar = card.add<NeonProgress>(room ? NEON_BLUE : ORANGE);
    bar.range(0, double(std::max(limit, int64_t(1)))).value(double(used));
}

void ControlPanel::add_bonuses() {
    std::vector<ChipGroup::Entry> bonuses;
    for (const char* id : RESOURCES) {
        double sum = ControlLogic::passive_sum(id);
        if (sum <= 0) continue;
        Chip::Content chip = {.prefix = StorageLogic::name_of(id), .value = fmt_percent(fmt("%+d", nearest_whole(sum * 100)))};
        chip.dot = StorageLogic::color(id);
        chip.value_colour = CYAN;
        chip.size = TextScale::now().font(13);
        bonuses.push_back({chip, {}});
    }
    Text heading = tr("ui.v5scr.control.passives");
    if (bonuses.empty()) add_text(*this, labelled(heading, tr("ui.control.none")), 13, MUTED);
    else add<ChipGroup>().fill(heading, bonuses);
}
