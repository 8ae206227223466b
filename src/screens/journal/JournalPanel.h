// The journal in the headquarters: one category at a time, by kinds or by places, and the details of the entry chosen.
#pragma once
#include "kit/hub/HubCards.h"
#include "platform/layout/LongGrid.h"
#include "platform/layout/Scroll.h"
#include "screens/journal/CategoryTab.h"
#include "screens/journal/FindCard.h"
#include "screens/journal/FindDetail.h"

class FindSheet;

class JournalPanel : public Fluent<JournalPanel, Column> {
public:
    JournalPanel() : Fluent(HubKit::u(12)) {}
    void select_category(const Text& id);
    void select_scope(JournalLogic::Scope scope);
    void open_entry(const Text& id);
    void close_entry();

protected:
    void build() override;
    void resized() override;
    bool input_last(const Event& event) override;

private:
    void add_summary();
    void add_tabs();
    void add_head();
    void add_body();
    void set_columns();

    // What is shown.
    void refresh();
    void reload();
    void load_category();
    void show_counts();
    void show_summary();
    void show_head();
    void show_kinds();
    void show_cards();
    void turn_to(const Text& category, JournalLogic::Scope scope);
    void pick_kind(const Text& id);
    void read_all();
    JournalLogic::Category category() const;

    // The open entry: beside the cards, or on phones in a sheet.
    void show_detail(const JournalLogic::Find& find);
    void drop_detail();
    void mark_cards();
    void keep_in_sight();

    Text category_, kind_, open_;
    JournalLogic::Scope scope_ = JournalLogic::Scope::Kinds;
    std::vector<JournalLogic::Category> categories_;   // as the cards show them
    std::vector<JournalLogic::Find> entries_;
    bool narrow_ = false;

    Handle<HubKit::Ring> ring_;
    Handle<Label> counts_;
    Handle<Chip> news_;
    Handle<Scroll> tab_strip_, kind_strip_;
    Handle<Row> tabs_, kind_row_;
    Handle<HubKit::SectionHeader> head_;
    Handle<HubKit::Seg> modes_;
    Handle<HubKit::GlassBox> empty_;
    Handle<LongGrid> grid_;
    Handle<Column> aside_;
    Handle<Panel> glass_;
    Handle<FindSheet> sheet_;
};
