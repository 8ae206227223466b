#include "screens/body/BodyPanel.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Cascades.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/pictures/CosmicAtlas.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonIcon.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Picture.h"
#include "rules/body/BodyLogic.h"
#include "rules/body/BodyPresets.h"
#include "rules/core/Sim.h"
#include "screens/system/cards/StarRating.h"
#include "screens/system/cards/WorldFacts.h"

using namespace palette;

namespace {

constexpr float FRAME = 28, LOOK_SIZE = 32;
constexpr double MILD = 273;   // kelvin
constexpr double CHIP_SECONDS = 0.22, CHIP_STEP = 0.04;
constexpr int CHIPS_IN_TURN = 8;

// Which painted globe stands for a look.
const Record GLOBES = {{"barren", "rock"},     {"mars", "rock"},      {"terrestrial", "earth"}, {"ocean", "earth"},
                       {"ice", "ice"},         {"snowball", "ice"},   {"lava", "lava"},         {"gas_giant", "gas"},
                       {"hot_jupiter", "gas"}, {"machine", "machine"}};

// "5 778", and "1.5×10⁶" for the hearts of stars.
Text kelvin(double value) {
    if (value < 100000) {
        const int64_t whole = int64_t(std::round(value));
        return whole < 1000 ? fmt("%d", whole) : fmt("%d %03d", whole / 1000, whole % 1000);
    }
    constexpr const char* RAISED[] = {"⁰", "¹", "²", "³", "⁴", "⁵", "⁶", "⁷", "⁸", "⁹"};
    const int64_t power = int64_t(std::floor(std::log10(value) + 0.000001));
    const Text raised = power < 10 ? Text(RAISED[power]) : Text(RAISED[power / 10 % 10]) + RAISED[power % 10];
    return text::trimmed(value / std::pow(10, double(power)), 1) + "×10" + raised;
}

bool is_strange(const Text& id) {
    for (Record other : Data::phenomena())
        if (other.text("id") == id) return true;
    return BodyPresets::preset_for(Data::get_entry(id)).kind == BodyPreset::Kind::BlackHole;
}

}


BodyPanel::BodyPanel() { accent(NEON_BLUE).padding(18).accent_bar(false).white_tick(false).floating(true); }

void BodyPanel::build_panel() {
    scroll_ = &add<Scroll>();
    column_ = &scroll_->add<Column>(10);
    column_->when(Notice::MinimumChanged).connect(this, [this] { later_once("filled", [this] { filled(); }); });
    name_ = &column_->add<Label>().wrap();
    UiKit::glow_text(*name_, WHITE, 0.35f).font(UiKit::FONT_DISPLAY).font_size(UiKit::font_size(UiKit::Role::H2));
    kind_ = &column_->add<Label>().wrap();
    UiKit::style_label(*kind_, UiKit::Role::Body, CYAN);
    add_facts(*column_);
    add_scan(*column_);
}

void BodyPanel::add_facts(Node& column) {
    auto title = [&](Node& in, const char* key) -> Label& {
        return UiKit::style_label(in.add<Label>(tr(key)).name(key), UiKit::Role::Caption, MUTED);
    };
    numbers_ = &column.add<Flow>(6);
    auto& life = column.add<Row>(6);
    life.add<NeonIcon>("dna", 18).colour(MUTED).center_y();
    title(life, "ui.body.habitability").center_y();
    habitability_ = &column.add<StarRating>().align_x(Align::Begin);
    title(column, "ui.body.hazards");
    hazards_ = &column.add<Flow>(6);
    title(column, "ui.body.resources");
    riches_ = &column.add<Flow>(6);
}

void BodyPanel::add_scan(Node& column) {
    done_ = &column.add<Row>(8);
    scan_ = &Pieces::for_touch(column.add<NeonButton>(Text(), NeonButton::Primary, NEON_BLUE).emoji("scan", 22));
    scan_->name("ScanKind").pressed.connect(this, [this] {
        if (Sim::started() && !BodyLogic::start_scan(kind_id_).empty()) refresh_scan();
    });
    progress_ = &column.add<NeonProgress>(NEON_BLUE);
    status_ = &column.add<Label>().wrap();
    UiKit::style_label(*status_, UiKit::Role::Caption, MUTED);
    survey_hint_ = &column.add<Label>().wrap();
    UiKit::style_label(*survey_hint_, UiKit::Role::Caption, CYAN);
}

float BodyPanel::height_for(float width) { return column_->least_height(width - FRAME) + FRAME; }

void BodyPanel::scroll_height(float height) { scroll_->min_height(height - FRAME); }


void BodyPanel::show_kind(const Text& id) {
    kind_id_ = id;
    const Data::Entry entry = Data::get_entry(id);
    accent(is_strange(id) ? LILAC : NEON_BLUE);
    show_names();
    show_numbers(entry);
    habitability_->value(entry.habitability());
    show_ids(*hazards_, entry.hazards(), WorldFacts::hazard_name, ORANGE, "warning");
    show_ids(*riches_, entry.resources(), WorldFacts::resource_name, CYAN);
    for (const char* key : {"ui.body.habitability", "ui.body.hazards", "ui.body.resources"})
        find<Label>(key)->text(tr(key));
    find<Label>("ui.body.hazards")->visible(hazards_->visible());
    find<Label>("ui.body.resources")->visible(riches_->visible());
    survey_hint_->text(tr("ui.orbs.discovery_hint")).visible(BodyLogic::section().index() >= 0);
    scan_shown_ = {};
    refresh_scan();
}

// A body has a name of its own; a kind in general has only its own.
void BodyPanel::show_names() {
    const BodyLogic::Shown shown = BodyLogic::section();
    const Text type = Data::display_name(kind_id_), name = shown.index() >= 0 ? shown.name() : Text();
    const bool named = !name.empty() && name != type;
    name_->text(named ? name : type);
    kind_->text(type).visible(named);
}

void BodyPanel::show_numbers(const Data::Entry& entry) {
    numbers_->free_children();
    if (const Texture globe = CosmicAtlas::planet(GLOBES.text(BodyPresets::preset_name(entry))))
        numbers_->add<TextureRect>(globe).min_size(Vec2{1, 1} * UiKit::px(LOOK_SIZE));
    if (const List range = entry.kelvins(); range.size() >= 2) {
        const double low = range.at(0).real(), high = range.at(1).real();
        add_chip(*numbers_, kelvin(low) + "–" + kelvin(high) + " K", CYAN, (low + high) / 2 >= MILD ? "fire" : "snow");
    }
    const Text group = word_of(entry.family()), name = tr_or("ui.body.class." + group, text::replace(group, "_", " "));
    if (!group.empty() && name != Data::display_name(kind_id_))
        add_chip(*numbers_, name, MUTED, BodyPresets::is_stellar(entry) ? "star" : "planet");
    numbers_->visible(numbers_->child_count() > 0);
}

void BodyPanel::show_ids(Flow& box, const List& ids, Text (*name)(const Text&), const Colour& accent, const Text& icon) {
    box.free_children();
    for (Text id : ids)
        if (id != "none") add_chip(box, name(id), accent, icon.empty() ? id : icon);
    box.visible(box.child_count() > 0);
}

void BodyPanel::add_chip(Flow& box, const Text& text, const Colour& accent, const Text& icon) {
    auto& chip = box.add<Chip>(text, accent, icon);
    UiKit::reveal(chip, {}, CHIP_SECONDS, CHIP_STEP * (chips_++ % CHIPS_IN_TURN));
}


// Called each frame: beside the bar, things change only when the state of the scan does.
void BodyPanel::refresh_scan() {
    const bool playing = Sim::started();
    const Clock::Task task = playing ? BodyLogic::active_scan(kind_id_) : Clock::Task();
    const bool scanned = playing && BodyLogic::is_scanned(kind_id_);
    if (!task.empty()) progress_->value(Clock::task_progress(task)).time_left(Clock::task_remaining(task));

    if (!scan_shown_.anew(kind_id_, !task.empty(), scanned, playing, visible_in_tree())) return;
    show_scan(task, scanned);
}

void BodyPanel::show_scan(const Clock::Task& task, bool scanned) {
    const bool offered = task.empty() && !scanned;
    const int64_t science = int64_t(BodyLogic::science_value(kind_id_));
    scan_->text(tr("ui.scan")).enabled(Sim::started()).visible(offered);
    progress_->visible(!task.empty());
    const Text offer = fmt(tr("ui.body.scan_hint"), science, Clock::format_duration(Clock::tier_duration(1)));
    status_->text(offered ? offer : tr("ui.body.scanning")).visible(!scanned);
    if (offered && visible_in_tree())
        UiKit::set_cta(scan_.get());
    else if (UiKit::is_cta(*scan_))
        UiKit::set_cta(nullptr);

    done_->visible(scanned).free_children();
    if (!scanned) return;
    done_->add<NeonIcon>("check", 18).colour(LIME).center_y();
    UiKit::style_label(done_->add<Label>(tr("ui.body.scanned")), UiKit::Role::Body, LIME).center_y();
    done_->add<Chip>(fmt(tr("ui.body.reward"), science), LIME, "science");
}
