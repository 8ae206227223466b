// The research screen: its overview, branches of the tech tree, and the biocode, in a new game and far into one.
#include "kit/pictures/UiBackground.h"
#include "rules/core/Sim.h"
#include "rules/research/ResearchLogic.h"
#include "screens/research/ResearchScreen.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

ResearchScreen& show(Node& root) {
    root.add<UiBackground>().set_screen("research");
    root.add<Node>().cover().pointer(Pointer::Ignore).backdrop(true);
    return root.add<Margin>(10).cover().add<ResearchScreen>();
}

// Two places of research are busy, a third is free.
void far_on() {
    static bool built = false;
    if (!std::exchange(built, true)) late_game::build();
    Sim::add_resource("science", 3000);
    for (const ResearchLogic::Tech& node : ResearchLogic::techs())
        if (int64_t(ResearchLogic::running_tasks().size()) + 1 < ResearchLogic::slots()) ResearchLogic::start(node.id);
}

void open(Node& root, const char* section, const char* tech = "") {
    ResearchScreen& screen = show(root);
    screen.after_frames(4, [&screen, section, tech] { screen.open_section(section, tech, false); });
}

Page first("research_first", [](Node& root) { Sim::new_game(late_game::SEED), show(root); });
Page first_tree("research_first_tree", [](Node& root) { Sim::new_game(late_game::SEED), open(root, "eng"); });
Page overview("research_overview", [](Node& root) { far_on(), show(root); });
Page tree("research_tree", [](Node& root) { far_on(), open(root, "spc"); });
Page running("research_running", [](Node& root) {
    far_on();
    Text tech = ResearchLogic::task_tech(ResearchLogic::running_tasks().at(0));
    static Text branch = ResearchLogic::node(tech).branch;
    open(root, branch.c_str());
});
Page control("research_control", [](Node& root) { far_on(), open(root, "control"); });
Page biocode("research_biocode", [](Node& root) { far_on(), open(root, "biocode"); });

}
