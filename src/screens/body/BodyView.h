// The world or star itself, in space, over the whole screen. It is framed in the part that nothing covers; a drag turns
// the view, the wheel and two fingers bring it closer.
#pragma once
#include "platform/view3d/View3d.h"
#include "screens/body/BodyModel.h"

class BodyView : public Fluent<BodyView, View3d> {
public:
    BodyView();

    void show_body(const BodyPreset& preset, const PlanetTextures::Maps& maps);
    void stand_in(int64_t system);                     // each sees the galaxy from another side
    void free_room(const Rect& room);                  // where in it the body stands
    void scan(double progress);                        // a line of light sweeps over it; negative: none
    void look_from(float yaw, float pitch, float zoom);   // at once

    struct Pose {
        float yaw = 0.35f, pitch = -0.12f, zoom = 1;
        friend bool operator==(const Pose&, const Pose&) = default;
    };
    const Pose& target() const { return target_; }     // where the camera is going

protected:
    void step(double dt) override;
    bool input(const Event& event) override;

private:
    struct Finger { int index; Vec2 at; };

    void turn_by(Vec2 movement);
    void zoom_to(float zoom);
    bool touched(const Event& event);
    void pinch();
    void frame_body();
    void follow_strength();

    std::unique_ptr<BodyModel> model_;
    std::shared_ptr<Material> sky_;
    float radius_ = 1;
    Rect room_;
    Pose pose_, target_;
    std::vector<Finger> fingers_;
    float pinched_ = -1;
    double since_beat_ = 0;
    bool weak_ = false;
};
