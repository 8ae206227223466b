// The story so far: the chapter of the day, the way to the next one, and all others by their acts.
#pragma once
#include "kit/Shown.h"
#include "kit/hub/HubCards.h"
#include "screens/story/ChapterReader.h"

class StoryPanel : public Fluent<StoryPanel, Column> {
public:
    StoryPanel() : Fluent(HubKit::u(10)) {}
    void refresh();

protected:
    void build() override;
    void shown() override;
    void resized() override { later_once("refresh", [this] { refresh(); }); }
    void translated() override { refresh(); }

private:
    void add_ending();
    void add_current();
    void add_head(Node& card, const StoryLogic::Chapter& chapter);
    void add_objective(Node& card);
    void show_objective();
    void add_act(const StoryLogic::Act& act);
    void add_row(const StoryLogic::Chapter& chapter);
    void add_body(const StoryLogic::Chapter& chapter);
    void add_art(Node& in, const StoryLogic::Chapter& chapter);
    void add_choice(Node& in, const StoryLogic::Chapter& chapter);
    void add_reward(Node& in, const StoryLogic::Chapter& chapter);
    void unfold(const Text& chapter);
    void show_top();
    void show_row(const Text& chapter);

    Record open_;                                      // the chapters that are unfolded
    Shown shown_;                                      // what the panel was built from
    bool going_on_ = false;                            // the story was, then
    Handle<Column> wanted_;
    Handle<Label> ready_;
    Handle<NeonProgress> way_;
};
