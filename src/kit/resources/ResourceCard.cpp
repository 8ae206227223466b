#include "kit/resources/ResourceCard.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/audio/AudioHub.h"
#include "kit/pictures/CosmicAtlas.h"
#include "kit/pictures/DossierArt.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonEmoji.h"
#include "kit/widgets/NeonIcon.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/Pieces.h"
#include "platform/tree/Stage.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/ResSources.h"
#include "rules/economy/StorageLogic.h"

namespace {

constexpr int LAYER = 120;
constexpr float MAX_W = 600, LEAST = 200, SMALL_WINDOW = 640;
constexpr float HEAD = 66;                             // as high as the picture in the corner, which no text lies on
constexpr double REFRESH = 1.5, STILL = 0.005;
constexpr Colour DARK_MATTER = Colour::hex(0xb48bf5), ROW_FILL = {0.02f, 0.055f, 0.11f, 0.66f};


Label& write(Node& box, const Text& text, float size, const Colour& colour, const Font& font = UiKit::FONT_REGULAR) {
    return box.add<Label>(text).style({font, UiKit::readable(size), colour}).wrap().pointer(Pointer::Ignore);
}

Text rate_text(double rate) { return rate >= 10 ? fmt_num(rate) : text::trimmed(rate, 2); }

Text known_icon(const Text& id) { return NeonEmoji::has(id) ? id : Text("info"); }

Text describe(const Text& resource) {
    Text text = StorageLogic::desc_of(resource);
    return text.empty() ? tr_or("rc.what." + resource) : text;
}

Text tier_text(const Text& resource) {
    int64_t tier = StorageLogic::def(resource).tier;
    Text name = tr(fmt("res.tier.%d", tier));
    return tier > 0 ? fmt("T%d · %s", tier, name) : name;
}

ResourceCard* open_card() {
    for (ResourceCard* card : stage().all<ResourceCard>())
        if (card->in_group("resource_card")) return card;
    return nullptr;
}

}

ResourceCard* ResourceCard::open(Node&, const Text& resource, double need) {
    if (ResSources::disabled(resource)) return nullptr;

    ResourceCard* card = open_card();
    if (!card) card = &stage().root().add<Layer>(LAYER).add<ResourceCard>();
    card->show_res(resource, need);
    return card;
}

bool ResourceCard::is_open_any() { return stage().count<ResourceCard>() > 0; }

double ResourceCard::rate_per_min(const Text& resource) {
    return StorageLogic::income_per_hour(resource) / 60;
}

ResourceCard::ResourceCard() {
    cover().pointer(Pointer::Stop).focus(Focus::All);
    join_group("resource_card");
}

void ResourceCard::build() {
    keep_focus(true);
    UiKit::scrim(*this, 0.74f, {0, 0, 0});
    auto& window = add<NeonPanel>(palette::NEON_BLUE).glow(1).white_tick(false).floating(true).pointer(Pointer::Stop);
    window_ = &window;
    auto& page = window.add<Column>(8);
    header_ = &page.add<Row>(10).min_height(UiKit::touchable(HEAD));
    auto& scroll = page.add<Scroll>().expand();
    scroll_ = &scroll;
    body_ = &scroll.add<Column>(8);
    footer_ = &page.add<Row>(8);
    every(REFRESH, [this] { refresh(); });
    UiKit::pop_in(window);
    later([this] { grab_focus(); });
}

void ResourceCard::show_res(const Text& resource, double need) {
    resource_ = resource;
    need_ = need;
    all_uses_ = false;
    shown_ = {};
    refresh();
    scroll_->value({0, 0});
}

void ResourceCard::refresh() {
    List sources;
    for (const ResSources::Row& entry : ResSources::sources(resource_)) sources.append(entry.text);
    shown_.anew(Sim::events(), sources) ? fill_card() : refresh_stats();
}

void ResourceCard::fill_card() {
    header_->free_children();
    body_->free_children();
    footer_->free_children();
    bool hidden = ResSources::hidden(resource_);
    const bool dark = resource_ == "dark_matter";
    window_->accent(dark ? DARK_MATTER : palette::NEON_BLUE);
    window_->dossier_art(hidden || dark ? Texture() : DossierArt::resource(resource_));
    add_header(hidden);
    if (hidden) {
        write(*body_, tr("rc.undiscovered"), 15, palette::WHITE, UiKit::FONT_BOLD);
        write(*body_, tr("rc.undiscovered.text"), 14, palette::MUTED);
    } else {
        add_texts();
    }
    add_footer(hidden);
    later_once("fit", [this] { fit(); });
}

void ResourceCard::add_header(bool hidden) {
    float side = UiKit::on_phone(34, 36);
    const bool dark = resource_ == "dark_matter";
    const Texture art = hidden ? Texture() : dark ? DossierArt::resource(resource_) : CosmicAtlas::material(resource_);
    if (art) header_->add<TextureRect>(art).min_size(dark ? Vec2{112, 64} : Vec2{side, side}).center_y();
    else header_->add<NeonIcon>(known_icon(StorageLogic::icon(resource_)), side).center_y().opacity(hidden ? 0.45f : 1);
    auto& titles = header_->add<Column>(0).expand_x().center_y();
    auto& title = write(titles, hidden ? Text("???") : StorageLogic::name_of(resource_), 21, palette::WHITE);
    UiKit::glow_text(title, StorageLogic::color(resource_).mix(palette::CYAN, 0.4f), 0.6f);
    if (!hidden) write(titles, tier_text(resource_), 12, palette::MUTED);

    Pieces::cross(*header_).pressed.connect(this, [this] { close_card(); });
}

void ResourceCard::add_texts() {
    if (Text text = describe(resource_); !text.empty()) write(*body_, text, 14, palette::WHITE.mix(palette::MUTED, 0.3f));
    stats_ = &body_->add<Flow>(6);
    lack_ = &write(*body_, {}, 14, palette::ORANGE, UiKit::FONT_BOLD);
    refresh_stats();

    auto caption = [&](const char* key) {
        write(*body_, capitals(tr(key)), 11, palette::MUTED, UiKit::FONT_BOLD);
    };
    caption("rc.title.how");
    const std::vector<ResSources::Row> sources = ResSources::sources(resource_);
    if (sources.empty()) write(*body_, tr("rc.no_sources"), 13, palette::MUTED);
    for (const ResSources::Row& entry : sources) add_row(*body_, entry);
    caption("rc.title.uses");
    uses_ = &body_->add<Column>(6);
    list_uses();
}

void ResourceCard::list_uses() {
    uses_->free_children();
    const std::vector<ResSources::Row> uses = ResSources::uses(resource_);
    if (uses.empty()) write(*uses_, tr("rc.no_uses"), 13, palette::MUTED);
    int64_t hidden = 0;
    for (const ResSources::Row& entry : uses) {
        if (all_uses_ || entry.top) add_row(*uses_, entry);
        else ++hidden;
    }
    if (hidden == 0 && !all_uses_) return;

    Text text = all_uses_ ? tr("rc.less") : fill(tr("rc.more"), {{"n", hidden}});
    auto& more = uses_->add<NeonButton>(text, NeonButton::Ghost, palette::NEON_BLUE);
    more.least_height(UiKit::on_phone(44, 36)).align_x(Align::Begin);
    more.pressed.connect(this, [this] {
        all_uses_ = !all_uses_;
        later([this] {
            list_uses();
            fit();
        });
    });
}

void ResourceCard::add_row(Node& list, const ResSources::Row& entry) {
    StyleBox box;
    box.fill = ROW_FILL;
    box.border = palette::LINE.mix(palette::NEON_BLUE, 0.3f).with_alpha(0.9f);
    box.all_borders(1).all_radii(10).all_margins(8);
    auto& row = list.add<Panel>(box).pointer(Pointer::Pass).add<Row>(8);
    row.add<NeonIcon>(known_icon(entry.icon), UiKit::on_phone(24, 24)).center_y();
    auto& texts = row.add<Column>(2).expand_x().center_y();
    write(texts, entry.title, 14, palette::WHITE, UiKit::FONT_BOLD);
    if (!entry.text.empty()) write(texts, entry.text, 12, palette::MUTED);
    if (!entry.tech.empty()) texts.adopt(ReqLink::make_req("tech", entry.tech, 0, [this] { close_card(); }));
    if (entry.to.type.empty()) return;

    auto& go = row.add<NeonButton>(tr("rc.go"), NeonButton::Ghost, palette::NEON_BLUE);
    go.least_height(UiKit::on_phone(44, 36)).text_size(UiKit::readable(12)).center_y();
    go.pressed.connect(this, [this, to = entry.to] {
        close_card();
        ReqLink::go(to.type, to.id);
    });
}

void ResourceCard::add_footer(bool hidden) {
    if (!hidden) {
        auto& storage = footer_->add<NeonButton>(tr("rc.storage"), NeonButton::Ghost, palette::NEON_BLUE);
        storage.emoji("info", 16).least_height(UiKit::on_phone(44, 40)).expand_x();
        storage.pressed.connect(this, [this] {
            close_card();
            Navigator::current()->open_storage(resource_);
        });
    }
    auto& close = footer_->add<NeonButton>(tr("rc.close"), NeonButton::Primary, palette::NEON_BLUE);
    close.least_height(UiKit::on_phone(44, 40)).expand_x();
    close.pressed.connect(this, [this] { close_card(); });
}

void ResourceCard::refresh_stats() {
    if (!stats_ || !Sim::started()) return;

    double have = Sim::get_resource(resource_), cap = StorageLogic::cap(resource_), rate = rate_per_min(resource_);
    bool moves = std::fabs(rate) >= STILL;
    Text trend = moves ? fmt("%s%s", rate > 0 ? "+" : "−", rate_text(std::fabs(rate))) : Text("0");
    stats_->free_children();
    stats_->add<Chip>(tr("rc.have") + " " + fmt_num(have), palette::CYAN);
    stats_->add<Chip>(cap >= 0 ? tr("rc.cap") + " " + fmt_num(cap) : tr("rc.nocap"), cap >= 0 ? palette::WHITE : palette::MUTED);
    stats_->add<Chip>(trend + tr("rc.per_min"), !moves ? palette::MUTED : rate > 0 ? palette::LIME : palette::ORANGE);

    double lack = std::ceil(need_ - have);
    lack_->visible(need_ > 0);
    if (lack <= 0) {
        lack_->text(tr("rc.enough")).colour(palette::LIME);
        return;
    }
    Text eta = rate > 0 ? fill(tr("rc.eta"), {{"t", Clock::format_duration(lack / rate * 60)}}) : tr("rc.eta_none");
    lack_->text(labelled(tr("rc.short"), fmt("%s · %s", fmt_num(lack), eta))).colour(palette::ORANGE);
}

void ResourceCard::resized() { fit(); }

// As high as its content, at most as high as the window; what is longer scrolls.
void ResourceCard::fit() {
    if (!window_ || closing_) return;

    Vec2 pixels = stage().pixels();
    bool small = std::min(pixels.x, pixels.y) < SMALL_WINDOW;
    float px = std::max(1.0f, width() / std::max(pixels.x, 1.0f)), gap = small ? 8 * px : 12;
    float wide = std::min(MAX_W * px, std::max(width() - 2 * gap, LEAST)), most = std::max(height() - 2 * gap, LEAST);
    float inner = wide - 24;
    float wanted = header_->least_height(inner) + body_->least_height(inner) + footer_->least_height(inner) + 16 + 24 + 6;
    float high = std::min(wanted, most);
    window_->rect({std::round((width() - wide) / 2), std::round((height() - high) / 2), wide, high});
}

void ResourceCard::close_card() {
    if (std::exchange(closing_, true)) return;

    leave_group("resource_card");
    closed();
    AudioHub::sfx("ui_close");
    pointer(Pointer::Ignore);
    UiKit::fade(*this, opacity(), 0, UiKit::D_EXIT, [layer = Handle<Node>(parent())] { if (layer) layer->free(); });
}

bool ResourceCard::input(const Event& event) {
    if (event.kind == Event::Press && !window_->window_rect().has(event.window)) close_card();
    return event.pointer();
}

// Before all widgets, so that it works whatever has the focus.
bool ResourceCard::input_first(const Event& event) {
    if (!event.cancel() || closing_) return false;

    close_card();
    return true;
}

void ResourceCard::notified(Notice notice) {
    if (notice == Notice::BackRequest) close_card();
}
