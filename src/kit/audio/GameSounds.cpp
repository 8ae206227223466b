#include "kit/audio/GameSounds.h"

#include "base/text.h"

#include <algorithm>

namespace {

struct EventKind {
    const char* name;
    const char* sfx;
    const char* voice;
    int64_t priority;
    const char* group;
};

constexpr EventKind KINDS[] = {
    {"choice_resolved", "choice_resolved", "", 18, ""},
    {"surface_victory", "surface_victory", "mission_accomplished", 70, "battle"},
    {"surface_defeat", "", "mission_failed", 70, "battle"},
    {"bridge_objective", "", "bridge_objective", 36, "mission"},
    {"bridge_mission", "", "bridge_mission", 45, "mission"},
    {"ships_sent_for_repairs", "repair_dispatch_soft", "ships_sent_for_repairs", 65, "repair"},
    {"evacuated", "evacuation_soft", "evacuation_complete_deep", 75, "evacuation"},
    {"raid_blocked", "shield_hold", "raid_blocked_by_shields", 85, "threat"},
    {"probe_lost", "probe_lost_soft", "probe_contact_lost", 65, "recon"},
    {"orbital_ready", "construction_chime", "orbital_station_operational", 55, "build"},
    {"first_contact", "major_discovery", "first_contact_confirmed", 80, "discovery"},
    {"wormhole", "major_discovery", "wormhole_detected", 80, "discovery"},
    {"recon_complete", "timer_complete", "recon_complete", 40, "recon"},
    {"vessa_dispatched", "vessa_departure", "vessa_dispatched", 40, "arrival"},
    {"construction", "construction_chime", "construction_complete", 50, "build"},
    {"upgrade", "construction_chime", "upgrade_complete", 50, "build"},
    {"research", "research_chime", "research_complete", 50, "research"},
    {"credit", "resource_credit", "", 5, ""},
    {"harvest_credit", "harvest_credit", "", 11, ""},
    {"timer", "timer_complete", "", 10, ""},
    {"discovery", "major_discovery", "", 80, "discovery"},
    {"anomaly", "major_discovery", "anomaly_detected", 80, "discovery"},
    {"threat_inbound", "attack_warning", "hostiles_inbound", 100, "threat"},
    {"threat_alarm", "attack_warning", "incoming_raid", 100, "threat"},
    {"raid_lost", "attack_warning", "battle_report_ready", 100, "threat"},
    {"raid_repelled", "", "raid_repelled", 90, "threat"},
    {"strike_won", "resource_credit", "battle_report_ready", 75, "battle"},
    {"strike_lost", "", "battle_report_ready", 75, "battle"},
    {"expedition", "timer_complete", "expedition_returned", 40, "expedition"},
    {"fleet", "timer_complete", "fleet_arrived", 40, "arrival"},
    {"destination", "timer_complete", "destination_reached", 40, "arrival"},
    {"colony", "construction_chime", "colony_established", 60, "colony"},
    {"ship", "construction_chime", "new_ship_ready", 45, "ship"},
    {"scan", "timer_complete", "scan_complete", 35, "scan"},
    {"analysis", "timer_complete", "analysis_complete", 35, "scan"},
    {"jump", "timer_complete", "jump_complete", 55, "jump"},
    {"power_critical", "", "power_critical", 90, "power"},
    {"power_restored", "", "power_restored", 30, "power"},
    {"cyber_clear", "", "cyber_wave_cleared", 55, "cyber"},
    {"repair_complete", "timer_complete", "repair_complete", 40, "repair"},
};
static_assert(std::size(KINDS) == 40);

struct Logged {
    const char* key;
    const char* kind;
};

constexpr Logged LOGGED[] = {
    {"log.story_choice", "choice_resolved"},
    {"log.renew.evacuated", "evacuated"},
    {"log.threat.shield", "raid_blocked"},
    {"log.pirate.shield", "raid_blocked"},
    {"log.recon_lost", "probe_lost"},
    {"log.recon_done", "recon_complete"},
    {"log.recon_lost_at", "probe_lost"},
    {"log.recon_done_at", "recon_complete"},
    {"log.orbital_built", "orbital_ready"},
    {"log.vessa_send", "vessa_dispatched"},
    {"log.cos.wormhole_found", "wormhole"},
    {"log.natives_contact", "first_contact"},
    {"log.colony_built", "construction"},
    {"log.space_built", "construction"},
    {"log.moon_built", "construction"},
    {"log.ring_built", "construction"},
    {"log.arc_built", "construction"},
    {"log.vessa_built", "construction"},
    {"log.nexus_fort_done", "construction"},
    {"log.colony_upgraded", "upgrade"},
    {"log.vessa_upgraded", "upgrade"},
    {"log.district_done", "upgrade"},
    {"log.vessa_level_done", "upgrade"},
    {"log.research_done", "research"},
    {"log.control_research_done", "research"},
    {"log.colony_founded", "colony"},
    {"log.fleet_built", "ship"},
    {"log.vessa_constructed", "ship"},
    {"log.system_scanned", "scan"},
    {"log.layer.scan_done", "analysis"},
    {"log.arrived", "jump"},
    {"log.vessa_orbit", "destination"},
    {"log.vessa_home", "fleet"},
    {"log.scout_arrived", "fleet"},
    {"log.expedition_done", "expedition"},
    {"log.threat.warn", "threat_inbound"},
    {"log.pirate.sighted", "threat_inbound"},
    {"log.pirate.alarm", "threat_alarm"},
    {"log.fac.raid_lost", "raid_lost"},
    {"log.fac.raid_won", "raid_repelled"},
    {"log.threat.strike_lost", "strike_lost"},
    {"log.threat.strike_won", "strike_won"},
    {"log.vantorium_found", "discovery"},
    {"log.nexus_open", "discovery"},
    {"log.cyber.cleared", "cyber_clear"},
    {"log.repair_done", "repair_complete"},
};
static_assert(std::size(LOGGED) == 46);

const EventKind* find_kind(const Text& name) {
    for (const EventKind& kind : KINDS)
        if (name == kind.name) return &kind;
    return nullptr;
}

// One line a group: a stronger one takes the place of what its group had to say.
bool take_line(std::vector<GameSounds::Line>& lines, const EventKind& kind) {
    auto rival = std::find_if(lines.begin(), lines.end(), [&](const auto& line) { return *kind.group && line.group == kind.group; });
    if (rival != lines.end()) {
        if (kind.priority <= rival->priority) return false;
        lines.erase(rival);
    }
    lines.push_back({kind.voice, kind.priority, kind.group});
    return true;
}

}


bool GameSounds::has_kind(const Text& name) { return find_kind(name) != nullptr; }

Text GameSounds::kind_for_log(const Sim::LogEntry& entry) {
    const Text key = entry.key();
    const Record params = entry.params();
    if (text::starts(key, "log.battle_") && params.flag("repair_dispatch")) return "ships_sent_for_repairs";
    if (key == "log.mission_step" && params.has("mission_complete"))
        return params.flag("mission_complete") ? "bridge_mission" : "bridge_objective";
    if (key == "log.expedition_done" && params.text("outcome") == "anomaly") return "anomaly";
    for (const Logged& logged : LOGGED)
        if (key == logged.key) return logged.kind;
    return {};
}

GameSounds::Heard GameSounds::resolve(const std::vector<Text>& kinds) {
    Heard heard;
    int64_t loudest = -1;
    List taken;
    for (const Text& name : kinds) {
        const EventKind* kind = find_kind(name);
        if (!kind) continue;
        if (*kind->sfx && kind->priority > loudest) {
            heard.sfx = kind->sfx;
            loudest = kind->priority;
        }
        if (*kind->voice && !taken.has(kind->voice) && take_line(heard.lines, *kind)) taken.append(kind->voice);
    }
    std::stable_sort(heard.lines.begin(), heard.lines.end(), [](const Line& a, const Line& b) { return a.priority > b.priority; });
    return heard;
}
