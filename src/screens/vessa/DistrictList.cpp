#include "screens/vessa/DistrictList.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/vessa/VessaLogic.h"
#include "screens/shop/TaskBoost.h"
#include "screens/vessa/SisterTexts.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

// An effect, and the text that says what it is and where it holds.
struct Gain {
    const char *effect = nullptr, *words = nullptr;
    int sign = 1;
};
struct District {
    const char *id, *icon;
    std::array<Gain, 2> gains;
};
constexpr District DISTRICTS[] = {
    {"habitat", "user", {{{"growth", "vessa.district.gain.growth"}}}},
    {"industry", "build", {{{"deck_build", "vessa.district.gain.deck_build"}, {"colony_build", "vessa.district.gain.colony_build", -1}}}},
    {"science", "research", {{{"science", "vessa.district.gain.science"}}}},
    {"power", "energy", {{{"energy", "vessa.district.gain.energy"}}}},
    {"drive", "rocket", {{{"plasma", "vessa.district.gain.plasma", -1}}}},
    {"defense", "shield", {{{"defense", "vessa.district.gain.defense"}}}},
    {"command", "crown", {{{"cp", "p2.cp.title"}}}},
    {"biosphere", "dna", {{{"biomodule", "res.biomodule"}}}},
    {"digital", "chip", {{{"research_time", "vessa.fx.research_time", -1}}}}};

Text amount_of(const Text& district, const Gain& gain, int64_t level) {
    const double amount = VessaLogic::district_effect(district.c_str(), gain.effect, level);
    const bool counts = List::of("cp", "growth").has(gain.effect);
    return counts ? fmt("+%d", nearest_whole(amount)) : SisterTexts::share(gain.effect, gain.sign * amount);
}

// What it does now, and what the next level would do.
Text gains_of(const District& district, int64_t level, bool is_full) {
    List lines;
    for (const Gain& gain : district.gains) {
        if (!gain.effect) continue;
        const Text now = labelled(tr(gain.words), amount_of(district.id, gain, level));
        lines.append(is_full ? now : now + " → " + amount_of(district.id, gain, level + 1));
    }
    return text::join(lines, "\n");
}

constexpr float CARD = 290, PIP = 14, PIP_HEIGHT = 6;

// As many lights as there are levels, lit up to its own.
void draw_level(Canvas& canvas, int64_t level) {
    StyleBox lit, dark;
    lit.fill = CYAN;
    lit.glow = CYAN.with_alpha(0.35f);
    lit.glow_size = 3;
    dark.border = LINE.lightened(0.2f);
    for (int64_t i = 0; i < VessaLogic::MAX_DISTRICT; ++i)
        canvas.box((i < level ? lit : dark.all_borders(1)).all_radii(2), {float(i) * (PIP + 4) + 2, 3, PIP, PIP_HEIGHT});
}

}


class DistrictCard : public Fluent<DistrictCard, HubKit::GlassBox> {
public:
    explicit DistrictCard(const District& district) : Fluent(10.0f), id_(district.id), district_(district) {}

    void refresh() {
        const int64_t level = VessaLogic::district_level(id_);
        const Text code = VessaLogic::check_district(id_);
        const Clock::Task task = Sim::district_task(id_);
        if (std::exchange(level_, level) != level) pips_->redraw();
        level_text_->text(fmt("%s %d", tr("ui.ship.level"), level)).colour(level > 0 ? WHITE : MUTED);
        gain_->text(gains_of(district_, level, code == "max"));
        cost_->visible(task.empty() && code != "max" && code != "vessa_level");
        if (cost_->visible()) cost_->show_cost(VessaLogic::district_cost(level + 1, id_), VessaLogic::district_seconds(level + 1));

        Text state;
        if (!task.empty()) state = tr("ui.ship.building") + " · " + Clock::format_duration(Clock::task_remaining(task));
        else if (code == "max") state = tr("vessa.district.err.max");
        else if (code == "vessa_level") state = fmt(tr("vessa.district.err.vessa_level"), level + 1);
        state_->text(state).visible(!state.empty());
        progress_->visible(!task.empty());
        if (!task.empty()) progress_->value(Clock::task_progress(task));
        boost_->bind_task(task);
        raise_->visible(task.empty() && code != "max").text(tr("ui.upgrade")).enabled(code.empty());
    }

protected:
    void build() override {
        name(id_);
        auto& column = add<Column>(6);
        auto& head = column.add<Row>(10);
        head.add<NeonIcon>(district_.icon, HubKit::u(26)).center_y();
        auto& words = head.add<Column>(2).expand_x().center_y();
        UiKit::style_label(words.add<Label>(tr("district." + id_)).shorten(), Role::Title);
        auto& line = words.add<Row>(8);
        pips_ = &line.add<Drawing>([this](Canvas& canvas, Vec2) { draw_level(canvas, level_); });
        pips_->min_size(4 * (PIP + 4) + 4, PIP_HEIGHT + 6).center_y();
        level_text_ = &UiKit::style_label(line.add<Label>(), Role::Caption);
        raise_ = &button(head, {}, "build").name("Raise").center_y();
        raise_->pressed.connect(this, [this] { Sim::upgrade_district(id_); });
        boost_ = &head.add<TaskBoost>().center_y();

        gain_ = &Pieces::line(column, {}, Role::Caption);
        cost_ = &column.add<CostChips>();
        state_ = &Pieces::line(column, {}, Role::Caption, MUTED);
        progress_ = &column.add<NeonProgress>(CYAN);
    }

private:
    Text id_;
    const District& district_;
    int64_t level_ = 0;
    Handle<Drawing> pips_;
    Handle<Label> level_text_, gain_, state_;
    Handle<CostChips> cost_;
    Handle<NeonProgress> progress_;
    Handle<NeonButton> raise_;
    Handle<TaskBoost> boost_;
};


DistrictList::DistrictList() : Fluent(8) { expand_x(); }

void DistrictList::build() {
    title_ = &UiKit::style_header(add<Label>(), Role::H2, CYAN);
    cards_ = &add<Grid>(2, 8.0f).cell_width(UiKit::touchable(CARD));
    for (const District& district : DISTRICTS) cards_->add<DistrictCard>(district);
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Sim::resources_changed, [this](const Record&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { refresh(); });
    refresh();
}

void DistrictList::translated() {
    if (!cards_) return;
    cards_->free_children();
    for (const District& district : DISTRICTS) cards_->add<DistrictCard>(district);
    refresh();
}

void DistrictList::refresh() {
    title_->text(capitals(tr("ui.ship.districts")));
    if (!Sim::started()) return;
    for (DistrictCard* card : cards_->children<DistrictCard>()) card->refresh();
}
