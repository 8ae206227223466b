#include "rules/colony/Production.h"

#include "rules/control/PlanetControl.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/research/AncientLogic.h"

#include "base/numbers.h"

#include <algorithm>
#include <cmath>

// Colonies share one wallet, so all of them live through an absence together, minute by minute, as they would have
// while the game was open. Only what changes from minute to minute is counted anew each time: people, thirst, stocks,
// deposits.
namespace ColonyLogic {

namespace {

constexpr int64_t RECOVERY = 2;   // minutes of thirst that a minute with water heals

// The wallet while minutes are lived through: gains stop at the rim of the stores.
class Stores {
public:
    Stores() {
        shelves_.resize(size_t(resource_count()));
        for (int i = 0; i < resource_count(); ++i) {
            Shelf& shelf = shelves_[size_t(i)];
            double cap = StorageLogic::cap(resource_of(i));
            shelf.before = shelf.amount = wallet_.real(resource_of(i));
            shelf.cap = cap < 0 ? INFINITY : cap;
        }
    }

    void close() {
        for (int i = 0; i < resource_count(); ++i) {
            const Shelf& shelf = shelves_[size_t(i)];
            if (shelf.amount != shelf.before) wallet_.set(resource_of(i), shelf.amount);
            if (shelf.spilled) StorageLogic::note_full(resource_of(i));
        }
        Sim::resources_changed(wallet_);
    }

    void gain(int resource, double amount) {
        if (amount <= 0) return;

        Shelf& shelf = shelves_[size_t(resource)];
        double fits = std::min(amount, std::max(shelf.cap - shelf.amount, 0.0));
        shelf.amount += fits;
        shelf.gained += fits;
        shelf.spilled |= fits < amount;
    }

    bool pay(const std::vector<Flow>& cost) {
        for (const Flow& flow : cost)
            if (flow.amount > std::max(shelves_[size_t(flow.resource)].amount, 0.0)) return false;
        for (const Flow& flow : cost) shelves_[size_t(flow.resource)].amount -= flow.amount;
        return true;
    }

    void burn(const Flow& flow) {
        double& amount = shelves_[size_t(flow.resource)].amount;
        amount -= std::min(flow.amount, std::max(amount, 0.0));
    }

    double gained(const char* id) const { return shelves_[size_t(number_of(id))].gained; }

private:
    struct Shelf {
        double before = 0, amount = 0, cap = 0, gained = 0;
        bool spilled = false;
    };

    Record wallet_ = Sim::state().record("resources");
    std::vector<Shelf> shelves_;
};


// A colony on its way from its last settlement to now.
class Life {
public:
    Life(Place at, const SavedColony& colony, int64_t first, int64_t periods)
        : at_(at),
          colony_(colony),
          period_(first),
          left_(periods),
          pop_(colony.pop()),
          dry_(colony.dry_minutes()),
          growing_(colony.real("grow_acc")) {}

    int64_t left() const { return left_; }

    // Looks at the colony as it stands, and burns the fuel of the minutes ahead.
    void look(const Common& common) {
        picture_.emplace(Colony(at_, colony_), common);
        show_in_this_tick(at_, *picture_);
        const Surroundings& place = picture_->place;
        has_homes_ = picture_->site.count_built("habitat_module") > 0;
        depletion_ = place.vessa.depletion();
        storm_chance_ = place.world == WorldClass::Gas ? PlanetControl::storm_chance(at_) : 0;
        if (common.fuel_rules) burn_reactor_fuel();
    }

    void live_one_minute(Stores& stores, const Ground& ground, double eff, double water_per_pop) {
        bool dry = dry_ >= ground.dry_grace;
        double drive = picture_->drive(eff, double(pop_), dry ? ground.dry_eff : 1);
        bool paid = eat(stores, water_per_pop);
        for (const Flow& flow : picture_->fuel) stores.burn(flow);
        if (storm_chance_ <= 0 || !PlanetControl::is_storm(at_, period_, storm_chance_)) work(stores, ground, drive);
        grow(paid);
        ++period_;
        --left_;
    }

    void remember() {
        colony_.set("pop", pop_);
        if (dry_ > 0 || colony_.has("dry_min")) colony_.set("dry_min", dry_);
        if (growing_ > 0 || colony_.has("grow_acc")) colony_.set("grow_acc", growing_);
        for (const Seam& seam : picture_->seams)
            colony_.record("deposits").record(resource_of(seam.raw.resource)).set("left", seam.left);
    }

private:
    void burn_reactor_fuel() {
        if (const double units = picture_->site.fuel_units(); units > 0)
            FuelLogic::consume(FuelLogic::colony_consumer(at_), double(left_), units);
    }

    bool eat(Stores& stores, double water_per_pop) {
        double water = picture_->water_use(double(pop_), water_per_pop);
        if (water <= 0 && picture_->consumes.empty()) return true;

        meal_ = picture_->consumes;
        int water_number = number_of("water");
        if (water > 0) add_flow(meal_, {water_number, water});
        bool paid = stores.pay(meal_);
        bool drinks =
            std::any_of(meal_.begin(), meal_.end(), [&](const Flow& flow) { return flow.resource == water_number; });
        if (drinks) dry_ = paid ? std::max<int64_t>(dry_ - RECOVERY, 0) : dry_ + 1;
        return paid;
    }

    void work(Stores& stores, const Ground& ground, double drive) {
        for (const Flow& flow : picture_->made) stores.gain(flow.resource, flow.amount * drive);
        for (Seam& seam : picture_->seams) {
            double raw = seam.raw.amount * drive, factor = ground.yield_of(seam);
            stores.gain(seam.raw.resource, raw * std::max(factor, picture_->trickle));
            seam.left = std::max(seam.left - raw * factor * depletion_, 0.0);
            if (seam.left < seam.total * ground.exhaust_below) seam.left = 0;
        }
    }

    void grow(bool paid) {
        const Mode mode = picture_->site.mode;
        if (mode == Mode::Cyborg || !((mode != Mode::None && paid) || has_homes_)) return;

        int64_t limit = to_whole(picture_->limit());
        if (pop_ > limit) --pop_;
        if (pop_ >= limit) return;

        int64_t more = 1 + to_whole(picture_->growth);
        if (picture_->growth_frac > 0) {
            growing_ += double(more) * picture_->growth_frac;
            more += to_whole(growing_);
            growing_ -= std::floor(growing_);
        }
        pop_ = std::min(pop_ + more, limit);
    }

    Place at_;
    SavedColony colony_;
    int64_t period_, left_;   // the next minute since the game began; minutes still to live
    int64_t pop_, dry_;
    double growing_;
    std::optional<Picture> picture_;
    std::vector<Flow> meal_;
    bool has_homes_ = false;
    double depletion_ = 1, storm_chance_ = 0;
};


void note_gains(const Stores& stores) {
    if (double plasma = stores.gained("plasma"); plasma > 0) WeeklyEvents::track("plasma", plasma);
    AncientLogic::note("biomodule", stores.gained("biomodule"), "colony", false);
    AncientLogic::note("ancient_knowledge", stores.gained("ancient_knowledge"), "synth", false);
}

void live_through(std::vector<Life>& lives, int64_t rounds) {
    const Common common = common_now();
    const Ground ground;
    const double water = water_per_pop();
    std::optional<EnergyLogic::Course> energy;         // its stock is settled after the colonies
    if (rounds > 1) energy.emplace(Sim::get_resource("energy"));
    for (Life& life : lives) life.look(common);

    Stores stores;
    for (; rounds > 0; --rounds) {
        const double eff = energy ? energy->next_minute() : EnergyLogic::eff();
        for (Life& life : lives)
            if (life.left() == rounds) life.live_one_minute(stores, ground, eff, water);
    }
    for (Life& life : lives) life.remember();
    stores.close();
    note_gains(stores);
}

// The minutes that a colony had to catch up with.
int64_t settle(Place asked) {
    std::vector<Life> lives;
    int64_t longest = 0, of_asked = 0;
    double now = Clock::base_seconds();
    for (auto [key, value] : colonies()) {
        Record colony = value.record();
        int64_t periods = ::settle(colony, "last_tick_at", now);
        if (periods == 0) continue;

        lives.emplace_back(Place::of(key), colony, to_whole(colony.real("last_tick_at") / MINUTE) - periods, periods);
        longest = std::max(longest, periods);
        if (key == asked.key()) of_asked = periods;
    }
    if (lives.empty()) return 0;

    live_through(lives, longest);
    Sim::income_came("colonies");
    return of_asked;
}

}


int64_t advance(Place at) { return settle(at); }

void advance_all() { settle({}); }

}
