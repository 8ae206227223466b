// A building as a picture to choose it by.
#pragma once
#include "platform/tree/Node.h"

class BuildingIcon : public Fluent<BuildingIcon> {
public:
    explicit BuildingIcon(const Text& id, float size = 60, int64_t level = 1);
    BuildingIcon& before(const Texture& scene);        // stands in front of a picture, and is wider then

protected:
    void draw(Canvas& canvas) override;

private:
    Text id_;
    float size_;
    int64_t level_;
    Texture scene_;
};
