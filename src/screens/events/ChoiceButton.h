// An answer in a story: a broad button whose text breaks into lines.
#pragma once
#include "kit/PhoneSizes.h"
#include "kit/widgets/NeonButton.h"

class ChoiceButton : public Fluent<ChoiceButton, NeonButton> {
public:
    explicit ChoiceButton(const Text& text, bool open = true) : Fluent(text, Ghost, palette::NEON_BLUE) {
        wrap().enabled(open).expand_x();
        least_height(UiKit::touchable(48));
    }
};
