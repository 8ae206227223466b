// The first meeting with a faction or a native people: a greeting, three ways to answer it, and how it was taken.
#pragma once
#include "rules/npc/FirstContactLogic.h"
#include "screens/npc/EncounterWindow.h"

class FirstContactDialog : public Fluent<FirstContactDialog, EncounterWindow> {
public:
    FirstContactDialog();                              // the pending contact

protected:
    void show_face(NpcPortrait& portrait) override;
    void add_title(Node& in) override;
    void add_identity(Node& in) override;
    void add_content(Node& in) override;

private:
    void add_option(Node& in, const FirstContactLogic::Option& option);
    void tell_result(Node& in);
    void choose(const Text& option);
    void put_off();

    FirstContactLogic::Entry entry_;
    FirstContactLogic::Result result_;
};
