#include "screens/chat/EmojiPicker.h"

#include "base/text.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubParts.h"
#include "kit/widgets/NeonEmoji.h"

using HubKit::u;

namespace {

constexpr float SIDE = 40, PICTURE = 0.7f, BESIDE_BAR = 8;

class EmojiButton : public Fluent<EmojiButton, HubKit::DrawnButton> {
public:
    EmojiButton(const Text& id, const Text& code) : id_(id) {
        tooltip(code).accessible(code).name(code).focus(Focus::None);  // whoever writes writes on
        min_height(std::round(UiKit::for_thumb(u(SIDE))));
    }

protected:
    void draw(Canvas& canvas) override {
        const float side = PICTURE * height();
        if (hover() > 0) HubKit::glass(canvas, area().grown(-0.5f), 0, hover(), u(9));
        NeonEmoji::draw(canvas, id_, {area().center() - Vec2{side, side} / 2, {side, side}}, 0, false, 0.6f + 0.4f * hover());
    }

private:
    Text id_;
};

}


void EmojiPicker::shown() {
    if (child_count() > 0) return;
    auto& all = add<Margin>(0, 0, BESIDE_BAR, 0).add<Grid>(1, std::round(u(4))).cell_width(std::round(UiKit::for_thumb(u(SIDE))));
    for (Text id : NeonEmoji::ids()) {
        const Text code = ":" + id + ":";
        all.add<EmojiButton>(id, code).pressed.connect(this, [this, code] { picked(code); });
    }
}
