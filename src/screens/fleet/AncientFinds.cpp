#include "screens/fleet/AncientFinds.h"

#include "base/translate.h"
#include "kit/hub/HubParts.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "rules/core/Clock.h"
#include "rules/economy/Price.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/research/AncientLogic.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;


void AncientFinds::refresh() {
    const List finds = AncientLogic::objects();
    List parts;
    for (Record find : finds) parts.append(List::of(find.text("id"), find.text("state"), AncientLogic::check_chain(find.text("id"))));
    visible(!finds.empty());
    if (shown_.anew(parts)) {
        free_children();
        heading(*this, tr("p3.obj.title"));
        for (Record find : finds) add_find(find);
    }
    for (Record find : finds) {
        const Text id = find.text("id");
        const Record task = AncientLogic::chain_task(id);
        auto* row = Node::find<Node>(id);
        if (task.empty() || !row) continue;
        row->find<NeonProgress>()->value(Clock::task_progress(task));
        row->find<NeonButton>()->text(fill(tr("p3.obj.running_left"), {{"t", Clock::format_duration(Clock::task_remaining(task))}}));
    }
}

void AncientFinds::add_find(const Record& find) {
    const Text id = find.text("id"), state = find.text("state"), code = AncientLogic::check_chain(id);
    auto& column = add<HubKit::GlassBox>(12.0f).name(id).expand_x().add<Column>(6);
    line(column, fmt("%s · %s", tr("p3.obj.type." + find.text("type")), PirateLogic::system_name(find.whole("system"))), Role::Title);
    if (state == "done") {
        line(column, fill(tr("p3.obj.done"), {{"v", Price::text(find.record("reward"))}}), Role::Body, CYAN);
        return;
    }
    column.add<NeonProgress>(CYAN).visible(state == "chain");
    if (code == "resources") line(column, tr("p3.obj.err.resources"), Role::Caption, ORANGE);
    const Record price = {{"t", Clock::format_duration(AncientLogic::chain_seconds())}, {"e", AncientLogic::chain_cost().whole("energy")}};
    const Text label = state == "chain" ? tr("p3.obj.running") : fill(tr("p3.obj.start"), price);
    auto& order = button(column, label, "telescope", NeonButton::Ghost, NEON_BLUE).enabled(code.empty());
    order.pressed.connect(this, [id] { AncientLogic::start_chain(id); });
}
