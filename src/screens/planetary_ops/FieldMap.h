// The field as players see it: everything lies where its point says, in parts of the view, and is drawn anew in each frame
// while the sortie runs. Three layers: the field, the weather over what nobody sees, and the signs above it.
#pragma once
#include "platform/tree/Node.h"
#include "screens/planetary_ops/FieldMotion.h"

class FieldMap : public Fluent<FieldMap> {
public:
    // A tap or click that ended where it began. `direct`: an order at once, `inspect`: only choose.
    struct Command { Vec2 point, radius; bool direct = false, touch = false, inspect = false; };

    explicit FieldMap(const Field& field);

    float span() const;                                // see FieldBrush
    void refresh();                                    // orders and choices changed, though no time has passed
    FieldMotion motion;
    Signal<Command> commanded;

protected:
    void build() override;
    void step(double dt) override;
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;

private:
    void draw_pieces(const struct FieldBrush& brush) const;
    void command(Vec2 at, bool direct, bool touch, bool inspect);
    Vec2 unit_under(Vec2 point, float radius) const;

    const Field& field_;
    Handle<Node> ground_, signs_;
    Vec2 pressed_at_;
    Mouse button_ = Mouse::None;
    int finger_ = -1;
    float pressed_when_ = 0;
};
