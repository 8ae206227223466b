// Who has no picture: a drawn face for each race, and the sky behind an encounter.
#include "platform/layout/Containers.h"
#include "rules/npc/NpcLogic.h"
#include "screens/npc/NpcBackdrop.h"
#include "screens/npc/NpcPortrait.h"
#include "tests/pages/pages.h"

namespace {

void stand_ins(Node& root) {
    root.add<NpcBackdrop>().setup("", palette::CYAN, 7).cover();
    auto& faces = root.add<Flow>(12).cover();
    for (Text race : NpcLogic::races())
        faces.add<NpcPortrait>().min_size(150, 168).set_npc(NpcLogic::of_race(race).front()).force_fallback(true);
}

Page pages[] = {{"drawn_faces", stand_ins}};

}
