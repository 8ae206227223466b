// The look of everything that gives orders on a surface: panes of glass with a cut frame, buttons of which only the one to
// press next is lime, icons by the name of an order, and the strip of four signal glyphs.
#pragma once
#include "kit/Motion.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/Button.h"
#include "rules/planetary_ops/Field.h"

namespace CommandKit {

Panel& surface(Panel& panel, float room = 10);
Button& button(Button& button, bool primary = false);
Texture icon(const Text& order);                       // empty for a name without one
Texture machine(const Field& field, Landing::Unit unit); // its picture, as on the field

}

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
