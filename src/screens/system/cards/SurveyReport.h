// The orbital report on one world: what is known, what a closer look would tell, and the button that takes it. Its lines
// stay as they are until there is something new to read.
#pragma once
#include "kit/Refusals.h"
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "rules/system/OrbitalSurvey.h"

class Label;
class MapWindow;
class NeonButton;
class NeonProgress;

class SurveyReport : public Fluent<SurveyReport, Column> {
public:
    static MapWindow& open(Node& host, Place at);     // in a window over everything

    explicit SurveyReport(Place at);
    void refresh();

protected:
    void build() override;
    void translated() override;

private:
    bool is_complete() const;
    void refresh_action();
    Text title(const Text& refusal) const;
    Refusal hint(const Text& refusal) const;

    void fill_report();
    void add_line(const Text& text, const Colour& colour);
    void add_section(const OrbitalSurvey::Section& section);
    static void add_row(Node& block, const OrbitalSurvey::Row& row);

    Place at_;
    Shown shown_;
    Handle<NeonButton> action_;
    Handle<NeonProgress> progress_;
    Handle<Label> hint_;
    Handle<Column> report_;
};
