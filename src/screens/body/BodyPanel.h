// What is known of a kind of world or star, and the scan that teaches science.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/NeonPanel.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"

class Label;
class NeonButton;
class NeonProgress;
class Scroll;
class StarRating;
class Chip;

class BodyPanel : public Fluent<BodyPanel, NeonPanel> {
public:
    BodyPanel();

    void show_kind(const Text& id);                    // a kind of the catalogue, under the name of the picked body
    void refresh_scan();
    float height_for(float width);                     // with all it has to say
    void scroll_height(float height);                  // when it gets less
    Signal<> filled;                                   // it needs another height now

protected:
    void build_panel() override;

private:
    void add_facts(Node& column);
    void add_scan(Node& column);
    void show_names();
    void show_numbers(const Data::Entry& entry);
    void show_ids(Flow& box, const List& ids, Text (*name)(const Text&), const Colour& accent, const Text& icon = {});     // none: its own
    void show_scan(const Clock::Task& task, bool scanned);
    void add_chip(Flow& box, const Text& text, const Colour& accent, const Text& icon = {});

    Text kind_id_;
    Shown scan_shown_;
    int chips_ = 0;                                    // made so far: they come in one after another
    Handle<Scroll> scroll_;
    Handle<Column> column_;
    Handle<Label> name_, kind_, status_, survey_hint_;
    Handle<Flow> numbers_, riches_, hazards_;
    Handle<Row> done_;
    Handle<StarRating> habitability_;
    Handle<NeonButton> scan_;
    Handle<NeonProgress> progress_;
};
