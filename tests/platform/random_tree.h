// Trees of all containers with random wishes, for the test of layout. A plan holds only the wishes: building it anew
// and laying it out once must give what the living tree came to after all its changes.
#pragma once
#include "base/random.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"

// A text of words whose widths are known. It wraps when told to.
class Words : public Fluent<Words> {
public:
    Words(int64_t seed, int count, bool wraps) : seed_(seed), count_(count), wraps_(wraps) {}
    void set(int64_t seed, int count) {
        seed_ = seed;
        count_ = count;
        content_changed();
    }

protected:
    float content_width() override { return wraps_ ? 0 : lines(1e9f).x; }
    float content_height(float width) override { return 17 * lines(wraps_ ? width : 1e9f).y; }

private:
    Vec2 lines(float width) const {
        Random random(seed_);
        float widest = 0, line = 0, count = count_ > 0 ? 1 : 0;
        for (int i = 0; i < count_; ++i) {
            float word = float(random.whole(5, 60));
            if (line > 0 && line + 4 + word > width) {
                ++count;
                line = 0;
            }
            line += (line > 0 ? 4 : 0) + word;
            widest = std::max(widest, line);
        }
        return {widest, count};
    }

    int64_t seed_;
    int count_;
    bool wraps_;
};

struct Plan {
    enum Kind { Plain, Text, WrappedText, InRow, InColumn, InFlow, InGrid, InMargin, InCenter, InScroll, KINDS };

    Kind kind = Plain;
    int64_t seed = 0;
    int words = 0, columns = 1;
    float gap = 0, line_gap = 0, cell = 0, below = 0;
    bool turns = false, to_end = false;
    Align justify = Align::Begin;
    float margin[4] = {};
    Vec2 limit;
    Scrolling x = Scrolling::Off, y = Scrolling::Off;

    Vec2 least, ratio;
    int fit_x = 3, fit_y = 3;                          // 3 fills
    float zoom = 1;
    bool visible = true;
    bool pinned = false;
    Vec2 pin;
    Rect place, fractions;

    Plan* parent = nullptr;
    std::vector<std::unique_ptr<Plan>> children;
    Node* live = nullptr;

    bool is_text() const { return kind == Text || kind == WrappedText; }
    Owned<Node> make() const;                          // without its children
    void wish(Node& node) const;
    Owned<Node> build() const;                         // with them
};

class RandomTree {
public:
    explicit RandomTree(int64_t seed);

    void change();                                     // one random change, to the plan and to the living tree
    void lay_out();
    bool sometimes(double chance) { return random_.real() < chance; }

    // What is wrong with the present rectangles; empty: nothing.
    std::string faults();

private:
    std::unique_ptr<Plan> random_plan();
    void random_wishes(Plan& plan);
    void grow(Plan& parent);
    Plan& any();
    float units(int from, int to) { return float(random_.whole(from, to)); }

    Random random_;
    std::vector<Plan*> all_;
    std::unique_ptr<Plan> plan_;
    Owned<Node> live_;
    Vec2 window_;
};
