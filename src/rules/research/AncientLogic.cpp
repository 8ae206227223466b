#include "rules/research/AncientLogic.h"

#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/economy/StorageLogic.h"
#include "rules/events/EventLogic.h"
#include "rules/fleet/DevourerLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/research/ResearchLogic.h"

#include "base/numbers.h"

#include <algorithm>
#include <cmath>

namespace AncientLogic {

const List RARE = List::of("ancient_knowledge", "tech_core", "biomodule");

namespace {

constexpr const char* KNOWLEDGE = "ancient_knowledge";
constexpr double ROUNDING_SLACK = 0.0001;
constexpr double CONSOLATION = 20;   // knowledge in place of a tech that cannot be given
constexpr const char* ARTIFACT_EVENT = "drifting_artifact";

// What has been gained of each rare resource, ever.
const Record TOTALS = {{KNOWLEDGE, "ak_total"}, {"tech_core", "tc_total"}, {"biomodule", "bio_total"}};

const Record FRESH = frozen({{"ak_total", 0.0},     {"tc_total", 0.0},    {"bio_total", 0.0},    {"ruins_done", 0},
                             {"mega_claimed", 0},   {"grants", List()},   {"objects", List()},   {"discounts", Record()},
                             {"claimed", Record()}, {"chains", Record()}, {"sources", Record()}, {"bio_once", Record()}, {"v", 1}});

double total(const Text& resource) {
    return std::max(section().real(TOTALS.text(resource)), Sim::get_resource(resource));
}

void log_gain(const Text& resource, double amount, const Text& source) {
    Sim::log_event(
        "log.ancient_gain",
        {{"source_tr", "p3.src." + source}, {"n", to_whole(amount)}, {"res_tr", StorageLogic::name_key(resource)}});
}

int64_t artifact_day() { return Random(fmt("artifact_day:%d", Sim::seed()).view()).whole(3, 5); }

}


Record section() { return Sim::state().empty() ? FRESH.copy() : healed(Sim::state(), "ancient", FRESH); }


double gain(const Text& resource, double amount, const Text& source, bool log) {
    if (RARE.has(resource)) amount = std::floor(amount + ROUNDING_SLACK);
    if (!Sim::started() || amount <= 0) return 0;

    double added = Sim::add_resource(resource, amount);
    note(resource, added, source, log);
    return added;
}

void note(const Text& resource, double amount, const Text& source, bool log) {
    if (!Sim::started() || amount <= 0) return;

    Record section = AncientLogic::section();
    if (RARE.has(resource)) section.add(TOTALS.text(resource), amount);
    section.record("sources").ensure_record(source).add(resource, amount);
    if (log && RARE.has(resource)) log_gain(resource, amount, source);
    Sim::income_came("ancient");
}

void note_stock() {
    Record section = AncientLogic::section();
    for (auto [resource, sum] : TOTALS) section.set(sum.text(), total(resource));
}

Record grant_rewards(const Record& rewards, const Text& source, Random& rng) {
    Record paid;
    for (auto [resource, entry] : rewards) {
        double amount = entry.real();
        if (Record chance = entry.record(); !chance.missing())
            amount = rng.chance(chance.real("p", 1)) ? chance.real("n", 1) : 0;
        if (resource == KNOWLEDGE && source == "ruins") amount *= 1 + ResearchLogic::effect("ruin_ak");
        if (double added = gain(resource, amount, source); added > 0) paid.set(resource, added);
    }
    return paid;
}

double ak_total() { return Sim::started() ? total(KNOWLEDGE) : 0; }

double tc_total() { return Sim::started() ? total("tech_core") : 0; }

double galaxy_mult(double GalaxyGen::Galaxy::* mult, int64_t system) {
    return Sim::started() ? std::max(GalaxyGen::galaxy_at(system < 0 ? GalaxyLogic::current_index() : system).*mult, 0.0) : 1;
}

bool bio_once(const Text& key, double amount, const Text& source) {
    if (!Sim::started() || section().record("bio_once").has(key)) return false;

    section().record("bio_once").set(key, true);
    gain("biomodule", amount, source);
    return true;
}


bool condition(const Text& code) {
    if (!Sim::started()) return false;
    if (code == "first_ak") return ak_total() >= 1;
    if (code == "first_ruin") return section().whole("ruins_done") >= 1;
    if (code == "ak_30") return ak_total() >= 30;
    if (code == "first_tc") return tc_total() >= 1;
    if (code == "nav4") return ResearchLogic::nav_level() >= 4;
    if (code == "mega_any") return section().whole("mega_claimed") >= 1 || MegaLogic::held_count() >= 1;
    if (code == "devourer_1") return DevourerLogic::tier() >= 1;
    if (code == "devourer_3") return DevourerLogic::tier() >= 3;
    if (code == "devourer_4") return DevourerLogic::tier() >= 4;
    if (code == "core_relic") return section().whole("mega_claimed") >= 3 || MegaLogic::is_known("core_relic");
    return true;
}

bool revealed(const Text& id) {
    const ResearchLogic::Tech& tech = ResearchLogic::node(id);
    return !tech.secret || condition(tech.reveal);
}

double tech_grant(const Text& id, const Text& source) {
    const ResearchLogic::Tech& tech = ResearchLogic::node(id);
    if (!Sim::started() || tech.empty() || ResearchLogic::is_done(id)) return 0;
    if (ResearchLogic::grant(id)) {
        section().list("grants").append(id);
        return 0;
    }
    const double price = tech.cost.real(KNOWLEDGE);
    return gain(KNOWLEDGE, tech.secret && price > 0 ? std::floor(price / 2) : CONSOLATION, source);
}

void set_discount(const Text& id, const Text& kind, double mult) {
    if (Sim::started()) section().record("discounts").ensure_record(id).set(kind, mult);
}

double discount(const Text& id, const Text& kind) {
    return Sim::state().record("ancient").record("discounts").record(id).real(kind, 1);
}


Text forced_event() {
    if (!Sim::started() || section().flag("artifact_done")) return {};
    if (EventLogic::section().record("seen").has(ARTIFACT_EVENT)) return {};
    return ResearchLogic::day() >= artifact_day() ? ARTIFACT_EVENT : "";
}

void mark_event_shown(const Text& id) {
    if (Sim::started() && id == ARTIFACT_EVENT) section().set("artifact_done", true);
}

void ruin_done() {
    if (!Sim::started()) return;

    section().add("ruins_done", 1);
    Sim::state_changed("ancient");
}

Record claim_mega(const Text& id, const Record& reward) {
    Record paid;
    if (!Sim::started() || section().record("claimed").has(id)) return paid;

    section().record("claimed").set(id, true);
    section().add("mega_claimed", 1);
    for (auto [resource, amount] : reward)
        if (const double added = gain(resource, amount.real(), "mega"); added > 0) paid.set(resource, added);
    return paid;
}

}
