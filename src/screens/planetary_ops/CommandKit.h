// The look of everything that gives orders on a surface: panes of glass with a cut frame, buttons of which only the one to
// press next is lime, icons by the name of an order, and the strip of four signal glyphs.
#pragma once
#include "kit/Motion.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/Button.h"

namespace CommandKit {

Panel& surface(Panel& panel, float room = 10);
Button& button(Button& button, bool primary = false);
Texture icon(const Text& order);                       // empty for a name without one
Texture machine(const Text& unit, const Text& role = "standard", int biome = 0);       // its picture, as on the field

}

// Four ticks near the corners of a pane.
class GlassEdge : public Fluent<GlassEdge> {
public:
    GlassEdge() { cover().pointer(Pointer::Ignore); }

protected:
    void draw(Canvas& canvas) override;
};

class SignalGlyphs : public Fluent<SignalGlyphs> {
public:
    SignalGlyphs() { min_size(96, 18).pointer(Pointer::Ignore); }
    void select_mark(int index);                       // any number; it counts modulo four

protected:
    void draw(Canvas& canvas) override;

private:
    int active_ = 0;
    UiKit::Gliding glow_;
};
