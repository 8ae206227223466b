#include "platform/layout/Containers.h"

#include "platform/layout/Layout.h"
#include "platform/layout/Seats.h"

namespace {

float justified(Align align, float spare) {
    if (spare <= 0 || align == Align::Begin) return 0;
    return align == Align::End ? spare : std::floor(spare / 2);
}

float widest(const Members& nodes) {
    float widest = 0;
    for (Node& node : nodes) widest = std::max(widest, node.least_width());
    return widest;
}

}


// Box

Node& Box::spacer(float ratio) {
    Node& node = add<Node>();
    node.expand(ratio);
    node.pointer(Pointer::Ignore);
    return node;
}

bool Box::stands(float width) {
    if (upright_ || width < below_) return true;
    if (below_ < 0) return false;

    Seats seats;
    for (Node& child : members()) seats.add(child.least_width(), 0);
    return seats.sum(gap_) > width;
}

float Box::content_width() {
    float widest = 0, sum = -gap_;
    for (Node& child : members()) {
        float width = child.least_width();
        widest = std::max(widest, width);
        sum += width + gap_;
    }
    return upright_ || below_ >= 0 ? widest : std::max(sum, 0.0f);
}

void Box::share_widths(Seats& seats, float width) {
    for (Node& child : members()) seats.add(child.least_width(), child.wishes().x.ratio);
    seats.share(width, gap_);
}

float Box::content_height(float width) {
    if (stands(width)) {
        float sum = -gap_;
        for (Node& child : members()) sum += child.least_height(width_in_share(child, width)) + gap_;
        return std::max(sum, 0.0f);
    }

    Seats widths;
    share_widths(widths, width);
    float highest = 0;
    size_t i = 0;
    for (Node& child : members())
        highest = std::max(highest, child.least_height(width_in_share(child, widths.size(i++))));
    return highest;
}

void Box::arrange(Vec2 size) {
    const bool stands = this->stands(size.x);
    Seats seats;
    if (stands) {
        for (Node& child : members())
            seats.add(child.least_height(width_in_share(child, size.x)), child.wishes().y.ratio);
        seats.share(size.y, gap_);
    } else {
        share_widths(seats, size.x);
    }

    float at = justified(justify_, (stands ? size.y : size.x) - seats.sum(gap_));
    size_t i = 0;
    for (Node& child : members()) {
        float length = seats.size(i++);
        seat(child, stands ? Rect(0, at, size.x, length) : Rect(at, 0, length, size.y));
        at += length + gap_;
    }
}


// Flow

float Flow::content_width() { return widest(members()); }

// Breaks by least widths, then shares each line like a row. `visit` gets each line with its first and last child.
template <class Visit> void Flow::each_line(float width, Visit visit) {
    const Members all = members();
    for (auto first = all.begin(), end = all.end(); first != end;) {
        auto last = first;
        Seats line;
        float used = 0;
        for (; last != end; ++last) {
            float least = (*last).least_width();
            if (line.count() > 0 && used + gap_ + least > width) break;
            used += (line.count() > 0 ? gap_ : 0) + least;
            line.add(least, (*last).wishes().x.ratio);
        }
        line.share(width, gap_);

        float height = 0;
        size_t i = 0;
        for (auto at = first; at != last; ++at)
            height = std::max(height, (*at).least_height(width_in_share(*at, line.size(i++))));
        visit(line, first, last, height);
        first = last;
    }
}

float Flow::content_height(float width) {
    float sum = -line_gap_;
    each_line(width, [&](Seats&, auto&, auto&, float height) { sum += height + line_gap_; });
    return std::max(sum, 0.0f);
}

void Flow::arrange(Vec2 size) {
    float y = 0;
    each_line(size.x, [&](Seats& line, auto& first, auto& last, float height) {
        const bool final_line = !(last != members().end());
        const float spare = size.x - line.sum(gap_);
        float x = justified(justify_, spare);
        size_t i = 0;
        for (auto at = first; at != last; ++at, ++i) {
            if (last_to_end_ && final_line && i + 1 == line.count() && spare > 0) x = size.x - line.size(i);
            seat(*at, {x, y, line.size(i), height});
            x += line.size(i) + gap_;
        }
        y += height + line_gap_;
    });
}


// Grid

Grid& Grid::columns(int columns) {
    columns = std::max(columns, 1);
    const bool while_resized = Layout::telling();
    if (columns_ == columns && set_while_resized_ == while_resized) return *this;
    columns_ = columns;
    set_while_resized_ = while_resized;
    content_changed();
    return *this;
}

void Grid::measure_columns(Seats& seats, int columns) {
    size_t i = 0;
    for (Node& child : members()) {
        const float least = child.least_width(), ratio = child.wishes().x.ratio;
        if (i < size_t(columns)) seats.add(least, ratio);
        else seats.raise(i % size_t(columns), least, ratio);
        ++i;
    }
}

// Columns that follow the width must not hold the grid wide, or it would never hear that it became narrower.
float Grid::content_width() {
    Seats seats;
    measure_columns(seats, follows_width() ? 1 : columns_);
    return seats.sum(gap_);
}

int Grid::columns_at(float width) {
    if (!follows_width()) return columns_;
    if (cell_width_ > 0) {
        Seats widest;
        measure_columns(widest, 1);
        float cell = std::max(cell_width_, widest.sum(0));
        return std::max(1, int((width + gap_) / (cell + gap_)));
    }
    for (int columns = columns_; columns > 1; --columns) {
        Seats seats;
        measure_columns(seats, columns);
        if (seats.sum(gap_) <= width) return columns;
    }
    return 1;
}

void Grid::share_columns(Seats& seats, float width) {
    const int columns = columns_at(width);
    if (cell_width_ > 0)
        for (int i = 0; i < columns; ++i) seats.add(0, 1);
    else
        measure_columns(seats, columns);
    seats.share(width, gap_);
}

float Grid::content_height(float width) {
    Seats columns;
    share_columns(columns, width);
    float sum = 0, highest = 0;
    size_t i = 0;
    for (Node& child : members()) {
        const size_t column = i++ % columns.count();
        if (column == 0) {
            sum += highest + (i > 1 ? line_gap_ : 0);
            highest = 0;
        }
        highest = std::max(highest, child.least_height(width_in_share(child, columns.size(column))));
    }
    return sum + highest;
}

void Grid::arrange(Vec2 size) {
    Seats columns;
    share_columns(columns, size.x);
    Seats rows;
    size_t i = 0;
    for (Node& child : members()) {
        const size_t column = i++ % columns.count();
        const float least = child.least_height(width_in_share(child, columns.size(column)));
        if (column == 0) rows.add(least, child.wishes().y.ratio);
        else rows.raise(rows.count() - 1, least, child.wishes().y.ratio);
    }
    rows.share(size.y, line_gap_);

    Vec2 at;
    i = 0;
    for (Node& child : members()) {
        const size_t column = i % columns.count(), row = i / columns.count();
        if (column == 0 && row > 0) at = {0, at.y + rows.size(row - 1) + line_gap_};
        seat(child, {at, {columns.size(column), rows.size(row)}});
        at.x += columns.size(column) + gap_;
        ++i;
    }
}


// Margin

Margin& Margin::margins(float left, float top, float right, float bottom) {
    const float margin[4] = {left, top, right, bottom};
    if (std::equal(margin, margin + 4, margin_)) return *this;
    std::copy(margin, margin + 4, margin_);
    content_changed();
    return *this;
}

float Margin::content_width() { return widest(members()) + margin_[0] + margin_[2]; }

float Margin::content_height(float width) {
    const float room = std::max(width - margin_[0] - margin_[2], 0.0f);
    float highest = 0;
    for (Node& child : members()) highest = std::max(highest, child.least_height(width_in_share(child, room)));
    return highest + margin_[1] + margin_[3];
}

void Margin::arrange(Vec2 size) {
    const Rect inside(margin_[0], margin_[1], std::max(size.x - margin_[0] - margin_[2], 0.0f),
                      std::max(size.y - margin_[1] - margin_[3], 0.0f));
    for (Node& child : members()) tight_ ? place(child, inside) : seat(child, inside);
}


// Panel

Panel& Panel::style(const StyleBox& style) {
    if (style_ == style) return *this;
    style_ = style;
    margins(style.margin[0], style.margin[1], style.margin[2], style.margin[3]);
    redraw();
    return *this;
}

void Panel::draw(Canvas& canvas) { canvas.box(style_, area()); }


// Center

float Center::width_in(Node& child, float room) const {
    return std::max(child.least_width(), std::min(limit_.x, room));
}

float Center::content_width() { return widest(members()); }

float Center::content_height(float width) {
    float highest = 0;
    for (Node& child : members()) highest = std::max(highest, child.least_height(width_in(child, width)));
    return highest;
}

void Center::arrange(Vec2 size) {
    for (Node& child : members()) {
        const float width = width_in(child, size.x);
        const float height = std::max(child.least_height(width), std::min(limit_.y, size.y));
        place(child, {std::floor((size.x - width) / 2), std::floor((size.y - height) / 2), width, height});
    }
}
