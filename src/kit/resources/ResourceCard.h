// Explains one resource: how much there is, how long the rest takes, where it comes from and what it is for.
// There is one card at a time; asking for another resource turns it to that.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Layer.h"
#include "rules/economy/ResSources.h"

class NeonPanel;
class Label;

class ResourceCard : public Fluent<ResourceCard> {
public:
    static ResourceCard* open(Node& host, const Text& resource, double need = 0);   // null for one that the game does not have
    static bool is_open_any();
    static double rate_per_min(const Text& resource);

    ResourceCard();
    void show_res(const Text& resource, double need = 0);
    void close_card();

    Signal<> closed;

protected:
    void build() override;
    void resized() override;
    void translated() override { refresh(); }
    bool input(const Event& event) override;
    bool input_first(const Event& event) override;
    void notified(Notice notice) override;

private:
    void fill_card();
    void add_header(bool hidden);
    void add_texts();
    void add_row(Node& list, const ResSources::Row& entry);
    void list_uses();
    void add_footer(bool hidden);
    void refresh();
    void refresh_stats();
    void fit();

    Text resource_;
    double need_ = 0;
    bool all_uses_ = false, closing_ = false;
    Shown shown_;
    Handle<NeonPanel> window_;
    Handle<Row> header_, footer_;
    Handle<Scroll> scroll_;
    Handle<Column> body_, uses_;
    Handle<Flow> stats_;
    Handle<Label> lack_;
};
