// The first meeting with a faction or a native people: a greeting, three ways to answer it, and how it was taken.
#pragma once
#include "rules/npc/FirstContactLogic.h"
#include "screens/npc/EncounterWindow.h"

class FirstContactDialog : public Fluent<FirstContactDialog, EncounterWindow> {
public:
    explicit FirstContactDialog(const FirstContactLogic::Entry& contact = FirstContactLogic::entry(FirstContactLogic::pending()));

protected:
    Text kicker() const override;
    void show_face(NpcPortrait& portrait) override { portrait.set_v2(FirstContactLogic::portrait_pick(contact_.id)).lit(true); }
    void add_identity(Node& in) override;
    void add_content(Node& in) override;
    std::optional<List> missing() const override;

private:
    Text feeling() const;
    void add_option(Node& in, const FirstContactLogic::Option& option);
    void tell_result(Node& in);
    void choose(const Text& option);

    FirstContactLogic::Entry contact_;
    FirstContactLogic::Result result_;
};
