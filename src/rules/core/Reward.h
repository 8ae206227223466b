// What the player is given at once: by a mission, a chapter, the day, the week, a box or a code.
#pragma once
#include "base/signal.h"
#include "base/values.h"

struct Reward {
    Record resources, items;               // id -> amount; goods of the shop lie in the bag

    static Reward of(const Record& row);   // of a catalogue: {resources, science, materials, items}, each of them optional
    bool empty() const { return resources.empty() && items.empty(); }
    friend bool operator==(const Reward&, const Reward&) = default;

    void give() const;
    void claim() const;                    // the same, and it is heard: the player has taken it himself
    Text reward_text() const;              // "+100 Metal, Settler's box ×1"

    static Signal<> claimed;
};
