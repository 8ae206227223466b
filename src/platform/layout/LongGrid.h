// Very many cells of one size, of which only those near the sight exist: a journal of thousands of cards opens at once.
// It stands in a Scroll, makes cells as they come near and frees them when they are far.
#pragma once
#include "platform/tree/Node.h"

class LongGrid : public Fluent<LongGrid> {
public:
    using Make = std::function<Owned<Node>(int index)>;

    // As many equal columns as fit with this width, each cell this high.
    LongGrid(Vec2 least_cell, float gap = 0) : cell_(least_cell), gap_(gap) {}

    void fill(int count, Make make);                   // all cells anew
    LongGrid& columns(int fewest, int most);
    int count() const { return count_; }
    Node* cell(int index) const;                       // null while it does not exist
    Rect rect_of(int index) const;                     // also of those that do not exist

protected:
    float content_width() override { return cell_.x; }
    float content_height(float width) override;
    void arrange(Vec2 size) override;
    void entered() override;
    void notified(Notice notice) override;

private:
    struct Cell { int index; Handle<Node> node; };

    int columns_in(float width) const;
    float height_of(int rows) const { return rows > 0 ? float(rows) * (cell_.y + gap_) - gap_ : 0; }
    void renew();

    Vec2 cell_;
    float gap_;
    int fewest_ = 1, most_ = 1000, count_ = 0;
    Make make_;
    std::vector<Cell> cells_;                          // those that exist, by index
};
