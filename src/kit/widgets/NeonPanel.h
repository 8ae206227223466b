// The framed panel: glass and a lit plate behind, an optional header, and its children inside, all in the same place.
// Views derive from it, set their look in the constructor and make their children in build().
#pragma once
#include "kit/Motion.h"
#include "kit/Shapes.h"
#include "kit/Surfaces.h"
#include "platform/layout/Containers.h"

class PanelHeader;

class NeonPanel : public Fluent<NeonPanel> {
public:
    explicit NeonPanel(const Colour& accent = palette::CYAN);

    NeonPanel& accent(const Colour& accent) { accent_ = accent; sync(); return *this; }
    NeonPanel& cut(float cut, int corners = UiKit::CUT_DIAG) { cut_ = cut; corners_ = corners; sync(); return *this; }
    NeonPanel& fill_alpha(float alpha) { fill_alpha_ = alpha; sync(); return *this; }
    NeonPanel& glow(float glow) { glow_ = glow; sync(); return *this; }
    NeonPanel& tint(float tint) { tint_ = tint; sync(); return *this; }
    using Fluent::tint;
    NeonPanel& white_tick(bool shown) { return redraw_with(white_tick_, shown); }
    NeonPanel& accent_bar(bool shown) { return redraw_with(accent_bar_, shown); }
    NeonPanel& padding(float padding) { return refit_with(padding_, padding); } // seven tenths of it are kept, at least 6
    NeonPanel& floating(bool floats);
    NeonPanel& dossier_art(const Texture& art, float inset) {          // in the upper corner, as far from its end
        dossier_inset_ = inset;
        return redraw_with(dossier_, art);
    }

    NeonPanel& set_title(const Text& title, const Text& icon = {}, const Text& counter = {});   // all empty: none
    void set_tier(int tier);                           // 1 to 5 show their colour under the pointer

    void appear(double delay = 0, bool with_scan = false);

protected:
    // Views override build_panel(), so that the frame stands before they fill it.
    void build() final;
    virtual void build_panel() {}

    float content_width() override;
    float content_height(float width) override;
    void arrange(Vec2 size) override;
    void draw(Canvas& canvas) override;
    void notified(Notice notice) override;

private:
    void sync();
    void trace(float value);
    void draw_dossier(Canvas& canvas, const Rect& frame);
    float inset() const;
    float header_height() const;

    Colour accent_;
    float cut_ = 16, fill_alpha_ = 0.76f, glow_ = 0.8f, tint_ = 0.16f, padding_ = 14, dossier_inset_ = 0;
    int corners_ = UiKit::CUT_DIAG, tier_ = 0;
    bool white_tick_ = true, accent_bar_ = false, floating_ = false;
    Texture dossier_;
    UiKit::Gliding focus_, tier_light_;
    float trace_ = 1;
    Tween appearance_, scan_;
    Handle<RovidezeGlass> glass_;
    Handle<PlateBackdrop> plate_;
    Handle<PanelHeader> header_;
};

// The strip at its top: icon, title in capitals, a counter at the right and a rule below.
class PanelHeader : public Fluent<PanelHeader> {
public:
    PanelHeader();
    void set(const Text& title, const Text& icon, const Text& counter, const Colour& accent);

protected:
    float content_height(float width) override;
    void draw(Canvas& canvas) override;

private:
    Text title_, icon_, counter_;
    Colour accent_;
};
