// A window into a world of its own. It is drawn into a picture of its own size, and only when something in it changed.
//
//     auto& view = add<View3d>();
//     auto& globe = view.world().add(Mesh::sphere(), Material::of("surface"));
//     view.world().add().turn(looking({1, -1, -2})).lamp({WHITE, 1.2f});
//     view.camera().at = {0, 0, 3};
#pragma once
#include "platform/tree/Node.h"
#include "platform/view3d/WorldPainter.h"

class View3d : public Fluent<View3d> {
public:
    enum class Render : unsigned char { WhileVisible, OnRequest, Never };

    Part& world() { return world_; }
    Camera& camera() { return camera_; }

    View3d& rendering(Render when) { when_ = when; return *this; }
    void render();                                     // in this frame, though it is hidden; until then the last one stays
    View3d& fineness(float share) { fineness_ = share; return *this; } // its pixels for one of the screen, at least a quarter for a unit
    View3d& picture_size(Vec2 pixels) { picture_size_ = pixels; return *this; } // or a size of its own, shown whole in the middle
    View3d& smooth(bool smooth);                       // several samples a pixel
    View3d& quality(int quality);                      // what the shaders hear: 0 for phones to 2
    View3d& background(const Colour& colour);          // clear unless set
    View3d& sky(std::shared_ptr<Material> sky);        // around all
    View3d& ambient(const Colour& colour, float energy = 1);   // light on all sides of all things

    int quality() const { return manner_.quality; }
    const Texture& picture() const { return painter_.picture(); }
    Image image() const;                               // its pixels; empty without a display
    Signal<> rendered;

protected:
    void build() override;
    void resized() override;

private:
    bool due();
    void paint();
    Vec2 pixels_wanted() const;
    Rect place_of_picture() const;

    Part world_;
    Camera camera_;
    WorldPainter painter_;
    WorldPainter::Manner manner_;
    Vec2 picture_size_;
    float fineness_ = 1;
    Render when_ = Render::WhileVisible;
    bool wanted_ = false, asked_ = false;              // for the next picture, for this one
};
