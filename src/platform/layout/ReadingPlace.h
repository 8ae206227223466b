// What lay before the reader's eyes in a scroll area. On a phone that is turned it is found again there, or in whichever
// area it stands by then.
#pragma once
#include "platform/tree/Node.h"

#include <vector>

class Scroll;

class ReadingPlace {
public:
    void note(const Scroll& scroll);
    void find_again() const;
    bool known() const { return !within_.empty(); }
    bool stands() const { return known() && within_.back().node && within_.back().node->visible_in_tree(); }

private:
    struct Part {
        Handle<Node> node;
        float down = 0;                                // which share of its height
    };
    std::vector<Part> within_;                         // from the outermost in, since some are made anew
    float down_page_ = 0;                              // at the beginning one reads above, at the end below
};
