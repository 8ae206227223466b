// Says what the thing under the pointer is about, once the pointer or a finger rests there. One for the whole game.
#pragma once
#include "platform/tree/Layer.h"

class HoverTip : public Fluent<HoverTip, Layer> {
public:
    HoverTip();

protected:
    void build() override;

private:
    void say(const Text& text, Vec2 pointer);
};
