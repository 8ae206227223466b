// The small widgets of the hub kit: each shows one value or can be pressed.
#pragma once
#include "base/numbers.h"
#include "kit/hub/HubKit.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonIcon.h"
#include "kit/widgets/NeonProgress.h"
#include "platform/layout/Containers.h"
#include "rules/core/Reward.h"

namespace HubKit {

// Chips on a pane of glass, and tags, which have none. Tones: "", "lit", "gold", "rose" or "dim".
Chip::Content chip_of(const Text& icon, const Text& value, const Text& caption = {}, bool lit = false, bool dim = false);
Chip::Content tag_of(const Text& icon, const Text& value, const Text& caption = {}, const Text& tone = {});
Chip& chip(Node& in, const Text& icon, const Text& value, const Text& caption = {}, bool lit = false, bool dim = false);
Chip& tag(Node& in, const Text& icon, const Text& value, const Text& caption = {}, const Text& tone = {});
void reward_chips(Node& in, const Reward& reward, bool lit = false);   // a tag for each thing that is given


// A button that draws all of itself.
class DrawnButton : public Fluent<DrawnButton, Button> {
public:
    DrawnButton();

protected:
    float hover() const { return enabled() && hovered() ? 1.0f : 0.0f; }
    float content_width() override { return 0; }
    float content_height(float) override { return 0; }
};


// A round gauge with its value inside and a caption below. Side by side they share the width.
class Ring : public Fluent<Ring> {
public:
    explicit Ring(float diameter = 58, const Colour& colour = palette::NEON_BLUE);
    Ring& ratio(double ratio) { share_.to(*this, float(clamp(ratio, 0.0, 1.0)), UiKit::T_COUNT); return *this; }
    Ring& value(const Text& value) { return redraw_with(value_, value); }
    Ring& caption(const Text& caption) { return refit_with(caption_, caption); }
    Ring& dim(bool dim) { return redraw_with(dim_, dim); }

protected:
    float content_width() override;
    float content_height(float) override { return std::round(u(diameter_) + fs(11) + u(8)); }
    void draw(Canvas& canvas) override;

private:
    float diameter_;
    UiKit::Gliding share_;
    Text value_, caption_;
    Colour colour_;
    bool dim_ = false;
};

// A large value with icon, caption and, when wanted, a trend and a thin bar.
class StatCard : public Fluent<StatCard> {
public:
    explicit StatCard(const Text& icon = {}, const Text& value = {}, const Text& caption = {}, double ratio = -1);
    StatCard& value(const Text& value) { return redraw_with(value_, value); }
    StatCard& ratio(double ratio);                     // -1: no bar
    StatCard& trend(int way, const Text& text = {});   // above 0 up, below 0 down
    StatCard& lit(bool lit) { return redraw_with(lit_, lit); }
    StatCard& dim(bool dim) { return redraw_with(dim_, dim); }

protected:
    float content_width() override { return u(120); }
    float content_height(float) override { return std::round(u(ratio_ >= 0 ? 72 : 64)); }
    void draw(Canvas& canvas) override;

private:
    float draw_trend(Canvas& canvas, float x, float cy) const;
    void draw_bar(Canvas& canvas) const;

    Text icon_, value_, caption_, trend_text_;
    Texture picture_;
    double ratio_;
    int trend_ = 0;
    bool lit_ = false, dim_ = false;
};

// Whatever its owner puts into it can be pressed. All children get the same room.
class Pressable : public Fluent<Pressable, DrawnButton> {
protected:
    float content_width() override;
    float content_height(float width) override;
    void arrange(Vec2 size) override;
    void draw(Canvas&) override {}
};

// The same on a plate.
class Pill : public Fluent<Pill, Pressable> {
public:
    explicit Pill(bool aubergine = false) : aubergine_(aubergine) {}
    Pill& lit(bool lit) { return redraw_with(lit_, lit); }

protected:
    void draw(Canvas& canvas) override;

private:
    bool aubergine_, lit_ = false;
};

// One of several. The owner answers `picked` and sets the current one.
class Seg : public Fluent<Seg> {
public:
    struct Item {
        Text id, text, icon, tip;
        bool disabled = false;
        friend bool operator==(const Item&, const Item&) = default;
    };

    Seg();
    Seg& items(std::vector<Item> items) { return redraw_with(items_, std::move(items)); }
    Seg& current(const Text& id) { return redraw_with(current_, id); }
    const Text& current() const { return current_; }

    Signal<Text> picked;

protected:
    float content_height(float) override { return std::max(u(40), 38.0f); }
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;
    void notified(Notice notice) override;
    Text tooltip_at(Vec2 point) const override;

private:
    Rect part(int index) const;
    int part_at(Vec2 point) const;
    void draw_part(Canvas& canvas, int index) const;

    std::vector<Item> items_;
    Text current_;
    int over_ = -1;
    TapWatch tap_;
};

// A pane of glass with room around its children.
class GlassBox : public Fluent<GlassBox, Margin> {
public:
    explicit GlassBox(float pad = 10, float level = 0, bool aubergine = false);
    GlassBox& level(float level) { return redraw_with(level_, level); }

protected:
    void draw(Canvas& canvas) override;

private:
    float level_;
    bool aubergine_;
};

}
