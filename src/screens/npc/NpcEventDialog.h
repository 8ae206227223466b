// Somebody comes by with a question. The player answers, or takes his leave when no answer is open to him.
#pragma once
#include "base/translate.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/npc/NpcLogic.h"
#include "screens/npc/EncounterWindow.h"

class NpcEventDialog : public Fluent<NpcEventDialog, EncounterWindow> {
public:
    explicit NpcEventDialog(const NpcEventLogic::Event& event = NpcEventLogic::pending_event());

protected:
    Text kicker() const override { return tr("npc.kind." + event_.kind()); }
    void show_face(NpcPortrait& portrait) override { portrait.set_npc(npc_); }
    void add_identity(Node& in) override;
    void add_content(Node& in) override;
    std::optional<List> missing() const override;

private:
    void add_choice(Node& in, const NpcEventLogic::Choice& choice, int64_t index);
    void add_changes(Node& in, const NpcEventLogic::Effects& changes);
    void tell_result(Node& in);
    void answer(const NpcEventLogic::Result& result, bool chosen = true);   // else he walked away

    NpcEventLogic::Event event_;
    NpcLogic::Person npc_;
    NpcEventLogic::Result result_;
};
