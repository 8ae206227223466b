// The glowing line that glides to the chosen tab of a row.
#pragma once
#include "kit/widgets/NeonButton.h"

class TabSlider : public Fluent<TabSlider> {
public:
    static TabSlider& attach(Node& tabs);
    explicit TabSlider(Node& tabs);

    void move_to(NeonButton& tab);

protected:
    void build() override;
    void step(double dt) override;
    void draw(Canvas& canvas) override;

private:
    void watch(NeonButton& tab);
    void snap();
    void take(const Rect& place);

    Handle<Node> tabs_;
    std::vector<Handle<NeonButton>> watched_;
    Handle<NeonButton> target_;
    Tween move_;
};
