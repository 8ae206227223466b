#include "screens/research/ResearchOverview.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Cascades.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "kit/resources/ReqLink.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "screens/research/BranchStats.h"
#include "screens/research/TechFacts.h"
#include "screens/shop/TaskBoost.h"

using namespace palette;

namespace {

constexpr float GAP = 10, TILE_WIDTH = 190;
constexpr double POLL = 1;                             // seconds between looks at what runs

BranchTile::Content branch_content(const Text& branch) {
    BranchStats stats = BranchStats::of(branch);
    BranchTile::Content content = {.title = TechBranch::name(branch), .done = stats.done, .total = stats.total};
    content.glows = stats.affordable > 0;
    content.running = !stats.tasks.empty();
    if (content.running) content.progress = Clock::task_progress(stats.tasks.at(0));
    content.hot = !stats.complete() && stats.affordable > 0;
    if (stats.complete()) content.line = tr("ui.research.all_done");
    else if (stats.affordable > 0) content.line = fmt(tr("ui.research.avail"), stats.affordable);
    else content.line = tr(stats.blocked.empty() ? Text("ui.research.avail_none") : "ui.tech.err." + stats.blocked);
    return content;
}

BranchTile::Content biocode_content() {
    bool complete = BiocodeLogic::is_complete(), ready = !complete && BiocodeLogic::check_start().empty();
    BranchTile::Content content = {.title = tr("ui.tech.tab.biocode"), .hot = ready, .glows = ready};
    content.line = complete ? tr("ui.research.all_done") : ready ? fmt(tr("ui.research.avail"), 1) : tr("ui.research.avail_none");
    content.done = BiocodeLogic::level();
    content.total = int64_t(BiocodeLogic::stages().size());
    content.running = !BiocodeLogic::running_task().empty();
    content.progress = BiocodeLogic::progress();
    return content;
}

BranchTile::Content control_content() {
    BranchTile::Content content = {.title = tr("ui.tech.tab.control")};
    for (const VessaFleetLogic::Vessa& vessa : VessaFleetLogic::vessas()) {
        int64_t home = vessa.home();
        if (home < 0) continue;
        content.done += ControlLogic::used(home);
        content.total += ControlLogic::limit(home);
    }
    content.total = std::max(content.total, int64_t(0));
    content.line = tr(content.total > 0 ? "ui.research.control_line" : "ui.research.no_vessa");
    return content;
}

}

ResearchOverview::ResearchOverview() { name("Overview"); }

void ResearchOverview::build() {
    auto& page = add<Margin>(0, 4).add<Column>(8);
    head_ = &page.add<Row>(GAP);
    current_ = &head_->add<ScaledLabel>(12, MUTED, UiKit::FONT_DISPLAY);
    current_->wrap().expand_x().center_y();

    auto& top = page.add<Row>(GAP);
    top_ = &top;
    top.upright_below();
    slots_ = &top.add<Row>(GAP).expand_x();
    side_ = &top.add<Column>(6).align_y(Align::Center);
    done_ = &side_->add<Chip>();
    science_ = &side_->add<Chip>().clickable(true);
    science_->pressed.connect(this, [this] { ReqLink::open_resource(*this, "science"); });      // where more of it comes from

    branches_ = &page.add<ScaledLabel>(12, MUTED, UiKit::FONT_DISPLAY);
    add_tiles(page);
    fit();

    UiKit::on_visible(*this, Sim::state_changed, [this] { mark_dirty(); });
    UiKit::on_visible(*this, Sim::resources_changed, [this] { mark_dirty(); });
    every(POLL, [this] {
        if (!visible_in_tree() || !Sim::started()) return;
        if (!ResearchLogic::running_tasks().empty() || !BiocodeLogic::running_task().empty()) mark_dirty();
    });
}

void ResearchOverview::add_tiles(Node& page) {
    tiles_ = &page.add<Grid>(5, GAP);
    auto add = [this](const Text& section, const Text& icon, const Colour& dot) {
        tiles_->add<BranchTile>(section, icon, dot).pressed.connect(this, [this, section] {
            opened(section, TechBranch::exists(section) ? ResearchGoal::tech_in(section) : Text());
        });
    };
    for (Text branch : ResearchLogic::branches()) add(branch, TechBranch::icon(branch), TechBranch::colour(branch));
    add("biocode", "dna", Colour::hex(0x2fe0a8));
    add("control", "planet", COSMIC);
}

void ResearchOverview::play_intro() {
    std::vector<Node*> items;
    for (Node* slot : slots_->children()) items.push_back(slot);
    for (Node* tile : tiles_->children()) items.push_back(tile);
    UiKit::cascade(items);
}

void ResearchOverview::resized() { fit(); }

// On phones the two numbers stand above the places for research, and upright these below each other.
void ResearchOverview::fit() {
    if (!tiles_) return;

    scale_ = TextScale::now();
    bool phone = scale_.phone();
    float room = std::max(width(), 200.0f);
    tiles_->columns(phone ? 2 : clamp(int(room / TILE_WIDTH), 3, UiKit::is_handheld() ? 4 : 6));
    top_->upright(phone);
    slots_->upright(phone);
    for (Box* place : slots_->children<Box>()) place->upright(!phone);
    Box& beside = UiKit::is_flat_phone() ? *head_ : *top_;
    if (side_->parent() != &beside) side_->move_to(beside);
    side_->upright(!UiKit::is_handheld()).index(phone ? 0 : 1);
    mark_dirty();
}

void ResearchOverview::mark_dirty() {
    if (in_tree()) later_once("refresh", [this] { refresh(); });
}

void ResearchOverview::refresh() {
    if (!tiles_ || !Sim::started()) return;

    current_->text(capitals(joined({tr("ui.research.current"), TechTexts::time_aboard()})));
    branches_->text(capitals(tr("ui.research.branches")));
    double science = Sim::get_resource("science");
    Text known = fmt("%d/%d", ResearchLogic::done_count(), int64_t(ResearchLogic::techs().size()));
    done_->content({.value = known, .caption = tr("ui.tech.sum_done"), .size = scale_.font(13)});
    science_->content({.value = fmt_num(science), .caption = tr("ui.tech.sum_science") + "  ›", .icon = "science",
                       .value_colour = science >= 1 ? WHITE : ORANGE, .size = scale_.font(13)});
    refresh_slots();
    for (BranchTile* tile : tiles_->children<BranchTile>()) tile->show_content(content_of(tile->section()), scale_);
}

void ResearchOverview::refresh_slots() {
    List tasks = ResearchLogic::running_tasks();
    int64_t count = std::max({ResearchLogic::slots(), int64_t(tasks.size()), int64_t(1)});
    while (slots_->child_count() > count) slots_->child(-1)->free();
    while (slots_->child_count() < count) {
        auto& place = slots_->add<Box>(!scale_.phone(), 2).expand_x();
        auto& card = place.add<SlotCard>().expand_x();
        card.pressed.connect(this, [this, &card] { open_slot(card.tech()); });
        place.add<TaskBoost>().align_x(Align::Center);
    }
    for (int i = 0; i < slots_->child_count(); ++i) {
        const Clock::Task task = tasks.at(i);
        auto& card = *slots_->child(i)->find<SlotCard>();
        card.expand_y(task.empty() ? 0 : 1);           // a free one has no link below it
        card.show_task(task, scale_);
        slots_->child(i)->find<TaskBoost>()->bind_task(task);
    }
}

void ResearchOverview::open_slot(const Text& tech) {
    ResearchGoal goal = tech.empty() ? ResearchGoal::next() : ResearchGoal{ResearchLogic::node(tech).branch, tech};
    opened(goal.section, goal.tech);
}

BranchTile::Content ResearchOverview::content_of(const Text& section) const {
    return section == "biocode" ? biocode_content() : section == "control" ? control_content() : branch_content(section);
}
