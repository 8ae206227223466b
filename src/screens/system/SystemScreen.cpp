#include "screens/system/SystemScreen.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/NeonButton.h"
#include "kit/SysChip.h"
#include "kit/TabSlider.h"
#include "kit/Type.h"
#include "platform/tree/Stage.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/main/Screens.h"

namespace {

constexpr float CARD_WIDTH = 340, EDGE = 12;

Screens::Offer offer("system", [] { return Owned<Node>(new SystemScreen); });

int64_t here() { return Sim::state().record("galaxy").whole("current_system"); }

Text refusal_text(const Text& code) {
    Text key = "colony.err." + code;
    return code.empty() ? Text() : tr_or(key, tr_or("vessa.err." + code, code));
}

}

SystemScreen::SystemScreen() { name("System"); }

void SystemScreen::build() {
    map_ = &add<SystemMap>().cover();
    card_ = &add<WorldCard>().hide();
    auto& scan = add<NeonButton>(Text(), NeonButton::Primary, palette::NEON_BLUE).emoji("scan", 20).least_height(44);
    scan.position({EDGE, EDGE}).pressed.connect(this, [this] {
        SystemLogic::start_scan(here());
        refresh_scan();
    });
    scan_ = &scan;
    every(1, [this] { refresh_scan(); });
    map_->body_selected.connect(this, [this](int64_t body) { choose(body); });
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text& section) {
        if (section == "all" || section == "galaxy" || section == "systems") show_here();
    });
    show_here();
}

void SystemScreen::shown() { show_here(); }

void SystemScreen::resized() { fit(); }

void SystemScreen::show_here() {
    if (!map_ || !Sim::started()) return;

    Record system = SystemGen::ensure(here());
    if (map_->system_index() == here() && map_->bodies().size() == system.list("bodies").size()) return;
    map_->set_system(here(), SystemGen::display_star(system, here()), system.list("bodies"));
    map_->show_all(true);
    choose(-1);
    refresh_scan();
}

// The way to learn what goes round here; it is gone once all is on the chart.
void SystemScreen::refresh_scan() {
    Record task = SystemLogic::active_scan(here());
    bool known = SystemLogic::is_scanned(here());
    scan_->visible(!known);
    scan_->enabled(task.empty());
    scan_->text(task.empty() ? tr("ui.scan") : fmt(tr("ui.system.scanning"), Clock::format_duration(Clock::task_remaining(task))));
    scan_->size(scan_->minimum_size());
    if (!known && task.empty()) UiKit::set_cta(scan_.get());
}

void SystemScreen::choose(int64_t body) {
    map_->select(body);
    card_->visible(body >= 0);
    if (body >= 0) {
        card_->show_body(here(), body);
        card_->appear();
    }
    fit();
}

// Beside the map on wide windows, below it on upright ones.
void SystemScreen::fit() {
    if (!card_) return;

    bool upright = width() < height();
    float wide = upright ? width() - 2 * EDGE : CARD_WIDTH;
    float high = std::min(card_->least_height(wide), upright ? height() * 0.5f : height() - 2 * EDGE);
    card_->rect({width() - wide - EDGE, upright ? height() - high - EDGE : EDGE, wide, high});
    bool open = card_->visible();
    map_->set_inset(!open ? Vec2() : upright ? Vec2{0, high + EDGE} : Vec2{wide + EDGE, 0});
}


WorldCard::WorldCard() : Fluent(palette::CYAN) { floating(true); }

void WorldCard::build_panel() {
    list_ = &add<Column>(8);
    UiKit::on_visible(*this, Sim::state_changed, [this] { later_once("refresh", [this] { refresh(); }); });
    every(1, [this] { if (VessaOrbit::is_moving()) refresh(); });
    refresh();
}

void WorldCard::show_body(int64_t system, int64_t body) {
    system_ = system;
    body_ = body;
    refresh();
}

void WorldCard::refresh() {
    if (!list_ || body_ < 0) return;

    Record body = SystemGen::ensure(system_).list("bodies").at(body_);
    Record entry = Data::get_entry(body.text("id"));
    set_title(body.text("name"), "planet");
    list_->free_children();
    add_facts(body, entry);
    add_actions(ColonyLogic::key_for(system_, body_));
}

void WorldCard::add_facts(const Record& body, const Record& entry) {
    auto line = [&](const Text& text, const Colour& colour) {
        UiKit::style_label(list_->add<Label>(text).wrap(), UiKit::Role::Body, colour);
    };
    line(Data::display_name(body.text("id")), palette::WHITE);
    Text orbit = body.has("orbit") ? fmt(tr("ui.system.orbit"), text::trimmed(body.real("orbit"), 2)) + " · " : Text();
    line(orbit + tr("ui.system.habitability") + fmt(" %d", entry.whole("habitability")), palette::MUTED);
    auto& riches = list_->add<Flow>(6);
    for (Text id : ColonyLogic::body_groups(body.text("id"))) riches.add<SysChip>(StorageLogic::name_of(id), StorageLogic::color(id), id);
}

void WorldCard::add_action(const Text& text, const Text& emoji, const Text& refusal, std::function<void()> act, bool main) {
    auto& button = list_->add<NeonButton>(text, main ? NeonButton::Primary : NeonButton::Ghost, palette::NEON_BLUE).emoji(emoji, 20).least_height(44);
    button.enabled(refusal.empty()).tooltip(refusal);
    button.pressed.connect(this, std::move(act));
    if (main && refusal.empty()) UiKit::set_cta(&button);
    if (!refusal.empty()) UiKit::style_label(list_->add<Label>(refusal).wrap(), UiKit::Role::Caption, palette::ORANGE);
}

void WorldCard::add_actions(const Text& key) {
    if (!ColonyLogic::get_colony(key).empty()) {
        add_action(tr("ui.system.to_colony"), "base", {}, [key] {
            Sim::state().ensure_record("ui").set("colony", key);
            Navigator::current()->show_screen("colony");
        }, true);
    } else {
        Text refusal = ColonyLogic::check_found(system_, body_);
        if (refusal != "no_land") {
            add_action(tr("ui.system.found"), "flag", refusal_text(refusal), [this] {
                Text founded = ColonyLogic::found(system_, body_);
                if (founded.empty()) return;
                Sim::state().ensure_record("ui").set("colony", founded);
                Navigator::current()->show_screen("colony");
            }, refusal.empty());
        }
    }

    bool flying = VessaOrbit::is_moving() && VessaOrbit::target() == body_;
    if (VessaOrbit::is_orbiting(system_, body_)) {
        UiKit::style_label(list_->add<Label>(tr("ui.system.in_orbit")), UiKit::Role::Caption, palette::LIME);
    } else {
        Text refusal = VessaOrbit::check_move(system_, body_);
        Text time = Clock::format_duration(flying ? VessaOrbit::remaining_seconds() : VessaOrbit::move_seconds(system_, body_));
        add_action(tr("ui.system.to_orbit") + " · " + time, "orbit", flying ? Text() : refusal_text(refusal), [this] {
            VessaOrbit::start_move(system_, body_);
            refresh();
        }, false);
    }
}
