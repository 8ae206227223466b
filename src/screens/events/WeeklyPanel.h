// The week's custom: which rules it bends, its goals, and what their points bring.
#pragma once
#include "screens/hub/TermPanel.h"

class WeeklyPanel : public Fluent<WeeklyPanel, TermPanel> {
protected:
    Term term() const override;
    List content() override;
    void show() override;

private:
    void add_banner(const Record& event);
    void add_customs(const Record& customs);
    void add_goals(const List& goals);
    void add_tiers(const Record& progress);
};
