/*
 * Draws both effects from the scene's clock and keeps no state between frames. Places, radii and
 * modes of the bodies are read as they stand in the scene, so they have to be up to date before
 * either call.
 */
#include "screens/system/map/ScanWaves.h"

#include "base/numbers.h"
#include "base/palette.h"

namespace {

constexpr int WAVES = 3;                               // on their way at a time
constexpr double CROSSING = 4.5;                       // seconds from end to end
constexpr int WAKE = 10;                               // steps in which its light fades
constexpr float FRONT = 46;                            // width of the light before a wave
constexpr double FLASH = 1.3;                          // seconds

void draw_echo(Canvas& canvas, const MapBody& body, float strength) {
    const float radius = std::max(body.radius, 5.0f) + 5;
    canvas.disc(body.at, 2.2f * radius, palette::CYAN.with_alpha(0.3f * strength), palette::CYAN.with_alpha(0));
    canvas.circle(body.at, radius, palette::CYAN.with_alpha(0.8f * strength), 1.4f);
}

void draw_wave(Canvas& canvas, const MapScene& scene, Vec2 from, float reach, float share) {
    // Brightness rises over the first eighth of the way and then falls to nothing at the end, so a
    // wave neither pops up nor breaks off.
    const float radius = reach * share, fade = std::min(share * 8, 1.0f) * (1 - share);
    canvas.circle(from, radius, palette::CYAN.with_alpha(0.5f * fade), 1.6f);
    for (int i = 0; i < WAKE; ++i) {
        const float left = 1 - float(i) / WAKE, behind = radius - 5 * float(i) - 3;
        if (behind > 0) canvas.circle(from, behind, palette::CYAN.with_alpha(0.14f * left * left * fade), 5);
    }
    for (const MapBody& body : scene.bodies) {
        if (body.devoured() || body.belt || body.mode == MoonMode::Hidden) continue;
        // A body lights up as the front reaches it and fades while the front moves on by 46; at 23
        // past it, half the strength is left.
        const float behind = (radius - body.at.distance(from)) / FRONT;
        if (behind >= 0 && behind < 1) draw_echo(canvas, body, (1 - behind) * std::min(2 * fade, 1.0f));
    }
}

}

void draw_scan_waves(Canvas& canvas, const MapScene& scene, Vec2 from) {
    // The distance to the star is added so that a wave also crosses the far rim of the system.
    const float reach = scene.orbits.world_radius * scene.camera.zoom() + from.distance(scene.camera.star());
    // Offsets of a third start a wave every 1.5 seconds.
    for (int i = 0; i < WAVES; ++i) draw_wave(canvas, scene, from, reach, float(posmod(scene.time / CROSSING + double(i) / WAVES, 1)));
}

void draw_unveiled(Canvas& canvas, const MapScene& scene) {
    for (const MapBody& body : scene.bodies) {
        const double since = scene.time - body.shown_at;
        if (!body.known || body.shown_at < 0 || since > FLASH || body.devoured() || body.mode == MoonMode::Hidden) continue;
        // Halfway, at 0.65 seconds, a quarter of the light is left and the ring has 2.4 times this
        // radius.
        const float gone = float(clamp(since / FLASH, 0.0, 1.0)), left = (1 - gone) * (1 - gone), radius = std::max(body.radius, 5.0f);
        canvas.disc(body.at, radius * (1.5f + 3 * gone), body.look.glow.with_alpha(0.55f * left), body.look.glow.with_alpha(0));
        canvas.circle(body.at, radius * (1.1f + 2.6f * gone), palette::WHITE.with_alpha(0.85f * left), 1.6f);
    }
}
