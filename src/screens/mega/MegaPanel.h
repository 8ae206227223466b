// The megastructure of a star system with its owner, bonuses, odds and the assault; elsewhere a short list of all that
// are known.
#pragma once
#include "kit/widgets/CardSection.h"
#include "platform/textures/Texture.h"
#include "rules/battle/BattleTerms.h"
#include "rules/battle/ReconLogic.h"
#include "rules/mega/MegaLogic.h"

class MegaPanel : public Fluent<MegaPanel, CardSection> {
public:
    Signal<int64_t> system_requested;                  // one of the list was pressed

    static Texture picture_of(const Text& id);
    static Battle::Forecast odds_against(const Text& id);        // as far as scouts know it

protected:
    List unannounced() const override { return List::of(ReconLogic::ui_sig()); }
    void fill() override;

private:
    void fill_list();
    void fill_bonuses(const MegaLogic::Structure& object);
    void fill_state(const MegaLogic::Structure& object);
    void fill_odds(const Text& id);
    void fill_assault(const Text& id);
    void fill_log(const Text& id);
};
