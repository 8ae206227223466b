// All emoji, for a message that is being written.
#pragma once
#include "kit/widgets/DragList.h"

class EmojiPicker : public Fluent<EmojiPicker, DragList> {
public:
    Signal<Text> picked;                               // its code

protected:
    void shown() override;
};
