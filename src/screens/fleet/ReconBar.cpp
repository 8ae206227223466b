#include "screens/fleet/ReconBar.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Refusals.h"
#include "kit/Visible.h"
#include "kit/hub/HubParts.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "rules/battle/ReconLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr int64_t USUAL = 3;
constexpr float STEP = 44, COUNT = 76;

// Panels are rebuilt while one chooses.
Record& chosen() {
    static auto& counts = *new Record;                 // target -> scouts
    return counts;
}

int64_t most_now() {
    return std::max(std::min(ReconLogic::send_limits().most, ReconLogic::free_scouts()), ReconLogic::send_limits().fewest);
}

}


ReconBar::ReconBar(const Text& target) : Fluent(5), target_(target) { expand_x(); }

void ReconBar::build() {
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text& section) {
        if (section == "scouts" || section == "recon" || section == "fleet") later_once("refresh", [this] { refresh(); });
    });
    UiKit::on_visible(*this, Clock::tick, [this](double, double) {
        refresh();
        follow_flight();
    });
    refresh();
}

void ReconBar::translated() { refresh(); }

void ReconBar::refresh() {
    if (!Sim::started() || !in_tree()) return;

    const int64_t wanted = chosen().whole(target_, USUAL);
    scouts_ = clamp(wanted, ReconLogic::send_limits().fewest, most_now());
    if (!shown_.anew(Sim::events(), scouts_, ReconLogic::check_send(target_, scouts_), terms())) return;

    free_children();
    if (!ReconLogic::mission_of(target_).empty()) return add_flight();
    add_outcome();
    add_order();
}

// What it takes to send those who are chosen, and what they would bring.
Text ReconBar::terms() const {
    return fill(tr("recon.cost"), {{"t", Clock::format_duration(ReconLogic::mission_seconds(target_))},
                                   {"risk", nearest_whole(100 * ReconLogic::risk_of(target_))},
                                   {"acc", nearest_whole(100 * ReconLogic::expected_accuracy(target_, scouts_))}});
}

void ReconBar::add_flight() {
    line(*this, {}, Role::Caption, CYAN).name("Flight");
    add<NeonProgress>(NEON_BLUE);
    follow_flight();
}

void ReconBar::follow_flight() {
    const ReconLogic::Mission mission = ReconLogic::mission_of(target_);
    auto* flight = find<Label>("Flight");
    if (mission.empty() || !flight) return;
    flight->text(fill(tr("recon.flying"), {{"n", mission.scouts}, {"t", Clock::format_duration(ReconLogic::mission_left(mission))}}));
    find<NeonProgress>()->value(ReconLogic::mission_progress(mission));
}

void ReconBar::add_outcome() {
    const ReconLogic::Result last = ReconLogic::last_result(target_);
    if (last.lost <= 0) return;
    line(*this, last.alive > 0 ? fill(tr("recon.result_lost"), {{"n", last.lost}}) : tr("recon.result_none"), Role::Caption, ORANGE);
}

void ReconBar::add_order() {
    const Text refusal = ReconLogic::check_send(target_, scouts_);
    const bool nobody = refusal == "no_free";
    auto& row = add<Flow>(6);                          // in narrow cards the order stands below its number
    auto step = [&](const char* sign, int64_t to, bool possible) {
        auto& button = row.add<NeonButton>(sign, NeonButton::Ghost, NEON_BLUE).cut(6).text_size(UiKit::readable(16));
        button.least_height(UiKit::touchable(STEP)).min_width(UiKit::touchable(STEP)).name(sign).enabled(possible && !nobody);
        button.pressed.connect(this, [this, to] { choose(to); });
    };
    step("−", scouts_ - 1, scouts_ > ReconLogic::send_limits().fewest);
    auto& count = UiKit::style_label(row.add<Label>(), Role::Caption).font(UiKit::FONT_MONO).min_width(UiKit::touchable(COUNT));
    count.text_align(Align::Center).center_y().text(fill(tr("recon.scouts_n"), {{"n", scouts_}, {"free", ReconLogic::free_scouts()}}));
    step("+", scouts_ + 1, scouts_ < most_now());
    auto& send = button(row, tr("recon.send"), "scan", NeonButton::Ghost, CYAN).name("SendScouts").enabled(refusal.empty()).expand_x();
    send.pressed.connect(this, [this] { ReconLogic::send(target_, scouts_); });

    line(*this, refusal.empty() ? terms() : refusal_text(refusal, {"recon.err"}), Role::Caption, MUTED);
}

void ReconBar::choose(int64_t scouts) {
    chosen().set(target_, scouts);
    refresh();
}
