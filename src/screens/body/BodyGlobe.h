// One world or star, as large as its place allows. A drag turns it, the wheel and two fingers bring it closer.
#pragma once
#include "base/colour.h"
#include "platform/canvas/Material.h"
#include "platform/tree/Node.h"

class BodyGlobe : public Fluent<BodyGlobe> {
public:
    BodyGlobe() { pointer(Pointer::Stop); }

    void show_world(const List& bodies, int64_t index, const Record& star);   // in the light of its star
    void show_star(const Record& star);
    void scan(double progress);                        // a line of light runs over it; negative: none

protected:
    void build() override;
    void step(double dt) override;
    void resized() override;
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;

private:
    enum Kind : unsigned char { World, Star, Belt };

    void zoom(float factor);
    void place();
    void draw_rocks(Canvas& canvas) const;
    void draw_beam(Canvas& canvas) const;
    float radius() const;

    Kind kind_ = World;
    std::shared_ptr<Material> shader_;
    Handle<Node> disc_, beam_;
    Record star_;
    Colour dark_rock_, light_rock_;
    float extent_ = 1, zoom_ = 1;
    double turn_ = 0, spin_ = 0, time_ = 0, scan_ = -1;
};
