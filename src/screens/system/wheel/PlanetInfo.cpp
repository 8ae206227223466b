// What the plate of a world's command wheel tells before an entry is chosen.
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/npc/NpcPortrait.h"
#include "screens/system/cards/WorldFacts.h"
#include "screens/system/wheel/PlanetMenu.h"
#include "screens/system/wheel/SpecTexts.h"

namespace {

constexpr int64_t MOST_NOTES = 2;                      // the plate is small

Text coming_vessa(Place at) {
    const bool here = VessaOrbit::now().flies_to(at);
    if (!here) return {};
    const char* phase = VessaOrbit::is_deploying() ? "ui.radial.deploying" : "ui.radial.phase.flight";
    return fmt(tr(phase), Clock::format_duration(VessaOrbit::remaining_seconds()));
}

Text first_notes(const List& notes) {
    List first;
    for (int64_t i = 0; i < std::min(int64_t(notes.size()), MOST_NOTES); ++i) first.append(notes.at(i));
    return text::join(first, " · ");
}

}

PlanetRadial::Info PlanetMenu::info() const {
    const Body body = SystemGen::body(at_);
    const bool known = body.scanned(), colony = !ColonyLogic::get_colony(at_).empty();
    List lines;
    for (const Text& line :
         {coming_vessa(at_), first_notes(notes_), fmt(tr("ui.radial.scouts"), ScoutLogic::free_count(), ScoutLogic::total())})
        if (!line.empty()) lines.append(line);

    PlanetRadial::Info info;
    info.name = known ? body.name() : Text("?");
    info.status = known ? joined({Data::display_name(body.id()), colony ? tr("ui.radial.status.colony") : Text()})
                        : tr("ui.radial.status.unknown");
    info.extra = text::join(lines, "\n");
    info.terms = text::join(terms_, "\n");
    if (known) info.scene = WorldFacts::landscape(body);
    if (natives_) {
        info.people_of = body.id();
        info.people_seed = NpcPortrait::native_seed(at_.system, at_.body);
    }
    return info;
}
