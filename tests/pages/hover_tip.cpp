#include "kit/widgets/HoverTip.h"

#include "kit/pictures/UiBackground.h"
#include "tests/pages/pages.h"

namespace {

void fill(Node& root) {
    root.add<UiBackground>().cover();
    root.add<HoverTip>();
    stage().tooltip_changed("Сколько буры этой колонии поднимают за час, пока длится буря.\nЕщё 12 минут.", {120, 80});
}

Page page("hover_tip", fill);

}
