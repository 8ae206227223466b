// One world or star from close by: how it looks, what is known of its kind, and the scan that teaches science.
#pragma once
#include "kit/NeonPanel.h"

class BodyGlobe;
class Choice;
class Label;
class NeonButton;
class NeonProgress;
class Scroll;
class StarRating;

class BodyScreen : public Fluent<BodyScreen> {
public:
    BodyScreen();

protected:
    void build() override;
    void shown() override;
    void resized() override;
    void translated() override;

private:
    void add_panel();
    void add_facts(Node& column);
    void add_scan(Node& column);
    void listen();

    void show_current();
    void show_look(const Text& id);
    void show_texts(const Text& id);
    void show_numbers(const Record& entry);
    void refresh_scan();
    void fill_picker();
    void reward(const Record& task);
    void fit();

    Text shown_;                                       // what the screen was filled for
    Handle<BodyGlobe> globe_;
    Handle<NeonPanel> panel_;
    Handle<Scroll> scroll_;
    Handle<Column> column_;
    Handle<Label> name_, kind_, status_, hint_, survey_hint_, toast_;
    Handle<Flow> numbers_, riches_, hazards_;
    Handle<StarRating> habitability_;
    Handle<NeonButton> scan_;
    Handle<NeonProgress> progress_;
    Handle<Choice> picker_;
};
