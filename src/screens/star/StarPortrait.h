// One star alone, alive, for cards that speak of it. Its light falls on what stands around it.
#pragma once
#include "platform/canvas/Material.h"
#include "platform/tree/Node.h"
#include "rules/galaxy/StarSystem.h"

class StarPortrait : public Fluent<StarPortrait> {
public:
    explicit StarPortrait(const Star& star);

protected:
    void build() override;
    void step(double dt) override;

private:
    Star star_;
    std::shared_ptr<Material> shader_;
    double time_ = 0;
};
