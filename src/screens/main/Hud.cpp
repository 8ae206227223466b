#include "screens/main/Hud.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/widgets/Menus.h"
#include "kit/widgets/NeonButton.h"
#include "kit/resources/ReqLink.h"
#include "kit/resources/ResourceCard.h"
#include "kit/Type.h"
#include "platform/tree/Stage.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Loc.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/profile/AvatarLogic.h"
#include "screens/economy/HudChipOverlay.h"
#include "screens/main/WeekChip.h"
#include "screens/profile/AvatarView.h"

namespace {

constexpr float NARROWEST = 360, NARROWEST_FLAT = 740, MINI = 40, TITLE = 150;
constexpr float CHIPS_SHARE = 3;                       // of what title and resources leave over

List header_ids() {
    static const List usual = List::of("metal", "water", "energy", "plasma", "science", "dark_matter");
    const float narrowest = UiKit::is_phone() ? NARROWEST : UiKit::is_flat_phone() ? NARROWEST_FLAT : 0;
    List ids = StorageLogic::header_ids(stage().pixels().x < narrowest);
    return ids.empty() ? usual : ids;
}

}

Hud::Hud() : Fluent(palette::NEON_BLUE) { name("Hud").white_tick(false); }

void Hud::build_panel() {
    column_ = &add<Column>(5);
    row_ = &column_->add<Row>(8).name("HudRow");
    avatar_ = &row_->add<AvatarView>(AvatarLogic::current(), MINI).clickable(true).center_y();
    avatar_->pressed.connect(this, [this] { avatar_pressed(); });
    add_title();
    chips_ = &row_->add<Row>(6).name("Chips");
    chips_->justify(Align::End).expand_x();
    chips_->when(Notice::Arranged).connect(this, [this] { later_once("chips", [this] { align_chips(); }); });
    add_buttons();
    make_chips();
    fit();

    auto queue = [this] { later_once("refresh", [this] { refresh(); }); };
    Sim::resources_changed.connect(this, queue);
    Sim::state_changed.connect(this, queue);
    Sim::state_changed.connect(this, [this](const Text& section) {
        if (section == "profile") avatar_->avatar(AvatarLogic::current());
    });
    Clock::tick.connect(this, [this] { refresh_clock(); });
    refresh();
    refresh_clock();
}

void Hud::add_title() {
    auto& box = row_->add<Column>(0).name("TitleBox").center_y();
    title_ = &box.add<Label>().name("ScreenTitle").shorten();
    title_->style({UiKit::FONT_LOGO, 20, palette::WHITE, {}, 0, palette::NEON_BLUE.with_alpha(0.44f), 4});
    clock_ = &box.add<Label>().name("ClockLabel").shorten();
    clock_->style({UiKit::FONT_MONO, 13, palette::MUTED});

    back_ = &title_->add<Button>().bare().cover();
    back_->pressed.connect(this, [this] { back_pressed(); });
    open_clock_ = &clock_->add<Button>().bare().cover();
    open_clock_->pressed.connect(this, [this] { clock_pressed(); });
}

void Hud::add_buttons() {
    auto mini = [this](const char* emoji) -> NeonButton& {
        return row_->add<NeonButton>(Text(), NeonButton::Ghost, palette::NEON_BLUE).emoji(emoji).cut(40).least_height(0).center_y();
    };
    week_ = &row_->add<WeekChip>();
    week_->pressed.connect(this, [] { Navigator::open_hub("weekly"); });
    shop_ = &mini("cart");
    shop_->pressed.connect(this, [] { Navigator::open_hub("shop"); });
    clan_ = &mini("united");
    clan_->pressed.connect(this, [] { Navigator::go({"united"}); });
    help_ = &mini("question");
    help_->pressed.connect(this, [this] { help_pressed(); });

    language_ = &row_->add<Choice>().name("LocaleButton").arrow(false).menu_style(UiKit::menu_style()).center_y();
    std::vector<MenuItem> items;
    for (Text code : Loc::locales()) items.push_back({.text = fmt("%s  %s", text::upper(code), Loc::display_name(code)), .value = code});
    language_->items(std::move(items));
    for (auto state : {Button::State::Normal, Button::State::Hover, Button::State::Pressed, Button::State::HoverPressed}) {
        float fill = state == Button::State::Normal ? 0.07f : 0.16f;
        language_->colours(state, UiKit::bevel_style(palette::NEON_BLUE.with_alpha(fill), palette::LINE), palette::WHITE);
    }
    language_->chosen.connect(this, [this] {
        language_->text(text::upper(language_->value().view()));              // in a browser its texts may take a while to come
        Loc::set_locale(language_->value());
    });
}

void Hud::make_chips() {
    chips_->free_children();
    ids_ = header_ids();
    for (Text id : ids_) {
        auto& chip = chips_->add<ResourceChip>(id).expand_x().center_y();
        auto& overlay = HudChipOverlay::attach(chip, id, id == "dark_matter");
        ReqLink::tap(chip, [this, &overlay, id] { tap_chip(id, overlay); });
    }
}

void Hud::tap_chip(const Text& resource, const HudChipOverlay& overlay) {
    Vec2 point = stage().pointer() - overlay.window_rect().position();
    if (overlay.plus_hit(point)) Navigator::open_hub("shop");
    else if (overlay.capacity_hit(point) || !ReqLink::open_resource(*this, resource)) Navigator::current()->open_storage(resource);
}

Text Hud::resource_at(Vec2 window_point) const {
    if (!chips_) return {};
    for (ResourceChip* chip : chips_->children<ResourceChip>())
        if (chip->visible_in_tree() && chip->window_rect().has(window_point)) return chip->resource();
    return {};
}

void Hud::notified(Notice notice) {
    NeonPanel::notified(notice);
    if (!row_) return;
    if (notice == Notice::WindowResized) later_once("fit", [this] { fit(); });
    if (notice == Notice::Translated) {
        fit();
        refresh();
        refresh_clock();
        show_title(screen_, can_go_back_);
    }
}

// On upright phones the resources have a line of their own. On their side they share the only one.
void Hud::fit() {
    if (!(header_ids() == ids_)) {
        make_chips();
        refresh();
    }
    phone_ = UiKit::is_handheld() && !UiKit::is_tablet();
    const bool upright = UiKit::is_phone();
    float u = phone_ ? UiKit::px(1) : 1, mini = std::round(MINI * u);
    padding(phone_ ? std::round(5 * u) : 10);
    if (upright && chips_->parent() != column_.get()) chips_->move_to(*column_);
    if (!upright && chips_->parent() != row_.get()) {
        chips_->move_to(*row_);
        chips_->next_to(*title_->parent());
    }
    chips_->gap(phone_ ? std::round(4 * u) : 6).expand_x(phone_ && !upright ? CHIPS_SHARE : 1);
    row_->gap(phone_ ? std::round(5 * u) : 8);
    for (ResourceChip* chip : chips_->children<ResourceChip>()) chip->set_compact(phone_);

    Node& box = *title_->parent();
    box.min_width(phone_ ? UiKit::px(72) : TITLE);
    box.expand_x(phone_ || upright ? 1 : 0);
    clock_->font_size(phone_ ? std::round(11 * u) : 13);

    for (NeonButton* button : {shop_.get(), clan_.get(), help_.get()}) button->min_size(mini, mini);
    avatar_->side(mini);
    open_clock_->tooltip(tr("ui.ship.time")).accessible(tr("ui.ship.time"));
    avatar_->tooltip(tr("lobby.to_lobby")).accessible(tr("lobby.to_lobby"));
    shop_->tooltip(tr("ui.hub.shop")).accessible(tr("ui.hub.shop"));
    clan_->tooltip(tr("ui.screen.united")).accessible(tr("ui.screen.united"));
    help_->tooltip(tr("tips.ui.help")).accessible(tr("tips.ui.help"));
    language_->min_size(1.25f * mini, mini).text_style({UiKit::FONT_DISPLAY, std::round(0.34f * mini)});
    language_->menu_style(UiKit::menu_style()).visible(!phone_ || upright);            // else in the settings
    language_->value(Loc::locale());
    language_->text(text::upper(Loc::locale()));
    refresh_clock();
    fit_title();
}

// Title and clock are too low for a thumb. On phones both together lead back, or to the clock where there is no way back.
void Hud::fit_title() {
    const bool joined = UiKit::is_handheld();
    back_->visible(can_go_back_);
    open_clock_->visible(!joined || !can_go_back_);
    const float title = title_->least_height(0), clock = clock_->least_height(0),
                edge = std::max((UiKit::px(MINI) - title - clock) / 2, 0.0f);
    back_->anchors({0, 0, 1, 1}, 0, joined ? -edge : 0, 0, joined ? clock + edge : 0);
    open_clock_->anchors({0, 0, 1, 1}, 0, joined ? -title - edge : 0, 0, joined ? edge : 0);
}

void Hud::show_title(const Text& screen, bool can_go_back) {
    screen_ = screen;
    can_go_back_ = can_go_back;
    if (!title_) return;

    Text name = capitals(tr("ui.screen." + screen));
    title_->text(can_go_back ? "‹ " + name : name);
    back_->tooltip(tr("ui.back")).accessible(tr("ui.back"));
    fit_title();
    align_chips();
}

void Hud::refresh() {
    if (!Sim::started() || !chips_) return;

    const Economy::Look look;
    for (ResourceChip* chip : chips_->children<ResourceChip>()) {
        const Text& id = chip->resource();
        const double stock = std::floor(Sim::get_resource(id)), cap = StorageLogic::cap(id);       // as prices count it
        chip->set_value(stock);
        chip->find<HudChipOverlay>()->refresh();
        chip->set_rate(ResourceCard::rate_per_min(id));
        Text name = StorageLogic::name_of(id);
        chip->tooltip(cap >= 0 ? fmt(tr("ui.stor.stock_tip"), name, fmt_num(stock), fmt_num(cap))
                               : fmt(tr("ui.stor.stock_tip_free"), name, fmt_num(stock)));
    }
    align_chips();
}

void Hud::align_chips() {
    float letters = INFINITY;
    for (ResourceChip* chip : chips_->children<ResourceChip>()) letters = std::min(letters, chip->fitting_letters());
    for (ResourceChip* chip : chips_->children<ResourceChip>()) chip->letters(letters);

    // A long name gets smaller before it is cut.
    const float largest = phone_ ? std::round(UiKit::px(16)) : 20, needed = UiKit::FONT_LOGO.width(title_->text(), largest) + 1;
    title_->font_size(std::floor(largest * clamp(title_->width() / needed, 0.7f, 1.0f)));
}

void Hud::refresh_clock() {
    week_->refresh(!phone_);
    const Text time = Clock::format_duration(Clock::base_seconds()) + " ›", whole = tr("ui.time.base") + " " + time;
    const float width = std::ceil(clock_->style().font.width(whole, clock_->style().size)) + 1;
    clock_->text(phone_ && width > clock_->width() ? time : whole);
    if (!phone_) title_->parent()->min_width(std::max(TITLE, width));
}
