#include "screens/cyber/CyberLegend.h"

#include "base/files.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/translate.h"
#include "kit/Unread.h"
#include "kit/audio/AudioHub.h"
#include "kit/pictures/CosmicAtlas.h"
#include "rules/core/ModalQueue.h"
#include "rules/core/Sim.h"
#include "rules/tutorial/TipLogic.h"
#include "screens/cyber/LegendScenes.h"

namespace {

constexpr int PAGES = 6;
constexpr const char *ART = "assets/cyber/legend/legend_%02d", *QUEUE_ID = "cyber_legend";
constexpr Colour INK = Colour::hex(0x07080b), ACID = Colour::hex(0xff3355), BONE = Colour::hex(0xe4e2d6);
constexpr int64_t INTERCEPT_PRIORITY = 25;

// The lines of each kind of machine.
const Record INTERCEPTS = {
    {"glitch_drone", List::of("01", "02", "03")}, {"swarm", List::of("04", "05", "03")}, {"warden", List::of("06", "07", "02")},
    {"hunter", List::of("08", "09", "03")},       {"mother_core", List::of("10", "11", "12")}};

Handle<LegendWindow>& shown() {
    static Handle<LegendWindow> window;
    return window;
}

Text intercept_line(const CyberLogic::Contact& contact) {
    const List lines = INTERCEPTS.list(INTERCEPTS.has(contact.type) ? contact.type : Text("glitch_drone"));
    return lines.at(hash_text(contact.id + contact.type) % int64_t(lines.size()));
}

std::vector<LegendWindow::Page> pages() {
    std::vector<LegendWindow::Page> all;
    for (int i = 0; i < PAGES; ++i) {
        const Text art = fmt(ART, i + 1);
        all.push_back({fmt("cyberlore.p%d", i + 1), {art + ".webp", art + ".png"},
                       AudioHub::voice_path(fmt("legend_%02d", i + 1)), CosmicAtlas::cyber_legend(i)});
    }
    return all;
}

}


bool CyberLegend::seen() { return CyberLogic::is_told(); }

bool CyberLegend::should_show() { return !seen() && CyberLogic::enabled() && CyberLogic::info().started; }

void CyberLegend::mark_seen(bool log_it) {
    if (seen()) return;

    CyberLogic::set_told();
    if (log_it) Sim::log_event("log.cyberlore.dossier", {{"q_tr", "cyberlore.icpt.02"}});
}

void CyberLegend::gate(Node& from) {
    if (is_open() || !should_show()) return;

    ModalQueue::enqueue(QUEUE_ID, &from, [&from] {
        if (is_open() || !should_show()) return;
        if (TipLogic::tour_active) return gate(from);
        mark_seen();
        open(from).add<Unread>();
    });
}

bool CyberLegend::is_open() { return shown() && !shown()->is_done(); }

LegendWindow& CyberLegend::open(Node& from, int page) {
    if (is_open()) return *shown();

    LegendWindow::Story story;
    story.pages = pages();
    story.title = tr("cyberlore.dossier.title");
    story.kicker = tr("cyberlore.dossier.kicker");
    if (const Text bed = AudioHub::sfx_path("cyber_legend_bed"); packaged::exists(bed)) story.bed = bed;
    story.first = page;
    story.ink = INK;
    story.accent = ACID;
    story.text = BONE;
    story.paint = LegendScenes::draw;
    shown() = &LegendWindow::open(from, std::move(story));
    return *shown();
}


Text CyberLegend::intercept_key(const CyberLogic::Contact& contact) { return "cyberlore.icpt." + intercept_line(contact); }

void CyberLegend::note_wave() {
    if (!CyberLogic::take_new_wave()) return;

    const std::vector<CyberLogic::Contact> contacts = CyberLogic::contacts();
    if (contacts.empty()) return;
    Sim::log_event("log.cyberlore.intercept", {{"q_tr", intercept_key(contacts[0])}});
    AudioHub::voice("intercept_" + intercept_line(contacts[0]), INTERCEPT_PRIORITY, "cyber_intercept");
}
