// Windows over the achievements: one of them closely with its tiers, and the titles to choose from.
#pragma once
#include "kit/widgets/Sheet.h"

// A pane in the middle of the window, on phones at its foot.
class GlassSheet : public Fluent<GlassSheet, Sheet> {
public:
    GlassSheet(const Colour& edge, float widest);

    Signal<> title_changed;                            // the player wears another title, or none

protected:
    Node& add_panel() override;
    Room room(Vec2 window) const override;
    void come_in(Node& panel) override { UiKit::slide_in(panel); }
    void fill_head() override {}

    void add_close();
    void wear(const Text& title);

private:
    Colour edge_;
    float widest_;
};

class AchievementCard : public Fluent<AchievementCard, GlassSheet> {
public:
    explicit AchievementCard(const Text& id);

protected:
    void fill() override;

private:
    void add_portrait(Node& in, bool wide);
    void add_title(Node& in);
    void add_tiers(Node& in);

    Text id_;
};

class TitlesSheet : public Fluent<TitlesSheet, GlassSheet> {
public:
    TitlesSheet();

protected:
    void fill() override;

private:
    void add_title(Node& in, const Text& id);
};
