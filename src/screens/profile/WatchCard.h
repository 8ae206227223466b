// Friends, and who of them is up; before there are any, the captains on watch. Now and then another one has the word.
// A press leads to them.
#pragma once
#include "kit/hub/HubParts.h"
#include "rules/social/People.h"

class WatchCard : public Fluent<WatchCard, HubKit::Pressable> {
public:
    WatchCard();

protected:
    void build() override;
    void draw(Canvas& canvas) override;

private:
    class Voice;
    void say(int turn);

    People people_;                                    // those on watch come first
    int awake_ = 0;
    Text count_;
    Handle<Row> faces_;
    Handle<Voice> voice_;
};
