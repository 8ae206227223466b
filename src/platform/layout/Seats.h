// Sharing the room of one axis among children. Those that expand divide what is left by their ratios, but nobody gets
// less than the least size; no unit is lost by rounding.
#pragma once
#include "base/geometry.h"

#include <vector>

class Seats {
public:
    Seats() : begin_(pool().size()) {}
    ~Seats() { pool().resize(begin_); }
    Seats(const Seats&) = delete;
    Seats& operator=(const Seats&) = delete;

    void add(float least, float ratio) { pool().push_back({least, ratio, least, false}); ++count_; }
    void raise(size_t i, float least, float ratio);    // at least this much
    size_t count() const { return count_; }
    float least(size_t i) const { return pool()[begin_ + i].least; }
    float size(size_t i) const { return pool()[begin_ + i].size; }
    float sum(float gap) const;                        // of the present sizes with the gaps between them
    void share(float room, float gap);

private:
    // All of them lie on one stack, so that measuring allocates nothing. Only the latest may grow.
    struct Seat { float least, ratio, size; bool settled; };
    static std::vector<Seat>& pool();
    size_t begin_, count_ = 0;
};
