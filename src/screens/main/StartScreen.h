// The first thing a player sees: key art, the logo, and the way in.
#pragma once
#include "kit/pictures/VantorLogo.h"
#include "kit/widgets/NeonButton.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/Choice.h"

class StartScreen : public Fluent<StartScreen> {
public:
    explicit StartScreen(bool loading);

    void finish_loading();                             // the game behind it is ready
    static int next_art_index();                       // another picture at each start

    Signal<> dismissing, dismissed;

protected:
    void build() override;
    void resized() override;
    void translated() override;

private:
    class LoadingView;
    void add_art();
    void add_buttons(Node& column);
    void add_language(Node& column);
    void ask_new_game();
    void dismiss();
    Text primary_text() const;

    bool loading_, leaving_ = false;
    Handle<Column> column_;
    Handle<Margin> margin_;
    Handle<VantorLogo> logo_;
    Handle<Label> tagline_, preparing_;
    Handle<NeonButton> enter_, new_game_;
    Handle<Node> art_, loading_view_;
};
