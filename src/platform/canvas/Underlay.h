// What lies below all that has been moving lately, kept as a picture: a page that scrolls costs the page, not the panes it
// lies on.
#pragma once
#include "platform/canvas/Traces.h"
#include "platform/textures/Texture.h"

class Underlay {
public:
    size_t top() const { return top_; }                // the node that lies on it; 0: there is none
    void check(const Traces& traces, const std::vector<Traces::Area>& changed);
    void follow(const std::vector<Traces::Area>& changed);   // after these are painted: next time it may end elsewhere
    void forget();

    bool holds(const Rect& area) const;
    const Texture& picture() const { return picture_; }
    void keep(uint32_t target, Vec2 pixels, const Rect& area);

private:
    static constexpr int PICTURES = 6;                 // decide together where it ends

    template <class Visit> bool all_tiles(const Rect& area, Visit visit) const;

    size_t top_ = 0, lowest_ = size_t(-1);
    int seen_ = 0;
    Texture picture_;
    std::vector<bool> held_;                           // tiles that are up to date, row by row; empty: none
};
