#include "screens/tutorial/GiftCode.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/audio/AudioHub.h"
#include "kit/widgets/Fields.h"
#include "rules/shop/GiftCodeLogic.h"
#include "rules/shop/ShopLogic.h"

using GiftCodeLogic::Status;

namespace {

constexpr int LONGEST = 32, GROUP = 4, LONGEST_GROUPED = 16;
constexpr double COUNT = 0.5;

int64_t whole_seconds(double seconds) { return int64_t(std::ceil(seconds)); }

Text gift_of(const GiftCodeLogic::Result& result) {
    List lines = List::of(tr("gift.ok"));
    for (auto [id, count] : result.items) lines.append(fmt("%s × %d", ShopLogic::item_name(id), count.whole()));
    if (result.hours > 0) lines.append(fmt(tr("gift.total"), fmt("%d", std::floor(result.hours + 0.5))));
    return text::join(lines, "\n");
}

Text refusal_of(const GiftCodeLogic::Result& result) {
    if (result.wait > 0) return fmt(tr("gift.pause"), whole_seconds(result.wait));
    switch (result.status) {
        case Status::Bad: return fmt(tr("gift.bad"), result.left);
        case Status::Used: return tr("gift.used");
        case Status::Expired: return tr("gift.expired");
        case Status::Empty: return tr("gift.empty");
        default: return tr("gift.nogame");
    }
}

}

void GiftCode::build() {
    UiKit::style_label(add<Label>(tr("gift.title")).wrap());
    UiKit::style_label(add<Label>(tr("gift.desc")).wrap(), UiKit::Role::Caption, palette::MUTED);
    field_ = &UiKit::add_field(*this, tr("gift.placeholder"), 18).longest(LONGEST).text_align(Align::Center).name("GiftInput");
    field_->changed.connect(this, [this](const Text& typed) { group(typed); });
    field_->entered_text.connect(this, [this](const Text&) { unwrap(); });
    button_ = &add<NeonButton>("", NeonButton::Primary, palette::NEON_BLUE).least_height(UiKit::touchable(44)).name("GiftActivate");
    button_->pressed.connect(this, [this] { unwrap(); });
    message_ = &add<Label>().wrap().visible(false).name("GiftMessage");
    every(COUNT, [this] { count_down(); });
    count_down();
}

// In groups of four, as codes are printed.
void GiftCode::group(const Text& typed) {
    Text letters = GiftCodeLogic::normalize(typed), grouped;
    auto count = int64_t(text::length(letters));
    for (int64_t at = 0; at < count; at += GROUP)
        grouped = grouped + (at > 0 ? "-" : "") + text::cut(letters, at, GROUP);
    const Text& shown = count > LONGEST_GROUPED ? letters : grouped;
    if (shown != typed) field_->text(shown);
}

void GiftCode::unwrap() {
    GiftCodeLogic::Result result = GiftCodeLogic::activate(field_->text());
    if (result.status == Status::Ok) {
        field_->text("");
        AudioHub::sfx("ui_confirm");
        tell(gift_of(result), palette::CYAN);
    } else tell(refusal_of(result), palette::RED);
    tells_pause_ = result.wait > 0;
    count_down();
}

void GiftCode::tell(const Text& text, const Colour& colour) {
    UiKit::style_label(*message_, UiKit::Role::Caption, colour).text(text).show();
}

void GiftCode::count_down() {
    double left = GiftCodeLogic::pause_left();
    button_->enabled(left <= 0).text(left > 0 ? fmt(tr("gift.pause_btn"), whole_seconds(left)) : tr("gift.btn"));
    if (left <= 0 && std::exchange(tells_pause_, false)) message_->hide();
}
