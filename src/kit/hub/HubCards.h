// The larger widgets of the hub kit: list cards, tiles, headings, goals with their reward, and the navigation rail.
#pragma once
#include "kit/PhoneSizes.h"
#include "kit/hub/HubParts.h"

namespace HubKit {

// A tile with an icon above its name, of which one is chosen.
class Tile : public Fluent<Tile, DrawnButton> {
public:
    explicit Tile(const Text& icon = "star", const Text& label = {});
    Tile& badge(int64_t count) { return redraw_with(badge_, count); }
    Tile& active(bool active);
    bool active() const { return active_; }

protected:
    float content_height(float) override { return std::round(u(UiKit::is_phone() ? 64 : 56)); }
    void draw(Canvas& canvas) override;

private:
    Text icon_, label_;
    int64_t badge_ = 0;
    bool active_ = false;
    UiKit::Gliding level_, flash_;
};

// A card of a list: icon, title and subtitle, a tag or an arrow at the right, more tags below.
class ActionCard : public Fluent<ActionCard, DrawnButton> {
public:
    struct Label {
        Text text, tone = "base", icon;
        friend bool operator==(const Label&, const Label&) = default;
    };

    explicit ActionCard(const Text& icon = "star", const Text& title = {}, float row_height = 58);
    ActionCard& title(const Text& title) { accessible(title); return redraw_with(title_, title); }
    ActionCard& subtitle(const Text& subtitle) { return redraw_with(subtitle_, subtitle); }
    ActionCard& tag(const Label& tag);                 // at the right
    ActionCard& arrow(bool arrow) { return redraw_with(arrow_, arrow); }
    ActionCard& tags(std::vector<Label> tags) { return refit_with(tags_, std::move(tags)); } // below
    ActionCard& selected(bool selected, bool at_once = false);
    ActionCard& dim(bool dim) { return redraw_with(dim_, dim); }

protected:
    float content_height(float width) override;
    void draw(Canvas& canvas) override;

private:
    struct Placed { Rect rect; const Label* tag; };
    std::vector<Placed> placed(float width) const;
    float draw_right(Canvas& canvas, float cy) const;  // the room it takes

    Text icon_, title_, subtitle_;
    Texture picture_, tag_picture_;
    Label tag_;
    std::vector<Label> tags_;
    bool arrow_ = false, selected_ = false, dim_ = false;
    float row_height_;
    UiKit::Gliding level_;
};


// What stands in the navigation of the headquarters: a row of the rail, or a tile on phones.
class NavItem : public Fluent<NavItem, DrawnButton> {
public:
    struct Look {
        Text icon, picture;                            // the picture replaces the icon when there is one
        int group = 0;                                 // 0 to 3, its accent
        Vec2 cell;                                     // of the backdrop
    };

    explicit NavItem(const Look& look);
    NavItem& texts(const Text& label, const Text& about);
    const Text& label() const { return label_; }
    NavItem& badge(int64_t count) { return redraw_with(badge_, count); }
    NavItem& rail(bool rail) { return refit_with(rail_, rail); }
    NavItem& base_height(float height) { return refit_with(base_height_, height); } // of a row, in kit units
    NavItem& tile(Vec2 least) { return refit_with(tile_, least); } // the same for a tile
    NavItem& active(bool active);
    bool active() const { return active_; }

protected:
    float content_width() override { return rail_ ? 0 : std::round(u(tile_.x)); }
    float content_height(float) override;
    void draw(Canvas& canvas) override;

private:
    void draw_plate(Canvas& canvas, const Rect& plate) const;
    void draw_ground(Canvas& canvas, const Rect& plate) const;
    void draw_picture(Canvas& canvas, const Rect& plate) const;
    void draw_row(Canvas& canvas, const Rect& plate) const;
    void draw_tile(Canvas& canvas, const Rect& plate) const;
    Colour accent() const;
    Colour text_colour() const;

    Look look_;
    Texture picture_, backdrop_;
    Text label_, about_;
    int64_t badge_ = 0;
    bool rail_ = true, active_ = false;
    float base_height_ = 57;
    Vec2 tile_ = {95, 81};
    UiKit::Gliding level_;
};

class NavGroupHead : public Fluent<NavGroupHead> {
public:
    NavGroupHead() { pointer(Pointer::Ignore); }
    NavGroupHead& text(const Text& text);

protected:
    float content_width() override { return u(40); }
    float content_height(float) override { return std::round(fs(11) + u(6)); }
    void draw(Canvas& canvas) override;

private:
    Text text_;
};


// Opens a block of a panel: a dash of light, the title, how many there are, and a button when it has one.
class SectionHeader : public Fluent<SectionHeader, Row> {
public:
    explicit SectionHeader(const Text& title = {}, const Text& count = {});
    SectionHeader& title(const Text& title);
    SectionHeader& count(const Text& count);
    NeonButton& action(const Text& text, std::function<void()> press, const Text& icon = {});

protected:
    void build() override;

private:
    Text title_, count_;
    Handle<::Label> title_label_;
    Handle<Chip> tag_;
    Handle<NeonButton> button_;
};

// A goal: title and value over a bar, its rewards, and what can be done about it.
class ProgressRow : public Fluent<ProgressRow, Margin> {
public:
    explicit ProgressRow(const Text& title = {}, double ratio = 0, const Text& value = {});
    ProgressRow& title(const Text& title) { title_->text(title); return *this; }
    ProgressRow& ratio(double ratio) { bar_->value(ratio); return *this; }
    ProgressRow& value(const Text& value) { value_->text(value).visible(!value.empty()); return *this; }
    ProgressRow& done(bool done) { bar_->accent(rovideze(done ? 2 : 1)); return *this; }
    ProgressRow& lit(bool lit) { return redraw_with(lit_, lit); }
    Node& rewards();                                   // where they are added
    Button& action(const Text& text, std::function<void()> press, bool primary = true);
    void state(const Text& text);

protected:
    void draw(Canvas& canvas) override;

private:
    bool lit_ = false;
    Handle<::Label> title_, value_, state_;
    Handle<NeonProgress> bar_;
    Handle<Flow> rewards_;
    Handle<Column> side_;
    Handle<Button> action_;
};

// Says that a list is empty, and what to do about it.
class EmptyState : public Fluent<EmptyState, Column> {
public:
    explicit EmptyState(const Text& icon = "shop.chest", const Text& text = {}, const Text& hint = {}, const Text& button = {},
                        std::function<void()> press = {});
};

}
