// Which colony is shown, and the list of all: first those with a free crew and something to do. One row high, however
// many there are.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"

class BodyGlobe;
class Choice;
class NeonButton;

class ColonyPicker : public Fluent<ColonyPicker, Row> {
public:
    ColonyPicker();
    void refresh(const Text& colony);

    Signal<Text> chosen;
    Signal<> crews_pressed;                            // all free ones are to begin

protected:
    void build() override;

private:
    void show_world(const Text& colony);

    Handle<Choice> list_;
    Handle<BodyGlobe> globe_;
    Handle<NeonButton> crews_;
    Shown shown_;
};
