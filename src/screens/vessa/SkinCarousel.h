// The row of cards in the wardrobe. It follows the finger and comes to rest on a card; a tap on a neighbour goes there.
#pragma once
#include "platform/tree/Node.h"
#include "screens/vessa/SkinSlide.h"

class Drawing;
class NeonButton;

class SkinCarousel : public Fluent<SkinCarousel> {
public:
    void show_skins(const Text& kind, const List& ids, int first);
    void step_by(int cards);
    int current() const;
    void refresh();                                    // what the player has of them

    Signal<> turned;                                   // another card is the current one

protected:
    void build() override;
    void resized() override;
    void step(double dt) override;
    bool input(const Event& event) override;

private:
    int last() const { return int(slides_.size()) - 1; }
    float apart() const;                               // between the middles of neighbours
    float middle() const;                              // of the current card
    float beside() const;                              // what the arrows take at each end
    void aim(float target);
    void place_slides();
    void let_go(const Event& event);
    void draw_dots(Canvas& canvas, Vec2 size) const;

    std::vector<Handle<SkinSlide>> slides_;
    Handle<Node> row_;
    Handle<Drawing> dots_;
    Handle<NeonButton> back_, on_;
    Vec2 slide_;                                       // size of a card
    bool upright_ = false;                             // the current card in the middle, else at the left edge
    float position_ = 0, target_ = 0;                  // counted in cards
    bool dragged_ = false;
    float way_ = 0, speed_ = 0;                        // of the finger
    double moved_at_ = 0;
};
