// Home, before the game and in its midst: who you are, how the voyage stands, and the way on. It covers the game, which
// goes on behind it, and is gone when the player leaves it.
#pragma once
#include "kit/hub/HubParts.h"
#include "platform/layout/Containers.h"

class Lobby : public Fluent<Lobby> {
public:
    explicit Lobby(bool loading = false, const Text& art = {});        // a packaged picture; else another at each start

    void finish_loading();                             // the game behind it is ready
    bool go_back();                                    // to the game, for whoever came from there; false: there is no way back

    Signal<> leaving;                                  // at once, while it still fades

protected:
    void build() override;
    void resized() override;
    void translated() override;
    bool input_last(const Event& event) override;

private:
    void fill_soon();
    void fill();
    void arrange_wide();
    void arrange_low();
    void arrange_upright();
    void add_doors(Node& in);
    void add_logo(Node& in);
    void add_captain(Node& in);
    void add_watch(Node& in);
    void add_way_in(Node& in);
    void add_language(Node& in);
    void add_figures(Node& in);
    void ask_new_game();
    void leave();
    bool upright() const { return height() > width(); }
    bool low() const;
    float side() const;                                // how wide the left column is

    Text art_;
    bool loading_, from_game_, left_ = false;
    bool waits_ = false;                               // the player wants to play, but the game is still on its way
    Vec2 filled_for_;
    Handle<Node> page_;
    Handle<Label> tagline_;                            // says that the game is being made ready, unless the button does
    Handle<Node> pulse_;
};
