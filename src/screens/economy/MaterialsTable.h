// The player's materials by group, and the workshop that makes alloys and composites of them.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"

class Label;
class NeonProgress;

class MaterialsTable : public Fluent<MaterialsTable, Column> {
public:
    MaterialsTable();
    void open_workshop();
    const Node& place_of(const Text& id) const;        // the card of what it makes, else the whole table

protected:
    void build() override;
    void translated() override;
    void notified(Notice notice) override;

private:
    void refresh();
    void refresh_later();                              // twice a second at most
    void renew();
    Text signature() const;
    void fill();

    void add_group(const Text& title, const List& groups);
    void add_chip(Node& in, const Text& id);
    void add_workshop_button();
    void add_alloy(const Text& id);
    void add_recipe(Node& in, const Text& id);
    void add_order(Node& in, const Text& id);
    void add_premium();

    bool open_ = false, waiting_ = false;              // the workshop
    Shown shown_;
    Handle<Label> title_;
    Handle<Column> body_;
    std::vector<std::pair<Text, Handle<NeonProgress>>> running_;
};
