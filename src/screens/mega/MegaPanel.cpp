#include "screens/mega/MegaPanel.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Refusals.h"
#include "kit/widgets/NeonButton.h"
#include "rules/core/Clock.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "screens/fleet/BattleForecast.h"
#include "screens/fleet/ReconBar.h"
#include "screens/system/cards/SceneArt.h"

using namespace palette;

namespace {

constexpr int64_t LOG_LINES = 3, LISTED = 6, LISTED_PHONE = 4;
constexpr float PICTURE = 150, PICTURE_PHONE = 120;

Text owner_text(const Text& id) { return tr(MegaLogic::owner_label_key(MegaLogic::owner(id))); }

List log_lines(const Text& id) {
    List lines;
    for (const auto& [kind, rival, chance, losses] : MegaLogic::log_of(id, LOG_LINES))
        lines.append(fill(tr("mega.log_" + kind),
                          {{"p", chance}, {"loss", losses}, {"rival", rival.empty() ? Text() : MegaLogic::rival_name(rival)}}));
    return lines;
}

}

void MegaPanel::fill() {
    const MegaLogic::Structure here = MegaLogic::known_at(system());
    if (here.empty()) return fill_list();

    const Text& id = here.id;
    add_heading(tr("mega.kicker"));
    add_name(MegaLogic::display_name(id));
    add<SceneArt>().min_height(UiKit::on_phone(PICTURE_PHONE, PICTURE)).show_picture(picture_of(id));
    const Text owner = MegaLogic::owner(id), strength = text::number(double(to_whole(MegaLogic::holder_strength(id))));
    add_tag(add_tags(), {owner == MegaLogic::PLAYER ? "check" : "user", strength, owner_text(id), MegaLogic::owner_color(owner)});
    add_caption(tr("mega." + id + ".lore"));
    fill_bonuses(here);
    fill_state(here);
    fill_log(id);
}

void MegaPanel::fill_list() {
    const std::vector<MegaLogic::Structure> known = MegaLogic::known_objects();
    if (known.empty()) return;
    add_heading(tr("hubb.mega.known"), text::number(double(known.size())));
    auto& tags = add_tags();
    int64_t left = UiKit::is_phone() ? LISTED_PHONE : LISTED;
    for (const MegaLogic::Structure& other : known) {
        if (left-- <= 0) break;
        const Text& id = other.id;
        const Text away = GalaxyLogic::is_intergalactic(other.system) ? GalaxyGen::galaxy_name(other.system)
                                                                      : fmt("%.1f ", MegaLogic::distance_ly(id)) + tr("mega.ly");
        auto& tag = add_tag(tags, {"", MegaLogic::display_name(id), away, MegaLogic::owner_color(MegaLogic::owner(id))});
        tag.tooltip(owner_text(id)).clickable(true);
        tag.pressed.connect(this, [this, at = other.system] { system_requested(at); });
    }
}

void MegaPanel::fill_bonuses(const MegaLogic::Structure& object) {
    auto& tags = add_tags();
    for (Text line : MegaLogic::bonus_lines(object.id)) add_tag(tags, {"bolt", "", line, LIME});
    if (!object.core || MegaLogic::is_player(object.id)) return;

    int64_t held = MegaLogic::held_regular(), needed = MegaLogic::core_requires();
    bool open = held >= needed;
    add_tag(tags, {open ? "check" : "lock", fmt("%d/%d", held, needed), tr("hubb.mega.core"), open ? LIME : ORANGE});
}

void MegaPanel::fill_state(const MegaLogic::Structure& object) {
    const Text& id = object.id;
    if (MegaLogic::is_player(id)) {
        add_tag(add_tags(), {"shield", tr("mega.held"), "", LIME});
        return;
    }
    if (const Clock::Task task = MegaLogic::assault_task_of(id); !task.empty())
        return follow(add_bar(tr("hubb.mega.battle"), {}, 0, ORANGE), task);
    fill_odds(id);
    fill_assault(id);
}

Texture MegaPanel::picture_of(const Text& id) { return Texture::load(fmt("scenes/mega/%s.webp", id)); }

Battle::Forecast MegaPanel::odds_against(const Text& id) { return ReconLogic::power_odds("mega:" + id, MegaLogic::attack_power()); }

void MegaPanel::fill_odds(const Text& id) {
    add<BattleForecast>(odds_against(id));
    add<ReconBar>("mega:" + id);
}

void MegaPanel::fill_assault(const Text& id) {
    auto& tags = add_tags();
    add_tag(tags, {"sword", text::number(double(to_whole(MegaLogic::attack_power()))), tr("hubb.mega.power"), NEON_BLUE});
    add_tag(tags, {"hourglass", Clock::format_duration(MegaLogic::assault_seconds(id)), tr("hubb.mega.eta"), MUTED});

    const Text refusal = MegaLogic::check_assault(id);
    if (!refusal.empty()) return void(add_caption(refusal_text(refusal, {"mega.err"})).colour(ORANGE));

    auto& button = add<NeonButton>(tr("mega.assault"), NeonButton::Primary, RED);
    button.emoji("sword").name("Assault").pressed.connect(this, [id] { MegaLogic::start_assault(id); });
    UiKit::set_cta(&button);
}

void MegaPanel::fill_log(const Text& id) {
    const List log = log_lines(id);
    if (!log.empty()) add_heading(tr("hubb.mega.log"));
    for (Text entry : log) add_caption(entry);
}
