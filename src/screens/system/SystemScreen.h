// The home screen: the star system you are in. The map fills it; a card tells of the chosen world and what can be done there.
#pragma once
#include "kit/NeonPanel.h"
#include "screens/system/SystemMap.h"

class NeonButton;
class WorldCard;

class SystemScreen : public Fluent<SystemScreen> {
public:
    SystemScreen();

protected:
    void build() override;
    void shown() override;
    void resized() override;

private:
    void show_here();
    void choose(int64_t body);
    void refresh_scan();
    void fit();

    Handle<SystemMap> map_;
    Handle<WorldCard> card_;
    Handle<NeonButton> scan_;
};

// One world: what it is, what it holds, and the actions that are open.
class WorldCard : public Fluent<WorldCard, NeonPanel> {
public:
    WorldCard();
    void show_body(int64_t system, int64_t body);

protected:
    void build_panel() override;

private:
    void refresh();
    void add_facts(const Record& body, const Record& entry);
    void add_actions(const Text& key);
    void add_action(const Text& text, const Text& emoji, const Text& refusal, std::function<void()> act, bool main);

    int64_t system_ = 0, body_ = -1;
    Handle<Column> list_;
};
