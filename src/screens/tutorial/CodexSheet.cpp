#include "screens/tutorial/CodexSheet.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/Fields.h"
#include "platform/layout/Scroll.h"
#include "screens/tutorial/PlanetGuide.h"
#include "screens/tutorial/SettingsPanel.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float WIDEST = 820, ROW = 46;

Text key_of(const Codex::Entry& entry) { return entry.category + ":" + entry.id; }

Text name_of(const Text& category) { return tr("tips.codex.cat_" + (category.empty() ? "all" : category)); }

// What is true outside the game, too.
void add_fact(Node& in, const Text& fact) {
    StyleBox box;
    box.fill = LILAC.with_alpha(0.08f);
    box.border = LILAC;
    box.border_width[0] = 3;
    box.all_margins(u(10));
    auto& column = in.add<Panel>(box).add<Column>(u(4));
    auto& head = column.add<Row>(u(6));
    head.add<HubKit::Icon>("telescope", u(18), LILAC_SMALL);
    HubKit::label(head, capitals(tr("tips.ui.real_title")), 13, LILAC_SMALL).font(UiKit::FONT_DISPLAY).center_y();
    HubKit::label(column, fact, 14, WHITE.with_alpha(0.92f)).font(UiKit::FONT_REGULAR).wrap();
}

}

CodexSheet::CodexSheet(bool in_lobby) : Fluent(tr("tips.codex.title"), "telescope", WIDEST, true), in_lobby_(in_lobby) { name("CodexSheet"); }

void CodexSheet::build() {
    LobbySheet::build();
    fill();
}

void CodexSheet::translated() {
    if (!content) return;

    title(tr("tips.codex.title"));
    content->free_children();
    fill();
}

void CodexSheet::fill() {
    add_head();
    add_tabs();
    count_ = &HubKit::label(*content, "", 12, MUTED);
    list_ = &content->add<Scroll>().expand().add<Column>(u(6));
    show_entries();
}

void CodexSheet::add_head() {
    auto& row = content->add<Flow>(u(8));
    HubWidgets::btn(row, tr("tips.settings.title"), "gear").name("Back").pressed.connect(this, [this] {
        parent()->add<SettingsPanel>(in_lobby_);
        close();
    });
    HubWidgets::btn(row, tr("tips.types.open"), "planet").name("OpenTypes").pressed.connect(this, [this] {
        PlanetGuide::open(*parent(), in_lobby_);
        close();
    });
    auto& search = UiKit::add_field(*content, tr("tips.codex.search")).clear_button(true).name("Search");
    search.text(query_);
    search.changed.connect(this, [this](const Text& query) {
        query_ = query;
        show_entries();
    });
}

void CodexSheet::add_tabs() {
    tabs_ = &content->add<Flow>(u(6));
    List categories = Codex::CATEGORIES.shallow_copy();
    categories.insert(0, "");
    for (Text category : categories)
        tabs_->add<HubWidgets::Btn>(name_of(category)).chosen(category == category_).name(category).pressed.connect(this, [this, category] {
            category_ = category;
            for (auto* tab : tabs_->children<HubWidgets::Btn>()) tab->chosen(tab->name() == category);
            show_entries();
        });
}

void CodexSheet::show_entries() {
    list_->free_children();
    std::vector<Codex::Entry> found = Codex::search(query_, category_);
    count_->text(fmt(tr("tips.codex.count"), found.size()));
    if (found.empty()) {
        bool nothing_read = category_ == "tips" && text::trim(query_).empty();
        list_->add<HubKit::EmptyState>("telescope", tr(nothing_read ? "tips.codex.no_tips" : "tips.codex.empty"));
    }
    Text last;
    for (const Codex::Entry& entry : found) {
        if (category_.empty() && entry.category != last) list_->add<HubKit::SectionHeader>(name_of(entry.category));
        last = entry.category;
        add_entry(entry);
    }
}

void CodexSheet::add_entry(const Codex::Entry& entry) {
    Text key = key_of(entry);
    auto& row = list_->add<HubKit::ActionCard>(entry.icon, entry.title, ROW).selected(key == open_, true).name(key);
    row.pressed.connect(this, [this, key] {
        open_ = key == open_ ? Text() : key;
        show_entries();
    });
    if (key != open_) return;

    Codex::Article article = Codex::article(entry);
    auto& text = list_->add<Margin>(u(14), u(4), u(14), u(10)).add<Column>(u(10));
    HubKit::label(text, article.text, 15, WHITE.with_alpha(0.92f)).font(UiKit::FONT_REGULAR).wrap().line_spacing(3);
    if (!article.fact.empty()) add_fact(text, article.fact);
}
