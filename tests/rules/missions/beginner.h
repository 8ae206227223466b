// People who have not learnt to play well, with nothing but what the game gives them: one does what he is told, one looks
// round first, one gives no thought to tomorrow.
#pragma once
#include "base/random.h"
#include "base/signal.h"
#include "base/terms.h"

class Beginner : public Owner {
public:
    enum class Temper : uint8_t { Obedient, Curious, Careless };

    Beginner(Temper temper, int64_t seed);

    void visit();                                      // the game for a while, after some time away; it ends with his orders
    double stuck_for() const;                          // seconds in which he neither did anything for the mission nor waited for it
    double on_step() const { return on_step_; }        // seconds that he has followed it, without moorings

private:
    bool obeys() const;
    void look();
    void follow_mission();
    void look_round();
    void squander();
    void obey();
    void choose_home();

    Temper temper_;
    int64_t seed_, sobers_on_;                         // the day from which he follows the missions
    Random random_;
    int64_t task_ = 0, for_mission_ = 0;               // begun last of all, and last for the mission
    double stuck_since_ = -1;                          // below 0: he isn't
    double on_step_ = 0, followed_at_ = 0;
};

template <> inline constexpr std::array WORDS<Beginner::Temper>{"obedient", "curious", "careless"};
