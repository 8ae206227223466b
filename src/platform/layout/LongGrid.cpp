#include "platform/layout/LongGrid.h"

#include "base/numbers.h"
#include "platform/layout/Scroll.h"

namespace {

constexpr float AHEAD = 0.5f;                          // of a page, above and below, so that scrolling shows no gaps

}


void LongGrid::fill(int count, Make make) {
    free_children();
    cells_.clear();
    count_ = std::max(count, 0);
    make_ = std::move(make);
    content_changed();
    if (in_tree()) later_once("renew", [this] { renew(); });
}

LongGrid& LongGrid::columns(int fewest, int most) {
    fewest_ = std::max(fewest, 1);
    most_ = std::max(most, fewest_);
    content_changed();
    return *this;
}

Node* LongGrid::cell(int index) const {
    auto found = std::find_if(cells_.begin(), cells_.end(), [=](const Cell& cell) { return cell.index == index; });
    return found == cells_.end() ? nullptr : found->node.get();
}

int LongGrid::columns_in(float width) const { return clamp(int((width + gap_) / (cell_.x + gap_)), fewest_, most_); }

Rect LongGrid::rect_of(int index) const {
    const int columns = columns_in(width()), column = index % columns;
    const float room = width() - gap_ * float(columns - 1);
    const float from = std::round(room * float(column) / float(columns)), to = std::round(room * float(column + 1) / float(columns));
    return {from + gap_ * float(column), float(index / columns) * (cell_.y + gap_), to - from, cell_.y};
}


// Layout

float LongGrid::content_height(float width) {
    const int columns = columns_in(width);
    return height_of((count_ + columns - 1) / columns);
}

void LongGrid::arrange(Vec2) {
    for (Cell& cell : cells_)
        if (cell.node) place(*cell.node, rect_of(cell.index));
}

void LongGrid::entered() {
    if (auto* scroll = above<Scroll>()) scroll->scrolled.connect(this, [this] { renew(); });
}

void LongGrid::notified(Notice notice) {
    if (notice == Notice::Resized || notice == Notice::Moved || notice == Notice::Shown) later_once("renew", [this] { renew(); });
}

// What is near the sight exists, all else goes.
void LongGrid::renew() {
    auto* scroll = above<Scroll>();
    if (!scroll || !make_ || width() <= 0) return;

    const float page = scroll->page().y, from = -rect_in(*scroll).y;
    const int columns = columns_in(width());
    const int first = std::max(0, int((from - page * AHEAD) / (cell_.y + gap_))) * columns;
    const int end = std::min(count_, (int((from + page * (1 + AHEAD)) / (cell_.y + gap_)) + 1) * columns);

    std::vector<Cell> near;
    for (Cell& cell : cells_) {
        if (cell.index >= first && cell.index < end) near.push_back(cell);
        else if (cell.node) cell.node->free();
    }
    cells_ = near;
    for (int i = first; i < end; ++i) {
        auto place = std::find_if(cells_.begin(), cells_.end(), [=](const Cell& cell) { return cell.index >= i; });
        if (place != cells_.end() && place->index == i) continue;
        Node& made = adopt(make_(i), int(place - cells_.begin()));   // in order, since Tab follows the tree
        cells_.insert(place, {i, &made});
    }
}
