// A catalogue that floats over a screen: by category what can be built, and a press on a card picks it. It comes from the
// side, on upright screens from below. It knows nothing of colonies or decks and never acts.
#pragma once
#include "kit/PhoneSizes.h"
#include "kit/widgets/Sheet.h"
#include "screens/colony/build/BuildList.h"

class BuildMenu : public Fluent<BuildMenu, Sheet> {
public:
    BuildMenu(const Text& title, const std::vector<BuildCategory>& categories);

    void show_items(const std::vector<BuildItem>& items);              // as often as anything changes
    void open(const Text& hint = {}, const Text& category = {});

    Signal<Text> picked;                               // also what can't be paid yet, never what is locked
    Signal<Destination> link_pressed;                  // to what would unlock it

protected:
    void fill_head() override;
    void fill() override;
    bool covers_screen(Vec2 window) const override { return window.x < window.y || UiKit::is_phone(); }
    Rect place_of(Node& panel, Vec2 window) const override;
    void come_in(Node& panel) override;
    void go_out(Node& panel, UiKit::Then then) override;
    void gone() override { hide(); }

private:
    void choose(const Text& category);
    void refresh();

    Text category_, hint_;
    std::vector<BuildCategory> categories_;
    std::vector<BuildItem> items_;
    Handle<Scroll> list_;
    Handle<BuildList> cards_;
    Handle<BuildTabs> tabs_;
};
