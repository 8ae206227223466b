#include "screens/journal/JournalPanel.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/TabSlider.h"
#include "platform/tree/Stage.h"
#include "rules/core/Sim.h"
#include "screens/journal/FindSheet.h"

using namespace palette;
using HubKit::u;
using JournalLogic::Find, JournalLogic::Scope;
using UiKit::Role;

namespace {

constexpr const char *KINDS = "kinds", *NAMED = "named";
constexpr float NARROW = 1000;                         // a window without room for cards and an open entry side by side
constexpr float GAP = 10, LEAST_CARD = 195, ASIDE = 340, ABOVE = 8, MODES = 260, SIDE_BY_SIDE = 640, DIM = 0.55f;

StyleBox glass_style() {
    StyleBox style;
    style.fill = {0.03f, 0.04f, 0.075f, 0.96f};
    style.border = NEON_BLUE.with_alpha(0.35f);
    style.glow = NEON_BLUE.with_alpha(0.12f);
    style.glow_size = u(12);
    return style.all_borders(1).all_radii(u(18)).all_margins(u(14));
}

bool is_narrow() { return UiKit::is_phone() || stage().size().x < u(NARROW); }

}


// --- what it is made of

void JournalPanel::build() {
    narrow_ = is_narrow();
    add_summary();
    add_tabs();
    add_head();
    add_body();
    JournalLogic::reconcile();
    category_ = meta().text("category");
    scope_ = meta().flag("named") ? Scope::Named : Scope::Kinds;
    kind_ = meta().text("kind");
    reload();
    open_entry(meta().text("open"));
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
}

void JournalPanel::add_summary() {
    auto& summary = add<Row>(u(14)).upright_below(u(SIDE_BY_SIDE));
    auto& row = summary.add<Row>(u(14)).expand_x();
    ring_ = &row.add<HubKit::Ring>(64.0f).expand_x(0);
    auto& words = row.add<Column>(u(3)).expand_x().center_y();
    HubWidgets::lbl(words, tr("jrnui.explored"), Role::Caption, MUTED);
    auto& line = words.add<Row>(u(12));
    counts_ = &HubKit::label(line, "", 22, WHITE, true);
    HubWidgets::lbl(line, tr("jrnui.found"), Role::Caption, MUTED, false).align_y(Align::End);
    news_ = &words.add<Chip>().align_x(Align::Begin);
    modes_ = &summary.add<HubKit::Seg>().min_width(u(MODES)).expand_x(0).center_y();
    modes_->picked.connect(this, [this](const Text& scope) { select_scope(scope == NAMED ? Scope::Named : Scope::Kinds); });
}

void JournalPanel::add_tabs() {
    tab_strip_ = &add<Scroll>(Scrolling::WithoutBar, Scrolling::Off);
    tabs_ = &tab_strip_->add<Row>(u(6));
    TabSlider::attach(*tabs_);
}

void JournalPanel::add_head() {
    head_ = &add<HubKit::SectionHeader>();
    head_->action(tr("jrnui.read_all"), [this] { read_all(); }, "check");
    kind_strip_ = &add<Scroll>(Scrolling::WithoutBar, Scrolling::Off);
    kind_row_ = &kind_strip_->add<Row>(u(8));
}

void JournalPanel::add_body() {
    auto& body = add<Row>(u(14));
    auto& left = body.add<Column>(u(GAP)).expand_x();
    empty_ = &left.add<HubKit::GlassBox>(12.0f, 0.35f);
    grid_ = &left.add<LongGrid>(Vec2{narrow_ ? 1 : u(LEAST_CARD), FindCard::height()}, u(GAP));
    set_columns();

    aside_ = &body.add<Column>().min_width(u(ASIDE)).hide();
    glass_ = &aside_->add<Panel>(glass_style()).pointer(Pointer::Stop);
    aside_->when(Notice::Arranged).connect(this, [this] { keep_in_sight(); });
    if (auto* scroll = above<Scroll>()) scroll->scrolled.connect(this, [this] { keep_in_sight(); });
}

void JournalPanel::set_columns() {
    if (narrow_) grid_->columns(2, 2);
    else grid_->columns(3, 5);
}

void JournalPanel::resized() {
    if (!grid_ || narrow_ == is_narrow()) return;

    narrow_ = is_narrow();
    set_columns();
    Text open = open_;
    close_entry();
    if (!open.empty()) open_entry(open);
}

// --- what is shown

// Only when something about the categories has changed.
void JournalPanel::refresh() {
    if (in_tree() && JournalLogic::categories() != categories_) reload();
}

void JournalPanel::reload() {
    categories_ = JournalLogic::categories();
    if (category_.empty() && !categories_.empty()) category_ = categories_.front().id;
    tabs_->free_children();
    for (const JournalLogic::Category& category : categories_) {
        auto& tab = tabs_->add<CategoryTab>(category);
        tab.pressed.connect(this, [this, id = category.id] { select_category(id); });
    }
    show_counts();
    load_category();
}

JournalLogic::Category JournalPanel::category() const {
    for (const JournalLogic::Category& one : categories_)
        if (one.id == category_) return one;
    return {};
}

void JournalPanel::load_category() {
    for (auto* tab : tabs_->children<CategoryTab>()) {
        tab->choose(tab->name() == category_);
        if (tab->active()) later([this, shown = Handle<Node>(tab)] { if (shown) tab_strip_->reveal(*shown); });
    }
    show_kinds();
    show_cards();
}

void JournalPanel::show_counts() {
    categories_ = JournalLogic::categories();
    for (auto* tab : tabs_->children<CategoryTab>())
        for (const JournalLogic::Category& one : categories_)
            if (one.id == tab->name()) tab->show_counts(one);
    show_summary();
    show_head();
}

void JournalPanel::show_summary() {
    const JournalLogic::Found sum = JournalLogic::summary();
    const int64_t percent = sum.total > 0 ? nearest_whole(100 * double(sum.found) / double(sum.total)) : 0, news = sum.unread;
    ring_->ratio(double(percent) / 100).value(fmt_percent(percent));
    counts_->text(fmt("%d / %d", sum.found, sum.total));
    news_->content(HubKit::tag_of("new", {}, fmt(tr("jrnui.new_n"), news), "lit")).visible(news > 0);
}

void JournalPanel::show_head() {
    const JournalLogic::Category shown = category();
    head_->title(tr_or("journal.cat." + category_, tr("jrnui.cat." + category_)));
    head_->visible(shown.unread > 0);                  // the tab says what is shown
    modes_->items({{KINDS, fmt("%s  %d/%d", tr("jrnui.mode.kinds"), shown.found, shown.total), {}, {}},
                   {NAMED, fmt("%s  %d/%d", tr("jrnui.mode.named"), shown.named_found, shown.named_total), {}, {}}});
    modes_->current(scope_ == Scope::Named ? NAMED : KINDS);
}

void JournalPanel::show_kinds() {
    const std::vector<JournalLogic::KindOfFind> kinds = JournalLogic::kinds(category_);
    kind_row_->free_children();
    kind_strip_->visible(scope_ == Scope::Kinds && kinds.size() > 1);
    if (!kind_strip_->visible()) return;

    for (const JournalLogic::KindOfFind& kind : kinds) {
        auto& chip = HubWidgets::btn(*kind_row_, fmt("%s  %d/%d", kind.name, kind.found, kind.total));
        chip.active(kind.id == kind_).opacity(kind.found > 0 ? 1 : DIM).name(kind.id);
        chip.pressed.connect(this, [this, id = kind.id] { pick_kind(id); });
    }
}

void JournalPanel::show_cards() {
    entries_ = JournalLogic::entries(category_, scope_);
    if (!kind_.empty()) std::erase_if(entries_, [this](const Find& find) { return find.kind != kind_; });

    const bool named = scope_ == Scope::Named;
    empty_->free_children();
    empty_->visible((named ? category().named_found : category().found) == 0);
    if (empty_->visible()) {
        const Text key = named ? "jrnui.named.empty." : "jrnui.empty.";
        auto& words = empty_->add<Column>(u(2));
        HubWidgets::title(words, tr(key + "title")).wrap();
        HubWidgets::lbl(words, tr(key + "desc"), Role::Body, MUTED);
    }
    grid_->fill(int(entries_.size()), [this](int index) {
        const Find& find = entries_[size_t(index)];
        Owned<FindCard> card = make<FindCard>(find);
        card->selected(find.id == open_);
        card->pressed.connect(this, [this, id = find.id] { open_entry(id); });
        return Owned<Node>(card.release());
    });
}

// --- what the player chooses

void JournalPanel::select_category(const Text& id) {
    if (id != category_) turn_to(id, scope_);
}

void JournalPanel::select_scope(Scope scope) {
    if (scope != scope_) turn_to(category_, scope);
}

void JournalPanel::turn_to(const Text& category, Scope scope) {
    close_entry();
    category_ = category;
    scope_ = scope;
    kind_ = {};
    meta().set("category", category);
    meta().set("named", scope == Scope::Named);
    meta().set("kind", kind_);
    show_head();
    load_category();
}

void JournalPanel::pick_kind(const Text& id) {
    kind_ = id == kind_ ? Text() : id;
    meta().set("kind", kind_);
    for (auto* chip : kind_row_->children<NeonButton>()) chip->active(chip->name() == kind_);
    show_cards();
}

void JournalPanel::read_all() {
    JournalLogic::mark_all_read(category_);
    show_counts();
    show_cards();
}

// --- the open entry

void JournalPanel::open_entry(const Text& id) {
    const Find find = JournalLogic::entry(id);
    if (find.empty()) return;

    open_ = id;
    meta().set("open", id);
    show_detail(find);
    mark_cards();
    if (!find.unread || !find.known) return;

    JournalLogic::mark_read(id);
    for (Find& listed : entries_)
        if (listed.id == id) listed.unread = false;
    if (auto* card = grid_->find<FindCard>(id)) card->read();
    show_counts();                                     // before the change is heard, so that the cards stay
}

void JournalPanel::close_entry() {
    if (open_.empty()) return;

    open_ = {};
    meta().set("open", open_);
    drop_detail();
    mark_cards();
}

void JournalPanel::show_detail(const Find& find) {
    drop_detail();
    if (narrow_) {
        sheet_ = &add<FindSheet>(find);
        sheet_->closed.connect(this, [this] {
            sheet_ = nullptr;
            close_entry();
        });
        return;
    }
    aside_->show();
    glass_->add<FindDetail>(find).closed.connect(this, [this] { close_entry(); });
    UiKit::fade(*aside_, 0, 1, UiKit::T_APPEAR);
}

void JournalPanel::drop_detail() {
    if (sheet_) sheet_->free();
    glass_->free_children();
    aside_->hide();
}

void JournalPanel::mark_cards() {
    for (auto* card : grid_->children<FindCard>()) card->selected(card->name() == open_);
}

// The details stay beside the cards that are seen. Where they are longer than the page, their end does.
void JournalPanel::keep_in_sight() {
    auto* scroll = above<Scroll>();
    if (!scroll || !aside_->visible()) return;

    float rest = std::min(u(ABOVE), scroll->page().y - glass_->height() - u(ABOVE));
    float down = rest - aside_->rect_in(*scroll).y, furthest = std::max(aside_->height() - glass_->height(), 0.0f);
    glass_->motion({0, std::round(std::clamp(down, 0.0f, furthest))});
}

bool JournalPanel::input_last(const Event& event) {
    if (open_.empty() || !event.cancel() || !visible_in_tree()) return false;

    close_entry();
    return true;
}
