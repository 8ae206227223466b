// A section whose goals end at a fixed time: today's or this week's. It is rebuilt when its content has changed, while
// the time left runs on in place.
#pragma once
#include "kit/Shown.h"
#include "kit/hub/HubCards.h"

class TermPanel : public Fluent<TermPanel, Column> {
public:
    TermPanel() : Fluent(HubKit::u(10)) {}
    void refresh();

protected:
    struct Term {
        double left, whole;                            // seconds
        Text text;                                     // "New list in %s"
    };

    void build() override;
    void resized() override;
    void translated() override;

    virtual Term term() const = 0;
    virtual List content() = 0;                        // whatever the children show, but not the time
    virtual void show() = 0;                           // makes them
    void add_time(Node& texts);
    void add_ring(Node& row, float diameter);

private:
    void show_time();

    Handle<Label> time_;
    Handle<HubKit::Ring> ring_;
    Shown shown_;
};
