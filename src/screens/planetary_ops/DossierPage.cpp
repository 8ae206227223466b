#include "screens/planetary_ops/DossierPage.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubKit.h"
#include "kit/hub/HubParts.h"
#include "kit/pictures/SpaceBuilderArt.h"
#include "rules/planetary_ops/Sortie.h"
#include "rules/planetary_ops/Worlds.h"
#include "screens/events/TaleWindow.h"
#include "screens/planetary_ops/ArchiveViewer.h"
#include "screens/planetary_ops/CommandKit.h"
#include "screens/planetary_ops/FieldBrush.h"
#include "screens/planetary_ops/OperationTexts.h"

using namespace FieldColours;

namespace {

constexpr Colour SOFT = Colour::hex(0xa9bccb);

// A picture with its title standing in it.
class Scene : public Fluent<Scene> {
public:
    Scene(const Texture& picture, const Text& title) : picture_(picture), title_(title) { min_height(UiKit::is_phone() ? 170.0f : 236.0f).pointer(Pointer::Ignore); }

protected:
    void draw(Canvas& canvas) override {
        SpaceBuilderArt::cover(canvas, picture_, area(), {1, 1, 1, 1}, 0.6f);
        const Colour dusk = Colour::hex(0x050b12, 0.92f), clear = dusk.with_alpha(0);
        const Vec2 foot[] = {{0, 0.45f * size().y}, {size().x, 0.45f * size().y}, size(), {0, size().y}};
        canvas.polygon(foot, std::vector<Colour>{clear, clear, dusk, dusk});
        const float letters = HubKit::fit_size(UiKit::FONT_DISPLAY, title_, UiKit::readable(27), size().x - 28, 14);
        HubKit::draw_text(canvas, UiKit::FONT_DISPLAY, 14, size().y - letters, title_, letters, {1, 1, 1, 1});
        canvas.rect_outline(area(), Colour::hex(0x54788a, 0.8f), 1);
    }

private:
    Texture picture_;
    Text title_;
};

// Three steps, those that are done alight.
class Ranks : public Fluent<Ranks> {
public:
    explicit Ranks(int64_t rank) : rank_(rank) { min_size(62, 12).center_y().pointer(Pointer::Ignore); }

protected:
    void draw(Canvas& canvas) override {
        for (int i = 0; i < 3; ++i) {
            const Rect step = {float(i) * 21, 2, 18, 7};
            canvas.rect(step, i < rank_ ? LIME : Colour::hex(0x1a2f3c));
            canvas.rect_outline(step, i < rank_ ? LIME : Colour::hex(0x54788a), 1);
        }
    }

private:
    int64_t rank_;
};

}

// A landing that goes on keeps the choices with which it began.
DossierPage::DossierPage(const Record& dossier, const Deployment::Choices& choices)
    : Fluent(dossier), closed_(Worlds::describe(dossier.whole("system_index"), dossier.whole("body_index")).empty()), sortie_(Sortie::read(dossier.text("key"))), choices_(sortie_.empty() ? choices : Deployment::choices_of(sortie_)) {}

void DossierPage::fill_head(Node& column) {
    const int64_t chapter = OperationTexts::chapter_of(dossier_, sortie_);
    auto& line = column.add<Row>(14);
    line.add<Label>(capitals(dossier_.text("name"))).font(UiKit::FONT_DISPLAY).font_size(UiKit::readable(UiKit::is_phone() ? 34 : 46)).wrap().expand();
    line.add<SignalGlyphs>().center_y().select_mark(int(chapter));

    const bool contested = dossier_.flag("contested");
    if (contested) text(column, tr("surface.map.capture") + " · " + tr("side." + dossier_.text("opponent")), RED, 20).font(UiKit::FONT_BOLD);
    else if (!dossier_.flag("won")) text(column, tr("surface.ui.defence"), LIME, 17);
    auto side = [&](const char* place, const char* who) { return tr(place) + " · " + tr("side." + dossier_.text(who)); };
    text(column, side("surface.ui.council", "council") + "     " + side("surface.ui.orbit", "controller"), SOFT, 16);
    if (dossier_.text("native_kind") == "civ") text(column, tr("surface.ui.natives") + " · " + tr(dossier_.text("native_name_key")), SOFT);
    if (dossier_.text("native_kind") == "ruins") text(column, tr("surface.ui.ruins"), SOFT);
    if (dossier_.flag("own_colony")) text(column, tr("surface.ui.own_colony"), SOFT);
    if (dossier_.flag("campaign_completed")) text(column, fmt(tr("surface.ui.overseer"), tr("side." + dossier_.text("charter", "joint"))), GOLD);
    if (closed_) text(column, tr("surface.ui.no_landing"), RED, 17);
    column.add<Node>().min_height(room_for_sky());
}

void DossierPage::fill(Node& panes) {
    auto& mission = pane(panes, 1.25f);
    if (choices_.supply_focus) add_supply(mission);
    else add_chapter(mission);
    add_prize(mission);
    add_dispatch(mission);

    auto& company = pane(panes);
    add_loadout(company);
    add_authority(company);
    add_people(company);

    add_research(pane(panes, 0.9f));
}

void DossierPage::fill_footer(Node& row) {
    auto& go = button(row, tr(underway() ? "surface.ui.resume" : "surface.ui.deploy"), true);
    go.enabled(!closed_ || underway()).expand_x(UiKit::is_phone() ? 1.3f : 1.0f);
    go.pressed.connect(this, [this] { deploy_asked(); });
    auto& back = button(row, tr("surface.ui.leave"));
    back.expand_x();
    back.pressed.connect(this, [this] { leave_asked(); });
}

template <class T> Button& DossierPage::choice(Node& in, T& chosen, const T& value, const Text& text, const Texture& icon) {
    Button& button = option(in, text, chosen == value, icon);
    button.enabled(!underway());
    button.pressed.connect(this, [this, &chosen, value] {
        chosen = value;
        refresh();
    });
    return button;
}

void DossierPage::add_chapter(Node& in) {
    const int64_t chapter = OperationTexts::chapter_of(dossier_, sortie_);
    const Text mission = Deployment::mission_of(chapter);
    in.add<Scene>(OperationArt::chapter(chapter), tr("surface.title." + mission));
    text(in, tr("surface.brief." + mission), Colour::hex(0xeaf3f8), 17);
    auto& goal = in.add<Row>(10);
    goal.add<TextureRect>(CommandKit::icon("secure")).min_size(30, 30).center_y();
    text(goal, OperationTexts::goal_summary(dossier_, sortie_), LIME, 18).font(UiKit::FONT_BOLD).expand();
    if (dossier_.flag("supply_available") && !underway()) choice(in, choices_.supply_focus, true, tr("surface.title.supply"), CommandKit::icon("intercept"));
}

void DossierPage::add_supply(Node& in) {
    const Text holder = dossier_.flag("contested") ? dossier_.text("opponent") : Text("drones");
    title(in, tr("surface.title.supply"), PLUM);
    text(in, fmt(tr("surface.brief.supply"), tr("side." + holder), tr("side." + dossier_.text("council")), dossier_.text("name")), Colour::hex(0xeaf3f8), 16);
    text(in, tr("surface.ui.supply_heat"), SOFT);
    in.add<SupplySketch>(int(dossier_.whole("biome"))).min_height(UiKit::is_phone() ? 148.0f : 210.0f);
    text(in, tr("surface.ui.supply_sketch"), SOFT, 13);
    text(in, tr("surface.supply.signal"), LIME, 16);
    text(in, tr("surface.supply.blockade"), PLUM, 16);
    List known;
    for (const Value& path : dossier_.list("supply_paths")) known.append(tr("surface.known." + path.text()));
    if (!known.empty()) text(in, fmt(tr("surface.ui.supply_file"), text::join(known, ", ")), SOFT);
    if (!underway()) choice(in, choices_.supply_focus, false, tr("surface.ui.regular"));
}

void DossierPage::add_prize(Node& in) {
    text(in, tr("surface.ui.field_refinery"), SOFT, 14);
    auto& row = in.add<Row>(12);
    const Text trophy = dossier_.text("preview_trophy");
    if (!trophy.empty() && !dossier_.list("trophies").has(trophy)) row.add<TextureRect>(OperationArt::trophy(trophy)).min_size(88, 88).center_y();
    auto& words = row.add<Column>(4).expand().center_y();
    text(words, OperationTexts::reward_summary(dossier_), GOLD, 15);
    const Text dock = dossier_.text("aftermath", "stable");
    if (dock != "stable" || !dossier_.record("last_report").empty()) text(words, tr("surface.ui.aftermath_" + dock), SOFT, 14);
}

// Somebody speaks from the other end of the line.
void DossierPage::add_dispatch(Node& in) {
    const int64_t chapter = OperationTexts::chapter_of(dossier_, sortie_);
    const Text mission = Deployment::mission_of(chapter);
    auto& row = in.add<Row>(12);
    portrait(row, OperationArt::speaker(chapter), UiKit::is_phone() ? 84.0f : 108.0f);
    auto& words = row.add<Column>(4).expand().center_y();
    text(words, tr("surface.speaker." + mission), CYAN, 14).font(UiKit::FONT_BOLD);
    text(words, TaleWindow::quoted(tr("surface.dispatch." + mission)), Colour::hex(0xeaf3f8), 15);
}

void DossierPage::add_loadout(Node& in) {
    title(in, tr("surface.ui.loadout"));
    if (underway()) {
        text(in, tr("surface.ui." + sortie_.record("options").text("loadout", "standard")));
        text(in, tr("surface.ui.underway"), GOLD);
        return;
    }
    for (auto [kit, icon] : {std::pair{"survey", "camera"}, {"cargo", "reserve_d2"}, {"armour", "defend"}})
        choice(in, choices_.loadout, Text(kit), tr(fmt("surface.ui.%s", kit)), CommandKit::icon(icon));
}

void DossierPage::add_authority(Node& in) {
    auto ask = [&](const Text& question, Text& chosen, const std::vector<std::pair<Text, Text>>& sides) {
        text(in, question, SOFT, 14);
        auto& row = in.add<Row>(6);
        for (const auto& [id, side] : sides) choice(row, chosen, id, tr("side." + side)).expand_x();
    };
    if (dossier_.flag("contested")) ask(tr("surface.ui.beneficiary"), choices_.beneficiary, {{"council", dossier_.text("council")}, {"vessa", "vessa"}});
    else text(in, tr("surface.ui.assistance"), SOFT, 14);
    if (dossier_.whole("chapter") == 5 && !dossier_.flag("campaign_completed"))
        ask(tr("surface.ui.charter_choice"), choices_.charter, {{"quorum", "quorum"}, {"rotation", "rotation"}, {"joint", "joint"}});
}

void DossierPage::add_people(Node& in) {
    title(in, tr("surface.ui.people"));
    for (const Value& entry : dossier_.list("population_ids")) {
        const Text id = entry.text();
        const Text service = Deployment::service_of(id);
        if (service.empty()) continue;
        auto& row = in.add<Row>(12);
        portrait(row, OperationArt::people(id), UiKit::is_phone() ? 84.0f : 104.0f);
        auto& words = row.add<Column>(5).expand().center_y();
        text(words, tr("people." + id), CYAN, 15).font(UiKit::FONT_BOLD);
        text(words, tr("surface.offer." + id), Colour::hex(0xdce8f0), 14);
        const bool helps = choices_.partner == id;     // and goes home when asked again
        choice(words, choices_.partner, helps ? Text() : id, tr("surface.service." + service)).min_height(UiKit::touchable(40)).on(helps);
        if (id == "imprints") add_archive(in);
    }
}

void DossierPage::add_archive(Node& in) {
    if (archive_open_) in.add<ArchiveViewer>();
    else in.add<TextureRect>(Texture::load("planetary_ops/art/imprint-archive.png")).min_height(120);
    if (archive_open_) text(in, tr("surface.ui.archive_hint"), SOFT, 13);
    button(in, tr(archive_open_ ? "surface.ui.archive_close" : "surface.ui.archive_open")).pressed.connect(this, [this] {
        archive_open_ = !archive_open_;
        refresh();
    });
}

void DossierPage::research(const Text& branch) {
    if (!Worlds::research(branch)) return;
    const Record now = Worlds::describe(dossier_.whole("system_index"), dossier_.whole("body_index"));
    closed_ = now.empty();
    if (!closed_) dossier_ = now;
    refresh();
}

void DossierPage::add_research(Node& in) {
    const int64_t intel = dossier_.whole("intel");
    auto& head = in.add<Row>(8);
    title(head, tr("surface.ui.research")).expand();
    text(head, fmt("%s %d", tr("surface.ui.intel"), intel), GOLD, 16).font(UiKit::FONT_BOLD).wrap(Wrap::None).center_y();
    for (const char* branch : {"logistics", "recon", "engineering", "command"}) {
        const int64_t rank = dossier_.record("tech_levels").whole(branch), next = std::min<int64_t>(rank + 1, 3);
        const int64_t gain = branch == Text("engineering") ? 18 * next : branch == Text("recon") ? std::lround(double(next) * 0.025 / 0.26 * 100) : 10 * next;
        auto& row = in.add<Row>(10);
        auto& words = row.add<Column>(3).expand().center_y();
        auto& name = words.add<Row>(10);
        text(name, tr(fmt("surface.branch.%s", branch)), {1, 1, 1, 1}, 16).font(UiKit::FONT_BOLD).wrap(Wrap::None);
        name.add<Ranks>(rank);
        text(words, fmt(tr("surface.ui.rank"), next) + " · " + fmt(tr(fmt("surface.benefit.%s", branch)), gain), SOFT, 13);
        auto& buy = button(row, rank < 3 ? fmt(tr("surface.ui.research_price"), rank + 1) : Text("✓"));
        buy.wrap(false).min_size(96, UiKit::touchable(44)).center_y();
        buy.enabled(rank < 3 && intel > rank);
        buy.pressed.connect(this, [this, branch] { research(branch); });
    }
    if (dossier_.record("last_report").empty()) return;
    auto& last = button(in, tr("surface.ui.last_report"));
    last.pressed.connect(this, [this] { report_asked(); });
}


void SupplySketch::draw(Canvas& canvas) {
    const FieldArt& art = FieldArt::get();
    SpaceBuilderArt::cover(canvas, art.terrain.cell(biome_), area(), {1, 1, 1, 1});
    canvas.rect(area(), {0.05f, 0.09f, 0.12f, 0.35f});
    canvas.rect_outline(area(), {0.45f, 0.72f, 0.78f, 0.8f});

    using Lane = Field::Lane;
    auto at = [&](Vec2 site) { return site * size(); };
    auto stand = [&](const Texture& piece, Vec2 site) {
        const float wide = 0.3f * height(), high = wide * piece.size().y / piece.size().x;
        canvas.texture(piece, {at(site) - Vec2{0.5f * wide, 0.7f * high}, {wide, high}});
    };
    canvas.dashed(at(Lane::DEPOSIT), at(Lane::PAD), 5, PLUM, 2);                                 // their road, and ours
    canvas.dashed(at(Field::BASE), at(Field::RELAY), 5, LIME, 2);
    stand(art.rival.cell(4), Lane::DEPOSIT);
    stand(art.rival.cell(3), Lane::PAD);
    stand(art.rival.cell(0), Lane::SHOP);
    stand(art.rival.cell(5), Lane::NODE);
    stand(art.yard.cell(7), Field::BASE);
    stand(FieldArt::stages("relay").cell(19), Field::RELAY);
}
