// An achievement as a badge: the material of its tier in the outline that suits it, an emblem, and a pip for each tier.
// Badges are dear to paint, so in a crowd each is painted once, when it is first seen; where there are few, they move.
#pragma once
#include "kit/Motion.h"
#include "platform/canvas/Material.h"

class Snapshot;

class AchievementBadge : public Fluent<AchievementBadge> {
public:
    AchievementBadge(const Text& id, float side, bool moves = false);      // in units

    static Colour rarity_colour(const Text& id, int64_t tier);

protected:
    void build() override;
    void step(double dt) override;
    void notified(Notice notice) override;

private:
    void add_layers(Node& in, float pixels);

    Text id_;
    float side_;
    bool moves_;
    int steps_ = 0;
    UiKit::OrnamentTime time_;
    std::shared_ptr<Material> face_;
    Handle<Snapshot> picture_;
};
