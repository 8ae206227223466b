// What widgets stand on: a pane of glass that frosts what lies behind it, and a lit plate with all states of a control.
// Both follow the size of their owner and never take the pointer.
#pragma once
#include "platform/canvas/Material.h"
#include "platform/tree/Node.h"

class RovidezeGlass : public Fluent<RovidezeGlass> {
public:
    // One for each host; later calls answer the first.
    static RovidezeGlass& attach(Node& host, float strength = 1, float cut = 6);
    static RovidezeGlass& behind_paint(Node& host, float cut);     // below what the host itself draws

    RovidezeGlass(float strength, float cut);
    void corners(int flags);                           // which are cut, see UiKit::Corner
    void round_corners(float radius);                  // all of them, none is cut

protected:
    void draw(Canvas& canvas) override;
    void resized() override;
};

class PlateBackdrop : public Fluent<PlateBackdrop> {
public:
    static constexpr float PAD = 18;                   // how far glow and shadow reach beyond the owner

    static PlateBackdrop& attach(Node& owner);
    PlateBackdrop();

    void set_floating(float share);                    // 0 rests, 1 hovers above the page with a deeper shadow
    void set_param(Key name, const Material::Setting& value);

protected:
    void draw(Canvas& canvas) override;
    void resized() override;

private:
    float rim() const;

    float pad_ = PAD;
    std::shared_ptr<Material> plate_;
};
