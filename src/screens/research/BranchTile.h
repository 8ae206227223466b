// A branch of research: how far it is, and whether something can start there.
#pragma once
#include "kit/hub/HubParts.h"
#include "screens/research/TextScale.h"

class BranchTile : public Fluent<BranchTile, HubKit::DrawnButton> {
public:
    struct Content {
        Text title, line;
        bool hot = false, glows = false, running = false;
        int64_t done = 0, total = 0;
        double progress = 0;                           // of what runs
        friend bool operator==(const Content&, const Content&) = default;
    };

    BranchTile(const Text& section, const Text& icon, const Colour& dot);
    const Text& section() const { return section_; }
    void show_content(const Content& content, const TextScale& scale);

protected:
    void build() override;
    void draw(Canvas& canvas) override;

private:
    float ring_radius() const;
    void draw_plate(Canvas& canvas);
    void draw_art(Canvas& canvas);
    void draw_icon(Canvas& canvas);
    void draw_progress(Canvas& canvas);
    void draw_texts(Canvas& canvas);

    Text section_, icon_;
    Texture art_;
    Colour dot_;
    Content content_;
    TextScale scale_;
};
