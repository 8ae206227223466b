// One world or star from close by: how it looks, what is known of its kind, and the scan that teaches science.
#pragma once
#include "kit/Shown.h"
#include "platform/tree/Node.h"
#include "rules/core/Clock.h"

class BodyPanel;
class BodyView;
class Choice;
class Label;

class BodyScreen : public Fluent<BodyScreen> {
public:
    BodyScreen();
    void set_body(const Text& id);                     // a kind of the catalogue

protected:
    void build() override;
    void step(double dt) override;
    void shown() override;
    void resized() override;
    void translated() override;

private:
    void add_picker();
    void apply_switches();
    void listen();
    void follow_game(const Text& section);

    void fill_picker();
    void select_shown();
    void scan_finished(const Clock::Task& task);
    void fit();

    bool still_ = false;                               // built for players who want no motion
    Text body_id_, shown_name_;
    Shown picker_shown_;
    Handle<BodyView> view_;
    Handle<BodyPanel> panel_;
    Handle<Label> hint_, toast_;
    Handle<Choice> picker_;
};
