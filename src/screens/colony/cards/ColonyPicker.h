// Which colony is shown, and the list of all. One row high, however many there are.
#pragma once
#include "kit/Shown.h"
#include "platform/widgets/Choice.h"
#include "rules/core/places.h"

class BodyGlobe;

class ColonyPicker : public Fluent<ColonyPicker, Choice> {
public:
    void refresh(Place colony);

protected:
    void build() override;

private:
    Handle<BodyGlobe> globe_;
    Shown shown_;
};
