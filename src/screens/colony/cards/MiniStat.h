// One number of a colony: a ring that shows its share, the value and what it is.
#pragma once
#include "platform/tree/Node.h"

class MiniStat : public Fluent<MiniStat> {
public:
    struct Content {
        Text caption, value, icon;                     // an emoji
        double ratio = -1;                             // below 0: no ring
        bool warns = false, muted = false;
    };

    explicit MiniStat(const Content& content);

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;

private:
    Colour state() const;

    Content content_;
};
