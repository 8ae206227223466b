// A galaxy in little: its light and its suns as dots.
#pragma once
#include "screens/galaxy/GalaxyLight.h"
#include "screens/galaxy/ShaderPicture.h"

class GalaxyMiniature : public Fluent<GalaxyMiniature> {
public:
    GalaxyMiniature(const Text& galaxy, bool open);

protected:
    void build() override;
    void draw(Canvas& canvas) override;

private:
    struct Dot {
        Vec2 at;
        Colour colour;
    };

    Text galaxy_;
    bool open_;
    std::vector<Dot> suns_;
    Handle<ShaderPicture> light_;
};
