// Over everything for a few seconds after a colony was founded: the arrival on the new world. Goes by itself or at the
// first touch.
#pragma once
#include "platform/widgets/Picture.h"
#include "rules/core/places.h"

class LandingSplash : public Fluent<LandingSplash> {
public:
    static void read_ahead();                          // a browser needs seconds for its painting
    static LandingSplash* show_on(Node& host, Place colony);           // null without a picture of that land

    LandingSplash(const Text& name, const Texture& picture, bool boat);
    void close();

protected:
    void build() override;
    bool input(const Event& event) override;

private:
    Text name_;
    Texture picture_;
    bool boat_;                                        // comes down in front of it
    bool closing_ = false;
};
