// New names for the player, announced at the top of the window: two at a time, the others wait for their turn,
// and all of them until no window is open. What was earned in one game isn't told in another.
#pragma once
#include "platform/tree/Layer.h"

#include <deque>

class AchievementToasts : public Fluent<AchievementToasts, Layer> {
public:
    static void present(Node& host, const List& achievements);
    static bool cover_notices();                       // both stand over the top bar of phones, and take turns

    AchievementToasts();

private:
    class Card;
    void build() override;
    void resized() override;
    void show_next();
    void put(Card& card);
    void forget();

    std::deque<Text> waiting_;
    Timer turn_;                                       // of the notices that wait
};
