#include "rules/npc/NpcPast.h"

#include "rules/core/settlement.h"
#include "rules/mind/MindCore.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/npc/NpcLogic.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "base/translate.h"

namespace NpcPast {

namespace {

constexpr int64_t NEWEST = 60;                         // answers that are looked through
constexpr int64_t REMARKS = 3;                         // ways to put it

List answers_to(const Text& npc) {
    List answers;
    for (Record entry : NpcEventLogic::history(NEWEST))
        if (NpcEventLogic::get_event(entry.text("id")).npc() == npc) answers.append(entry);
    return answers;
}

// What the player's answer did to their relation.
int64_t weight_of(const NpcEventLogic::Event& event) {
    return event.choice(NpcEventLogic::choice_made(event.id())).promised().relation;
}

// The answer that weighed most, the newest among equals.
NpcEventLogic::Event turning_point(const Text& npc, const Text& but) {
    const Record seen = NpcEventLogic::st().record("seen");
    NpcEventLogic::Event found;
    for (NpcEventLogic::Event event : NpcEventLogic::events()) {
        if (event.npc() != npc || event.id() == but || weight_of(event) == 0) continue;

        const int64_t weight = std::abs(weight_of(event)), most = std::abs(weight_of(found));
        const bool newer = seen.real(event.id()) > seen.real(found.id());
        if (weight > most || (weight == most && newer)) found = event;
    }
    return found;
}

}


std::vector<Encounter> encounters(const Text& npc, size_t limit) {
    std::vector<Encounter> past;
    for (Record entry : answers_to(npc)) {
        if (past.size() == limit) break;
        const NpcEventLogic::Event event = NpcEventLogic::get_event(entry.text("id"));
        const NpcEventLogic::Choice choice = event.choice(entry.text("choice"));
        past.push_back({to_whole(entry.real("at") / DAY) + 1, NpcEventLogic::title_text(event),
                        choice.empty() ? Text() : tr(choice.label_key())});
    }
    return past;
}

Text last_line(const Text& npc) {
    const Record last = answers_to(npc).at(0);
    if (last.empty()) return {};

    const NpcEventLogic::Event event = NpcEventLogic::get_event(last.text("id"));
    const NpcEventLogic::Choice choice = event.choice(last.text("choice"));
    return choice.empty() ? NpcEventLogic::title_text(event)
                          : fill(tr(choice.result_key()), {{"n", NpcLogic::display_name(NpcLogic::get_npc(npc))}});
}

Text remark(const Text& npc, const Text& telling) {
    const NpcEventLogic::Event event = MindCore::has_a(npc) ? turning_point(npc, telling) : NpcEventLogic::Event();
    if (event.empty()) return {};

    const char* kind = weight_of(event) > 0 ? "good" : "bad";
    const int64_t way = 1 + hash_text(npc + event.id()) % REMARKS;
    return fill(tr(fmt("mind.recall.%s.%d", kind, way)), {{"title", NpcEventLogic::title_text(event)}});
}

}
