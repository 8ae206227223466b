// Something else lies under the player's hand, and he has not seen it yet: for a moment nothing hears a press, since it may
// have been meant for what lay there before.
#pragma once
#include "platform/tree/Layer.h"

class Unread : public Fluent<Unread, Layer> {
public:
    Unread();

protected:
    void build() override;
    bool input_first(const Event& event) override;
};
