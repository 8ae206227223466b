// What the wardrobe tells of the coat or line in its middle, and the one thing that can be done with it.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "rules/vessa/SkinLogic.h"

class Label;
class NeonProgress;

class SkinInfo : public Fluent<SkinInfo, Column> {
public:
    SkinInfo() : Fluent(10) {}
    void show_skin(const Text& kind, const Text& id);
    void refresh();                                    // when the game has changed

    Signal<> changed;                                  // something was bought or put on

protected:
    void translated() override;

private:
    void fill();
    void add_words(const SkinLogic::Skin& skin);
    void add_price(const SkinLogic::Skin& skin, const Text& code);     // code: why it can't be bought
    void add_action(const SkinLogic::Skin& skin, const Text& code);
    void buy();
    void put_on();

    Text kind_, id_, told_;                            // told: how the last purchase or change went
    Shown shown_;
    Handle<Label> balance_;
};
