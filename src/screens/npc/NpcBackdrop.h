// What lies behind an encounter: a scene that suits the occasion, or a sky of glows and stars, darker toward the text.
#pragma once
#include "base/palette.h"
#include "platform/tree/Node.h"

class NpcBackdrop : public Fluent<NpcBackdrop> {
public:
    struct Dim {
        float top = 0.55f, bottom = 0.94f;
        friend bool operator==(const Dim&, const Dim&) = default;
    };

    NpcBackdrop(const Text& background, const Colour& accent, int64_t seed, const Text& kind = {});
    NpcBackdrop& dim(Dim dim) { return redraw_with(dim_, dim); }

    static Record pick_scene(int64_t seed, const Text& background, const Text& kind = {}, const Text& planet = {});

protected:
    void draw(Canvas& canvas) override;

private:
    void draw_sky(Canvas& canvas) const;

    Colour accent_;
    int64_t seed_;
    Texture picture_;
    float level_ = 0.62f;                              // how bright the picture is
    Dim dim_;
};
