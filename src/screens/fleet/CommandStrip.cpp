#include "screens/fleet/CommandStrip.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/Pieces.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/Price.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"

using namespace palette;
using UiKit::Role;

namespace {

constexpr const char* POINTS = "points";               // the note on command points themselves

Text debris_text(const DebrisLogic::Wrecks& field, const Text& time) {
    List parts;
    for (const Record& part : {field.res, field.mat})
        if (const Text goods = Price::text(part); !goods.empty()) parts.append(goods);
    return fill(tr("p2.debris.here"), {{"res", text::join(parts, " · ")}, {"time", time}});
}

}


void CommandStrip::build() {
    auto& row = add<Row>(8);
    title_ = &UiKit::style_label(row.add<Label>().shorten(), Role::Caption, MUTED);
    title_->expand_x().center_y();
    value_ = &UiKit::style_label(row.add<Label>(), Role::Mono);
    bar_ = &add<NeonProgress>(NEON_BLUE).lime_on_full(false);
    over_ = &Pieces::line(*this, {}, Role::Caption, ORANGE);
    for (Label* label : {title_.get(), over_.get()}) ReqLink::tap(*label, [this] { toggle(POINTS); });
    chips_ = &add<Flow>(6);
    about_ = &Pieces::line(*this, {}, Role::Caption, HubKit::TEXT_SOFT);
    refresh();
}

void CommandStrip::refresh() {
    if (!title_ || !Sim::started()) return;

    const int64_t used = FleetLogic::cp_used(), most = std::max<int64_t>(FleetLogic::cp_max(), 1);
    title_->text(tr("p2.cp.title")).tooltip(tr("p2.cp.hint"));
    value_->text(fill(tr("p2.cp.value"), {{"used", used}, {"max", most}})).colour(used > 0 ? WHITE : MUTED);
    bar_->accent(used >= most ? ORANGE : NEON_BLUE).value(std::min(double(used) / double(most), 1.0));
    bar_->line(used > most ? float(most) / float(used) : -1);                  // where it should end
    over_->text(fill(tr("fleet6.cp.over"), {{"n", used - most}})).tooltip(tr("p2.cp.over")).visible(used > most);
    show_notes();
}

std::vector<CommandStrip::Note> CommandStrip::notes() {
    std::vector<Note> all;
    const auto [green, first, second, third] = FleetLogic::vet_summary();
    if (const int64_t veterans = first + second + third; green + veterans > 0) {
        const Record counts = {{"vets", veterans}, {"combat", green + veterans}};
        const Record ranks = {{"ranks", fmt("I×%d  II×%d  III×%d", first, second, third)}};
        const Text about = fill(tr("p2.vet.line"), counts) + "\n" + fill(tr("fleet6.vet.tip"), ranks);
        all.push_back({"medal", fill("{vets}/{combat} ", counts) + fill(tr("fleet6.vet.chip"), ranks), about});
    }
    if (const int64_t busy = FleetLogic::repairing(); busy > 0 || FleetLogic::total_of(FleetLogic::DAMAGED) > 0) {
        const Record docks = {{"used", busy}, {"total", FleetLogic::repair_slots()}};
        all.push_back({"build", tr("fleet6.repair.chip") + fill(" {used}/{total}", docks), fill(tr("p2.repair.slots"), docks)});
    }
    const int64_t here = GalaxyLogic::current_index();
    if (const DebrisLogic::Wrecks field = DebrisLogic::field(here); !field.empty()) {
        const Text time = Clock::format_duration(DebrisLogic::remaining(here));
        all.push_back({"comet", tr("fleet6.debris.chip") + " " + time, debris_text(field, time)});
    }
    return all;
}

void CommandStrip::show_notes() {
    const std::vector<Note> all = notes();
    Text now, about = open_ == POINTS ? tr("p2.cp.hint") : Text();
    for (const Note& note : all) {
        now = now + note.text + note.about;
        if (note.icon == open_) about = note.about;
    }
    about_->text(about).visible(!about.empty());
    if (!shown_.anew(now)) return;

    chips_->free_children();
    chips_->visible(!all.empty());
    for (const Note& note : all) {
        auto& chip = chips_->add<Chip>(note.text, CYAN, note.icon).tooltip(note.about);
        ReqLink::tap(chip, [this, icon = note.icon] { toggle(icon); });
    }
}

// Fingers get no tooltips.
void CommandStrip::toggle(const Text& note) {
    open_ = open_ == note ? Text() : note;
    show_notes();
}
