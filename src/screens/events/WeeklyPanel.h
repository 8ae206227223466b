// The week's custom: which rules it bends, its goals, and what their points bring.
#pragma once
#include "rules/events/WeeklyEvents.h"
#include "screens/hub/TermPanel.h"

class WeeklyPanel : public Fluent<WeeklyPanel, TermPanel> {
protected:
    Term term() const override;
    List content() override;
    void show() override;

private:
    void add_banner(const WeeklyEvents::Week& week);
    void add_customs(const Record& customs);
    void add_goals(const std::vector<WeeklyEvents::Goal>& goals);
    void add_tiers(const WeeklyEvents::Progress& progress);
};
