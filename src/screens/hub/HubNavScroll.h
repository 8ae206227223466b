// The scroll area of the navigation. A mouse also throws it, as a finger does.
#pragma once
#include "kit/widgets/DragList.h"

class HubNavScroll : public Fluent<HubNavScroll, DragList> {
protected:
    float slop() const override { return 7; }
    void let_go(float speed) override;
};
