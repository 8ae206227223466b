#include "screens/main/SaveNotice.h"

#include "base/translate.h"
#include "kit/widgets/NeonIcon.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "platform/window/Device.h"
#include "rules/core/Sim.h"

SaveNotice::SaveNotice() : Fluent(UiKit::bevel_style(palette::GRAPHITE_2.with_alpha(0.92f), palette::ORANGE, 10)) {
    name("SaveNotice");
    hide();
}

void SaveNotice::build() {
    auto& row = add<Margin>(12, 6, 12, 6).add<Row>(10);
    row.add<NeonIcon>("warning", 22).colour(palette::ORANGE).center_y();
    text_ = &row.add<Label>(tr("keep.unsaved")).wrap().expand().center_y();
    UiKit::style_label(*text_);
    Sim::kept.connect(this, [this](bool kept) { if (!kept || !device::browser()) visible(!kept); });
    device::files_kept.connect(this, [this](bool kept) { visible(!kept); });   // a browser answers later
}

void SaveNotice::translated() {
    if (text_) text_->text(tr("keep.unsaved"));
}
