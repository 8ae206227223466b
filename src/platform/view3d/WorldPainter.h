// Paints a world of parts into a picture, and does nothing when it would be the same as the last one.
#pragma once
#include "platform/graphics/Graphics.h"
#include "platform/view3d/Camera.h"
#include "platform/view3d/Part.h"

class WorldPainter {
public:
    struct Manner {
        Vec2 pixels;
        bool smooth = true;                            // four samples a pixel
        bool small_copies = false;                     // of the picture, for those who show it smaller
        int quality = 2;
        Colour background = {0, 0, 0, 0};
        Vec3 ambient = Vec3(0);                        // light
        std::shared_ptr<Material> sky;                 // around all, instead of the background
        friend bool operator==(const Manner&, const Manner&) = default;
    };

    WorldPainter() = default;
    WorldPainter(const WorldPainter&) = delete;
    ~WorldPainter();

    // True: there is a new one. What moves by the clock alone moves on a `beat`.
    bool paint(const Part& world, const Camera& camera, const Manner& manner, double seconds, bool beat = true);
    void rest();                                       // for a while: keeps the picture, but not what it takes to paint one
    const Texture& picture() const { return picture_; }
    int drawn() const { return drawn_; }               // parts in the last picture

private:
    static constexpr int SUNS = 2, LAMPS = 6, ROWS = 2 * (SUNS + LAMPS);

    struct Solid {
        Mesh mesh;
        std::shared_ptr<Material> material;
        uint64_t version = 0;
        int64_t pictures = 0;
        Mat4 model = Mat4(1);
        int priority = 0;
        bool hides = true, both_sides = false;
        float distance = 0;
        friend bool operator==(const Solid&, const Solid&) = default;
    };

    struct Scene {
        std::vector<Solid> solids;
        std::vector<glm::vec4> lamps;
        Camera camera;
        Manner manner;
        uint64_t sky = 0;                              // version of its material
        int context = 0;
        bool display = false;                          // without one there are no pixels yet
        friend bool operator==(const Scene&, const Scene&) = default;
    };

    void collect(const Part& part, const Mat4& frame);
    void collect_solid(const Part& part, const Mat4& at);
    void collect_lamp(const Part& part, const Mat4& at);
    void make_target();
    void paint_sky();
    void draw(const Solid& solid);
    void take_picture();

    Scene now_, last_;
    int suns_ = 0, points_ = 0, drawn_ = 0;
    bool runs_ = false;                                // something in it moves by itself
    double seconds_ = 0;
    graphics::Id target_ = 0, sky_target_ = 0;
    Texture picture_, sky_picture_;
    std::shared_ptr<Material> still_sky_;
};
