// One moon from close by: its survey, what it is made of, and what can be built on it.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "rules/core/places.h"

class Label;
class LevelPips;
class NeonButton;
class NeonProgress;
class RichText;

class MoonPanel : public Fluent<MoonPanel, Column> {
public:
    MoonPanel() : Fluent(8) { hide(); }

    void show_moon(Place at);                          // hidden for what is no moon, or not scanned yet
    void refresh();

protected:
    void build() override;
    void translated() override;

private:
    void refresh_survey();
    void fill();
    void fill_head();
    void fill_link();
    void fill_composition();

    Place at_;
    Shown shown_;
    Handle<Label> head_, link_, slots_text_, terminal_, hint_;
    Handle<NeonButton> survey_;
    Handle<NeonProgress> progress_;
    Handle<RichText> composition_;
    Handle<Node> slots_;
    Handle<LevelPips> pips_;                           // places to build
    Handle<Column> buildings_;
};
