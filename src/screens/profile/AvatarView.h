// The faces of players and captains: a portrait with two cut corners, in the light it was painted in. Who has none is a
// silhouette. Those on watch have a small lamp in the lower corner; those asleep stand in the dark.
#pragma once
#include "kit/hub/HubParts.h"

namespace Avatars {

enum class Watch : unsigned char { Unknown, On, Asleep };

Texture picture(const Text& id, bool close = false);   // close: face and hair only, for small sizes
Colour light(const Text& id);                          // what frame and name are coloured with
Colour name_colour(const Text& id);                    // the same, light enough to read

void draw(Canvas& canvas, const Text& id, const Rect& rect, Watch watch = Watch::Unknown, float lit = 0);
void draw_lamp(Canvas& canvas, Vec2 center, float radius, bool on);

}

class AvatarView : public Fluent<AvatarView, HubKit::DrawnButton> {
public:
    explicit AvatarView(const Text& avatar = {}, float side = 48);         // in units
    AvatarView& avatar(const Text& id);
    AvatarView& side(float side);
    AvatarView& watch(Avatars::Watch watch);
    AvatarView& chosen(bool chosen, bool at_once = false);
    AvatarView& clickable(bool clickable);             // else presses go to what it stands on

protected:
    void draw(Canvas& canvas) override;

private:
    Text avatar_;
    Avatars::Watch watch_ = Avatars::Watch::Unknown;
    UiKit::Gliding level_;
};

// Several of them side by side, and how many more there are.
class FaceStack : public Fluent<FaceStack> {
public:
    explicit FaceStack(float side = 34, int most = 7) : side_(side), most_(most) { pointer(Pointer::Ignore); }
    FaceStack& faces(const List& avatars);

protected:
    float content_width() override;
    float content_height(float) override { return side_; }
    void draw(Canvas& canvas) override;

private:
    int count() const { return std::min(int(avatars_.size()), most_); }
    float pace() const { return side_ + std::round(HubKit::u(4)); }
    Text rest() const;

    float side_;
    int most_;
    List avatars_;
};
