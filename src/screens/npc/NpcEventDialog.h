// Somebody comes by with a question. The player answers, or takes his leave when no answer is open to him.
#pragma once
#include "rules/npc/NpcEventLogic.h"
#include "rules/npc/NpcLogic.h"
#include "screens/npc/EncounterWindow.h"

class NpcEventDialog : public Fluent<NpcEventDialog, EncounterWindow> {
public:
    NpcEventDialog();                                  // the pending encounter

protected:
    void show_face(NpcPortrait& portrait) override;
    void add_title(Node& in) override;
    void add_identity(Node& in) override;
    void add_content(Node& in) override;

private:
    void add_choice(Node& in, const NpcEventLogic::Choice& choice, int64_t index);
    void add_changes(Node& in, const NpcEventLogic::Applied& changes);
    void tell_result(Node& in);
    void answer(const NpcEventLogic::Result& result);

    NpcEventLogic::Event event_;
    NpcLogic::Person npc_;
    NpcEventLogic::Result result_;
};
