// A picture of a place with two cut corners, and the choice of one: a landscape for each world, a view for each
// half ring, always the same one.
#pragma once
#include "platform/textures/Texture.h"
#include "platform/tree/Node.h"

class SceneArt : public Fluent<SceneArt> {
public:
    static Texture land_for(const Text& world_type, const Text& world_name);
    static Texture struct_for(int64_t system);            // around its star

    SceneArt() { min_height(56).pointer(Pointer::Ignore).hide(); }
    void show_picture(const Texture& picture);         // hidden without one
    bool has_picture() const { return bool(picture_); }

protected:
    void draw(Canvas& canvas) override;

private:
    Texture picture_;
};
