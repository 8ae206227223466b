// A window over a screen, for one thing at a time: its head and its foot stay, and what is between them scrolls where it
// needs more than there is. It closes by its cross, by Escape and by a press beside it.
#pragma once
#include "kit/Type.h"
#include "kit/widgets/NeonPanel.h"
#include "platform/tree/Layer.h"
#include "platform/widgets/Picture.h"

class Sheet : public Fluent<Sheet, Layer> {
public:
    enum Place : unsigned char { Middle, Tall, Below };                // Tall: for long lists; Below: near the thumb on upright screens

    Sheet(const Text& title, const Text& icon, float widest = 720, Place place = Middle);

    void close();
    Signal<> closed;

protected:
    void build() final;
    void notified(Notice notice) override;
    bool input(const Event& event) override;
    bool input_last(const Event& event) override;

    virtual void fill() = 0;                           // `content` and `foot`; again when the window gets another size
    virtual void add_tags(Node& /*head*/) {}           // between the title and the cross
    void refill();
    void title(const Text& title);
    Handle<Column> content, foot;

private:
    Text title_, icon_;
    float widest_;
    Place place_;
    bool closing_ = false;
    Handle<ColourRect> scrim_;
    Handle<NeonPanel> panel_;
    Handle<Label> heading_;
};

// A panel of the headquarters in one.
class PanelSheet : public Fluent<PanelSheet, Sheet> {
public:
    PanelSheet(const Text& title, const Text& icon, Owned<Node> panel);

protected:
    void notified(Notice) override {}                  // the panel follows the window by itself
    void fill() override;

private:
    Owned<Node> panel_;
};
