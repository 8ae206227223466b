// A window in which somebody speaks: his face and who he is at the left, or above on narrow screens, what he says and the
// answers beside it, and a scene behind all of it.
#pragma once
#include "screens/events/TaleWindow.h"
#include "screens/npc/NpcBackdrop.h"
#include "screens/npc/NpcPortrait.h"

class EncounterWindow : public Fluent<EncounterWindow, TaleWindow> {
public:
    // The scene, whose seed comes from the name of the occasion.
    struct Scene {
        Text occasion, background;
        NpcBackdrop::Dim dim;
    };

    EncounterWindow(const Scene& scene, Room room, float portrait);

protected:
    void fill(Node& body) final;
    void resized() override;
    void add_backdrop(Node& frame) override;

    virtual void show_face(NpcPortrait& portrait) = 0;
    virtual void add_title(Node& in) = 0;
    virtual void add_identity(Node& in) = 0;
    virtual void add_content(Node& in) = 0;            // its children come in one after another

    static void add_kicker(Node& in, const Text& text);
    static void add_standing(Node& in, int64_t relation, const Text& caption, int64_t even = 0);   // even: neither good nor bad

private:
    bool is_wide() const { return width() >= 1.15f * height() && width() >= 640; }
    void add_portrait(Node& in, float wide);

    Scene scene_;
    float portrait_;
    bool wide_ = false;
};
