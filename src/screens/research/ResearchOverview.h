// All research at a glance: what is studied now, and a tile for each branch.
#pragma once
#include "kit/widgets/Chip.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "screens/research/BranchTile.h"
#include "screens/research/ScaledLabel.h"
#include "screens/research/SlotCard.h"

class ResearchOverview : public Fluent<ResearchOverview, Scroll> {
public:
    ResearchOverview();
    void play_intro();

    Signal<Text, Text> opened;                         // a branch or an extra tab, and a tech there or ""

protected:
    void build() override;
    void resized() override;
    void translated() override { mark_dirty(); }
    void shown() override { mark_dirty(); }

private:
    void add_tiles(Node& page);
    void fit();
    void mark_dirty();
    void refresh();
    void refresh_slots();
    void open_slot(const Text& tech);
    BranchTile::Content content_of(const Text& section) const;

    TextScale scale_;
    Handle<ScaledLabel> current_, branches_;
    Handle<Box> head_, top_, slots_, side_;
    Handle<Chip> done_, science_;
    Handle<Grid> tiles_;
};
