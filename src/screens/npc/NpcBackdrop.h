// What lies behind an encounter: a scene that suits the occasion, the picture of its background, or else a sky of glows and
// stars, darker toward the text.
#pragma once
#include "base/palette.h"
#include "platform/tree/Node.h"

class NpcBackdrop : public Fluent<NpcBackdrop> {
public:
    struct Dim {
        float top = 0.55f, bottom = 0.94f;
        friend bool operator==(const Dim&, const Dim&) = default;
    };
    struct Scene {
        Text id, file;
        List contexts, planet_types;                   // the occasions and worlds that it suits
        bool empty() const { return file.empty(); }
    };

    NpcBackdrop();
    NpcBackdrop& setup(const Text& background, const Colour& accent, int64_t seed, const Text& kind = {}, const Text& planet = {});
    NpcBackdrop& dim(Dim dim) { return redraw_with(dim_, dim); }

    bool has_image() const { return bool(picture_); }
    const Text& scene_id() const { return scene_id_; } // "" for none

    static const std::vector<Scene>& scenes();
    static Scene pick_scene(int64_t seed, const Text& background, const Text& kind = {}, const Text& planet = {});

protected:
    void draw(Canvas& canvas) override;

private:
    void draw_picture(Canvas& canvas, Points shape) const;
    void draw_sky(Canvas& canvas) const;

    Colour accent_ = palette::CYAN;
    int64_t seed_ = 1;
    Text scene_id_;
    Texture picture_;
    Dim dim_;
};
