#include "screens/fleet/AncientFinds.h"

#include "base/translate.h"
#include "kit/hub/HubParts.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "rules/core/Clock.h"
#include "rules/economy/Price.h"
#include "rules/pirates/PirateLogic.h"

using namespace Pieces;
using namespace palette;
using AncientLogic::ObjectState;
using UiKit::Role;


void AncientFinds::refresh() {
    const List finds = AncientLogic::objects();
    List refusals;
    for (AncientLogic::Object find : finds) refusals.append(AncientLogic::check_chain(find.id()));
    visible(!finds.empty());
    if (shown_.anew(Sim::events(), refusals)) {
        free_children();
        heading(*this, tr("p3.obj.title"));
        for (AncientLogic::Object find : finds) add_find(find);
    }
    for (AncientLogic::Object find : finds) {
        const Text id = find.id();
        const Clock::Task task = AncientLogic::chain_task(id);
        auto* row = Node::find<Node>(id);
        if (task.empty() || !row) continue;
        row->find<NeonProgress>()->value(Clock::task_progress(task));
        row->find<NeonButton>()->text(fill(tr("p3.obj.running_left"), {{"t", Clock::format_duration(Clock::task_remaining(task))}}));
    }
}

void AncientFinds::add_find(const AncientLogic::Object& find) {
    const Text id = find.id(), code = AncientLogic::check_chain(id);
    const bool busy = find.state() == ObjectState::Decoding;
    auto& column = add<HubKit::GlassBox>(12.0f).name(id).expand_x().add<Column>(6);
    line(column, fmt("%s · %s", tr("p3.obj.type." + find.type()), PirateLogic::system_name(find.system())), Role::Title);
    if (find.state() == ObjectState::Done) {
        line(column, fill(tr("p3.obj.done"), {{"v", Price::text(find.reward())}}), Role::Body, CYAN);
        return;
    }
    column.add<NeonProgress>(CYAN).visible(busy);
    if (code == "resources") line(column, tr("p3.obj.err.resources"), Role::Caption, ORANGE);
    const Record price = {{"t", Clock::format_duration(AncientLogic::chain_seconds())}, {"e", AncientLogic::chain_cost()}};
    const Text label = busy ? tr("p3.obj.running") : fill(tr("p3.obj.start"), price);
    auto& order = button(column, label, "telescope", NeonButton::Ghost, NEON_BLUE).enabled(code.empty());
    order.pressed.connect(this, [id] { AncientLogic::start_chain(id); });
}
