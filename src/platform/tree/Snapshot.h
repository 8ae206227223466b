// Its children as one picture of a size of its own, made on request only: for shaders that are too dear to run each
// frame. It shows the picture over its whole area; others may use it as a texture.
#pragma once
#include "platform/tree/Painter.h"

class Snapshot : public Fluent<Snapshot> {
public:
    explicit Snapshot(Vec2 size, float scale = 1);     // `scale`: pixels for a unit of the children
    ~Snapshot() override;

    Snapshot& inner_size(Vec2 size, float scale = 1);
    Snapshot& small_copies(bool on);                   // for those who show it smaller than it is; on at first
    void render();                                     // with the next picture; until then it shows the last one
    const Texture& texture() const;
    Signal<> rendered;

protected:
    void arrange(Vec2 size) override;
    void resized() override;

private:
    friend class Stage;
    void take();
    Rect shown_place() const;

    Vec2 inner_size_;
    float scale_;
    bool complete_ = true;                             // none of its pictures was still being read
    DrawOrder order_;
    Painter painter_;
    Compositor compositor_{false};
};
