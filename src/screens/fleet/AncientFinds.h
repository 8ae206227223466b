// The very old things that expeditions have found, and the study of each.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "rules/research/AncientLogic.h"

class AncientFinds : public Fluent<AncientFinds, Column> {
public:
    AncientFinds() : Fluent(8) {}
    void refresh();                                    // with the clock

private:
    void add_find(const AncientLogic::Object& find);

    Shown shown_;
};
