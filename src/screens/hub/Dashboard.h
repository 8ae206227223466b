// The overview of the headquarters: the next thing to do, and four boxes that can be folded.
#pragma once
#include "kit/hub/HubWidgets.h"
#include "screens/hub/HubDash.h"

class DashBanner;
class DashBox;
class DashLine;
class DashLines;
class TaskBoost;

class Dashboard : public Fluent<Dashboard, Column> {
public:
    Dashboard() : Fluent(HubKit::u(8)) {}

    void tick();                                       // each second while it is seen
    void refresh();
    void fill_height(float height);                    // lines grow a little where there is room

protected:
    void build() override;

private:
    Handle<DashLine> now_;
    Handle<HubWidgets::AutoGrid> grid_;
    std::vector<Handle<DashBox>> boxes_;               // as HubDash::IDS
};


class DashBox : public Fluent<DashBox, Panel> {
public:
    explicit DashBox(const Text& id);

    void apply(const HubDash::Content& content);
    bool folded() const { return folded_; }
    int lines_shown() const { return lines_shown_; }
    void line_height(float height);

    static bool is_collapsed(const Text& id);          // as the player left it; folded on phones at first
    static void set_collapsed(const Text& id, bool folded);

protected:
    void build() override;

private:
    void fold(bool folded);
    void add_header(Node& column);
    void add_queue_buttons();
    void show_line(size_t index, const HubDash::Line* data);

    struct Made {
        Handle<Row> holder;
        Handle<DashLine> line;
        Handle<TaskBoost> boost;
    };

    Text id_;
    bool folded_ = false;
    int lines_shown_ = 0;
    Handle<Label> title_, summary_, empty_;
    Handle<Drawing> chevron_;
    Handle<DashBanner> banner_;
    Handle<Column> body_;
    Handle<DashLines> lines_;
    Handle<Row> screens_;
    Handle<NeonButton> boost_;
    Handle<Node> boost_room_;
    std::vector<Made> made_;
};

class DashLine : public Fluent<DashLine, HubKit::DrawnButton> {
public:
    explicit DashLine(bool lit = false);
    void set_data(const HubDash::Line& line);

protected:
    float content_height(float) override { return std::round(HubKit::u(lit_ ? 44 : 34)); }
    void draw(Canvas& canvas) override;

private:
    void draw_bar(Canvas& canvas, float left, float right, const Colour& colour) const;

    bool lit_;                                         // on a pane of its own
    HubDash::Line line_;
    Texture picture_;
};

// Lines below each other that share the room there is, within limits.
class DashLines : public Fluent<DashLines> {
public:
    void wished(float height);

protected:
    float content_height(float) override;
    void arrange(Vec2 size) override;

private:
    int count();
    float wished_ = 0;
};

// One picture of the atlas, at the right edge.
class DashBanner : public Fluent<DashBanner> {
public:
    explicit DashBanner(const Text& id, float alpha = 0.85f);

protected:
    void draw(Canvas& canvas) override;

private:
    int cell_;
    float alpha_;
    Texture picture_;
};
