// What the player is told of the machines: the dossier once, then one line for each new wave.
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "screens/cyber/CyberLegend.h"

#include <gtest/gtest.h>

namespace {

Record wave(int64_t number) {
    const Record contact = {{"id", "c1"}, {"type", "warden"}};
    return {{"n", number}, {"contacts", List::of(contact)}};
}

int lines(const char* key) {
    int count = 0;
    for (Record entry : Sim::state().list("log")) count += entry.text("key") == key;
    return count;
}

}


TEST(CyberLegend, TellsEachThingOnce) {
    Sim::new_game(7);
    EXPECT_TRUE(CyberLegend::seen()) << "there is nothing to tell yet";

    Sim::state().set("cyber", Record{{"wave_n", 3}, {"wave", wave(3)}});
    EXPECT_FALSE(CyberLegend::seen());
    CyberLegend::note_wave();                          // nobody knows what they are yet
    CyberLegend::mark_seen();
    CyberLegend::mark_seen();
    CyberLegend::note_wave();                          // this one has been seen
    EXPECT_EQ(lines("log.cyberlore.dossier"), 1);
    EXPECT_EQ(lines("log.cyberlore.intercept"), 0);

    Sim::state().record("cyber").set("wave", wave(4));
    for (int i = 0; i < 3; ++i) CyberLegend::note_wave();
    EXPECT_EQ(lines("log.cyberlore.intercept"), 1);

    EXPECT_TRUE(has_tr(CyberLegend::intercept_key({.id = "c1", .type = "no_such_machine"})));
}
