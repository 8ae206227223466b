// Everything that can be done with one body of a star system, as entries for the command wheel. Each entry is worked
// out anew from the rules that own the matter, and says why it is refused.
#pragma once
#include "kit/widgets/NeonDialog.h"
#include "rules/core/places.h"
#include "rules/galaxy/StarSystem.h"
#include "rules/natives/NativesLogic.h"
#include "screens/system/wheel/PlanetRadial.h"

class PlanetMenu {
public:
    using Specs = std::vector<RadialSpec>;

    explicit PlanetMenu(Node& host) : host_(&host) {}  // questions open over it

    void target(Place at);
    Specs specs();
    Text first_step() const;                           // the entry that leads to the first colony; empty once there is one
    PlanetRadial::Info info() const;                   // with what the last list said besides its actions

private:
    struct Question {
        Text title, icon, text, ok;
        Colour accent = palette::ORANGE;
        Record cost{};
        bool grave = true;                             // the answer takes a moment's pressing
        Texture art{}, thing{};                        // a picture and what stands before it
    };

    bool is_open_planet() const;
    bool has_ground() const;                       // scanned, so that surveys, colonies and envoys make sense
    void add_full(Specs& list);

    void add_scout(Specs& list);
    void add_devourer(Specs& list);
    void add_orbit(Specs& list);
    void add_orbital_survey(Specs& list);
    void add_report(Specs& list);
    void add_surface(Specs& list);

    void add_colony(Specs& list);
    void note_deposits();
    void add_landing(Specs& list);
    void add_founding(Specs& list);
    void add_deep_survey(Specs& list);
    void add_bio_survey(Specs& list);

    void add_station(Specs& list);
    void add_standing_station(Specs& list);
    RadialSpec station_upgrade();
    RadialSpec station_end();

    void add_civilisation(Specs& list);
    void add_uprising(Specs& list);
    void add_policy(Specs& list, NativesLogic::Policy policy);
    void add_pact(Specs& list);
    void add_ruins(Specs& list);
    Text policy_effect(NativesLogic::Policy policy) const;
    void start_policy(NativesLogic::Policy policy);

    void move_vessa();
    void ask(const Question& question, std::function<void()> then);
    Text orbit_refusal(const Text& code, std::initializer_list<const char*> families) const;

    Handle<Node> host_;
    Handle<NeonDialog> question_;
    Place at_;
    Body info_;
    List notes_;                                       // what else there is to say, as of the last list
    List terms_;                                       // of it, how one stands with the natives
    bool natives_ = false;                             // they show their face
};
