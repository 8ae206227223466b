// Short notices at the upper edge: an icon, a title, a line or three, and how long they stay. A few at a time, the rest
// wait; the same notice again counts up.
#pragma once
#include "kit/Motion.h"
#include "platform/widgets/Label.h"
#include "rules/core/ToastHub.h"

#include <deque>

class ToastStack;

class NeonToast : public Fluent<NeonToast> {
public:
    static constexpr double SECONDS = 4, SECONDS_IMPORTANT = 6;

    static NeonToast* push(Node& from, const Toast& toast);            // null while it has to wait
    static NeonToast* toast(Node& from, const Text& text, const Colour& accent = palette::NEON_BLUE, double seconds = SECONDS);
    static std::vector<NeonToast*> visible_cards(Node& host);
    static size_t queued(Node& host);
    static int max_visible();
    static void relayout(Node& from);                  // something on the host changed its size

    explicit NeonToast(const Toast& toast);
    const Toast& data() const { return toast_; }
    void dismiss();

protected:
    void build() override;
    void step(double dt) override;
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;

private:
    friend class ToastStack;
    void repeat(int64_t more);
    float fit(float width);                            // its height
    void place(float y);

    Toast toast_;
    double left_ = 0;
    bool closing_ = false, fresh_ = true;
    float x_ = 0, resting_y_ = 0, drop_ = 0;
    Tween slide_;
    Handle<Label> title_, text_;
};

// Where a host keeps its notices.
class ToastStack : public Fluent<ToastStack> {
public:
    static ToastStack* find(Node& host);
    static ToastStack& of(Node& host);                 // made on first use
    static Node& host_of(Node& from);                  // the widget at the top of its branch

    explicit ToastStack();
    NeonToast* add_notice(const Toast& toast);
    std::vector<NeonToast*> cards() const;             // without those that are leaving
    size_t waiting() const { return queue_.size(); }
    void pump();
    void arrange_cards(bool animated);

protected:
    void resized() override { arrange_cards(false); }

private:
    std::deque<Toast> queue_;
};
