// The tech tree, a branch at a time: above it what is being researched, beside it the chosen tech. Other panels can take
// the place of the tree as extra tabs.
#pragma once
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonButton.h"
#include "platform/layout/Scroll.h"
#include "screens/research/ResearchQueue.h"
#include "screens/research/ScaledLabel.h"
#include "screens/research/TechDetail.h"
#include "screens/research/TechTree.h"

class TechTreeView : public Fluent<TechTreeView, Column> {
public:
    TechTreeView();

    bool has_section(const Text& id) const;            // an extra tab, or a branch with techs
    void open_section(const Text& id, const Text& select = {});
    Text current_section() const { return extra_.empty() ? branch_ : extra_; }
    const Text& selected() const { return selected_; }

    // What counts stands beside its title, "3/16".
    void add_extra_tab(const Text& id, const Text& title_key, Owned<Node> content, const Colour& accent,
                       std::function<Text()> count = {});

    Signal<> back_requested;

protected:
    void build() override;
    void resized() override;
    void translated() override { mark_dirty(); }
    void shown() override { mark_dirty(); }

private:
    struct Extra {
        Text id, title_key;
        Colour accent;
        std::function<Text()> count;
        Handle<Node> page;
    };
    void add_head();
    void add_body();
    const Extra* extra(const Text& id) const;
    void show_branch(const Text& branch);
    void show_extra(const Text& id);
    void show_pages();
    Text default_pick() const;
    void pick(const Text& id);
    void open_running(const Text& tech);
    void reveal_selected();

    void fit();
    void snap_heading();
    void mark_dirty();
    void refresh();
    void refresh_head();

    Text branch_ = "eng", selected_, extra_;
    std::vector<Extra> extras_;
    TextScale scale_;
    bool fitted_ = false;

    Handle<Row> head_;
    Handle<NeonButton> back_;
    Handle<Drawing> dot_;
    Colour accent_;
    Handle<ScaledLabel> title_;
    Handle<Chip> count_;
    Handle<ResearchQueue> queue_;
    Handle<Box> body_;
    Handle<Column> tree_area_;
    Handle<Drawing> headings_;
    Handle<Scroll> tree_scroll_, detail_scroll_;
    Handle<TechTree> tree_;
    Handle<TechDetail> detail_;
    Timer snap_;
};
