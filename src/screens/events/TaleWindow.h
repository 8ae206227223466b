// A window in which something is told and answered. It lies over everything and has no way out but its own buttons; on
// upright screens it is a sheet at the lower edge. Windows derive from it and fill the body, again at each new stage.
#pragma once
#include "kit/Refusals.h"
#include "kit/widgets/NeonPanel.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Label.h"
#include "platform/widgets/Picture.h"

class TaleWindow : public Fluent<TaleWindow> {
public:
    // How far it may reach: its width, and how much of the height.
    struct Room {
        float widest = 760, upright_height = 0.86f;
    };

    TaleWindow(const Colour& accent, Room room);

    void close();                                      // once

    static Text quoted(const Text& words);             // as the language writes speech

    Signal<> closed;

protected:
    void build() final;
    virtual void fill(Node& body) = 0;
    virtual void add_backdrop(Node&) {}                // behind the text, in the frame
    void resized() override;
    void shown() override;
    bool input_last(const Event& event) override { return event.cancel(); }               // nor do the screens behind it take a step back

    void new_stage();                                  // empties the body and fills it again
    void come_in(Node& list);                          // its children appear one after another
    bool upright() const { return width() < height(); }
    bool closing() const { return closing_; }

    void add_reason(Node& in, const Refusal& why, const Colour& colour);       // under an answer that is closed
    static Label& add_text(Node& in, const Text& text, float size, const Colour& colour = palette::WHITE, float slant = 0);
    static Text signed_text(int64_t amount);           // "+3", "−3"
    static void add_change(Node& in, const Text& icon, int64_t amount, const Text& caption);

private:
    void look_up(const Destination& missing);
    void place_panel();

    Colour accent_;
    Room room_;
    bool closing_ = false;
    Handle<ColourRect> scrim_;
    Handle<NeonPanel> panel_;
    Handle<Scroll> scroll_;
    Handle<Column> body_;
    Timer away_;
};
