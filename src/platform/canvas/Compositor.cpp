#include "platform/canvas/Compositor.h"

struct Compositor::Work { Cost cost; };

Compositor::Compositor() : work_(std::make_unique<Work>()) {}
Compositor::~Compositor() = default;
void Compositor::draw(const std::vector<Drawn>&, Vec2, float, const Colour&) {}
const Compositor::Cost& Compositor::cost() const { return work_->cost; }
