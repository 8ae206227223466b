// New names for the player, announced at the top of the window: two at a time, the others wait for their turn.
#pragma once
#include "platform/tree/Layer.h"

#include <deque>

class AchievementToasts : public Fluent<AchievementToasts, Layer> {
public:
    static void present(Node& host, const List& achievements);

    AchievementToasts();

private:
    class Card;
    void show_next();

    std::deque<Text> waiting_;
};
