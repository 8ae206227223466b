// Pirates on the galaxy map: lairs in charted systems, roaming groups, and announced raids with the time that is left.
#pragma once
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
    Vec2 place_of_group(const Record& group) const;
    void draw_raid(Canvas& canvas, const Record& raid) const;
    void draw_lair(Canvas& canvas, const Record& lair) const;
    void draw_group(Canvas& canvas, const Record& group);

    GalaxyMap* map_;                                   // its parent
    std::vector<Record> lairs_, raids_, groups_;
    std::vector<Mark> marks_;
};
