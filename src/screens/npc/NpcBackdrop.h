// What lies behind an encounter: a scene that suits the occasion, darker toward the text.
#pragma once
#include "platform/tree/Node.h"

class NpcBackdrop : public Fluent<NpcBackdrop> {
public:
    struct Dim { float top = 0.55f, bottom = 0.94f; };

    NpcBackdrop(const Text& background, Dim dim, int64_t seed);

    static Text pick_scene(int64_t seed, const Text& background);   // one of those that suit best

protected:
    void draw(Canvas& canvas) override;

private:
    Texture picture_;
    Dim dim_;
};
