// Pirates on the galaxy map: lairs in charted systems, roaming groups, and announced raids with the time that is left.
#pragma once
#include "rules/pirates/PirateLogic.h"
#include "screens/galaxy/GalaxyMap.h"

class PirateMarks : public Fluent<PirateMarks> {
public:
    explicit PirateMarks(GalaxyMap& map);

    struct Mark {
        Text group;
        int64_t system;                                // where it rests or is bound
        Vec2 at;
    };
    const Mark* nearest(Vec2 point, float within) const;
    const Mark* find(const Text& group) const;

protected:
    void build() override;
    void draw(Canvas& canvas) override;

private:
    void refresh();
    Vec2 place(int64_t system) const;
    Vec2 place_of_group(const PirateLogic::Roaming& group) const;
    void draw_raid(Canvas& canvas, const PirateLogic::Raid& raid) const;
    void draw_times(Canvas& canvas) const;
    void draw_lair(Canvas& canvas, const PirateLogic::Siege& lair) const;
    void draw_group(Canvas& canvas, const PirateLogic::Roaming& group);

    GalaxyMap* map_;                                   // its parent
    Handle<Node> times_;                               // in the layer of names, which no mark covers
    std::vector<PirateLogic::Siege> lairs_;
    std::vector<PirateLogic::Raid> raids_;
    std::vector<PirateLogic::Roaming> groups_;
    std::vector<Mark> marks_;
};
