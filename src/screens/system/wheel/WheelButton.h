// A round button of the command wheel.
#pragma once
#include "base/palette.h"
#include "kit/widgets/TapWatch.h"
#include "platform/tree/Node.h"

class WheelButton : public Fluent<WheelButton> {
public:
    struct Look {
        Text icon, text;
        Colour accent = palette::NEON_BLUE;
        bool off = false, focused = false;
        friend bool operator==(const Look&, const Look&) = default;
    };

    WheelButton() { pointer(Pointer::Stop).cursor(Cursor::Hand); }
    void look(const Look& look);

    Signal<bool> pressed;                              // true: by a finger
    Signal<> pointed_at;                               // the mouse came over it

protected:
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;
    void notified(Notice notice) override;
    bool covers(Vec2 point) const override { return point.distance(area().center()) <= width() / 2; }

private:
    void draw_face(Canvas& canvas) const;

    Look look_;
    TapWatch tap_;
};
