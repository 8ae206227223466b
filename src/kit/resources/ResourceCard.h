// Explains one resource: how much there is, how long the rest takes, where it comes from and what it is for.
// There is one card at a time; asking for another resource turns it to that.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/Sheet.h"
#include "platform/widgets/Label.h"
#include "rules/economy/ResSources.h"

class ResourceCard : public Fluent<ResourceCard, Sheet> {
public:
    static ResourceCard* open(Node& host, const Text& resource, double need = 0);   // null for one that the game does not have
    static double rate_per_min(const Text& resource, double need = 0);     // until there is so much of it

    ResourceCard(const Text& resource, double need);
    void show_res(const Text& resource, double need = 0);

protected:
    Room room(Vec2 window) const override;
    void fill_head() override;
    void fill() override;

private:
    void add_texts();
    void add_row(Node& list, const ResSources::Row& entry);
    void list_uses();
    bool is_news();
    void refresh_stats();

    Text resource_;
    double need_;
    bool all_uses_ = false;
    Shown shown_;
    Handle<Column> uses_;
    Handle<Flow> stats_;
    Handle<Label> lack_;
};
