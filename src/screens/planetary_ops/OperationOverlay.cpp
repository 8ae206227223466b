#include "screens/planetary_ops/OperationOverlay.h"

#include "kit/Motion.h"
#include "kit/Navigator.h"
#include "kit/Unread.h"
#include "kit/audio/AudioHub.h"
#include "platform/textures/TexturePart.h"
#include "platform/tree/Layer.h"
#include "platform/tree/Stage.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/planetary_ops/Worlds.h"
#include "screens/planetary_ops/DossierPage.h"
#include "screens/planetary_ops/FieldBrush.h"
#include "screens/planetary_ops/ReportPage.h"

namespace {

constexpr int LAYER = 80;
constexpr int PATIENCE = 120;                          // frames

// It is large and takes its time, in a browser also on its way there.
bool ground_is_read() { return texture_part::is_read(FieldArt::get().terrain.cell(0)); }

void announce(const Landing::Report& report) {
    if (report.outcome == Landing::Outcome::Defeat) AudioHub::event("surface_defeat");
    else if (report.won() && report.settled) AudioHub::event("surface_victory");
    else if (report.won()) AudioHub::voice("battle_report_ready");
}

}

OperationOverlay* OperationOverlay::open(Node& host, Place at) {
    const Body info = SystemGen::body(at);
    const Landing::Dossier dossier = Worlds::describe(at);
    if (stage().group_size(GROUP) > 0 || !info.scanned() || info.devoured() || dossier.empty()) return nullptr;
    return &host.top().add<Layer>(LAYER).add<OperationOverlay>(dossier);
}

void OperationOverlay::build() {
    join_group(GROUP);
    keep_focus(true);
    sounds_ = &add<FieldSounds>();
    ground_is_read();                                  // by the time it is seen
    show_dossier();
    UiKit::fade_in(*this);
    after(UiKit::EASE_T, [] { Navigator::current()->covered(true); });
}

void OperationOverlay::leaving() {
    Navigator::current()->covered(false);
    FieldArt::release();
}

bool OperationOverlay::input_last(const Event& event) {
    if (!event.cancel()) return false;
    back();
    return true;
}

void OperationOverlay::back() {
    if (auto* expedition = dynamic_cast<Expedition*>(page_.get())) expedition->back();
    else close();
}

void OperationOverlay::close() { parent()->free(); }   // its layer

template <class Page, class... Args> Page& OperationOverlay::turn_to(Args&&... args) {
    if (page_) page_->free();
    auto& page = add<Page>(std::forward<Args>(args)...);
    page_ = &page;
    return page;
}

// The campaign may have gone on since the page was last open; a world that has lost its dossier keeps the old one.
void OperationOverlay::show_dossier() {
    const Landing::Dossier now = Worlds::describe(dossier_.at);
    if (!now.empty()) dossier_ = now;
    auto& page = turn_to<DossierPage>(dossier_, choices_);
    page.deploy_asked.once(this, [this, &page] { deploy(page.choices(), PATIENCE); });
    page.report_asked.connect(this, [this] { show_report(*dossier_.last_report); });
    page.leave_asked.connect(this, [this] { close(); });
}

// Nobody lands on black.
void OperationOverlay::deploy(const Deployment::Choices& choices, int patience) {
    if (patience > 0 && !ground_is_read()) return after_frames(1, [=, this] { deploy(choices, patience - 1); });

    choices_ = choices;
    turn_to<Expedition>(dossier_, choices_, *sounds_).finished.connect(this, [this](const Landing::Report& report) {
        const Landing::Report settled = Deployment::finish(dossier_, report);
        announce(settled);
        show_report(settled);
        add<Unread>();
    });
}

void OperationOverlay::show_report(const Landing::Report& report) {
    auto& page = turn_to<ReportPage>(dossier_, report);
    page.dossier_asked.connect(this, [this] { show_dossier(); });
    page.leave_asked.connect(this, [this] { close(); });
    UiKit::fade_in(page);
}
