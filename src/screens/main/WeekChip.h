// The week's event in the top bar: its name and how long it lasts, or only the time where there is little room.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonIcon.h"

class WeekChip : public Fluent<WeekChip, NeonButton> {
public:
    WeekChip();

    void refresh(bool room);                           // hidden without an event or without room

protected:
    void build() override;

private:
    void place(bool wide);

    Handle<Label> label_;
    Handle<NeonIcon> icon_;
    Shown shown_;
};
