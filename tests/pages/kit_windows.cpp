// What comes up above a screen: dialogs of every kind and notices.
#include "base/translate.h"
#include "kit/pictures/UiBackground.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonToast.h"
#include "platform/widgets/RichText.h"
#include "rules/core/Sim.h"
#include "tests/pages/pages.h"

namespace {

Node& screen(Node& root) {
    Sim::new_game(214);
    root.add<UiBackground>().set_screen("colony");
    return root.add<Node>().cover();
}

void question(Node& root) {
    NeonDialog::Options options;
    options.title = tr("ui.start.new");
    options.text = "[b]" + RichText::escape(tr("cyberlore.dossier.title")) + "[/b] " + tr("cyberlore.p2");
    options.icon = "warning";
    options.danger = options.hold = true;
    options.ok = tr("ui.start.new");
    NeonDialog::confirm(screen(root), options);
}

void order(Node& root) {
    NeonDialog::Options options;
    options.title = tr("colony.b.power_solar.name");
    options.text = tr("cyberlore.p1");
    options.icon = "build";
    options.explain = List::of(Record{{"title", tr("cyberlore.type.warden.stage")}, {"text", tr("cyberlore.type.warden.lore")}},
                               tr("cyberlore.icpt.03"));
    options.cost = {{"metal", 120}, {"energy", 900}, {"titanium", 14}};
    options.needs = {{"tech", "shields", 2}, {"building", "lab", 3}};
    options.ok = tr("build.confirm.ok_build");
    NeonDialog::confirm(screen(root), options);
}

void choices(Node& root) {
    NeonDialog::Options options;
    options.title = tr("cyberlore.btn.dossier");
    options.art = Texture::load("assets/art/orbit/wreck.webp");
    options.text = tr("cyberlore.p3");
    options.buttons = {
        {"cancel", tr("ui.cancel"), "ghost"}, {"attack", tr("cyberlore.threat"), "danger"}, {"ok", tr("cyberlore.btn.next"), "primary"}};
    NeonDialog::confirm(screen(root), options);
}

void notices(Node& root) {
    Node& host = screen(root);
    NeonToast::push(
        host, {.icon = "research", .title = tr("ui.toast3.research"), .text = tr("cyberlore.type.hunter.lore"), .accent = palette::LILAC});
    NeonToast::push(
        host,
        {.icon = "warning", .title = tr("ui.toast3.raid"), .text = tr("cyberlore.icpt.09"), .accent = palette::RED, .important = true});
    NeonToast::push(host, {.text = tr("ui.notify.see_log"), .accent = palette::LIME, .count = 3});
}

Page pages[] = {{"kit_question", question}, {"kit_order", order}, {"kit_choices", choices}, {"kit_notices", notices}};

}
