// Containers: they place their children and ask no more room than these need. Hidden children take neither room nor
// gap. Sizes are whole units; what does not fit sticks out at the end, nobody is squeezed below the least size.
#pragma once
#include "platform/tree/Node.h"

// One after the other, side by side or below each other. Children that expand share the spare room.
class Box : public Fluent<Box> {
public:
    explicit Box(bool upright, float gap = 0) : upright_(upright), gap_(gap) {}

    Box& gap(float gap) { return refit_with(gap_, gap); }
    Box& justify(Align align) { return refit_with(justify_, align); } // where they stand when none expands
    Box& upright(bool upright) { return refit_with(upright_, upright); } // may change at any time
    Box& upright_below(float width = 0) { return refit_with(below_, width); } // upright when narrower, or when they do not fit side by side
    Node& spacer(float ratio = 1);                     // takes spare room, shows nothing

protected:
    float content_width() override;
    float content_height(float width) override;
    void arrange(Vec2 size) override;

private:
    bool stands(float width);
    void share_widths(class Seats& seats, float width);

    bool upright_;
    Align justify_ = Align::Begin;
    float gap_, below_ = -1;                           // below 0: it never turns by itself
};

class Row : public Fluent<Row, Box> {
public:
    explicit Row(float gap = 0) : Fluent(false, gap) {}
};

class Column : public Fluent<Column, Box> {
public:
    explicit Column(float gap = 0) : Fluent(true, gap) {}
};

// Lines that break like text.
class Flow : public Fluent<Flow> {
public:
    explicit Flow(float gap = 0) : Flow(gap, gap) {}
    Flow(float gap, float line_gap) : gap_(gap), line_gap_(line_gap) {}

    Flow& justify(Align align) { return refit_with(justify_, align); }
    Flow& last_to_end(bool last_to_end = true) { return refit_with(last_to_end_, last_to_end); } // the last child keeps to the right edge

protected:
    float content_width() override;
    float content_height(float width) override;
    void arrange(Vec2 size) override;

private:
    template <class Visit> void each_line(float width, Visit visit);

    float gap_, line_gap_;
    Align justify_ = Align::Begin;
    bool last_to_end_ = false;
};

// Columns as wide as their widest child, rows as high as their highest.
class Grid : public Fluent<Grid> {
public:
    explicit Grid(int columns = 1, float gap = 0) : Grid(columns, gap, gap) {}
    Grid(int columns, float gap, float line_gap) : columns_(columns), gap_(gap), line_gap_(line_gap) {}

    Grid& columns(int columns);                        // also from its own resized()
    Grid& cell_width(float least) { return refit_with(cell_width_, least); } // as many equal columns as fit with this width
    int columns() const { return columns_; }

protected:
    float content_width() override;
    float content_height(float width) override;
    void arrange(Vec2 size) override;

private:
    bool follows_width() const { return cell_width_ > 0 || set_while_resized_; }
    int columns_at(float width);
    void measure_columns(class Seats& seats, int columns);
    void share_columns(class Seats& seats, float width);

    int columns_;
    float gap_, line_gap_, cell_width_ = 0;
    bool set_while_resized_ = false;
};

// Room around; all children get the same rectangle inside.
class Margin : public Fluent<Margin> {
public:
    explicit Margin(float all = 0) : Margin(all, all) {}
    Margin(float x, float y) : Margin(x, y, x, y) {}
    Margin(float left, float top, float right, float bottom) : margin_{left, top, right, bottom} {}

    Margin& margins(float left, float top, float right, float bottom);
    Margin& tight(bool tight = true) { return refit_with(tight_, tight); } // no more room than there is, also for who asks for more

protected:
    float content_width() override;
    float content_height(float width) override;
    void arrange(Vec2 size) override;

private:
    float margin_[4];
    bool tight_ = false;
};

// A drawn box whose margins are room around the children.
class Panel : public Fluent<Panel, Margin> {
public:
    explicit Panel(const StyleBox& style = {}) { this->style(style); }

    Panel& style(const StyleBox& style);
    const StyleBox& style() const { return style_; }

protected:
    void draw(Canvas& canvas) override;

private:
    StyleBox style_;
};

// In the middle, on whole units, no larger than the limit unless they must; 0: as small as they can.
class Center : public Fluent<Center> {
public:
    explicit Center(Vec2 limit = {}) : limit_(limit) {}

    Center& limit(Vec2 limit) { return refit_with(limit_, limit); }

protected:
    float content_width() override;
    float content_height(float width) override;
    void arrange(Vec2 size) override;

private:
    float width_in(Node& child, float room) const;

    Vec2 limit_;
};
