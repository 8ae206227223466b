// A devourer at work or on its way, in the light that it bends around itself. Lenses are dear: there are two at most, all
// others and weak devices draw a ring.
#pragma once
#include "platform/tree/Node.h"

class DevourerArt : public Fluent<DevourerArt> {
public:
    DevourerArt();
    ~DevourerArt() override;

    DevourerArt& tier(int64_t tier);                   // 1 to 5
    DevourerArt& heading(Vec2 heading);
    DevourerArt& moving(bool moving);
    DevourerArt& devouring(bool devouring);

protected:
    void build() override;
    void resized() override;
    void step(double dt) override;
    void draw(Canvas& canvas) override;

private:
    void bend_light();
    void draw_ring(Canvas& canvas) const;
    void draw_picture(Canvas& canvas) const;
    void draw_silhouette(Canvas& canvas) const;
    void draw_trail(Canvas& canvas) const;
    bool mirrored() const { return heading_.x > 0; }

    int64_t tier_ = 0;
    Vec2 heading_ = {1, 0};
    bool moving_ = false, devouring_ = false;
    float move_share_ = 0, devour_share_ = 0;          // both follow smoothly
    double time_ = 0;
    std::shared_ptr<Material> lens_;                   // null without one
    Handle<Node> lens_area_;
    Texture picture_;
    Colour colour_;
};
