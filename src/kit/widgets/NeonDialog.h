// Asks before something happens: text, consequences, cost and what is missing, and a few buttons.
//
//     NeonDialog::ask(*this, {.title = tr("ui.new_game"), .danger = true, .hold = true}, [](bool yes) { ... });
#pragma once
#include "kit/widgets/Chip.h"
#include "kit/widgets/Sheet.h"
#include "platform/textures/Texture.h"
#include "platform/tree/Answer.h"

#include <optional>

class NeonDialog : public Fluent<NeonDialog, Sheet> {
public:
    struct Choice {
        Text id = "ok", text;
        Text style = "ghost";                          // "primary", "danger"
        bool enabled = true;
    };
    struct Need {
        Text kind = "tech", id;
        int64_t level = 0;
    };
    struct Options {
        Text title, text, icon;                        // the text may hold [b] and [color]; escape names of players
        bool danger = false;
        std::optional<Colour> accent;
        std::vector<Choice> buttons;                   // none: cancel and ok; more than three stand in a column
        std::vector<Chip::Content> chips;              // what it is about
        Text ok, cancel;
        bool no_cancel = false, hold = false;          // hold: "ok" must be held
        double hold_seconds = 1;
        Record cost;
        std::vector<Need> needs;
        Value explain;                                 // consequences: a text, a record {title, text} or a list of them
        Text explain_title;
        Texture art, art_sprite;
    };

    // Above everything, wherever the host stands; it goes with the host.
    static NeonDialog& confirm(Node& host, Options options);
    // The answer always comes, "no" also when the host goes away.
    static void ask(Node& host, Options options, std::function<void(bool)> answer);
    static List explain_items(const Value& raw);       // records {title, text}, empty ones left out

    explicit NeonDialog(Options options);
    void close(const Text& id);

    Signal<> confirmed;                                // closed with "ok"
    Signal<Text> closed;                               // once, however it closes

protected:
    Node& add_panel() override;
    Room room(Vec2 window) const override;
    void fill_head() override;
    void fill() override;
    void leave() override { close("cancel"); }
    void pressed_beside(const Event& event) override;
    void leaving() override;

private:
    class Window;
    void add_explanation(Node& column);
    void add_cost(Node& column);
    void add_buttons(Node& column);

    Options options_;
    Colour accent_;
    Text result_;
};
