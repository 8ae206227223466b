// An achievement as a badge: the material of its tier in the outline that suits it, an emblem, and a pip for each tier.
// Badges are dear to paint, so each is painted once, when it is first seen; only those that are looked at closely move.
#pragma once
#include "platform/tree/Node.h"

class Snapshot;

class AchievementBadge : public Fluent<AchievementBadge> {
public:
    AchievementBadge(const Text& id, float side, bool moves = false);      // in units

    static Colour rarity_colour(const Text& id, int64_t tier);

protected:
    void build() override;
    void notified(Notice notice) override;

private:
    void add_layers(Node& in, float pixels);

    Text id_;
    float side_;
    bool moves_;
    Handle<Snapshot> picture_;
};
