#include "kit/hub/HubCards.h"
#include "kit/pictures/UiBackground.h"
#include "platform/layout/Scroll.h"
#include "rules/core/Sim.h"
#include "rules/story/StoryLogic.h"
#include "screens/hub/HubScreen.h"
#include "screens/story/ChapterReader.h"
#include "tests/pages/pages.h"

namespace {

// The headquarters with so many chapters open, all but the last two paid for; or only the one before the last.
void panel(Node& root, int64_t chapters, const Text& press = {}, bool earlier = false) {
    Sim::new_game(7);
    List opened = StoryLogic::state().list("unlocked");
    for (int64_t i = 0; i < chapters; ++i) {
        opened.append(StoryLogic::chapters()[size_t(i)].id);
        if (earlier ? i != chapters - 2 : i < chapters - 2) StoryLogic::claim(opened.last().text());
    }
    auto& sky = root.add<UiBackground>();
    sky.apply_sky(SkyLogic::make("star_g", 214, 0, 3));
    sky.set_screen("hub");
    root.add<Node>().cover().backdrop(true);
    auto& hub = root.add<Margin>(10, 72, 10, 78).cover().add<HubScreen>();
    hub.show_section("story");
    hub.after_frames(4, [&hub, press] {
        if (auto* button = hub.find<NeonButton>(press)) button->press();
    });
}

void reader(Node& root, size_t chapter, int page) {
    ChapterReader::open(root, StoryLogic::chapters()[chapter]).show_page(page);
}

Page pages[] = {{"story", [](Node& root) { panel(root, 4); }}, {"story_new", [](Node& root) { panel(root, 0); }},
                {"story_waits", [](Node& root) { panel(root, 11); }}, {"story_open", [](Node& root) { panel(root, 4, "Read"); }},
                {"story_earlier", [](Node& root) { panel(root, 4, {}, true); }}, {"story_end", [](Node& root) { panel(root, 24); }},
                {"story_reader", [](Node& root) { reader(root, 0, 0); }, 3}, {"story_reader_2", [](Node& root) { reader(root, 0, 2); }, 3},
                {"story_reader_3", [](Node& root) { reader(root, 11, 1); }, 3}};

}
