#include "screens/research/BiocodePanel.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Visible.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/research/ResearchLogic.h"

using namespace palette;

namespace {

constexpr const char* NUM_BONUSES[] = {"growth", "life_cap", "science", "extraction", "cyborg_science", "build_speed"};
constexpr const char* FLAGS[] = {"unlock_synthesis", "unlock_hybrid_crew", "unlock_enhanced_humans", "unlock_bio_composites"};

Text stage_name(const BiocodeLogic::Stage& stage) { return tr("bc.stage." + stage.id + ".name"); }

Text bonus_text(const Text& id, double value) { return fmt(tr("bc.bonus." + id), nearest_whole(value * 100)); }

Text effect_text(const Text& id, const Value& value) {
    return value.kind() == Kind::Flag ? tr("bc.flag." + id) : bonus_text(id, value.real());
}

Text missing_science() { return fmt_num(std::ceil(BiocodeLogic::next_stage().science_cost - Sim::get_resource("science"))); }

struct Lack { Text what, tech; };

// Levels of research, each beside the next tech that raises it, and materials.
std::vector<Lack> missing_for(const BiocodeLogic::Stage& stage) {
    std::vector<Lack> all;
    for (const auto& [direction, need] : BiocodeLogic::missing_requires(stage))
        all.push_back({ResearchLogic::level_needed(direction, need), ResearchLogic::legacy_next(direction)});
    for (const auto& [id, need] : BiocodeLogic::missing_materials(stage))
        all.push_back({fmt(tr("bc.ui.req_mat"), tr("bc.mat." + id), need), {}});
    return all;
}

ScaledLabel* add_text(Node& column, float base, const Colour& colour, const Font& font = UiKit::FONT_REGULAR) {
    auto& label = column.add<ScaledLabel>(base, colour, font);
    label.wrap();
    return &label;
}

Text all_gained() {
    List texts;
    for (const char* id : NUM_BONUSES)
        if (double sum = BiocodeLogic::bonus(id); sum > 0) texts.append(bonus_text(id, sum));
    for (const char* id : FLAGS)
        if (BiocodeLogic::has(id)) texts.append(tr(Text("bc.flag.") + id));
    return texts.empty() ? tr("bc.ui.none") : labelled(tr("bc.ui.earned"), listed(texts));
}

}

void BiocodePanel::build() {
    title_ = add_text(*this, 18, WHITE, UiKit::FONT_DISPLAY);
    count_ = add_text(*this, 13, MUTED);
    body_ = &add<Box>(true, 14);
    chain_ = &body_->add<Column>(3).expand_x(1.6f);
    add_next(body_->add<Column>(8).expand_x());
    auto refresh_once = [this] { later_once("refresh", [this] { refresh(); }); };
    UiKit::on_visible(*this, Sim::state_changed, refresh_once);
    UiKit::on_visible(*this, Sim::resources_changed, refresh_once);
    refresh();
}

void BiocodePanel::add_next(Node& column) {
    card_ = &column.add<Column>(4);
    progress_ = &column.add<NeonProgress>(NEON_BLUE).range(0, 1);
    left_ = add_text(column, 18, MUTED);
    start_ = &column.add<NeonButton>(Text(), NeonButton::Primary, NEON_BLUE).name("StartBiocode");
    start_->pressed.connect(this, [this] {
        BiocodeLogic::start();
        refresh();
    });
    gained_ = add_text(column, 13, MUTED);
}

void BiocodePanel::translated() { refresh(); }

void BiocodePanel::notified(Notice notice) {
    if (notice != Notice::WindowResized) return;
    shown_ = {};
    refresh();
}

void BiocodePanel::refresh() {
    if (!title_) return;

    title_->text(tr("bc.title"));
    bool running = !BiocodeLogic::running_task().empty();
    List missing;
    for (const Lack& lack : missing_for(BiocodeLogic::next_stage())) missing.append(lack.what);
    if (shown_.anew(Sim::events(), BiocodeLogic::check_start(), missing)) rebuild();
    if (missing_) missing_->text(missing_science());
    progress_->visible(running);
    left_->visible(running);
    if (running) show_running();
}

void BiocodePanel::rebuild() {
    scale_ = TextScale::now();
    body_->upright(scale_.phone());
    chain_->index(scale_.phone() ? 1 : 0);             // what can be done comes before what was
    count_->text(fmt(tr("bc.ui.progress"), BiocodeLogic::level(), int64_t(BiocodeLogic::stages().size())));
    show_chapters();
    show_next();
    gained_->text(all_gained());
}

void BiocodePanel::show_chapters() {
    const BiocodeLogic::Stage& running = BiocodeLogic::running_stage();
    const Text current = (running.empty() ? BiocodeLogic::next_stage() : running).id;
    chain_->free_children();
    for (Text id : BiocodeLogic::chapters()) {
        const std::vector<BiocodeLogic::Stage> stages = BiocodeLogic::stages_of(id);
        ChapterBanner::Chapter chapter = {.id = id, .total = int64_t(stages.size())};
        for (const BiocodeLogic::Stage& stage : stages) {
            chapter.done += BiocodeLogic::is_done(stage.id);
            chapter.active |= stage.id == current;
        }
        chain_->add<ChapterBanner>(chapter);
        for (const BiocodeLogic::Stage& stage : stages) add_stage(stage, current);
    }
}

void BiocodePanel::add_stage(const BiocodeLogic::Stage& stage, const Text& current) {
    bool done = BiocodeLogic::is_done(stage.id), now = stage.id == current;
    StyleBox box = {.fill = now ? NEON_BLUE.with_alpha(0.1f) : GRAPHITE.with_alpha(0.7f), .border = now ? CYAN.with_alpha(0.8f) : LINE};
    box.all_borders(1).all_radii(8);
    const float margins[] = {10, 3, 8, 3};
    std::copy(std::begin(margins), std::end(margins), box.margin);

    auto& row = chain_->add<Panel>(box).min_height(scale_.height(32, 32));
    Text mark = done ? "✓ " : now ? "◉ " : "○ ";
    row.add<ScaledLabel>(13, done ? LIME.with_alpha(0.85f) : now ? WHITE : MUTED).wrap().text(mark + stage_name(stage));
}

void BiocodePanel::show_next() {
    card_->free_children();
    const BiocodeLogic::Stage& stage = BiocodeLogic::next_stage();
    start_->visible(!stage.empty());
    auto text = [this](float base, const Colour& colour, const Text& said) { card_->add<ScaledLabel>(base, colour).wrap().text(said); };
    if (stage.empty()) return text(14, LIME, tr("bc.ui.complete"));

    text(12, MUTED, tr("bc.ui.current"));
    text(17, WHITE, stage_name(stage));
    text(14, MUTED, tr("bc.stage." + stage.id + ".desc"));
    add_conditions(stage);
    show_button(BiocodeLogic::check_start());
}

// What it gives, what it costs, and what is missing for it.
void BiocodePanel::add_conditions(const BiocodeLogic::Stage& stage) {
    float size = scale_.font(13);
    bool enough = Sim::get_resource("science") >= stage.science_cost;
    std::vector<ChipGroup::Entry> effects, price, missing;
    for (auto [id, value] : stage.effects) {
        effects.push_back({{.value = effect_text(id, value), .size = size, .mono = false}, {}});
    }
    Colour edge = enough ? NEON_BLUE : ORANGE.with_alpha(0.6f);
    price.push_back({{.value = fmt_num(stage.science_cost), .icon = "research", .edge = edge, .size = size}, {}});
    price.push_back({{.value = Clock::format_duration(BiocodeLogic::duration(stage)), .icon = "hourglass", .size = size}, {}});
    for (auto [id, amount] : stage.materials)
        price.push_back({{.value = fmt(tr("bc.ui.req_mat"), tr("bc.mat." + id), amount.whole()), .size = size, .mono = false}, {}});

    if (BiocodeLogic::running_task().empty())
        for (const auto& [what, tech] : missing_for(stage))
            missing.push_back({{.value = what, .icon = "lock", .edge = LINE, .value_colour = MUTED, .size = size, .mono = false}, tech});
    for (const auto* entries : {&effects, &price, &missing}) card_->add<ChipGroup>().fill({}, *entries);
}

void BiocodePanel::show_button(const Text& refusal) {
    bool ready = refusal.empty();
    start_->enabled(ready).least_height(scale_.height(44));
    start_->text_size(scale_.font(14)).variant(ready ? NeonButton::Primary : NeonButton::Ghost);
    if (ready && visible_in_tree()) UiKit::set_cta(start_.get());
    if (refusal != "busy") start_->text(tr("bc.ui.start"));
    if (refusal != "science") return;

    auto& row = card_->add<Row>(6);
    row.add<ScaledLabel>(13, MUTED).text(tr("bc.err.science"));
    missing_ = &row.add<ScaledLabel>(14, ORANGE, UiKit::FONT_MONO);
}

void BiocodePanel::step(double) {
    if (progress_ && progress_->visible_in_tree()) show_running();
}

void BiocodePanel::show_running() {
    progress_->value(BiocodeLogic::progress());
    left_->text(fmt(tr("bc.ui.left"), Clock::format_duration(BiocodeLogic::remaining_seconds())));
    start_->text(fmt(tr("bc.ui.running"), stage_name(BiocodeLogic::running_stage())));
}
