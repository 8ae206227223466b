// Where a gift code is written and what comes of it. It stores nothing.
#pragma once
#include "kit/widgets/NeonButton.h"
#include "platform/layout/Containers.h"

class TextField;

class GiftCode : public Fluent<GiftCode, Column> {
public:
    GiftCode() : Fluent(8.0f) { name("GiftCode"); }

protected:
    void build() override;

private:
    void group(const Text& typed);
    void unwrap();
    void tell(const Text& text, const Colour& colour);
    void count_down();

    Handle<TextField> field_;
    Handle<NeonButton> button_;
    Handle<Label> message_;
    bool tells_pause_ = false;
};
