// Windows over the achievements: one of them closely with its tiers, and the titles to choose from.
#pragma once
#include "platform/layout/Containers.h"
#include "platform/tree/Layer.h"

// A pane in the middle of the window, on phones at its foot. It closes by a press beside it and by Escape.
class GlassSheet : public Fluent<GlassSheet, Layer> {
public:
    GlassSheet(const Colour& edge, float widest);
    void close();

    Signal<> title_changed;                            // the player wears another title, or none

protected:
    void build() override;
    void resized() override;
    void translated() override { free(); }
    bool input_last(const Event& event) override;
    virtual void fill(Node& content) = 0;

    void refill();
    void add_close(Node& in);
    void wear(const Text& title);

private:
    void fit();

    Colour edge_;
    float widest_;
    Handle<Panel> pane_;
    Handle<Column> content_;
};

class AchievementCard : public Fluent<AchievementCard, GlassSheet> {
public:
    explicit AchievementCard(const Text& id);

protected:
    void fill(Node& content) override;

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
    void fill(Node& content) override;

private:
    void add_title(Node& in, const Text& id);
};
