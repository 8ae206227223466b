// What lies in the stores: every resource by tier with its limit, its income and what threatens to go to waste.
// Covers the window; a press on a resource tells where it comes from and what it is for.
#pragma once
#include "kit/widgets/Sheet.h"
#include "kit/widgets/TapWatch.h"
#include "platform/widgets/Label.h"

#include <set>

class FillBar;
class StorageRow;

class StoragePanel : public Fluent<StoragePanel, Sheet> {
public:
    static StoragePanel& open(Node& host);             // the one that is open there, or a new one
    StoragePanel();

    void expand(const Text& resource);                 // opens its row and brings it into view

protected:
    Room room(Vec2 window) const override;
    void fill_head() override;
    void add_tags(Node& head) override;
    void fill() override;

private:
    void add_section(int64_t tier);
    void refresh();

    std::set<Text> expanded_;
    std::vector<std::pair<int64_t, Handle<Label>>> limits_;            // by tier
    std::vector<Handle<StorageRow>> rows_;
    Handle<Label> capacity_, protected_, how_;
};

// One resource of the list.
class StorageRow : public Fluent<StorageRow, Panel> {
public:
    explicit StorageRow(const Text& resource);
    const Text& resource() const { return resource_; }
    void refresh(double income);
    void open(bool open);
    bool is_open() const { return open_; }

    Signal<bool> toggled;

protected:
    void build() override;
    bool input(const Event& event) override;

private:
    void add_details(Node& column);
    Text warning(double stock, double cap, double income) const;

    Text resource_;
    bool open_ = false;
    TapWatch tap_;
    Handle<Label> amount_, income_, warning_;
    Handle<FillBar> bar_;
    Handle<Node> details_;
};

// How full it is. What has no limit shows a hatched track.
class FillBar : public Fluent<FillBar> {
public:
    enum State : unsigned char { Calm, Warning, Full, Endless };

    explicit FillBar(const Colour& accent = palette::NEON_BLUE) : accent_(accent) { pointer(Pointer::Ignore); }
    void show(double share, State state);

protected:
    float content_height(float) override;
    void draw(Canvas& canvas) override;

private:
    Colour accent_;
    double share_ = -1;
    State state_ = Calm;
};
