// A window over the lobby, for one thing at a time. It closes by its cross, by Escape and by a press beside it.
#pragma once
#include "kit/widgets/NeonPanel.h"
#include "kit/Type.h"
#include "platform/widgets/Picture.h"

class LobbySheet : public Fluent<LobbySheet> {
public:
    LobbySheet(const Text& title, const Text& icon, float widest = 720, bool tall = false);   // tall: for long lists

    void close();
    Signal<> closed;

protected:
    void build() override;                             // views call it first, then fill `content`
    bool input(const Event& event) override;
    bool input_last(const Event& event) override;

    void title(const Text& title);
    Handle<Column> content;

private:
    Text title_, icon_;
    float widest_;
    bool tall_, closing_ = false;
    Handle<ColourRect> scrim_;
    Handle<NeonPanel> panel_;
    Handle<Label> heading_;
};

// A panel of the headquarters in one.
class PanelSheet : public Fluent<PanelSheet, LobbySheet> {
public:
    PanelSheet(const Text& title, const Text& icon, Owned<Node> panel);

protected:
    void build() override;

private:
    Owned<Node> panel_;
};
