// The wardrobe: a window over everything in which coats of the Vessa and lines of the fleet are looked at, bought and put on.
#pragma once
#include "platform/layout/Containers.h"
#include "platform/tree/Layer.h"

class Label;
class NeonButton;
class NeonPanel;
class SkinCarousel;
class SkinInfo;

class SkinStore : public Fluent<SkinStore, Layer> {
public:
    explicit SkinStore(const Text& tab = "vessa", const Text& cls = "heavy");     // opens at what is worn
    void look_at(const Text& skin);                    // a coat or a line
    Text looked_at() const;
    void close();

protected:
    void build() override;
    void resized() override;
    void translated() override;
    bool input_last(const Event& event) override;

private:
    void add_head(Node& page);
    void add_tabs(Node& page);
    void choose(const Text& tab, const Text& cls);
    void show_current();
    void name_all();
    void draw_room(Canvas& canvas, Vec2 size) const;

    struct Tab {
        const char *id, *text;
        Handle<NeonButton> button;
    };
    Text tab_, cls_;
    List ids_;
    std::vector<Tab> tabs_, classes_;
    Handle<Row> class_row_;
    Handle<Box> body_;
    Handle<SkinCarousel> carousel_;
    Handle<NeonPanel> plate_;
    Handle<SkinInfo> info_;
    Handle<NeonButton> back_;
    Handle<Label> title_, balance_;
    Handle<Node> room_;
};
