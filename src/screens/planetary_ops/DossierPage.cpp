#include "screens/planetary_ops/DossierPage.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubKit.h"
#include "kit/hub/HubParts.h"
#include "kit/pictures/SpaceBuilderArt.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/planetary_ops/WorldKinds.h"
#include "rules/planetary_ops/Worlds.h"
#include "screens/planetary_ops/ArchiveViewer.h"
#include "screens/planetary_ops/CommandKit.h"
#include "screens/planetary_ops/FieldBrush.h"
#include "screens/planetary_ops/OperationTexts.h"

using namespace FieldColours;
using Landing::Branch;
using Landing::Choices;
using Landing::Dossier;
using Landing::Kit;

namespace {

constexpr Colour SOFT = Colour::hex(0xa9bccb);

// A picture with its title standing in it.
void draw_scene(Canvas& canvas, Vec2 size, const Texture& picture, const Text& title) {
    SpaceBuilderArt::cover(canvas, picture, {{}, size}, {1, 1, 1, 1}, 0.6f);
    const Colour dusk = Colour::hex(0x050b12, 0.92f), clear = dusk.with_alpha(0);
    const Vec2 foot[] = {{0, 0.45f * size.y}, {size.x, 0.45f * size.y}, size, {0, size.y}};
    canvas.polygon(foot, std::vector<Colour>{clear, clear, dusk, dusk});
    const float letters = HubKit::fit_size(UiKit::FONT_DISPLAY, title, UiKit::readable(27), size.x - 28, 14);
    HubKit::draw_text(canvas, UiKit::FONT_DISPLAY, 14, size.y - letters, title, letters, {1, 1, 1, 1});
    canvas.rect_outline({{}, size}, Colour::hex(0x54788a, 0.8f), 1);
}

// Three steps, those that are done alight.
void draw_ranks(Canvas& canvas, int rank) {
    for (int i = 0; i < Worlds::MOST_RANKS; ++i) {
        const Rect step = {float(i) * 21, 2, 18, 7};
        canvas.rect(step, i < rank ? LIME : Colour::hex(0x1a2f3c));
        canvas.rect_outline(step, i < rank ? LIME : Colour::hex(0x54788a), 1);
    }
}

// Where the rival's lane runs, as somebody drew it on the back of a form.
void draw_sketch(Canvas& canvas, Vec2 size, int biome) {
    const FieldArt& art = FieldArt::get();
    SpaceBuilderArt::cover(canvas, art.terrain.cell(biome), {{}, size}, {1, 1, 1, 1});
    canvas.rect({{}, size}, {0.05f, 0.09f, 0.12f, 0.35f});
    canvas.rect_outline({{}, size}, {0.45f, 0.72f, 0.78f, 0.8f});

    using Lane = Field::Lane;
    auto stand = [&](const Texture& piece, Vec2 site) {
        const float wide = 0.3f * size.y, high = wide * piece.size().y / piece.size().x;
        canvas.texture(piece, {site * size - Vec2{0.5f * wide, 0.7f * high}, {wide, high}});
    };
    canvas.dashed(Lane::DEPOSIT * size, Lane::PAD * size, 5, PLUM, 2);                           // their road, and ours
    canvas.dashed(Field::BASE * size, Field::RELAY * size, 5, LIME, 2);
    stand(art.rival.cell(4), Lane::DEPOSIT);
    stand(art.rival.cell(3), Lane::PAD);
    stand(art.rival.cell(0), Lane::SHOP);
    stand(art.rival.cell(5), Lane::NODE);
    stand(art.yard.cell(7), Field::BASE);
    stand(FieldArt::stages("relay").cell(19), Field::RELAY);
}

}

// A landing that goes on keeps the choices with which it began.
DossierPage::DossierPage(const Dossier& dossier, const Choices& choices)
    : Fluent(dossier), closed_(Worlds::describe(dossier.at).empty()),
      sortie_(Sortie::standing(dossier.at)), choices_(sortie_.underway ? sortie_.choices : choices) {
    if (!underway() && choices_.loadout == Kit::Standard) choices_.loadout = Kit::Survey;   // of old landings
}

void DossierPage::fill_head(Node& column) {
    auto& line = column.add<Row>(14);
    auto& name = line.add<Label>(capitals(dossier_.name)).font(UiKit::FONT_DISPLAY);
    name.font_size(UiKit::readable(UiKit::is_phone() ? 34 : 46)).wrap().expand();
    line.add<SignalGlyphs>().center_y().select_mark(OperationTexts::chapter_of(dossier_, sortie_));

    auto side = [](const char* place, const Text& who) { return tr(place) + " · " + tr("side." + who); };
    if (dossier_.contested) text(column, side("surface.map.capture", dossier_.opponent), RED, 20).font(UiKit::FONT_BOLD);
    else if (!dossier_.won) text(column, tr("surface.ui.defence"), LIME, 17);
    const Text sides = side("surface.ui.council", dossier_.council) + "     " + side("surface.ui.orbit", dossier_.controller);
    text(column, sides, {1, 1, 1, 1}, 16);
    if (dossier_.natives == NativesLogic::Life::People && !dossier_.native_name_key.empty())       // else they are gone
        text(column, tr("surface.ui.natives") + " · " + tr(dossier_.native_name_key), SOFT);
    if (dossier_.natives == NativesLogic::Life::Ruins) text(column, tr("surface.ui.ruins"), SOFT);
    if (dossier_.own_colony) text(column, tr("surface.ui.own_colony"), SOFT);
    if (dossier_.campaign_completed) text(column, fmt(tr("surface.ui.overseer"), tr("side." + dossier_.charter)), GOLD);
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
    const int chapter = OperationTexts::chapter_of(dossier_, sortie_);
    const Text mission = word_of(Deployment::mission_of(chapter));
    auto scene = [picture = OperationArt::chapter(chapter), title = tr("surface.title." + mission)](Canvas& canvas, Vec2 size) {
        draw_scene(canvas, size, picture, title);
    };
    in.add<Drawing>(scene).min_height(UiKit::is_phone() ? 170.0f : 236.0f);
    text(in, tr("surface.brief." + mission), Colour::hex(0xeaf3f8), 17);
    auto& goal = in.add<Row>(10);
    goal.add<TextureRect>(CommandKit::icon("secure")).min_size(30, 30).center_y();
    text(goal, OperationTexts::goal_summary(dossier_, sortie_), LIME, 18).font(UiKit::FONT_BOLD).expand();
    if (!dossier_.supply_available || underway()) return;
    choice(in, choices_.supply_focus, true, tr("surface.title.supply"), CommandKit::icon("intercept"));
}

void DossierPage::add_supply(Node& in) {
    const Text holder = tr("side." + (dossier_.contested ? dossier_.opponent : Text("drones"))), council = tr("side." + dossier_.council);
    title(in, tr("surface.title.supply"), PLUM);
    text(in, fmt(tr("surface.brief.supply"), holder, council, dossier_.name), Colour::hex(0xeaf3f8), 16);
    text(in, tr("surface.ui.supply_heat"), SOFT);
    auto sketch = [biome = dossier_.biome](Canvas& canvas, Vec2 size) { draw_sketch(canvas, size, biome); };
    in.add<Drawing>(sketch).min_height(UiKit::is_phone() ? 148.0f : 210.0f);
    text(in, tr("surface.ui.supply_sketch"), SOFT, 13);
    text(in, tr("surface.supply.signal"), LIME, 16);
    text(in, tr("surface.supply.blockade"), PLUM, 16);
    List known;
    for (const Value& path : dossier_.supply_paths) known.append(tr("surface.known." + path.text()));
    if (!known.empty()) text(in, fmt(tr("surface.ui.supply_file"), listed(known)), SOFT);
    if (!underway()) choice(in, choices_.supply_focus, false, tr("surface.ui.regular"));
}

void DossierPage::add_prize(Node& in) {
    text(in, tr("surface.ui.field_refinery"), SOFT, 14);
    auto& row = in.add<Row>(12);
    const Texture trophy = OperationArt::trophy(dossier_.preview_trophy);
    if (trophy && !dossier_.trophy_held) row.add<TextureRect>(trophy).min_size(88, 88).center_y();
    auto& words = row.add<Column>(4).expand().center_y();
    text(words, OperationTexts::reward_summary(dossier_), GOLD, 15);
    if (dossier_.aftermath != Landing::Aftermath::Stable || dossier_.last_report)
        text(words, tr("surface.ui.aftermath_" + word_of(dossier_.aftermath)), SOFT, 14);
}

// Somebody speaks from the other end of the line.
void DossierPage::add_dispatch(Node& in) {
    const int chapter = OperationTexts::chapter_of(dossier_, sortie_);
    const Text mission = word_of(Deployment::mission_of(chapter));
    auto& row = in.add<Row>(12);
    portrait(row, OperationArt::speaker(chapter), UiKit::is_phone() ? 84.0f : 108.0f);
    auto& words = row.add<Column>(4).expand().center_y();
    text(words, tr("surface.speaker." + mission), CYAN, 14).font(UiKit::FONT_BOLD);
    text(words, quoted(tr("surface.dispatch." + mission)), Colour::hex(0xeaf3f8), 15);
}

void DossierPage::add_loadout(Node& in) {
    title(in, tr("surface.ui.loadout"));
    if (underway()) {
        text(in, tr("surface.ui." + word_of(choices_.loadout)));
        text(in, tr("surface.ui.underway"), GOLD);
        return;
    }
    for (auto [kit, icon] : {std::pair{Kit::Survey, "camera"}, {Kit::Cargo, "reserve_d2"}, {Kit::Armour, "defend"}})
        choice(in, choices_.loadout, kit, tr("surface.ui." + word_of(kit)), CommandKit::icon(icon));
}

void DossierPage::add_authority(Node& in) {
    auto ask = [&](bool open, const Text& question, Text& chosen, const std::vector<std::pair<Text, Text>>& sides) {
        text(in, question, SOFT, 14);
        auto& answers = in.add<Box>(sides.size() > 2, 6);      // long names: three have no room beside each other
        for (const auto& [id, side] : sides) choice(answers, chosen, id, tr("side." + side)).enabled(open).expand_x();
    };
    if (dossier_.contested)
        ask(!underway(), tr("surface.ui.beneficiary"), choices_.beneficiary, {{"council", dossier_.council}, {"vessa", "vessa"}});
    else text(in, tr("surface.ui.assistance"), SOFT, 14);
    if (dossier_.chapter == Worlds::CAMPAIGN_WINS - 1 && !dossier_.campaign_completed)
        ask(true, tr("surface.ui.charter_choice"), choices_.charter, {{"quorum", "quorum"}, {"rotation", "rotation"}, {"joint", "joint"}});
}

void DossierPage::add_people(Node& in) {
    title(in, tr("surface.ui.people"));
    for (const Text id : dossier_.population_ids) {
        const Landing::Service service = WorldKinds::service_of(id);
        if (service == Landing::Service::None) continue;
        auto& row = in.add<Row>(12);
        portrait(row, OperationArt::people(id), UiKit::is_phone() ? 84.0f : 104.0f);
        auto& words = row.add<Column>(5).expand().center_y();
        text(words, tr("people." + id), CYAN, 15).font(UiKit::FONT_BOLD);
        text(words, tr("surface.offer." + id), Colour::hex(0xdce8f0), 14);
        const bool helps = choices_.partner == id;     // and goes home when asked again
        Button& ask = choice(words, choices_.partner, helps ? Text() : id, tr("surface.service." + word_of(service)));
        ask.min_height(UiKit::touchable(40)).on(helps);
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

void DossierPage::research(Branch branch) {
    if (!Worlds::research(branch)) return;
    const Dossier now = Worlds::describe(dossier_.at);
    closed_ = now.empty();
    if (!closed_) dossier_ = now;
    refresh();
}

void DossierPage::add_research(Node& in) {
    auto& head = in.add<Flow>(8);
    title(head, tr("surface.ui.research")).wrap(Wrap::None).expand_x();
    text(head, fmt("%s %d", tr("surface.ui.intel"), dossier_.intel), GOLD, 16).font(UiKit::FONT_BOLD).wrap(Wrap::None).center_y();
    constexpr float GAP = 10;
    std::vector<Row*> rows;
    float widest = 0;
    for (Branch branch : Landing::BRANCHES) {
        const int rank = dossier_.ranks[size_t(branch)], next = std::min(rank + 1, Worlds::MOST_RANKS);
        const Text id = word_of(branch), benefit = fmt(tr("surface.benefit." + id), FieldSim::benefit(branch, next));
        auto& row = in.add<Row>(GAP);
        auto& words = row.add<Column>(3).expand().center_y();
        auto& name = words.add<Row>(10);
        text(name, tr("surface.branch." + id), {1, 1, 1, 1}, 16).font(UiKit::FONT_BOLD).wrap(Wrap::None);
        name.add<Drawing>([rank](Canvas& canvas, Vec2) { draw_ranks(canvas, rank); }).min_size(62, 12).center_y();
        text(words, fmt(tr("surface.ui.rank"), next) + " · " + benefit, SOFT, 13);
        auto& buy = button(row, rank < next ? fmt(tr("surface.ui.research_price"), next) : Text("✓"));
        buy.wrap(false).min_size(96, UiKit::touchable(44)).center_y();
        buy.enabled(rank < next && dossier_.intel > rank);
        buy.pressed.connect(this, [this, branch] { research(branch); });
        rows.push_back(&row);
        widest = std::max(widest, words.least_width() + GAP + buy.least_width());
    }
    if (UiKit::is_handheld())                          // else this pane would leave the others no room for whole words
        for (Row* row : rows) row->upright_below(widest);
    if (!dossier_.last_report) return;
    auto& last = button(in, tr("surface.ui.last_report"));
    last.pressed.connect(this, [this] { report_asked(); });
}
