#include "screens/system/cards/BodyCard.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Type.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/Pieces.h"
#include "platform/layout/Scroll.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/fleet/DevourerLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/space/SpaceTexts.h"
#include "screens/system/cards/MoonList.h"
#include "screens/system/cards/MoonPanel.h"
#include "screens/system/cards/SceneArt.h"
#include "screens/system/cards/StarRating.h"
#include "screens/system/cards/WorldFacts.h"

using namespace palette;

namespace {

constexpr float SCENE_HEIGHT = 150, LEAST_SCENE = 70, GAP = 8;
constexpr float BAR = 10, FRAME = 24;                   // beside the scroll bar; what the panel keeps around its content

// Also names the price while it can't be paid: one has to know what to save for.
Refusal about_growing(const Text& refusal) {
    List parts;
    for (auto [id, amount] : DevourerLogic::evolve_cost()) parts.append(paired(tr("res." + id), fmt_num(amount.real())));
    const Text price = fill(tr("devour.evo.cost"),
                            {{"list", listed(parts)}, {"time", Clock::format_duration(DevourerLogic::evolve_seconds())}});
    if (refusal.empty()) return price;

    const Text tech = FleetLogic::ship(DevourerLogic::ship_id(DevourerLogic::evolve_from() + 1)).need_node;
    const Text reason = refusal_text(refusal, {"devour.evo.err"}, {{"tech", ColonyTexts::tech(tech)}});
    if (refusal == "tech") return {price + "\n" + reason, {"research", "tech", tech}};
    return refusal == "cost" ? reason + "\n" + price : reason;
}

}

BodyCard::BodyCard() : Fluent(CYAN) { name("BodyCard").white_tick(false).fill_alpha(0.92f).floating(true).padding(16); }

void BodyCard::build_panel() {
    scroll_ = &add<Scroll>();
    auto& column = scroll_->add<Margin>(0.0f, 0.0f, BAR, 0.0f).add<Column>(GAP);
    column_ = &column;
    column.when(Notice::MinimumChanged).connect(this, [this] { content_changed_size(); });
    scene_ = &column.add<SceneArt>().min_height(0);
    name_ = &column.add<Label>().wrap();
    class_ = &column.add<Label>().wrap();
    UiKit::glow_text(*name_, CYAN, 0.5f).font(UiKit::FONT_DISPLAY).font_size(UiKit::font_size(UiKit::Role::Title));
    UiKit::style_label(*class_, UiKit::Role::Body, WHITE);
    add_facts(column);
    hint_ = &column.add<Label>().wrap();
    UiKit::style_label(*hint_, UiKit::Role::Body, MUTED);

    moons_ = &column.add<MoonList>();
    moons_->chosen.connect(this, [this](int64_t moon) { moon_chosen(moon); });
    moon_ = &column.add<MoonPanel>();
    look_ = &Pieces::for_touch(column.add<NeonButton>(Text(), NeonButton::Ghost, NEON_BLUE).emoji("planet", 20));
    look_->name("Look").pressed.connect(this, [this] { look_pressed(); });
    add_devourer(column);
}

void BodyCard::add_facts(Node& column) {
    auto& facts = column.add<Column>(8);
    facts_ = &facts;
    auto& rating = facts.add<Flow>(10, 2);
    UiKit::style_label(rating.add<Label>(tr("ui.system.habitability")).name("Habitability"), UiKit::Role::Caption, MUTED);
    habitability_ = &rating.add<StarRating>();
    orbit_ = &facts.add<Label>().wrap();
    UiKit::style_label(*orbit_, UiKit::Role::Caption, MUTED);
    riches_ = &facts.add<Flow>(6);
    hazards_ = &facts.add<Flow>(6);
}

void BodyCard::add_devourer(Node& column) {
    auto add = [&](const Text& name, std::function<void()> act) {
        auto& text = column.add<Label>().wrap();
        UiKit::style_label(text, UiKit::Role::Caption, MUTED);
        auto& button = Pieces::for_touch(column.add<NeonButton>(Text(), NeonButton::Ghost, COSMIC).emoji("blackhole", 20));
        button.name(name).pressed.connect(this, std::move(act));
        return std::pair(&text, &button);
    };
    auto devour = add("Devour", [this] {
        DevourerLogic::devour(at_);
        refresh();
    });
    auto evolve = add("Evolve", [this] {
        DevourerLogic::evolve();
        refresh();
    });
    devour_text_ = devour.first;
    devour_ = devour.second;
    evolve_text_ = evolve.first;
    evolve_ = evolve.second;
}

void BodyCard::show_devourer() { scroll_->reveal(*evolve_); }

void BodyCard::show_moon_works() { scroll_->reveal_at_top(*moon_); }

void BodyCard::translated() {
    if (auto* caption = find<Label>("Habitability")) caption->text(tr("ui.system.habitability"));
    if (at_.body >= 0) show_body(at_);
}

NeonButton* BodyCard::look_on_offer() const {
    return look_ && look_->visible_in_tree() && look_->enabled() ? look_.get() : nullptr;
}


void BodyCard::show_body(Place at) {
    at_ = at;
    const Body record = SystemGen::body(at);
    bool known = record.scanned();
    Text kind = known ? Data::display_name(record.id()) : tr("ui.system.unknown");
    name_->text(known ? record.name() : Text("?"));
    class_->text(fmt(tr("ui.system.class"), kind));
    facts_->visible(known);
    hint_->text(tr("ui.system.unscanned_hint")).visible(!known);
    scene_->show_picture(known ? WorldFacts::landscape(record) : Texture());
    look_->variant(known ? NeonButton::Primary : NeonButton::Ghost).text(tr("ui.system.open")).enabled(known);

    moons_->show_moons({at.system, record.is_moon() ? record.parent() : record.is_planet() ? at.body : -1}, at.body);
    moon_->show_moon(at);
    if (known) show_facts(record);
    refresh();
}

void BodyCard::show_facts(const Body& body) {
    Data::Entry entry = Data::get_entry(body.id());
    habitability_->value(entry.habitability());
    orbit_->text(fmt(tr("ui.system.orbit"), WorldFacts::au(body.orbit_au())));
    WorldFacts::fill_riches(*riches_, entry);
    WorldFacts::fill_hazards(*hazards_, entry);
}

// The picture takes what the facts and the button leave: on small screens they come first.
float BodyCard::fit(float width, float room) {
    if (!column_) return FRAME;

    room -= FRAME;
    float content = column_->least_height(width - FRAME - BAR) - (scene_->visible() ? scene_height_ + GAP : 0);
    const float spare = std::min(room - content - GAP, SCENE_HEIGHT);
    scene_height_ = spare < LEAST_SCENE ? 0 : spare;
    scene_->min_height(scene_height_).visible(scene_->has_picture() && scene_height_ > 0);
    if (scene_->visible()) content += scene_height_ + GAP;
    const float seen = std::min(content, room);
    scroll_->min_height(seen);
    return seen + FRAME;
}

void BodyCard::refresh() {
    if (at_.body < 0 || !Sim::started()) return;
    moon_->refresh();
    refresh_devouring();
    refresh_evolution();
}

void BodyCard::refresh_devouring() {
    bool shown = DevourerLogic::tier() > 0;
    devour_->visible(shown);
    devour_text_->visible(shown);
    if (!shown) return;

    Text refusal = DevourerLogic::check_devour(at_);
    Clock::Task task = DevourerLogic::devour_task(at_);
    devour_->variant(refusal.empty() ? NeonButton::Primary : NeonButton::Ghost);
    devour_->text(capitals(tr("devour.button"))).enabled(refusal.empty());
    if (!task.empty()) devour_text_->text(SpaceTexts::progress("devour.running", task));
    else if (!refusal.empty() && refusal != "cooldown") devour_text_->text(DevourerLogic::err_text(refusal));
    else devour_text_->text(text::join(DevourerLogic::info_lines(at_), "\n") + "\n" + tr("devour.hint"));
}

void BodyCard::refresh_evolution() {
    int64_t tier = DevourerLogic::tier(), from = DevourerLogic::evolve_from();
    Record growing = DevourerLogic::evolve_state();
    bool shown = tier > 0 && (tier < DevourerLogic::MAX_TIER || !growing.empty());
    evolve_->visible(shown);
    evolve_text_->visible(shown);
    if (!shown) return;

    int64_t to = growing.whole("to", from + 1);
    evolve_->accent(DevourerLogic::tier_color(clamp(to, int64_t(1), DevourerLogic::MAX_TIER)));
    evolve_->text(capitals(fill(tr("devour.evo.button"), {{"tier", to}})));
    Text refusal = DevourerLogic::check_evolve();
    evolve_->enabled(growing.empty() && refusal.empty());
    if (!growing.empty()) {
        Clock::Task task = Clock::task(growing.whole("task"));
        evolve_text_->text(task.empty() ? Text() : SpaceTexts::progress("devour.evo.running", task));
    } else {
        const Refusal about = about_growing(refusal);
        ReqLink::lead(*evolve_text_, about.text, about.way);
    }
}
