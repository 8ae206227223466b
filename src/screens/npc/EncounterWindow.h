// A window in which somebody speaks: his face and who he is at the left, or above on narrow screens, what he says and the
// answers beside it, and a scene behind all of it.
#pragma once
#include "screens/events/TaleWindow.h"
#include "screens/npc/NpcBackdrop.h"
#include "screens/npc/NpcPortrait.h"

class EncounterWindow : public Fluent<EncounterWindow, TaleWindow> {
public:
    struct Scene {
        Text occasion, title, background;              // the title or its key; the occasion's name chooses among the scenes that suit
        NpcBackdrop::Dim dim;
        float portrait = 0;                            // how wide
    };

    EncounterWindow(const Scene& scene, float widest, float highest) : Fluent(palette::NEON_BLUE, widest, highest), scene_(scene) {}

protected:
    void fill() final;
    void add_backdrop(Node& frame) override;

    virtual Text kicker() const = 0;
    virtual void show_face(NpcPortrait& portrait) = 0;
    virtual void add_identity(Node& in) = 0;
    virtual void add_content(Node& in) = 0;            // its children come in one after another

    static void add_kicker(Node& in, const Text& text);
    static void add_standing(Node& in, int64_t relation, const Text& caption, int64_t even = 0);   // even: neither good nor bad
    static void add_cost(Node& in, const Text& id, int64_t amount, const Text& caption);

    // An answer with room for what it costs and brings. Below stands why it is closed.
    Flow& add_answer(Node& in, const Text& words, const Refusal& refusal, const std::function<void()>& choose, const Text& hint = {});
    void add_way_out(Node& in, const std::function<void()>& leave);        // where no answer is open

private:
    void add_portrait(Node& in, float wide);

    Scene scene_;
};
