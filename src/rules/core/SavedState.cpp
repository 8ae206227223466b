#include "rules/core/SavedState.h"

#include "rules/core/Sim.h"
#include "rules/research/ResearchLogic.h"

#include <algorithm>
#include <cmath>

namespace SavedState {

namespace {

constexpr std::array SECTIONS{"ship", "galaxy", "research", "fleet", "colonies", "moons", "missions", "arcs", "res"};
constexpr std::array FLEET_COUNTS{"ships", "damaged", "away", "disabled", "vet", "vet_dmg"};

void repair_wallet(Record state) {
    Record wallet = state.ensure_record("resources");
    for (auto [id, amount] : wallet)
        if (!std::isfinite(amount.real(NAN))) wallet.set(id, 0.0);
}

void make_whole(Record numbers) {
    for (auto [name, value] : numbers)
        if (value.kind() == Kind::Real) numbers.set(name, value.whole());
}

void make_whole(List numbers) {
    for (int64_t i = 0; i < int64_t(numbers.size()); ++i)
        if (numbers.at(i).kind() == Kind::Real) numbers.set(i, numbers.at(i).whole());
}

void make_whole_without_loss(Record numbers) {
    for (auto [name, value] : numbers)
        if (value.kind() == Kind::Real && value.real() == std::floor(value.real())) numbers.set(name, value.whole());
}

void give_log_entries_params(Record state) {
    for (Record entry : state.list("log"))
        if (!entry.missing()) entry.ensure_record("params");
}

}


void sanitize(Record state) {
    for (const char* section : SECTIONS)
        if (state.has(section) && state.get(section).kind() != Kind::Record) state.erase(section);
    state.ensure_list("log");
    repair_wallet(state);
    state.set("seed", state.whole("seed", 1));
}

int64_t migrate(Record state, int64_t from) {
    if (from < 2) give_log_entries_params(state);
    if (state.whole("version") < Sim::SAVE_VERSION) state.set("version", Sim::SAVE_VERSION);
    return state.whole("version");
}

void normalize_ints(Record state) {
    make_whole(state.record("research").record("levels"));
    make_whole(state.record("ship").record("districts"));

    Record galaxy = state.record("galaxy");
    if (galaxy.has("current_system")) galaxy.set("current_system", galaxy.whole("current_system"));
    make_whole(galaxy.list("visited"));
    make_whole(galaxy.list("known"));

    for (const char* count : FLEET_COUNTS) make_whole_without_loss(state.record("fleet").record(count));
    make_whole(state.record("research").list("queue"));
    ResearchLogic::migrate(state);
    make_whole(state.record("research").record("lv"));
}

}
