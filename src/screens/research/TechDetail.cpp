#include "screens/research/TechDetail.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/pictures/IllustrationAtlas.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/research/ResearchLogic.h"

using namespace palette;
using State = TechFacts::State;

namespace {

constexpr float CHIP = 13, PICTURE = 126;

ChipGroup::Entry chip(const Text& text, const Colour& ink, const Colour& edge, float size, const Text& icon = {}) {
    return {{.value = text, .icon = icon, .edge = edge, .value_colour = ink, .size = size, .mono = false}, {}};
}

// A condition: met or not.
ChipGroup::Entry condition(const Text& text, bool met, float size) {
    return chip(text, MUTED, met ? LIME.with_alpha(0.6f) : LINE, size, met ? "check" : "lock");
}

Text with_branch(const Text& id, const Text& branch_shown) {
    const ResearchLogic::Tech& tech = ResearchLogic::node(id);
    const Text name = tr(tech.empty() ? id : tech.name_key);
    return tech.branch == branch_shown || tech.branch.empty() ? name : bracketed(name, TechBranch::name(tech.branch));
}

struct Status {
    Text text;
    Colour colour;
};
Status status_of(const TechFacts& facts) {
    switch (facts.state) {
        case State::Done: return {tr("ui.tech.done"), LIME};
        case State::Running: return {tr("ui.tech.running") + " " + facts.left, CYAN};
        case State::Available: return {tr("ui.tech.available"), CYAN};
        case State::Poor: return {tr("ui.tech.available"), MUTED};
        case State::Hidden: return {tr("ui.tech.hidden"), MUTED};
        case State::Locked: break;
    }
    return {tr("ui.tech.locked"), MUTED};
}

Text time_text(const Text& id) {
    Text text = tr("colonyui.time") + " · " + Clock::format_duration(ResearchLogic::duration(id));
    double factor = ResearchLogic::time_mult();
    if (factor < 0.999) text = text + "  " + fmt_percent(fmt("−%d", nearest_whole((1 - factor) * 100)));
    return joined({text, TechTexts::time_aboard()});
}

}

TechDetail::TechDetail() { accent(NEON_BLUE).cut(14).padding(14).accent_bar(true).white_tick(false); }

void TechDetail::build_panel() {
    auto& column = add<Column>(8);
    add_head(column);
    cost_ = &column.add<ResourceCostLedger>();
    add_action(column);
    effects_ = &column.add<ScaledLabel>(14, WHITE);
    effects_->wrap();
    opens_ = &column.add<ChipGroup>();
    add_about(column);
    needs_ = &column.add<ChipGroup>();
    leads_ = &column.add<ChipGroup>();
    if (UiKit::is_handheld()) put_first_things_first();
}

// Little of the card is seen there: beside the name stands the button, below why not, and what the tech brings.
void TechDetail::put_first_things_first() {
    Node& head = *name_->parent();
    start_->move_to(head);
    start_->center_y();
    reasons_->next_to(head);
    effects_->next_to(*reasons_);
}

void TechDetail::add_head(Node& column) {
    auto& head = column.add<Row>(8);
    icon_ = &head.add<NeonIcon>("star", 26.0f).animated().center_y();
    name_ = &head.add<ScaledLabel>(19, WHITE, UiKit::FONT_DISPLAY);
    name_->wrap().expand();

    auto& tag = column.add<Row>(7);
    dot_ = &tag.add<Drawing>([this](Canvas& canvas, Vec2 size) {
        canvas.disc(size / 2, 0.45f * size.x, dot_colour_.with_alpha(0.25f));
        canvas.disc(size / 2, 0.33f * size.x, dot_colour_);
    });
    dot_->min_size(8, 8).center_y();
    tag_ = &tag.add<ScaledLabel>(13, MUTED);
    tag_->wrap().expand();
    status_ = &column.add<ScaledLabel>(14, CYAN);
    status_->wrap();
}

void TechDetail::add_action(Node& column) {
    time_ = &column.add<ScaledLabel>(13, MUTED);
    time_->wrap();
    progress_ = &column.add<NeonProgress>(NEON_BLUE).range(0, 100);
    start_ = &column.add<NeonButton>(Text(), NeonButton::Primary, NEON_BLUE).emoji("research").name("Start");
    start_->pressed.connect(this, [this] { start(); });

    auto& reasons = column.add<Row>(6);
    reasons_ = &reasons;
    reason_ = &reasons.add<ScaledLabel>(13, MUTED).name("Reason");
    missing_ = &reasons.add<ScaledLabel>(14, ORANGE, UiKit::FONT_MONO).name("Missing");
}

void TechDetail::add_about(Node& column) {
    picture_ = &column.add<TextureRect>().min_height(PICTURE);
    about_ = &column.add<ScaledLabel>(14, MUTED);
    about_->wrap().line_spacing(1);
}


void TechDetail::show_tech(const Text& id, const Text& branch_shown) {
    const ResearchLogic::Tech& tech = ResearchLogic::node(id);
    if (!icon_ || tech.empty()) return;

    id_ = id;
    scale_ = TextScale::now();
    TechFacts facts = TechFacts::of(id);
    show_head(tech, facts);
    show_price(facts);
    show_action(facts);
    show_about(tech, facts);
    show_relations(tech, facts, branch_shown);
}

void TechDetail::show_head(const ResearchLogic::Tech& tech, const TechFacts& facts) {
    icon_->min_size(26 * scale_.unit(), 26 * scale_.unit());
    icon_->icon(facts.hidden() ? Text("lock") : TechBranch::icon(tech.branch));
    name_->text(TechTexts::name(id_));
    UiKit::glow_text(*name_, CYAN, 0.45f);

    Text tag = TechBranch::name(tech.branch) + "  ·  " + fmt(tr("ui.tech.tier"), tech.tier);
    if (ResearchLogic::repeatable(id_)) {
        int64_t most = ResearchLogic::max_level(id_);
        tag = tag + "  ·  " + fmt(tr("ui.tech.rep_level"), ResearchLogic::level_of(id_)) + (most > 0 ? fmt("/%d", most) : Text());
    }
    tag_->text(tag);
    dot_colour_ = TechBranch::colour(tech.branch);
    dot_->min_size(8 * scale_.unit(), 8 * scale_.unit()).redraw();
    Status status = status_of(facts);
    status_->text(status.text).colour(status.colour);
}

void TechDetail::show_price(const TechFacts& facts) {
    bool priced = facts.state != State::Done && !facts.hidden();
    cost_->visible(priced);
    time_->visible(priced);
    if (!priced) return;

    const float letters = UiKit::is_handheld() ? UiKit::readable(13) : scale_.font(13);
    cost_->show_resources(ResearchLogic::cost_of(id_), letters, facts.state == State::Running);
    time_->text(time_text(id_));
}

void TechDetail::show_action(const TechFacts& facts) {
    bool ready = facts.state == State::Available, waits = facts.state == State::Poor || facts.state == State::Locked;
    progress_->visible(facts.state == State::Running);
    progress_->value(facts.progress * 100);

    start_->visible(ready || waits);
    start_->text(tr("ui.start")).enabled(ready);
    start_->text_size(scale_.font(14)).least_height(scale_.height(44, 44));
    start_->variant(ready ? NeonButton::Primary : NeonButton::Ghost);
    if (ready && visible_in_tree()) UiKit::set_cta(start_.get());
    else if (UiKit::is_cta(*start_)) UiKit::set_cta(nullptr);

    double missing = std::ceil(ResearchLogic::cost_of(id_).real("science") - Sim::get_resource("science"));
    bool shows_missing = facts.code == "science" && missing > 0;
    reasons_->visible(waits);
    reason_->text(waits ? TechTexts::refusal(id_, facts.code) : Text());
    missing_->visible(shows_missing);
    missing_->text(shows_missing ? fmt_num(missing) : Text());
}

void TechDetail::show_about(const ResearchLogic::Tech& tech, const TechFacts& facts) {
    picture_->visible(!facts.hidden());
    picture_->min_height(PICTURE * std::min(scale_.unit(), 2.0f));
    const Texture own = IllustrationAtlas::texture("research", id_);
    picture_->texture(own ? own : TechBranch::picture(tech.branch));
    about_->text(facts.hidden() ? tr("ui.tech.hidden_desc") : tr(tech.desc_key));
    Text effects = facts.hidden() ? Text() : text::join(TechTexts::effects(tech), "\n");
    effects_->visible(!effects.empty());
    effects_->text(effects);
}

void TechDetail::show_relations(const ResearchLogic::Tech& tech, const TechFacts& facts, const Text& branch_shown) {
    std::vector<ChipGroup::Entry> opens, needs, leads;
    if (!facts.hidden()) {
        for (Text name : TechTexts::unlocks(tech)) opens.push_back(chip(name, WHITE, NEON_BLUE, scale_.font(CHIP)));
        needs = needs_of(tech, branch_shown);
        leads = followers_of(branch_shown);
    }
    opens_->fill(tr("ui.tech.opens"), opens);
    needs_->fill(tr("ui.tech.requires"), needs);
    leads_->fill(tr("ui.tech.leads"), leads);
}

std::vector<ChipGroup::Entry> TechDetail::needs_of(const ResearchLogic::Tech& tech, const Text& branch_shown) const {
    std::vector<ChipGroup::Entry> entries;
    float size = scale_.font(CHIP);
    for (Text need : tech.needs) {
        entries.push_back(condition(with_branch(need, branch_shown), ResearchLogic::is_done(need), size));
        entries.back().tech = need;
    }
    int64_t gate = ResearchLogic::tier_gate(tech.tier), known = ResearchLogic::done_count(), day = tech.min_day;
    if (gate > 0) entries.push_back(condition(fmt(tr("ui.tech.need_nodes"), gate, known), known >= gate, size));
    if (day > 0) entries.push_back(condition(fmt(tr("ui.tech.err.day"), day), ResearchLogic::day() >= day, size));
    return entries;
}

std::vector<ChipGroup::Entry> TechDetail::followers_of(const Text& branch_shown) const {
    std::vector<ChipGroup::Entry> entries;
    for (Text id : TechTexts::dependents(id_)) {
        bool done = ResearchLogic::is_done(id), told = done || ResearchLogic::revealed(id);
        Text name = told ? with_branch(id, branch_shown) : TechTexts::name(id);
        entries.push_back(chip(name, MUTED, done ? LIME.with_alpha(0.6f) : LINE, scale_.font(CHIP), done ? "check" : ""));
    }
    return entries;
}

void TechDetail::start() {
    if (!ResearchLogic::start(id_).empty()) started();
}
