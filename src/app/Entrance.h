// Lets the player in when the game's own files are whole and no other window has the saved game open. Otherwise it says
// what is the matter, also later, when another window has taken the game over.
#pragma once
#include "platform/layout/Containers.h"

class MainScreen;
class Window;

class Entrance : public Fluent<Entrance> {
public:
    explicit Entrance(Window& window);
    MainScreen* game() const;                          // null when it isn't open

protected:
    void build() override;

private:
    void close_game(const Text& title, const Text& text, bool can_take_over);

    Window& window_;
    Handle<MainScreen> game_;
};
