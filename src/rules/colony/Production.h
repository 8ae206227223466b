// What a colony makes in a minute, worked out once and then lived through minute by minute.
#pragma once
#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/places.h"

namespace ColonyLogic {

// What all colonies share at a moment.
struct Common {
    Common();

    double all, materials, gems, science;              // factors of resources, materials, precious stones, science
    std::vector<double> resources, passive;            // by resource number
    double solar_week, plasma_week;
    double doctrine_yield, doctrine_defense;
    double bio_extraction, bio_science, bio_cyborgs, bio_life;
    double housing, pop_growth, biomodules;
    bool fuel_rules;

    double of(const Flow& flow) const;                 // the factor of a yield, before the place has its say
    double passive_of(int resource) const;             // what all colonies together add to it
};

Common common_now();

// The light that its buildings get, and what the mothership above it adds: all that the balance of energy asks for.
struct Daylight {
    Daylight(const Colony& colony, const Common& common);

    ControlLogic::LocalBonuses vessa;
    double solar, energy_extra;

    double delivered(const Common& common) const;      // how much reaches the net of what a generator makes
};

// What the place of a colony adds: its star, its world, the mothership above it.
struct Surroundings : Daylight {
    Surroundings(const Colony& colony, const Common& common);

    WorldClass world;
    double science, plasma, exotic_extra;

    double of(const Flow& flow, const Common& common) const;
};


struct Energy { double gen = 0, use = 0; };            // before doctrine, research and control have their say

// A deposit and what is dug from it at full work.
struct Seam {
    Flow raw;
    double left = 0, total = 0;
};

// The catalogue's numbers for thirst and for emptying deposits.
struct Ground {
    Ground();

    double taper_below, exhaust_below;                 // shares of a deposit
    double dry_eff;
    int64_t dry_grace;                                 // minutes

    double yield_of(const Seam& seam) const;           // 1 while it is rich
};

struct Picture {
    Picture(const Colony& colony, const Common& common);

    Colony site;
    Surroundings place;
    Energy energy;
    double miner, extract_mult = 1, science_mult = 1;
    double storage = 0, defense = 0, growth = 0, growth_frac = 0, workers_need = 0;
    double beds = 0, life = 0;                         // people, before research and the world have their say
    double pop_cap = 0, life_cap = 0;
    int64_t cyborgs = 0;
    double trickle = 0, fuel_power = 1;                // of its reactors; below 1 it slows the whole colony
    std::vector<Flow> made, consumes, fuel;            // at full work
    std::vector<Seam> seams;

    double limit() const { return std::max(std::min(pop_cap, life_cap), double(START_POP)); }    // the first live in the command centre
    double workers(double pop) const;
    double work(double pop) const;                     // the share of posts that is filled
    double drive(double eff, double pop, double dryness = 1) const;    // how much of `made` comes about
    double water_use(double pop, double per_pop) const;
    std::vector<Flow> yields_of(const Standing& building, const Common& common) const;      // at full work
    double supported(double life, const Common& common) const;         // how many can live there where the catalogue says so many

private:
    void count_buildings(const Common& common);
    void house_people(const Common& common);
    void count_yields(const Common& common);
};

// What buildings bring to one colony at full work, those that stand there and those that could.
struct Prospects {
    Prospects(Place at, const Common& common = common_now()) : common(common), picture(colony(at), common) {}

    Level effect_of(const Built& planned) const;       // without a place no neighbours help

    Common common;
    Picture picture;
};

// During a tick a colony is looked at for its settlement, during a look for the first question about it; whoever asks afterwards
// gets the same picture.
const Picture* seen_in_this_tick(Place at);
void show_in_this_tick(Place at, const Picture& picture);

double fuel_power(const Colony& site, const Common& common);
Energy energy_of(const Colony& site, double solar, double reactors);
void add_flow(std::vector<Flow>& flows, const Flow& flow);

}
