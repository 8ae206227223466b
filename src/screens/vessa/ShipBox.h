// The Vessa herself: who is aboard, how fast she flies and what that does to time, and what her next level takes.
#pragma once
#include "platform/layout/Containers.h"

class Label;
class NextLevel;

class ShipBox : public Fluent<ShipBox, Column> {
public:
    ShipBox();

protected:
    void build() override;
    void resized() override;
    void translated() override;

private:
    void refresh();
    void fill_tiles();

    Text shown_;
    Handle<Grid> tiles_;
    Handle<Label> dilation_;
    Handle<NextLevel> next_;
};
