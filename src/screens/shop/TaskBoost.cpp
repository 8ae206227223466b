#include "screens/shop/TaskBoost.h"

#include "base/translate.h"
#include "rules/shop/ShopLogic.h"
#include "screens/shop/SpeedSheet.h"

TaskBoost::TaskBoost(bool brief) : brief_(brief) {
    center_y().hide();
    pressed.connect(this, [this] { SpeedSheet::open(*this, task_); });
}

Text TaskBoost::words() const { return brief_ ? Text("»") : "» " + tr("shop.speed.action"); }

void TaskBoost::bind_task(const Clock::Task& task) {
    const bool helps = !task.empty() && !ShopLogic::group_of(task.kind()).empty() && Clock::task_remaining(task) > 0;
    task_ = helps ? task.id() : -1;
    visible(helps);
    if (!helps) return;

    const Text name = ShopLogic::task_name(task);
    tooltip(brief_ ? tr("shop.speed.action") + " · " + name : name).accessible(tr("shop.speed.action") + " · " + name);
}

float TaskBoost::content_width() { return UiKit::for_thumb(std::ceil(HubKit::u(20) + UiKit::FONT_DISPLAY.width(words(), HubKit::fs(13)))); }

// Without a plate at rest: six of them would shout louder than the work they belong to.
void TaskBoost::draw(Canvas& canvas) {
    if (hovered()) HubKit::glass(canvas, area().grown(-0.5f), 0.35f, 0.5f);
    HubKit::draw_text(canvas, UiKit::FONT_DISPLAY, HubKit::u(10), height() / 2 - HubKit::u(2), words(), HubKit::fs(13),
                      HubKit::rovideze(2).with_alpha(0.92f));
}
