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
#include "rules/economy/StorageLogic.h"
#include "rules/vessa/VessaLogic.h"

namespace {

constexpr int LAYER = 120;
constexpr float MAX_W = 600;
constexpr float HEAD = 62;                             // as high as the picture in the corner, which no text lies on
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

}

ResourceCard* ResourceCard::open(Node&, const Text& resource, double need) {
    if (ResSources::disabled(resource)) return nullptr;

    for (ResourceCard* card : stage().all<ResourceCard>()) {
        if (!card->is_open()) continue;
        card->show_res(resource, need);
        return card;
    }
    return &stage().root().add<ResourceCard>(resource, need);
}

double ResourceCard::rate_per_min(const Text& resource, double need) {
    return StorageLogic::income_per_hour(resource) / 60 + VessaLogic::landing_savings(resource, need);
}

ResourceCard::ResourceCard(const Text& resource, double need) : resource_(resource), need_(need) {
    number(LAYER);
    veil = {0, 0, 0, 0.74f};
    closed.connect(this, [] { AudioHub::sfx("ui_close"); });
    every(REFRESH, [this] { is_news() ? refill() : refresh_stats(); });
}

void ResourceCard::show_res(const Text& resource, double need) {
    resource_ = resource;
    need_ = need;
    all_uses_ = false;
    refill();
    scroll().value({});
}

// Since it was last filled.
bool ResourceCard::is_news() {
    List sources;
    for (const ResSources::Row& entry : ResSources::sources(resource_)) sources.append(entry.text);
    return shown_.anew(Sim::events(), sources);
}

Sheet::Room ResourceCard::room(Vec2) const { return {UiKit::on_phone(MAX_W, MAX_W), {UiKit::on_phone(8, 12), UiKit::on_phone(8, 12)}}; }

void ResourceCard::fill_head() {
    const float side = UiKit::on_phone(34, 36);
    const bool hidden = ResSources::hidden(resource_), dark = resource_ == "dark_matter";
    head->min_height(UiKit::touchable(HEAD));
    auto* window = head->above<NeonPanel>();
    window->accent(dark ? DARK_MATTER : palette::NEON_BLUE);
    const Texture art = hidden ? Texture() : dark ? DossierArt::resource(resource_) : CosmicAtlas::material(resource_);
    if (art) head->add<TextureRect>(art).min_size(dark ? Vec2{112, 64} : Vec2{side, side}).center_y();
    else head->add<NeonIcon>(known_icon(StorageLogic::icon(resource_)), side).center_y().opacity(hidden ? 0.45f : 1);
    auto& titles = head->add<Column>(0).expand_x().center_y();
    auto& title = write(titles, hidden ? Text("???") : StorageLogic::name_of(resource_), 21, palette::WHITE);
    UiKit::glow_text(title, StorageLogic::color(resource_).mix(palette::CYAN, 0.4f), 0.6f);
    if (!hidden) write(titles, tier_text(resource_), 12, palette::MUTED);
    auto& cross = Pieces::cross(*head);
    cross.pressed.connect(this, [this] { close(); });
    window->dossier_art(hidden || dark ? Texture() : DossierArt::resource(resource_), cross.least_width());
}

void ResourceCard::fill() {
    is_news();
    auto& buttons = foot->add<Row>(8);
    auto add_button = [&](const char* text, NeonButton::Variant variant) -> NeonButton& {
        return buttons.add<NeonButton>(tr(text), variant, palette::NEON_BLUE).least_height(UiKit::on_phone(44, 40)).expand_x();
    };
    if (ResSources::hidden(resource_)) {
        write(*content, tr("rc.undiscovered"), 15, palette::WHITE, UiKit::FONT_BOLD);
        write(*content, tr("rc.undiscovered.text"), 14, palette::MUTED);
    } else {
        add_texts();
        add_button("rc.storage", NeonButton::Ghost).emoji("info", 16).pressed.connect(this, [this] {
            close();
            Navigator::current()->open_storage(resource_);
        });
    }
    add_button("rc.close", NeonButton::Primary).pressed.connect(this, [this] { close(); });
}

void ResourceCard::add_texts() {
    if (Text text = describe(resource_); !text.empty()) write(*content, text, 14, palette::WHITE.mix(palette::MUTED, 0.3f));
    stats_ = &content->add<Flow>(6);
    lack_ = &write(*content, {}, 14, palette::ORANGE, UiKit::FONT_BOLD);
    refresh_stats();

    auto caption = [&](const char* key) {
        write(*content, capitals(tr(key)), 11, palette::MUTED, UiKit::FONT_BOLD);
    };
    caption("rc.title.how");
    const std::vector<ResSources::Row> sources = ResSources::sources(resource_);
    if (sources.empty()) write(*content, tr("rc.no_sources"), 13, palette::MUTED);
    for (const ResSources::Row& entry : sources) add_row(*content, entry);
    caption("rc.title.uses");
    uses_ = &content->add<Column>(6);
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

    Text text = all_uses_ ? tr("rc.less") : ::fill(tr("rc.more"), {{"n", hidden}});
    auto& more = uses_->add<NeonButton>(text, NeonButton::Ghost, palette::NEON_BLUE);
    more.least_height(UiKit::on_phone(44, 36)).align_x(Align::Begin);
    more.pressed.connect(this, [this] {
        all_uses_ = !all_uses_;
        later([this] { list_uses(); });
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
    if (!entry.tech.empty()) texts.adopt(ReqLink::make_req("tech", entry.tech, 0, leave_all));
    if (entry.to.type.empty()) return;

    auto& go = row.add<NeonButton>(tr("rc.go"), NeonButton::Ghost, palette::NEON_BLUE);
    go.least_height(UiKit::on_phone(44, 36)).text_size(UiKit::readable(12)).center_y();
    go.pressed.connect(this, [to = entry.to] {
        leave_all();
        ReqLink::go(to.type, to.id);
    });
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
    rate = rate_per_min(resource_, need_);
    Text eta = rate > 0 ? ::fill(tr("rc.eta"), {{"t", Clock::format_duration(lack / rate * 60)}}) : tr("rc.eta_none");
    lack_->text(labelled(tr("rc.short"), fmt("%s · %s", fmt_num(lack), eta))).colour(palette::ORANGE);
}
