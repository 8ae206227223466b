// One page of guidance, opened: who speaks, what he says, what to do, what it brings, and the button that leads there.
#pragma once
#include "kit/widgets/NeonIcon.h"
#include "kit/widgets/NeonPanel.h"
#include "platform/layout/Scroll.h"
#include "rules/core/Destination.h"
#include "screens/npc/NpcPortrait.h"
#include "screens/tutorial/SignButton.h"
#include "screens/tutorial/TipPages.h"

class TipPanel : public Fluent<TipPanel, NeonPanel> {
public:
    enum Action : unsigned char { None, Understood, Go };

    TipPanel();

    void show_page(const TipPages& pages, const Text& screen, const Destination& way);
    float fit(float width);                            // its height at that width
    void slide_page(int from);                         // -1 from the left, 1 from the right

    static Text step_title();                          // "STEP 1 OF 4  ·  LOOK AROUND"
    static Action action(const TipPages& pages, const Text& screen, const Destination& way);

    Signal<int> turned;
    Signal<> hidden_by_player, acted, resized_by_player;

protected:
    void build_panel() override;

private:
    void add_head(Node& in);
    void add_texts(Node& in);
    void show_mission();
    void show_tip(const Text& id);
    void show_texts(const Text& text, const Text& hint, const Text& reward, const Text& fact);
    void expand(bool on);
    void end_with_sentence(float width, float most);
    float text_limit(float content, float line) const;

    bool expanded_ = false, mission_ = false;
    Text key_;
    Handle<Row> row_, foot_;                           // the same but on phones
    Handle<Row> asides_, buttons_;                     // those of the head, or beside all texts on a phone held sideways
    Handle<Label> title_, counter_, text_, hint_, reward_, fact_;
    Handle<NeonIcon> icon_;
    Handle<NpcPortrait> face_;
    Handle<Node> fact_row_;
    Handle<SignButton> more_, previous_, next_;
    Handle<Scroll> scroll_;
    Handle<HubKit::Pressable> texts_;
    Handle<NeonButton> go_;
};
