#include "screens/research/ResearchScreen.h"

#include "base/translate.h"
#include "platform/tree/Stage.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "screens/research/BiocodePanel.h"
#include "screens/research/ControlPanel.h"

namespace {

constexpr float EDGE = 12, SHIFT = 20, SHIFT_AWAY = 12, TERRACE_LIGHT = 0.3f;

// The observatory terrace, far behind everything. Its upper edge melts into the sky.
void draw_terrace(Canvas& canvas, Vec2 size) {
    Texture terrace = Texture::load(size.x < size.y ? "assets/art/hub/menu_research_p.webp" : "assets/art/hub/menu_research.webp");
    if (!terrace) return;

    float scale = std::max(size.x / terrace.size().x, size.y / terrace.size().y);
    Vec2 seen = size / (terrace.size() * scale), first = {(1 - seen.x) / 2, 1 - seen.y};
    Colour clear = {1, 1, 1, 0}, faint = {1, 1, 1, TERRACE_LIGHT};
    float melted = 0.25f;
    Vec2 points[] = {{0, 0}, {size.x, 0}, {size.x, melted * size.y}, size, {0, size.y}, {0, melted * size.y}};
    Colour colours[] = {clear, clear, faint, faint, faint, faint};
    Vec2 uvs[6];
    for (int i = 0; i < 6; ++i) uvs[i] = first + points[i] / size * seen;
    constexpr uint32_t triangles[] = {0, 1, 2, 0, 2, 5, 5, 2, 3, 5, 3, 4};
    canvas.mesh(points, triangles, colours, uvs, terrace);
}

// A game in which much is known and two researches run, for pictures.
void play_demo() {
    Sim::add_resource("science", 20000);
    for (const char* id : {"titanium", "tungsten", "iridium"}) Sim::add_resource(id, 200);
    List done = ResearchLogic::finished();
    for (Text id : {"eng_frames", "eng_habitat", "res_mining", "res_salvage", "spc_confinement", "spc_survey", "bio_biosig", "bio_torpor",
                    "cyb_prosthetics", "cyb_ml", "mil_lasers", "mil_armor", "eng_docks", "res_he3", "bio_extremo", "cyb_bci", "spc_plasma",
                    "mil_shields", "sec_fragments"})
        if (!done.has(id)) done.append(id);
    ResearchLogic::recompute(ResearchLogic::data());
    Sim::state_changed("research");
    ResearchLogic::start("eng_printing");
    ResearchLogic::start("bio_senolytics");
}

}

ResearchScreen::ResearchScreen() { name("Research"); }

void ResearchScreen::build() {
    auto& column = add<Column>().cover();
    if (DebugArgs::has("--debug-ui")) add_gift(column);
    auto& levels = column.add<Node>().expand();
    levels.add<Drawing>(draw_terrace).pointer(Pointer::Ignore).anchors({0, 0, 1, 1}, -EDGE, 0, EDGE, EDGE);
    overview_ = &levels.add<ResearchOverview>().cover();
    branch_ = &levels.add<Margin>().cover().hide();
    tree_ = &branch_->add<TechTreeView>();
    add_tabs();
    overview_->opened.connect(this, [this](const Text& section, const Text& tech) { open_section(section, tech); });
    tree_->back_requested.connect(this, [this] { back_to_overview(); });
    read_switches();
    if (visible_in_tree()) later_once("enter", [this] { enter(); });
}

void ResearchScreen::add_tabs() {
    tree_->add_extra_tab("biocode", "ui.tech.tab.biocode", make<BiocodePanel>(), palette::LIME, [] {
        return fmt("%d/%d", BiocodeLogic::level(), int64_t(BiocodeLogic::stages().size()));
    });
    tree_->add_extra_tab("control", "ui.tech.tab.control", make<ControlPanel>(), palette::COSMIC);
}

// Science for developers.
void ResearchScreen::add_gift(Node& column) {
    auto& button = column.add<NeonButton>(tr("ui.research.debug_science"), NeonButton::Ghost, palette::NEON_BLUE).least_height(34);
    button.min_width(190).align_x(Align::End).pressed.connect(this, [] { Sim::add_resource("science", 100); });
}

void ResearchScreen::read_switches() {
    if (!DebugArgs::enabled()) return;
    if (DebugArgs::has("--research-demo") && Sim::started()) play_demo();
    first_section_ = DebugArgs::value("--research-branch=");
    if (first_section_.empty()) first_section_ = DebugArgs::value("--tech-branch=");
    first_tech_ = DebugArgs::value("--tech-select=");
}

void ResearchScreen::shown() {
    if (overview_) later_once("enter", [this] { enter(); });
}

// It always comes back on the overview, whatever was open when it was left.
void ResearchScreen::enter() {
    stop_sliding();
    const Text section = std::exchange(first_section_, {}), tech = std::exchange(first_tech_, {});
    const bool branch = tree_->has_section(section);
    show_at_once(branch);
    if (branch) return tree_->open_section(section, tech);

    overview_->opacity(0);
    after_frames(1, [this] {
        overview_->opacity(1);
        if (!in_branch_) overview_->play_intro();
    });
}

void ResearchScreen::open_section(const Text& section, const Text& tech, bool animate) {
    if (!tree_ || !tree_->has_section(section)) return;

    if (!in_branch_) {
        Node* focused = stage().focused();
        focus_ = focused && overview_->contains(*focused) ? focused : nullptr;
        in_branch_ = true;
        stop_sliding();
        if (animate) slide(*overview_, *branch_, true);
        else show_at_once(true);
    }
    tree_->open_section(section, tech);
}

void ResearchScreen::back_to_overview(bool animate) {
    if (!in_branch_) return;

    in_branch_ = false;
    stop_sliding();
    if (animate) slide(*branch_, *overview_, false);
    else show_at_once(false);
    later([this] {
        if (focus_) focus_->grab_focus();
        overview_->play_intro();
    });
}

bool ResearchScreen::open_card(const Text& kind, const Text& id) {
    const Text section = kind == "section" ? id : ResearchLogic::node(id).branch;
    if ((kind != "section" && kind != "tech") || section.empty()) return false;
    open_section(section, kind == "tech" ? id : Text(), false);
    return true;
}

Destination ResearchScreen::here() const {
    if (!in_branch_) return {};
    const Text& tech = tree_->selected();
    return tech.empty() ? Destination{"research", "section", tree_->current_section()} : Destination{"research", "tech", tech};
}

bool ResearchScreen::input_last(const Event& event) {
    if (!in_branch_ || !event.cancel()) return false;
    back_to_overview();
    return true;
}


void ResearchScreen::stop_sliding() {
    coming_.stop();
    going_.stop();
    for (Node* level : {static_cast<Node*>(overview_.get()), static_cast<Node*>(branch_.get())}) level->motion({});
}

void ResearchScreen::show_at_once(bool branch) {
    in_branch_ = branch;
    overview_->visible(!branch).opacity(1);
    branch_->visible(branch).opacity(1);
}

void ResearchScreen::slide(Node& from, Node& to, bool forward) {
    to.show();
    coming_ = UiKit::slide_in(to, forward ? UiKit::Side::Right : UiKit::Side::Left, SHIFT);
    auto gone = [&from] {
        from.hide();
        from.opacity(1);
        from.motion({});
    };
    going_ = UiKit::slide_out(from, forward ? UiKit::Side::Left : UiKit::Side::Right, gone, SHIFT_AWAY);
}
