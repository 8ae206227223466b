// The weather over what the expedition does not see, and the shade over what it only remembers.
#pragma once
#include "platform/textures/Image.h"
#include "platform/tree/Node.h"
#include "rules/planetary_ops/Field.h"

class ExplorationFog : public Fluent<ExplorationFog> {
public:
    explicit ExplorationFog(const Field& field);

protected:
    void step(double dt) override;
    void draw(Canvas& canvas) override;

private:
    void show_sight();

    const Field& field_;
    Image mask_{ExplorationGrid::COLUMNS, ExplorationGrid::ROWS, {0, 0, 0, 1}};
    Texture mask_texture_;
    int shown_ = -1;                                   // the look around that the mask shows
};
