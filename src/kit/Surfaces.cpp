#include "kit/Surfaces.h"

#include "base/numbers.h"

RovidezeGlass& RovidezeGlass::attach(Node& host, float strength, float cut) {
    if (auto* glass = host.find<RovidezeGlass>(); glass && glass->parent() == &host) return *glass;
    return host.adopt_internal(make<RovidezeGlass>(strength, cut));
}

RovidezeGlass& RovidezeGlass::behind_paint(Node& host, float cut) { return attach(host, 1, cut).behind(); }

RovidezeGlass::RovidezeGlass(float strength, float cut) {
    name("Glass").pointer(Pointer::Ignore).cover();
    auto pane = Material::of("rovideze_glass");
    pane->set("strength", clamp(strength, 0.0f, 1.6f));
    pane->set("cut_px", std::max(cut, 0.0f));
    material(pane);
}

void RovidezeGlass::corners(int flags) { material()->set("corners", flags); }

void RovidezeGlass::round_corners(float radius) {
    corners(0);
    clip(true, radius);
}

void RovidezeGlass::resized() { material()->set("panel_size", size()); }

// The rim bends light, and cut corners reach further in. Strong glass blurs more than what is kept ready for others.
void RovidezeGlass::draw(Canvas& canvas) {
    constexpr float BENT = 10, STRONG = 1.1f;
    const bool strong = material()->get<float>("strength") > STRONG;
    canvas.rect(area(), {1, 1, 1, 1}, strong ? 0 : BENT + material()->get<float>("cut_px") / 2);
}


PlateBackdrop& PlateBackdrop::attach(Node& owner) { return owner.adopt_internal(make<PlateBackdrop>()); }

PlateBackdrop::PlateBackdrop() : plate_(Material::of("ui_plate")) {
    name("Plate").pointer(Pointer::Ignore).behind().cover(-PAD).material(plate_);
    if (Texture hardware = Texture::load("scenes/ui/bridge_glass.webp")) {
        plate_->set("hardware_atlas", hardware);
        plate_->set("has_hardware_atlas", true);
    }
}

void PlateBackdrop::set_floating(float share) {
    pad_ = PAD + 12 * clamp(share, 0.0f, 1.0f);
    plate_->set("pad", pad_);
    plate_->set("lift", share);
    cover(-pad_);
}

void PlateBackdrop::resized() { plate_->set("plate_size", size() - Vec2{2 * pad_, 2 * pad_}); }

void PlateBackdrop::draw(Canvas& canvas) { canvas.rect(area(), {1, 1, 1, 1}, rim()); }

// Light and shadow of a panel's edge end within it, but a scan crosses all of the plate.
float PlateBackdrop::rim() const {
    constexpr float LIT = 22;
    const float scan = plate_->get<float>("scan"), washed = plate_->get<float>("style");
    const bool plain = plate_->get<int>("variant") == 0 && (scan <= 0 || scan >= 1) && washed <= 0;
    return plain ? pad_ + LIT + plate_->get<float>("cut") / 2 : 0;
}

void PlateBackdrop::set_param(Key name, const Material::Setting& value) {
    const float before = rim();
    plate_->set(name, value);
    if (rim() != before) redraw();
}
