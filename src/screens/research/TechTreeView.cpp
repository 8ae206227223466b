#include "screens/research/TechTreeView.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "platform/tree/Stage.h"
#include "rules/core/Sim.h"
#include "rules/research/ResearchLogic.h"
#include "screens/hub/HubNavScroll.h"
#include "screens/research/ScrollFade.h"

#include <algorithm>

using namespace palette;

namespace {

constexpr float GAP = 12, DETAIL = 340, DETAIL_LAND = 410, BACK_HEIGHT = 40;
constexpr float TREE_SHARE = 1.5f;                     // of the height of a phone; the detail has one
constexpr double SNAP_WAIT = 0.22, SNAP_TIME = 0.16;

// A ghost plate with an arrow that points back.
class BackButton : public Fluent<BackButton, NeonButton> {
public:
    BackButton() { accent(NEON_BLUE).cut(8, UiKit::CUT_ALL); }

protected:
    void draw(Canvas& canvas) override {
        NeonButton::draw(canvas);
        Rect room = icon_rect();
        float high = 0.42f * room.h;
        Vec2 arrow[] = {room.center() + Vec2{high / 2, -high}, room.center() - Vec2{high / 2, 0}, room.center() + Vec2{high / 2, high}};
        canvas.polyline(arrow, hovered() ? CYAN : WHITE, std::max(2.0f, room.h / 7));
    }
};

}

TechTreeView::TechTreeView() : Fluent(8) {}

void TechTreeView::build() {
    add_head();
    add_body();
    UiKit::on_visible(*this, Sim::state_changed, [this] { mark_dirty(); });
    UiKit::on_visible(*this, Sim::resources_changed, [this] { mark_dirty(); });
    every(1, [this] {
        if (visible_in_tree() && !ResearchLogic::running_tasks().empty()) mark_dirty();
    });
    fit();
    show_branch(branch_);
}

void TechTreeView::add_head() {
    auto& head = add<Row>(10);
    head_ = &head;
    back_ = &head.add<BackButton>().name("Back");
    back_->center_y();
    back_->pressed.connect(this, [this] { back_requested(); });
    dot_ = &head.add<Drawing>([this](Canvas& canvas, Vec2 size) {
        canvas.disc(size / 2, 3.5f * scale_.unit(), accent_.with_alpha(0.25f));
        canvas.disc(size / 2, 2.6f * scale_.unit(), accent_);
    });
    dot_->min_size(8, 8).center_y();
    title_ = &head.add<ScaledLabel>(19, WHITE, UiKit::FONT_DISPLAY);
    title_->style({UiKit::FONT_DISPLAY, 19, WHITE, GRAPHITE.with_alpha(0.6f), 5});      // a sun may stand behind it
    count_ = &head.add<Chip>().center_y();
    queue_ = &head.add<ResearchQueue>().expand_x().center_y();
    queue_->picked.connect(this, [this](const Text& tech) { open_running(tech); });
}

void TechTreeView::add_body() {
    auto& body = add<Box>(false, GAP).expand();
    body_ = &body;
    tree_area_ = &body.add<Column>();
    headings_ = &tree_area_->add<Drawing>([this](Canvas& canvas, Vec2) {
        tree_->draw_headings_in_view(canvas, tree_scroll_->value().y);
    });
    headings_->clip(true);
    auto& window = tree_area_->add<Margin>().expand();
    tree_scroll_ = &window.add<HubNavScroll>().name("TreeScroll");
    tree_ = &tree_scroll_->add<TechTree>();
    window.add<ScrollFade>(*tree_scroll_);
    tree_->picked.connect(this, [this](const Text& id) { pick(id); });
    tree_scroll_->drag_ended.connect(this, [this] { snap_heading(); });
    tree_scroll_->scrolled.connect(this, [this] {
        headings_->redraw();
        if (!scale_.phone()) return;
        snap_.stop();
        snap_ = after(SNAP_WAIT, [this] { snap_heading(); });
    });

    detail_scroll_ = &body.add<Scroll>();
    detail_ = &detail_scroll_->add<Column>().add<TechDetail>();    // as high as its text, with sky below
    detail_->started.connect(this, [this] { mark_dirty(); });
}


const TechTreeView::Extra* TechTreeView::extra(const Text& id) const {
    auto found = std::find_if(extras_.begin(), extras_.end(), [&](const Extra& extra) { return extra.id == id; });
    return found == extras_.end() ? nullptr : &*found;
}

bool TechTreeView::has_section(const Text& id) const { return extra(id) || TechBranch::exists(id); }

void TechTreeView::add_extra_tab(const Text& id, const Text& title_key, Owned<Node> content, const Colour& accent,
                                 std::function<Text()> count) {
    auto& page = add<Scroll>().expand().hide();
    auto& panel = page.add<Column>().add<NeonPanel>(NEON_BLUE).padding(14).cut(14).accent_bar(true).white_tick(false);
    panel.adopt(std::move(content));
    extras_.push_back({id, title_key, accent, std::move(count), &page});
}

void TechTreeView::open_section(const Text& id, const Text& select) {
    if (extra(id)) return show_extra(id);
    if (!has_section(id)) return;

    show_branch(id);
    if (ResearchLogic::node(select).branch != id) return;
    pick(select);
    reveal_selected();
}

void TechTreeView::show_branch(const Text& branch) {
    branch_ = branch;
    extra_ = {};
    show_pages();
    selected_ = default_pick();
    tree_->show_branch(branch);
    mark_dirty();
    reveal_selected();
}

void TechTreeView::show_extra(const Text& id) {
    extra_ = id;
    selected_ = {};
    show_pages();
    mark_dirty();
}

void TechTreeView::show_pages() {
    body_->visible(extra_.empty());
    for (const Extra& extra : extras_) extra.page->visible(extra.id == extra_);
}

// What is running, else what could start, else the first.
Text TechTreeView::default_pick() const {
    const std::vector<ResearchLogic::Tech> techs = ResearchLogic::nodes_of(branch_);
    for (const ResearchLogic::Tech& tech : techs)
        if (!ResearchLogic::task_of(tech.id).empty()) return tech.id;
    for (const ResearchLogic::Tech& tech : techs) {
        TechFacts facts = TechFacts::of(tech.id);
        if (facts.state == TechFacts::State::Available || facts.state == TechFacts::State::Poor) return tech.id;
    }
    return techs.empty() ? Text() : techs[0].id;
}

void TechTreeView::pick(const Text& id) {
    if (id != selected_) detail_scroll_->value_y(0);
    selected_ = id;
    mark_dirty();
}

void TechTreeView::open_running(const Text& tech) {
    const Text branch = ResearchLogic::node(tech).branch;
    if (branch != branch_ || !extra_.empty()) show_branch(branch);
    pick(tech);
    reveal_selected();
}

// Once the new cards have their places.
void TechTreeView::reveal_selected() {
    after_frames(2, [this] {
        TechCard* card = tree_->card(selected_);
        if (card && visible_in_tree()) tree_scroll_->reveal(*card);
    });
}


void TechTreeView::resized() { fit(); }

// Beside each other on wide windows; on phones the tree stands above the detail, and the queue has a row of its own.
void TechTreeView::fit() {
    TextScale scale = TextScale::now();
    if (!body_ || (fitted_ && scale == scale_)) return;

    fitted_ = true;
    scale_ = scale;
    bool phone = scale.phone();
    body_->upright(phone);
    tree_area_->expand(phone ? TREE_SHARE : 1);
    detail_scroll_->expand_x(0).expand_y(1);
    detail_scroll_->min_width(phone ? 0 : scale.mode == TextScale::Land ? UiKit::on_phone(290, DETAIL_LAND) : DETAIL);

    if (phone) queue_->move_to(*this, 1);
    else queue_->move_to(*head_);
    float text = scale.font(14);
    back_->text_size(text).least_height(std::max(BACK_HEIGHT, 2.6f * text)).icon_room(text);
    dot_->min_size(8 * scale.unit(), 8 * scale.unit());
    tree_->scale(scale);
    headings_->min_height(tree_->heading_height());
    mark_dirty();
}

// A heading that the lower edge of the tree cuts through slides into sight.
void TechTreeView::snap_heading() {
    if (!scale_.phone() || stage().holds(Mouse::Left)) return;

    const float page = tree_scroll_->page().y, bottom = tree_scroll_->value().y + page;
    for (const TechTree::Heading& heading : tree_->headings()) {
        const float to = heading.rect.bottom() + 4;
        if (heading.rect.y >= bottom || to <= bottom) continue;

        const float target = std::round(to - page + 2);
        if (UiKit::reduce_motion()) tree_scroll_->value_y(target);
        else tree_scroll_->glide({0, target}, SNAP_TIME, Ease::Linear);
        return;
    }
}


// However many reasons there are in a frame, it is refreshed once.
void TechTreeView::mark_dirty() {
    if (in_tree()) later_once("refresh", [this] { refresh(); });
}

void TechTreeView::refresh() {
    if (!tree_ || !Sim::started()) return;

    refresh_head();
    if (!extra_.empty()) return;
    tree_->refresh(selected_);
    headings_->redraw();
    detail_->show_tech(selected_, branch_);
}

void TechTreeView::refresh_head() {
    const Extra* tab = extra(extra_);
    Text count = tab && tab->count ? tab->count() : Text();
    if (!tab) {
        const std::vector<ResearchLogic::Tech> techs = ResearchLogic::nodes_of(branch_);
        int64_t done = 0;
        for (const ResearchLogic::Tech& tech : techs) done += ResearchLogic::is_done(tech.id);
        count = fmt("%d/%d", done, int64_t(techs.size()));
    }
    back_->text(tr("ui.research.back"));
    title_->text(tab ? tr(tab->title_key) : TechBranch::name(branch_));
    accent_ = tab ? tab->accent : TechBranch::colour(branch_);
    dot_->redraw();
    count_->visible(!count.empty());
    count_->content({.value = count, .size = scale_.font(13)});
    queue_->refresh();
}
