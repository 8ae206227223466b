#include "rules/tutorial/Codex.h"

#include "base/palette.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/body/BodyPresets.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/journal/JournalLogic.h"
#include "rules/tutorial/TipLogic.h"

namespace Codex {

namespace {

constexpr int64_t MOST_STARS = 5;          // of habitability
constexpr const char* TERMS[] = {"hz",    "au",   "light_year", "tidal_lock", "red_dwarf", "dyson",
                                 "kardashev", "isru", "delta_v",    "lorentz",    "lagrange",  "transit"};

Text range(const List& span, const char* unit) {
    return fmt("%s–%s %s", JournalLogic::num(span.at(0).real()), JournalLogic::num(span.at(1).real()), unit);
}

Text names(const char* prefix, const List& ids) {
    List known;
    for (Text id : ids) known.append(tr_or(prefix + id, text::replace(id, "_", " ")));
    return listed(known);
}

Text stars(int64_t habitability) {
    Text row;
    for (int64_t i = 0; i < MOST_STARS; ++i) row = row + (i < habitability ? "★" : "☆");
    return row;
}

// As it would look in the sky.
Colour colour_of(const Record& star) { return BodyPresets::star_display_color(BodyPresets::entry_temperature(star)); }

Text about_world(const Data::Entry& entry) {
    List lines;
    auto add = [&](const char* label, const Text& value) { lines.append(labelled(tr(label), value)); };
    auto add_range = [&](const char* label, Key field, const char* unit) {
        if (List span = entry.list(field); span.size() == 2) add(label, range(span, unit));
    };
    add("tips.codex.class", tr("ui.body.class." + word_of(entry.family())));
    add_range("tips.codex.temp", "temperature_k", "K");
    if (entry.has("mass_solar")) add_range("tips.codex.mass", "mass_solar", "M☉");
    else add_range("tips.codex.mass", "mass_earth", "M⊕");
    add("ui.body.habitability", stars(entry.habitability()));
    if (!entry.hazards().empty()) add("ui.body.hazards", names("hazard.", entry.hazards()));
    if (!entry.resources().empty()) add("ui.body.resources", names("resource.", entry.resources()));
    if (Text notes = entry.text("notes"); translations::locale() == "ru" && !notes.empty()) lines.append(notes);
    return text::join(lines, "\n");
}

}


std::vector<Entry> entries() {
    std::vector<Entry> all;
    for (const TipLogic::Tip& tip : TipLogic::all_tips())
        if (TipLogic::is_seen(tip.id)) all.push_back({"tips", tip.id, tr(tip.title_key), tip.icon, tip.accent});
    for (Data::Entry star : Data::stars()) all.push_back({"stars", star.id(), Data::display_name(star.id()), "sun", colour_of(star)});
    for (Data::Entry body : Data::bodies()) all.push_back({"bodies", body.id(), Data::display_name(body.id()), "planet", palette::LIME});
    for (Text id : Sim::RESOURCES) all.push_back({"res", id, tr("res." + id), "res." + id, palette::of_resource(id)});
    for (Text id : TERMS) all.push_back({"terms", id, tr(fmt("tips.term.%s.title", id)), "info", palette::CYAN});
    return all;
}

std::vector<Entry> search(const Text& title, const Text& category) {
    Text locale = translations::locale(), wanted = text::lower(text::trim(title), locale);
    std::vector<Entry> found = entries();
    std::erase_if(found, [&](const Entry& entry) {
        return (!category.empty() && entry.category != category) || !text::has(text::lower(entry.title, locale), wanted);
    });
    return found;
}

Article article(const Entry& entry) {
    if (entry.category == "stars" || entry.category == "bodies") return {about_world(Data::get_entry(entry.id)), {}};
    if (entry.category == "res") return {tr("tips.res." + entry.id), {}};
    if (entry.category == "terms") return {tr(fmt("tips.term.%s.text", entry.id)), {}};

    const TipLogic::Tip& tip = TipLogic::tip(entry.id);
    return {tr(tip.text_key), tr_or(tip.real_key)};
}

}
