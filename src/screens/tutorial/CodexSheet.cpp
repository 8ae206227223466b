#include "screens/tutorial/CodexSheet.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/Fields.h"
#include "rules/galaxy/SystemGen.h"
#include "screens/body/BodyGlobe.h"
#include "screens/star/StarPortrait.h"
#include "screens/tutorial/PlanetGuide.h"
#include "screens/tutorial/SettingsPanel.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float WIDEST = 820, ROW = 46, PICTURE = 150, LEAST_TEXT = 260, LEAST_LIST = 200, ZOOM = 1.5f;

Text key_of(const Codex::Entry& entry) { return entry.category + ":" + entry.id; }

Text name_of(const Text& category) { return tr("tips.codex.cat_" + (category.empty() ? "all" : category)); }

// Stars and worlds as they look in the game.
void add_picture(Node& in, const Codex::Entry& entry) {
    if (entry.category == "stars") {
        Random random(entry.id.view());
        auto& frame = in.add<Node>().min_size(u(PICTURE), u(PICTURE));
        frame.add<StarPortrait>(SystemGen::make_star(entry.id, random)).zoom(ZOOM).pin({0.5f, 0.5f});
    } else if (entry.category == "bodies") {
        auto& globe = in.add<BodyGlobe>().min_size(u(PICTURE), u(PICTURE));
        globe.show_world(List::of(Record{{"id", entry.id}, {"scanned", true}}), 0, {});
    }
}

// What is true outside the game, too.
void add_fact(Node& in, const Text& fact) {
    StyleBox box;
    box.fill = LILAC.with_alpha(0.08f);
    box.border = LILAC;
    box.border_width[0] = 3;
    box.all_margins(u(10));
    auto& column = in.add<Panel>(box).add<Column>(u(4));
    auto& head = column.add<Row>(u(6));
    head.add<NeonIcon>("telescope", u(18)).colour(LILAC_SMALL);
    HubKit::label(head, capitals(tr("tips.ui.real_title")), 13, LILAC_SMALL).font(UiKit::FONT_DISPLAY).center_y();
    HubKit::label(column, fact, 14, WHITE.with_alpha(0.92f)).font(UiKit::FONT_REGULAR).wrap();
}

class EntryRow : public Fluent<EntryRow, HubKit::DrawnButton> {
public:
    EntryRow(const Codex::Entry& entry, bool open) : entry_(entry), picture_(HubKit::tex(entry.icon)), open_(open) {
        accessible(entry.title).name(key_of(entry));
    }

protected:
    float content_height(float) override { return std::round(u(ROW)); }

    void draw(Canvas& canvas) override {
        const Rect card = area().grown(-1);
        const float side = u(30), size = HubKit::fs(15), x = u(10);
        HubKit::light_bar(canvas, card, HubKit::glass(canvas, card, open_, open_ ? 0 : hover(), u(12)), open_);
        const Rect plate = {x, (height() - side) / 2, side, side};
        HubKit::rounded(canvas, plate, entry_.accent.with_alpha(0.13f), u(9));
        HubKit::draw_glyph(canvas, entry_.icon, picture_, plate.grown(-u(4)), entry_.accent, 0.5f);
        const float left = plate.right() + u(10), room = width() - left - u(12);
        const Text title = HubKit::ellipsize(UiKit::FONT_DISPLAY, entry_.title, size, room);
        const Colour ink = open_ ? WHITE.mix(entry_.accent, 0.35f) : WHITE;
        HubKit::draw_text(canvas, UiKit::FONT_DISPLAY, left, height() / 2, title, size, ink);
    }

private:
    Codex::Entry entry_;
    Texture picture_;
    bool open_;
};

}

CodexSheet::CodexSheet(bool in_lobby) : Fluent("tips.codex.title", "telescope", WIDEST, Tall), in_lobby_(in_lobby) {
    name("CodexSheet");
}

void CodexSheet::fill() {
    add_head();
    add_tabs();
    count_ = &HubKit::label(*content, "", 12, MUTED);
    scroll_ = &content->add<Scroll>().expand().min_height(u(LEAST_LIST));
    list_ = &scroll_->add<Column>(u(6));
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
    search.written.connect(this, [this](const Text& query) {
        if (query == query_) return;                   // a press that settles the last word must meet what it was meant for
        query_ = query;
        show_entries();
    });
}

void CodexSheet::add_tabs() {
    tabs_ = &content->add<Flow>(u(6));
    List categories = Codex::CATEGORIES.shallow_copy();
    categories.insert(0, "");
    for (Text category : categories)
        HubWidgets::btn(*tabs_, name_of(category)).active(category == category_).name(category).pressed.connect(this, [this, category] {
            category_ = category;
            for (auto* tab : tabs_->children<NeonButton>()) tab->active(tab->name() == category);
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
    list_->add<EntryRow>(entry, key == open_).pressed.connect(this, [this, key] {
        open_ = key == open_ ? Text() : key;
        show_entries();
        later([this] { if (article_) scroll_->reveal(*article_); });
    });
    if (key == open_) add_article(entry);
}

void CodexSheet::add_article(const Codex::Entry& entry) {
    Codex::Article article = Codex::article(entry);
    article_ = &list_->add<Margin>(u(14), u(4), u(14), u(10));
    auto& room = article_->add<Row>(u(16)).upright_below(u(PICTURE + LEAST_TEXT));
    add_picture(room, entry);
    auto& text = room.add<Column>(u(10)).expand_x();
    HubKit::label(text, article.text, 15, WHITE.with_alpha(0.92f)).font(UiKit::FONT_REGULAR).wrap().line_spacing(3);
    if (!article.fact.empty()) add_fact(text, article.fact);
}
