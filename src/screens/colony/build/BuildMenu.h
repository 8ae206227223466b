// A catalogue that floats over a screen: by category what can be built, and a press on a card picks it. It comes from the
// side, on upright screens from below. It knows nothing of colonies or decks and never acts.
#pragma once
#include "kit/PhoneSizes.h"
#include "platform/tree/Layer.h"
#include "screens/colony/build/BuildList.h"

class NeonPanel;
class Scroll;

class BuildMenu : public Fluent<BuildMenu, Layer> {
public:
    BuildMenu(const Text& title, const std::vector<BuildCategory>& categories);

    void show_items(const std::vector<BuildItem>& items);              // as often as anything changes
    void open(const Text& hint = {}, const Text& category = {});
    void close();
    bool is_open() const { return open_; }

    Signal<Text> picked;                               // also what can't be paid yet, never what is locked
    Signal<Destination> link_pressed;                       // to what would unlock it
    Signal<> closed;

protected:
    void build() override;
    void resized() override;
    bool input_last(const Event& event) override;

private:
    void build_head(Node& column);
    void choose(const Text& category);
    void refresh();
    void fit();
    bool upright() const { return width() < height() || UiKit::is_phone(); }

    Text title_, category_;
    std::vector<BuildCategory> categories_;
    std::vector<BuildItem> items_;
    bool open_ = false;
    Handle<Node> scrim_;
    Handle<NeonPanel> sheet_;
    Handle<BuildHint> hint_;
    Handle<Scroll> scroll_;
    Handle<BuildList> cards_;
    Handle<BuildTabs> tabs_;
};
