// The rows of an orbital report, built from the living game in the player's language.
#include "base/short_texts.h"
#include "rules/system/OrbitalSurvey.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/natives/NativesLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/system/SurveyLogic.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"

#include <algorithm>

namespace OrbitalSurvey {

namespace {

using NativesLogic::Life;

constexpr double ENDLESS_RICH = 9;
constexpr double KELVIN = 273;
constexpr double RARE = 0.05;
constexpr int64_t HIDDEN_FROM = 5;                     // the level that looks below the surface

// What a row is written about. Some rows say more at a higher level.
struct Subject {
    Place at;
    int64_t level;
    Body body;
    Data::Entry entry;                              // its record and its kind in the catalogue

    Family type() const { return entry.family(); }
    WorldClass world() const { return PlanetControl::control_class(at); }
    Life natives() const { return NativesLogic::kind(at); }
    Place key() const { return at; }
    double star(StarInfluence::Influence what) const { return StarInfluence::body_mult(at, what); }
};


Text none_found() { return tr("orbs.none_found"); }

Text joined(const List& parts) {
    List filled;
    for (Text part : parts)
        if (!part.empty()) filled.append(part);
    return filled.empty() ? none_found() : text::join(filled, " · ");
}

Text number(double v) {
    double size = std::fabs(v);
    return text::fixed(v, size >= 100 ? 0 : size >= 10 ? 1 : 2);
}

Text big_number(double v) {
    if (v >= 1e6) return text::fixed(v / 1e6, 1) + "M";
    return v >= 1000 ? text::fixed(v / 1000, 0) + "k" : text::number(std::trunc(v));
}

Text filled(const char* key, const Value& value) { return fmt(tr(key), value); }

Text mult(const char* key, double factor) { return filled(key, text::fixed(factor, 2)); }

Text name_of(const Text& id) { return tr_or("res." + id, tr("mat." + id)); }

Text names_of(const List& ids) {
    List names;
    for (Text id : ids) names.append(name_of(id));
    return names.empty() ? none_found() : listed(names);
}


// General.
Text type(const Subject& s) {
    Text own = tr("ui.body.class." + word_of(s.type()));
    return s.body.is_moon() && s.type() != Family::Moon ? fmt("%s · %s", tr("ui.body.class.moon"), own) : own;
}

Text subtype(const Subject& s) { return Data::display_name(s.body.id()); }

Text size(const Subject& s) {
    double radius = radius_rel(s.at);
    if (s.type() == Family::GasGiant || radius >= 6) return tr(radius >= 6 ? "orbs.size.jovian" : "orbs.size.neptune");
    const char* word = radius < 0.5    ? "tiny"
                       : radius < 0.85 ? "smaller"
                       : radius < 1.2  ? "earth"
                       : radius < 2.5  ? "bigger"
                                       : "neptune";
    return tr(fmt("orbs.size.%s", word));
}

Text air(const Subject& s) { return tr(has_atmosphere(s.at) ? "orbs.yes" : "orbs.no"); }

Text temperature(const Subject& s) {
    double k = temperature_k(s.at);
    const char* word = k < 150 ? "frozen" : k < 240 ? "cold" : k < 320 ? "mild" : k < 600 ? "hot" : "molten";
    Text felt = tr(fmt("orbs.temp.%s", word));
    return s.level < 2 ? felt : fmt("%s · %d K (%+d °C)", felt, k, k - KELVIN);
}

Text zone(const Subject& s) { return tr("starinf.zone." + StarInfluence::zone_label(s.at)); }


// Physical.
Text radius(const Subject& s) {
    double earths = radius_rel(s.at);
    return bracketed(filled("orbs.km", number(nearest(earths * 6371))), number(earths) + " R⊕");
}

Text mass_text(const Subject& s) { return fmt("%s M⊕", number(mass(s.at))); }

Text gravity_text(const Subject& s) { return fmt("%s g", number(gravity(s.at))); }

Text day(const Subject& s) {
    return tidally_locked(s.at) ? tr("orbs.locked") : filled("orbs.hours", number(day_hours(s.at)));
}

Text year(const Subject& s) { return filled("orbs.days", number(year_days(s.at))); }

Text orbit(const Subject& s) { return filled("orbs.au", number(s.body.orbit_au())); }

Text habitability(const Subject& s) { return tr(fmt("orbs.hab.%d", clamp<int64_t>(s.entry.habitability(), 0, 5))); }

Text control(const Subject& s) {
    Text kind = word_of(s.world());
    return tr("orbs.ctl." + (kind == "super" ? Text("life") : kind.empty() ? Text("none") : kind));
}


// Atmosphere.
Text pressure(const Subject& s) { return tr("orbs.press." + atmosphere(s.at).pressure); }

Text gases(const Subject& s) { return joined(atmosphere(s.at).gases); }


// Resources.
Seam seam_of(Place at, const Text& id, bool material) {
    const Record cfg = ColonyLogic::dep_cfg();
    const double fresh = ColonyLogic::roll_deposit(at, id);
    const bool settled = ColonyLogic::colonies().has(at.key());
    const ColonyLogic::Deposit ground = settled ? ColonyLogic::deposit(at, id) : ColonyLogic::Deposit{id, fresh, fresh};
    const double size = clamp(std::sqrt(std::max(mass(at), 0.0)), cfg.real("size_min", 0.35), cfg.real("size_max", 3));
    const double usual = std::max(cfg.record("base").real(id, 10000) * size, 1.0);
    return {ground, material, ground.endless() ? ENDLESS_RICH : ground.total / usual};
}

template <class Line> Text list_seams(const Subject& s, bool materials, Line line) {
    List lines;
    for (const Seam& seam : deposits(s.at, s.level >= HIDDEN_FROM))
        if (seam.material == materials) lines.append(line(seam));
    return lines.empty() ? none_found() : listed(lines);
}

Text with_amount(const Seam& seam) {
    const ColonyLogic::Deposit& ground = seam.ground;
    Text amount = ground.endless() ? Text("∞") : big_number(ground.total);
    if (!ground.endless() && ground.left < ground.total) amount = big_number(ground.left) + " / " + amount;
    return name_of(ground.resource) + " " + amount;
}

Text resources(const Subject& s) { return names_of(groups(s.at)); }

Text richness(const Subject& s) {
    return list_seams(s, false, [](const Seam& seam) {
        const char* word = seam.ground.endless() ? "infinite" : seam.rich < 0.8 ? "poor" : seam.rich < 1.25 ? "medium" : "rich";
        return labelled(name_of(seam.ground.resource), tr(fmt("orbs.rich.%s", word)));
    });
}

Text exact(const Subject& s) { return list_seams(s, false, with_amount); }

Text rare(const Subject& s) { return list_seams(s, true, with_amount); }

Text hidden(const Subject& s) {
    List parts = List::of(mult("orbs.richness_mult", SurveyLogic::richness_roll(s.at)));
    if (s.world() != WorldClass::Super) return joined(parts);

    List known = groups(s.at), missing;
    for (Text group : ColonyLogic::SUPER_GROUPS)
        if (!known.has(group)) missing.append(group);
    parts.append(filled("orbs.hidden_layers", missing.empty() ? tr("orbs.super_core") : names_of(missing)));
    return joined(parts);
}


// Life.
Text signs_word(const Subject& s) {
    const Life kind = s.natives();
    if (kind == Life::Wild || kind == Life::People || SurveyLogic::has_life(s.at)) return "yes";
    return kind == Life::Ruins ? "traces" : "none";
}

Text life_signs(const Subject& s) { return tr("orbs.signs." + signs_word(s)); }

Text life_type(const Subject& s) {
    const Life kind = s.natives();
    if (signs_word(s) == "none") return tr("orbs.life.none");
    return tr("orbs.life." + (kind == Life::People || kind == Life::Ruins ? word_of(kind) : Text("flora")));
}

Text inhabitants(const Subject& s) {
    if (s.natives() == Life::Ruins) return tr("orbs.ruins_civ");
    if (s.natives() != Life::People) return none_found();

    if (!NativesLogic::has_living_civ(s.at)) return tr("ui.pmenu.st." + word_of(NativesLogic::status(s.key())));
    return filled("orbs.civ_power", NativesLogic::archetype(s.at).strength);
}

Text life_detail(const Subject& s) {
    List parts;
    if (const NativesLogic::Archetype people = NativesLogic::archetype(s.at); !people.empty())
        parts = List::of(tr(people.name_key), tr("dir." + people.focus), tr("ui.natives.temper." + people.temperament));
    double bonus = NativesLogic::bio_bonus(s.at);
    if (bonus > 0) parts.append(filled("orbs.bio_bonus", nearest_whole(bonus * 100)));
    return joined(parts);
}


// Hazards. The last level gives figures.
Text with_figure(const Subject& s, const Text& plain, const Text& figure) {
    return s.level < 5 ? plain : fmt("%s · %s", plain, figure);
}

Text hazards(const Subject& s) {
    List known;
    for (Text id : s.entry.hazards()) known.append(tr_or("hazard." + id));
    return known.empty() ? none_found() : listed(known);
}

Text radiation(const Subject& s) {
    double factor = s.star(StarInfluence::Defense);
    const char* word = factor < 0.9 ? "low" : factor < 1.4 ? "moderate" : factor < 2.2 ? "high" : "extreme";
    return with_figure(s, tr(fmt("orbs.rad.%s", word)), "×" + text::fixed(factor, 2));
}

Text storms(const Subject& s) {
    if (s.world() != WorldClass::Gas) return tr("orbs.no");
    return with_figure(s, tr("orbs.storms_gas"), filled("orbs.storm_chance", nearest_whole(PlanetControl::STORM_CHANCE * 100)));
}

Text flares(const Subject& s) {
    double flare = StarInfluence::factors(s.at.system).flare;
    return flare <= 0 ? tr("orbs.no")
                      : with_figure(s, tr("orbs.yes"), filled("orbs.flare_chance", nearest_whole(flare * 100)));
}

Text miners(const Subject& s) {
    const PlanetControl::Miners state = PlanetControl::miner_state(s.at);
    if (state == PlanetControl::Miners::None) return tr("orbs.no");
    const Text named = tr("orbs.miner." + word_of(state));
    if (state != PlanetControl::Miners::Present) return named;
    return with_figure(s, named, filled("orbs.miner_cut", nearest_whole((1 - PlanetControl::MINER_FACTOR) * 100)));
}


// Anomalies.
Text anomalies(const Subject& s) {
    List found;
    if (!NativesLogic::special_of(s.at).empty()) found.append(tr("orbs.anom.special"));
    if (s.world() == WorldClass::Super) found.append(tr("orbs.anom.super"));
    if (s.natives() == Life::Ruins) found.append(tr("orbs.anom.ruins"));
    if (s.entry.real("rarity", 1) < RARE) found.append(tr("orbs.anom.rare"));
    if (StarInfluence::is_scorched(s.at)) found.append(tr("starinf.zone.scorched"));
    return found.empty() ? none_found() : listed(found);
}

Text science(const Subject& s) { return fmt("%d / 10", s.entry.whole("science_value", 1)); }

Text multipliers(const Subject& s) {
    return joined(List::of(mult("orbs.mult.energy", s.star(StarInfluence::Energy)), mult("orbs.mult.life", s.star(StarInfluence::Life)),
                           mult("orbs.mult.science", StarInfluence::factors(s.at.system).science),
                           mult("orbs.mult.build", StarInfluence::factors(s.at.system).build)));
}


struct RowRule {
    const char* section;
    const char* id;
    int64_t need;
    Text (*value)(const Subject&);
};

constexpr RowRule ROWS[] = {
    {"general", "type", 1, type},
    {"general", "subtype", 2, subtype},
    {"general", "size", 1, size},
    {"general", "atmo", 1, air},
    {"general", "temp", 1, temperature},
    {"general", "zone", 2, zone},
    {"physical", "radius", 2, radius},
    {"physical", "mass", 2, mass_text},
    {"physical", "gravity", 2, gravity_text},
    {"physical", "day", 2, day},
    {"physical", "year", 2, year},
    {"physical", "orbit", 2, orbit},
    {"physical", "hab", 2, habitability},
    {"physical", "control", 2, control},
    {"atmosphere", "pressure", 3, pressure},
    {"atmosphere", "gases", 3, gases},
    {"resources", "res_list", 2, resources},
    {"resources", "res_rich", 3, richness},
    {"resources", "res_exact", 4, exact},
    {"resources", "res_rare", 4, rare},
    {"resources", "res_hidden", 5, hidden},
    {"life", "life_signs", 3, life_signs},
    {"life", "life_type", 4, life_type},
    {"life", "life_civ", 4, inhabitants},
    {"life", "life_detail", 5, life_detail},
    {"hazards", "haz_list", 4, hazards},
    {"hazards", "haz_rad", 4, radiation},
    {"hazards", "haz_storms", 4, storms},
    {"hazards", "haz_flares", 4, flares},
    {"hazards", "haz_miner", 4, miners},
    {"anomalies", "anomalies", 5, anomalies},
    {"anomalies", "science_value", 5, science},
    {"anomalies", "colony_bonus", 5, multipliers},
};

}


std::vector<Section> report(Place at, const Record& levels) {
    Body body = Sim::started() ? SystemGen::body(at) : Body();
    if (body.empty()) return {};

    const Entry saved = get_entry(at);
    const Record now = levels.empty() ? saved.levels() : levels, last = levels.empty() ? saved.before() : Record();
    std::vector<Section> report;
    for (Text id : sections()) {
        const Subject subject{at, now.whole(id), body, Data::get_entry(body.id())};
        const int64_t before = last.whole(id);
        Section section{id, subject.level, {}};
        for (const RowRule& rule : ROWS) {
            if (id != rule.section) continue;
            bool open = subject.level >= rule.need;
            bool is_new = open && before > 0 && rule.need > before;
            section.rows.push_back({rule.id, tr(fmt("orbs.row.%s", rule.id)), open ? rule.value(subject) : Text(),
                                    rule.need, open, is_new});
        }
        report.push_back(section);
    }
    return report;
}


List groups(Place at, bool with_hidden) {
    List all = ColonyLogic::body_groups(SystemGen::body(at).id());
    if (!with_hidden || !PlanetControl::is_super(at)) return all;
    for (Text group : ColonyLogic::SUPER_GROUPS)
        if (!all.has(group)) all.append(group);
    return all;
}

std::vector<Seam> deposits(Place at, bool with_hidden) {
    static const List NOT_DUG = List::of("energy", "science", "plasma");
    List found = groups(at, with_hidden), seen;
    std::vector<Seam> all;
    for (const ColonyLogic::Building& building : ColonyLogic::buildings(true)) {
        if (!building.digs() || !found.has(building.needs_group)) continue;
        for (const ColonyLogic::Flow& flow : building.effect_at(1).yields) {
            const Text id = ColonyLogic::resource_of(flow.resource);
            if (seen.has(id) || (!flow.material && NOT_DUG.has(id))) continue;
            seen.append(id);
            all.push_back(seam_of(at, id, flow.material));
        }
    }
    return all;
}

}
