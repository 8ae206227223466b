// One mothership in the list of them. The chosen one tells of her bonuses, her next level, and where she could be sent.
#pragma once
#include "kit/hub/HubParts.h"
#include "rules/core/places.h"

class Choice;
class NeonButton;
class NeonProgress;
class NextLevel;
class Chip;

class SisterCard : public Fluent<SisterCard, HubKit::GlassBox> {
public:
    SisterCard(const Text& vessa, bool open);
    void refresh();                                    // prices, needs and times
    void follow_work();                                // with the clock

    // Where she would be sent. A card that is made anew takes over what was chosen on the old one.
    Place goal() const;
    void goal(Place goal);

    Signal<> pressed;

protected:
    void build() override;

private:
    void add_head(Node& column);
    void add_details(Node& column);
    void add_home(Node& column, int64_t system);
    void add_sending(Node& column);
    void send();
    void list_bodies();
    void check_sending();

    Text vessa_;
    bool open_;
    Handle<Chip> state_;
    Handle<NeonProgress> work_;                        // while she is built or flies
    Handle<NextLevel> next_;
    Handle<Choice> system_, body_;
    Handle<Label> way_;
    Handle<NeonButton> send_;
};
