// The header of a section: back, its name and what it is about, its picture, and a link to the next thing to do.
#pragma once
#include "kit/Navigator.h"
#include "kit/hub/HubWidgets.h"

class HubRoom : public Fluent<HubRoom> {
public:
    void display(const Text& section, Vec2 art_cell, bool can_return, const Text& detail);
    void refresh_step();

    Signal<> go_back;

protected:
    void build() override;
    float content_height(float) override;
    void draw(Canvas& canvas) override;

private:
    Text section_, link_text_;
    Destination next_;
    Texture picture_;
    UiKit::Gliding shown_ = 1;
    Handle<Label> title_, caption_;
    Handle<NeonButton> back_, link_;
};
