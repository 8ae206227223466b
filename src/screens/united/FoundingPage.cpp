#include "screens/united/FoundingPage.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/Fields.h"
#include "kit/widgets/NeonEmoji.h"
#include "kit/widgets/NeonToast.h"
#include "platform/tree/Stage.h"
#include "rules/core/Sim.h"
#include "rules/profile/Net.h"

using namespace palette;
using HubKit::u;

namespace {

struct Seal { const char *government, *icon; };
constexpr float FIVE_IN_A_ROW = 1100;                 // so wide must the window be for all governments

constexpr Seal SEALS[] = {{"meritocracy", "medal"}, {"round_table", "united"}, {"watch_rota", "clock"}, {"drawn_lots", "dice"},
                          {"aunts", "heart"}};

Text seal_of(const Text& government) {
    for (const Seal& seal : SEALS)
        if (government == seal.government) return seal.icon;
    return "flag";
}

// An emblem to choose; the chosen one stands in the light.
class EmblemButton : public Fluent<EmblemButton, HubKit::DrawnButton> {
public:
    explicit EmblemButton(const Text& emblem) : emblem_(emblem) {
        const float side = std::max(60.0f, std::round(UiKit::touchable(46)));
        min_size(side, side).tooltip(tr("ui.united.emblem." + emblem)).accessible(tr("ui.united.emblem." + emblem)).name(emblem);
    }
    void choose(bool chosen) { level_.to(*this, chosen); }

protected:
    void draw(Canvas& canvas) override {
        const float lit = std::max(float(level_), 0.5f * hover()), side = 0.7f * height();
        UiKit::draw_bevel_box(canvas, area().grown(-1.5f), GRAPHITE_2.with_alpha(0.55f).mix(NEON_BLUE.with_alpha(0.3f), level_),
                              LINE.lightened(0.12f).mix(CYAN, lit), 9, 1.1f + 0.6f * level_, level_, UiKit::CUT_DIAG);
        canvas.push({});
        NeonEmoji::draw(canvas, emblem_, {area().center() - Vec2{side, side} / 2, Vec2{side, side}}, 0, false, 0.5f + 0.6f * lit);
        canvas.pop();
    }

private:
    Text emblem_;
    UiKit::Gliding level_;
};

// A form of government: who decides, what it is good for, and what it costs the nerves.
class GovernmentCard : public Fluent<GovernmentCard, HubKit::Pressable> {
public:
    explicit GovernmentCard(const UnitedLogic::Government& government) : government_(government) {
        name(government.id).accessible(government.name, government.about);
    }
    void choose(bool chosen) {
        level_.to(*this, chosen);
        check_->opacity(chosen ? 1.0f : 0.0f);
    }

protected:
    void build() override {
        auto& column = add<Margin>(std::round(u(14)), std::round(u(12))).add<Column>(std::round(u(6)));
        auto& head = column.add<Row>(std::round(u(8)));
        head.add<NeonIcon>(seal_of(government_.id), u(34)).ring().colour(government_.accent).center_y();
        HubKit::label(head, government_.name, 17, government_.accent.mix(WHITE, 0.4f)).font(UiKit::FONT_DISPLAY).wrap()
            .expand_x().center_y();
        check_ = &head.add<NeonIcon>("check", u(20)).colour(WHITE);
        HubKit::label(column, government_.about, 14).font(UiKit::FONT_REGULAR).wrap();
        column.spacer();
        ClanLook::add_terms(column, government_, 13);
    }

    void draw(Canvas& canvas) override {
        const float lit = std::max(float(level_), 0.4f * hover());
        const std::vector<Vec2> outline = UiKit::bevel(area().grown(-2), 14, UiKit::CUT_DIAG);
        canvas.polygon(outline, HubKit::GLASS.mix_rgb(government_.accent, 0.07f + 0.12f * level_).with_alpha(0.8f));
        const Colour edge = government_.accent.with_alpha(0.35f + 0.6f * lit);
        UiKit::draw_glow_outline(canvas, outline, edge, 1.1f + 0.7f * level_, 0.2f + 1.2f * level_);
        if (level_ > 0.02f) UiKit::draw_glow_line(canvas, {5, 18}, {5, height() - 8}, government_.accent.with_alpha(level_), 2.5f, level_);
    }

private:
    UnitedLogic::Government government_;
    UiKit::Gliding level_;
    Handle<NeonIcon> check_;
};

}


FoundingPage::FoundingPage(FoundingForm& form, bool wide) : Fluent(ClanLook::GAP), form_(form), wide_(wide) {}

void FoundingPage::build() {
    auto& top = ClanLook::add_panel(*this, NEON_BLUE).add<Column>(std::round(u(12)));
    ClanLook::add_heading(top, tr("ui.united.title_create"), NEON_BLUE, 24);
    HubKit::label(top, tr("ui.united.subtitle_create"), 15, HubKit::TEXT_SOFT).font(UiKit::FONT_REGULAR).wrap();
    auto& row = top.add<Box>(!wide_, 24.0f);
    if (!wide_) add_preview(row);
    add_form(row);
    if (wide_) add_preview(row);
    add_governments(*this);
    add_footer(*this);
    if (Net::client::can_opt_in()) add_join(*this);    // without a backend no code leads anywhere
    refresh();
    UiKit::on_visible(*this, Sim::resources_changed, [this](const Record&) { refresh(); });
}

TextField& FoundingPage::field(Node& in, const char* hint, Text& kept) {
    auto& field = UiKit::add_field(in, tr(hint), 16).expand_x();
    field.text(kept);
    field.written.connect(this, [this, &kept](const Text& typed) {
        kept = typed;
        refresh();
    });
    return field;
}

void FoundingPage::add_names(Node& in) {
    auto& names = in.add<Box>(!wide_, std::round(u(14)));
    auto& name = names.add<Column>(4).expand_x(2);
    ClanLook::add_caption(name, tr("ui.united.name_label"));
    field(name, "ui.united.name_ph", form_.name).longest(24).name("Name");
    name_error_ = &HubKit::label(name, "", 12, RED).wrap();

    auto& tag = names.add<Column>(4).expand_x(1);
    ClanLook::add_caption(tag, tr("ui.united.tag_label"));
    auto& letters = field(tag, "ui.united.tag_ph", form_.tag).longest(5).name("Tag");
    letters.changed.connect(this, [this, &letters](const Text& typed) {
        const int caret = letters.caret();
        form_.tag = text::upper(typed);
        letters.text(form_.tag);
        letters.caret(caret);
        refresh();
    });
    tag_error_ = &HubKit::label(tag, "", 12, RED).wrap();
}

void FoundingPage::add_form(Node& in) {
    auto& column = in.add<Column>(std::round(u(10))).expand_x();
    add_names(column);
    ClanLook::add_caption(column, tr("ui.united.emblem_label"));
    auto& emblems = column.add<Grid>(wide_ ? 8 : 6, std::round(u(6)));
    emblems_ = &emblems;
    for (Text id : UnitedLogic::emblems())
        emblems.add<EmblemButton>(id).expand_x().pressed.connect(this, [this, id] {
            form_.emblem = id;
            refresh();
        });
    ClanLook::add_caption(column, tr("ui.united.color_label"));
    auto& colours = column.add<Flow>(std::round(u(wide_ ? 8 : 4)));
    swatches_ = &colours;
    for (Text token : UnitedLogic::accents())
        colours.add<Swatch>(token, UnitedLogic::accent_color(token)).pressed.connect(this, [this, token] {
            form_.accent = token;
            refresh();
        });
}

void FoundingPage::add_preview(Node& in) {
    auto& panel = in.add<NeonPanel>(ORANGE).white_tick(false).padding(20).glow(1.2f);
    panel.min_width(wide_ ? 340.0f : 0.0f);
    preview_ = &panel;
    auto& column = panel.add<Column>(std::round(u(10)));
    ClanLook::add_caption(column, tr("ui.united.preview_label")).text_align(Align::Center);
    column.spacer();
    frame_ = &column.add<EmblemFrame>(wide_ ? 190.0f : 118.0f, wide_ ? 96.0f : 58.0f, int(UnitedLogic::MAX_MEMBERS)).center_x();
    plate_ = &column.add<TagPlate>("TAG", wide_ ? 40.0f : 30.0f).center_x();
    name_line_ = &HubKit::label(column, "", 19).font(UiKit::FONT_DISPLAY).text_align(Align::Center).wrap();
    column.spacer();
}

void FoundingPage::add_governments(Node& page) {
    ClanLook::add_caption(page, tr("ui.united.gov_label"));
    auto& grid = page.add<Grid>(!wide_ ? 1 : stage().size().x < u(FIVE_IN_A_ROW) ? 3 : 5, ClanLook::GAP);
    governments_ = &grid;
    for (const UnitedLogic::Government& one : UnitedLogic::governments())
        grid.add<GovernmentCard>(one).expand_x().pressed.connect(this, [this, id = one.id] {
            form_.government = id;
            refresh();
        });
}

void FoundingPage::add_footer(Node& page) {
    auto& row = page.add<Flow>(std::round(u(10))).last_to_end();
    ClanLook::add_caption(row, tr("ui.united.cost_label")).center_y();
    cost_ = &row.add<Row>(std::round(u(10))).center_y();
    status_ = &HubKit::label(row, "", 14, MUTED).center_y();
    found_ = &row.add<NeonButton>(tr("ui.united.found"), NeonButton::Primary, NEON_BLUE).text_size(UiKit::readable(17));
    found_->least_height(UiKit::touchable(52)).min_width(std::max(240.0f, UiKit::touchable(150))).name("Found");
    found_->pressed.connect(this, [this] { found(); });
}

void FoundingPage::add_join(Node& page) {
    auto& row = ClanLook::add_panel(page, CYAN).add<Box>(!wide_, std::round(u(12)));
    ClanLook::add_caption(row, tr("ui.united.join_label")).center_y();
    field(row, "ui.united.join_ph", form_.code).min_width(260).name("Code");
    row.add<NeonButton>(tr("ui.united.join"), NeonButton::Ghost, CYAN).text_size(UiKit::readable(16))
        .least_height(UiKit::touchable(48)).min_width(180).name("Join").pressed.connect(this, [this] { join(); });
}


void FoundingPage::refresh() {
    if (!found_ || UnitedLogic::has_united()) return;

    const Colour accent = UnitedLogic::accent_color(form_.accent);
    for (auto* button : emblems_->children<EmblemButton>()) button->choose(button->name() == form_.emblem);
    for (auto* swatch : swatches_->children<Swatch>()) swatch->selected(swatch->name() == form_.accent);
    for (auto* card : governments_->children<GovernmentCard>()) card->choose(card->name() == form_.government);
    preview_->accent(accent);
    frame_->show(form_.emblem, accent);
    plate_->show(form_.tag.empty() ? Text("TAG") : text::upper(form_.tag), accent, form_.tag.empty());
    name_line_->text(form_.name.empty() ? tr("ui.united.name_ph") : text::trim(form_.name)).colour(form_.name.empty() ? MUTED : WHITE);

    const Text name = form_.name.empty() ? Text() : UnitedLogic::name_error(form_.name);
    const Text tag = form_.tag.empty() ? Text() : UnitedLogic::tag_error(form_.tag);
    name_error_->text(UnitedLogic::error_text(name)).visible(!name.empty());
    tag_error_->text(UnitedLogic::error_text(tag)).visible(!tag.empty());
    fill_cost();
    const Text refusal = UnitedLogic::check_create(form_);
    found_->enabled(refusal.empty() && !waiting_);
    status_->text(UnitedLogic::error_text(refusal)).colour(refusal == "funds" ? RED : MUTED);
}

void FoundingPage::fill_cost() {
    cost_->free_children();
    for (auto [id, amount] : UnitedLogic::cost()) {
        const bool enough = Sim::get_resource(id) >= amount.real();
        cost_->add<Chip>(fmt("%d", amount.whole()), enough ? palette::of_resource(id) : RED, id).tooltip(tr("res." + id));
    }
}

void FoundingPage::found() {
    waiting_ = true;
    refresh();
    const Colour accent = UnitedLogic::accent_color(form_.accent);
    UnitedLogic::create(form_, [page = Handle<FoundingPage>(this), accent, name = text::trim(form_.name)](const Text& error) {
        if (!page) return;
        page->waiting_ = false;
        page->refresh();
        ClanLook::tell(*page, error, fmt(tr("ui.united.created"), name), accent);
    });
}

void FoundingPage::join() {
    UnitedLogic::join(form_.code, [page = Handle<FoundingPage>(this)](const Text& error) { if (page) ClanLook::tell(*page, error); });
}
