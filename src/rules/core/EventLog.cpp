// The event log: the newest 200 things that happened, oldest first.
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/Price.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/mega/NexusLogic.h"

#include "base/rows.h"
#include "base/text.h"
#include "base/translate.h"

namespace Sim {

namespace {

constexpr size_t LOG_MAX = 200;
constexpr double LOG_COLLAPSE_SEC = 60;

bool repeats(const LogEntry& last, const Text& key, const Record& params) {
    return last.key() == key && Clock::base_seconds() - last.time() <= LOG_COLLAPSE_SEC && last.get("params") == Value(params);
}

// Entries remember systems by their index; players read names.
Text name_of_system(int64_t index) {
    return GalaxyGen::ensure().at(index).text("name", text::number(index));
}

// Worlds and stars with names of their own are noted by the key, and read in the language of the day.
Record lasting(const Record& params) {
    Record noted;
    for (auto [name, value] : params) noted.set(name, value.is_text() ? Value(GalaxyGen::name_key(value)) : value);
    return noted;
}

}


List log() { return state().list("log"); }

void log_event(const Text& key, const Record& given) {
    if (!started()) return;

    const Record params = lasting(given);
    List log = state().ensure_list("log");
    LogEntry last = log.last();
    if (repeats(last, key, params)) {
        last.set("n", last.times() + 1);
        last.set("t", Clock::base_seconds());
    } else {
        push(log, Record{{"t", Clock::base_seconds()}, {"key", key}, {"params", params}}, LOG_MAX);
    }
    state_changed("log");
}

Record log_params(const LogEntry& entry) {
    constexpr std::string_view TRANSLATED = "_tr";
    Record given = entry.params(), shown;
    for (auto [name, value] : given)
        shown.set(name, value.kind() == Kind::Record ? Value(Price::listed(value)) : value.is_text() ? Value(tr(value.view())) : value);
    if (given.get("system").is_number()) shown.set("system", name_of_system(given.whole("system")));
    if (const Text id = given.text("id"); !NexusLogic::node_def(id).empty()) shown.set("name", NexusLogic::node_name(id));
    for (auto [name, value] : given) {
        std::string_view bare = name;
        if (!text::ends(bare, TRANSLATED)) continue;
        bare.remove_suffix(TRANSLATED.size());
        shown.set(bare, tr(fmt("%s", value)));
    }
    return shown;
}

// Uprisings in older logs don't tell how much was lost.
Text log_pattern(const LogEntry& entry) {
    const bool has_loss = entry.key() == "log.natives_uprising" && entry.params().has("n");
    return tr(has_loss ? "log.natives_uprising_n" : entry.key());
}

Text log_text(const LogEntry& entry) {
    Text shown = fill(log_pattern(entry), log_params(entry));
    return entry.times() > 1 ? fmt("%s ×%d", shown, entry.times()) : shown;
}

}
