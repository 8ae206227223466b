// The research screen: an overview of all branches, and behind it the tech tree of one of them.
#pragma once
#include "kit/Motion.h"
#include "kit/Navigator.h"
#include "screens/research/ResearchOverview.h"
#include "screens/research/TechTreeView.h"

class ResearchScreen : public Fluent<ResearchScreen>, public LinkTarget {
public:
    ResearchScreen();

    bool in_branch() const { return in_branch_; }
    void open_section(const Text& section, const Text& tech = {}, bool animate = true);
    void back_to_overview(bool animate = true);
    bool open_card(const Text& kind, const Text& id) override;
    Destination here() const override;

protected:
    void build() override;
    void shown() override;
    bool input_last(const Event& event) override;

private:
    void add_gift(Node& column);
    void add_tabs();
    void read_switches();
    void enter();
    void show_at_once(bool branch);
    void slide(Node& from, Node& to, bool forward);
    void stop_sliding();

    bool in_branch_ = false;
    Text first_section_, first_tech_;                  // asked for by a developer
    Handle<ResearchOverview> overview_;
    Handle<Margin> branch_;
    Handle<TechTreeView> tree_;
    Handle<Node> focus_;                               // of the overview, before a branch was opened
    Tween coming_, going_;
};
