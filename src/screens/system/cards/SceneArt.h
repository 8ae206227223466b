// A picture of a place with two cut corners, and the choice of one: a landscape for each world, a view for each
// structure, always the same for the same name.
#pragma once
#include "base/palette.h"
#include "platform/textures/Texture.h"
#include "platform/tree/Node.h"

class SceneArt : public Fluent<SceneArt> {
public:
    static Text land_for(const Text& world_type, const Text& world_name);          // "" for none
    static Text struct_for(const Text& key, const List& tags = {});
    static Texture texture_of(const Text& scene);

    SceneArt() { min_height(56).pointer(Pointer::Ignore).hide(); }
    void show_picture(const Texture& picture, const Colour& edge = palette::NEON_BLUE);   // hidden without one
    bool has_picture() const { return bool(picture_); }

protected:
    void draw(Canvas& canvas) override;

private:
    Texture picture_;
    Colour edge_;
};
