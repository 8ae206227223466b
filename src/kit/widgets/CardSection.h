// A part of a card with words, tags and bars of its own. It says everything anew after each event of the game, and else
// only when something differs that no event announces: what is pressed or read stays where it is.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonProgress.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/Label.h"
#include "rules/core/Clock.h"

class CardSection : public Fluent<CardSection, Column> {
public:
    CardSection();
    void set_system(int64_t system);                   // negative: none
    void refresh();

protected:
    void build() override;
    void translated() override { refresh(); }

    virtual void fill() = 0;                           // with nothing to say it stays hidden
    virtual List unannounced() const { return {}; }    // what it tells of times, stocks and the player's choices here
    virtual void tick() {}                             // twice a second while it is seen

    int64_t system() const { return system_; }
    void live(std::function<void()> show);             // now and with every tick, until it is filled anew
    void count_down(Chip& tag, std::function<double()> seconds);
    void follow(NeonProgress& bar, const Clock::Task& task);

    Node& place() { return place_ ? *place_ : *this; } // where the parts below go
    void place(Node& node) { place_ = &node; }
    Label& add_heading(const Text& title, const Text& aside = {});
    Label& add_name(const Text& name);
    Label& add_caption(const Text& text);
    Flow& add_tags() { return place().add<Flow>(6); }
    NeonProgress& add_bar(const Text& caption, const Text& value, double ratio, const Colour& colour);

    struct Tag {
        Text icon, value, caption;
        Colour colour = palette::MUTED;
    };
    static Chip& add_tag(Flow& tags, const Tag& tag);

private:
    int64_t system_ = -1;
    Shown shown_;
    Handle<Node> place_;
    std::vector<std::function<void()>> live_;
};
