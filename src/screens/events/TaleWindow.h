// A window in which something is told and answered. It lies over everything and has no way out but its own buttons, and Escape
// once nothing is asked any more; on upright screens it is a sheet at the lower edge. Windows derive from it and fill the body,
// again at each new stage.
#pragma once
#include "kit/Refusals.h"
#include "kit/Shown.h"
#include "kit/widgets/Sheet.h"
#include "platform/widgets/Label.h"

#include <optional>

class TaleWindow : public Fluent<TaleWindow, Sheet> {
public:
    TaleWindow(const Colour& accent, float widest, float highest);         // highest: of an upright window's height

protected:
    Node& add_panel() override;
    Room room(Vec2 window) const override;
    void fill_head() override {}
    void leave() override { if (ends_) close(); }
    void pressed_beside(const Event&) override {}      // an answer pressed twice must not hide what came of it
    virtual void add_backdrop(Node&) {}                // behind the text, in the frame
    void shown() override;
    void entered() override;
    virtual std::optional<List> missing() const = 0;   // for its answers, which are shown anew when that changes; none once it is told

    void new_stage();                                  // filled again, and read from its beginning
    void add_end(Node& in, const char* words);         // the button that closes the last stage
    void come_in_turn(Node& list);                     // its children appear one after another

    void add_reason(Node& in, const Refusal& why, const Colour& colour);       // under an answer that is closed
    static Label& add_text(Node& in, const Text& text, float size, const Colour& colour = palette::WHITE, float slant = 0);
    static Text signed_text(int64_t amount);           // "+3", "−3"
    static void add_change(Node& in, const Text& icon, int64_t amount, const Text& caption);

private:
    void look_again();
    void look_up(const Destination& missing);

    Colour accent_;
    float widest_, highest_;
    bool new_ = true;                                  // else it is only laid out anew
    bool ends_ = false;
    Shown shown_;
    Timer away_;
};
