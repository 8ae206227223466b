#include "screens/mega/NexusPanel.h"

#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/mega/NexusLogic.h"
#include "screens/system/SceneArt.h"

using namespace palette;

namespace {

constexpr Colour GOLD = Colour::hex(0xffd36b);
constexpr const char* SUN = "struct_03";               // six lamps round an artificial sun
constexpr float PICTURE = 116;

Text lore_of(const Record& site, bool nexus) {
    if (!nexus) return tr("nexus.lore.fort");
    return tr(NexusLogic::get_site(site.text("id")).flag("legacy_structure") ? "nexus.lore.legacy" : "nexus.lore.nexus");
}

}

bool NexusPanel::concerns(const Text& section) const {
    static const List sections = List::of("mega", "galaxy", "all", "fleet");
    return sections.has(section);
}

Record NexusPanel::site() const {
    Record here = system() >= 0 ? NexusLogic::at_system(system()) : Record();
    return !here.empty() && NexusLogic::is_known(here.text("id")) ? here : Record();
}

Text NexusPanel::signature() const {
    Record here = site();
    if (here.empty()) return {};
    Text id = here.text("id");
    return canonical(List::of(id, NexusLogic::progress(id), NexusLogic::control_held(), NexusLogic::nexus_unlocked(),
                              NexusLogic::site_under_assault(id)));
}

void NexusPanel::fill() {
    Record here = site();
    Text id = here.text("id");
    bool nexus = here.text("kind") == NexusLogic::SITE_NEXUS;
    add_heading(tr(nexus ? "nexus.kicker.nexus" : "nexus.kicker.fort"));
    add_name(NexusLogic::site_name(id));
    if (nexus && !Data::is_phone()) add<SceneArt>().min_height(PICTURE).show_scene(SUN);
    fill_status(id, nexus);
    add_caption(lore_of(here, nexus));

    add_heading(tr("nexus.progress"));
    for (Record stage : NexusLogic::progress(id)) {
        int64_t held = stage.whole("held"), total = stage.whole("total");
        Colour colour = stage.flag("done") ? GOLD : stage.flag("open") ? CYAN : MUTED;
        add_bar(tr("nexus.stage." + stage.text("id")), fmt("%d/%d", held, total), double(held) / double(std::max<int64_t>(total, 1)), colour);
    }
    fill_bonuses(id, nexus);
    fill_battle(id);
}

void NexusPanel::fill_status(const Text& id, bool nexus) {
    if (nexus && NexusLogic::control_held()) add_tag(add_tags(), {"check", tr("nexus.control.held"), "", GOLD});
    else if (NexusLogic::site_complete(id)) add_tag(add_tags(), {"check", tr("mega.held"), "", LIME});
    else if (nexus && !NexusLogic::nexus_unlocked()) add_tag(add_tags(), {"lock", "", tr("nexus.err_sealed"), GOLD});
}

// What held nodes bring; for the Nexus also what control would add.
void NexusPanel::fill_bonuses(const Text& id, bool nexus) {
    auto& tags = add_tags();
    for (Record node : NexusLogic::site_nodes(id)) {
        if (!NexusLogic::is_player(node.text("id"))) continue;
        for (Text line : NexusLogic::bonus_lines(node.text("id"))) add_tag(tags, {"bolt", "", line, LIME});
    }
    if (!nexus) return;
    if (!NexusLogic::control_held())
        for (Text line : NexusLogic::control_lines()) add_tag(tags, {"lock", "", line, MUTED});
    if (NexusLogic::titles().has("keeper")) add_tag(tags, {"user", tr("nexus.title.keeper"), tr("nexus.title.label"), GOLD});
}

void NexusPanel::fill_battle(const Text& id) {
    if (!NexusLogic::site_under_assault(id)) return;
    Record task = NexusLogic::active_assault();
    add_bar(tr("hubb.mega.battle"), Clock::format_duration(Clock::task_remaining(task)), Clock::task_progress(task), ORANGE)
        .range(0, 1).time_left(Clock::task_remaining(task));
}
