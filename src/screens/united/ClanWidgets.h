// What the room of the clan is made of: chips, the plate with the tag, the frame around the emblem with a lamp for every
// seat, and the colours to choose from.
#pragma once
#include "kit/hub/HubParts.h"
#include "kit/widgets/NeonEmoji.h"
#include "kit/widgets/NeonPanel.h"
#include "rules/united/UnitedLogic.h"

// The tag, as it stands on a door.
class TagPlate : public Fluent<TagPlate> {
public:
    explicit TagPlate(const Text& text = {}, float font_size = 44, const Colour& accent = palette::NEON_BLUE);
    void show(const Text& text, const Colour& accent, bool dim);

protected:
    float content_width() override;
    float content_height(float) override { return size_ + HubKit::u(24); }
    void draw(Canvas& canvas) override;

private:
    Text text_;
    float size_;
    Colour accent_;
    bool dim_ = false;
};

// The emblem in its frame. Around it burn the lamps of the clan: one for each seat, lit where somebody sits.
class EmblemFrame : public Fluent<EmblemFrame> {
public:
    EmblemFrame(float frame, float icon, int seats = 0);
    void show(const Text& emblem, const Colour& accent, int taken = 1);

protected:
    void build() override;
    void draw(Canvas& canvas) override;
    void resized() override;

private:
    void draw_seats(Canvas& canvas) const;

    float frame_, icon_;
    int seats_, taken_ = 1;
    Text emblem_ = "united";
    Colour accent_ = palette::NEON_BLUE;
    Handle<NeonIcon> picture_;
};

class Swatch : public Fluent<Swatch, HubKit::DrawnButton> {
public:
    Swatch(const Text& token, const Colour& colour);
    Swatch& selected(bool selected);

protected:
    void draw(Canvas& canvas) override;

private:
    Colour colour_;
    bool selected_ = false;
};

namespace ClanLook {

inline constexpr float GAP = 12;                       // between panels

NeonPanel& add_panel(Node& in, const Colour& accent);
Label& add_heading(Node& in, const Text& text, const Colour& accent, float size = 20);
Label& add_caption(Node& in, const Text& text);
void add_terms(Node& in, const UnitedLogic::Government& government, float size);   // what it is good for, and what it costs the nerves

// What came of an action: why it was refused, else what has happened.
void tell(Node& from, const Text& error, const Text& done = {}, const Colour& accent = palette::CYAN);

}
