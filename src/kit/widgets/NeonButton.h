// The button of every screen: a lit plate with four looks, that answers hover, press and touch, explains itself when it
// is disabled, and pulses when it is the one thing to do next.
#pragma once
#include "kit/Cascades.h"
#include "kit/Shapes.h"
#include "kit/Surfaces.h"
#include "kit/widgets/NeonIcon.h"
#include "platform/widgets/Button.h"

class NeonButton : public Fluent<NeonButton, Button>, public CallToAction {
public:
    enum Variant : unsigned char { Ghost, Primary, White, Tab };

    explicit NeonButton(const Text& text = {}, Variant variant = Ghost, const Colour& accent = palette::CYAN);

    NeonButton& accent(const Colour& accent) { accent_ = accent; sync(); return *this; }
    NeonButton& variant(Variant variant);
    Variant variant() const { return variant_; }
    NeonButton& cut(float cut, int corners = UiKit::CUT_DIAG) { cut_ = cut; corners_ = corners; sync(); return *this; }
    NeonButton& emoji(const Text& id, float size = 22, float dy = 0);     // grows with a larger text
    NeonButton& text_size(float size) { text_size_ = size; size_text(); return *this; } // that of running text unless told
    NeonButton& least_height(float height);            // 48 unless told; on phones no less than a thumb needs, but for 0
    NeonButton& side_room(float room) { return refit_with(side_room_, room); }                 // more of it, left and right of the text
    NeonButton& active(bool active);                   // the chosen one of several
    bool active() const { return active_; }

    Signal<bool> active_changed;

    void cta_changed() override;

protected:
    float content_width() override;
    void build() override;
    void draw(Canvas& canvas) override;
    void step(double dt) override;
    bool input(const Event& event) override;
    void notified(Notice notice) override;

private:
    bool is_cta() const;
    bool lively() const;
    void send(Key name, const Material::Setting& value);
    void sync();
    void colour_text();
    void size_text();
    float letters() const;
    void fit_emoji();
    void settle_steps();
    void show_focus(bool ringed);
    void hover(bool over);
    void hold(bool down);
    void select();
    void ripple();
    void flash();
    void refuse();
    void shine_on(double dt);

    Variant variant_;
    Colour accent_;
    float cut_ = 12, least_height_ = 48, emoji_size_ = 22, emoji_dy_ = 0, text_size_ = 0, side_room_ = 0;
    int corners_ = UiKit::CUT_DIAG;
    bool active_ = false, was_enabled_ = true, ringed_ = false;
    UiKit::Gliding hover_, press_, selection_, ripple_, flash_;
    Handle<PlateBackdrop> plate_;
    Handle<NeonIcon> emoji_;
    Vec2 touch_ = {-1, -1};
    double clock_ = 0, next_shine_ = 0, shine_time_ = -1;
};
