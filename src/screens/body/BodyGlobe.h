// A small globe of one world, as the system map paints it, for cards that speak of it. The body screen has the large one.
#pragma once
#include "base/colour.h"
#include "platform/canvas/Material.h"
#include "platform/tree/Node.h"
#include "rules/galaxy/StarSystem.h"

class BodyGlobe : public Fluent<BodyGlobe> {
public:
    void show_world(const Bodies& bodies, int64_t index, const Star& star);   // in the light of its star

protected:
    void build() override;
    void step(double dt) override;
    void resized() override;
    void draw(Canvas& canvas) override;

private:
    void paint();
    void draw_rocks(Canvas& canvas) const;

    std::shared_ptr<Material> shader_;
    Handle<Node> disc_;
    List bodies_;
    int64_t index_ = 0;
    Colour dark_rock_, light_rock_;
    bool belt_ = false;
    Timer again_;
    float extent_ = 1;
    double spin_ = 0, time_ = 0;
};
