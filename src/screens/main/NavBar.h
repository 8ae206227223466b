// The bar of the eight stations: two orbs for galaxy and star system, six tabs, and a light that glides to where you are.
#pragma once
#include "kit/widgets/NeonButton.h"
#include "platform/layout/Containers.h"

// The picture of a station, from the atlas or as a drawn sign.
void draw_station(Canvas& canvas, const Text& station, const Rect& rect, const Colour& tint = {1, 1, 1, 1});

class BridgeTab : public Fluent<BridgeTab, NeonButton> {
public:
    explicit BridgeTab(const Text& station);

    void fit(bool stacked, float high, float font_size);
    float widest_font(float largest) const;            // that lets its label fit
    float width_for(float font_size) const;            // that its label needs on a phone
    void light(bool active, bool animated);
    void unread(int64_t count);

protected:
    void build() override;
    void resized() override { place_label(); }
    void draw(Canvas& canvas) override;

private:
    void place_label();
    Rect label_room() const;

    Text station_;
    bool stacked_ = false;
    int64_t unread_ = 0;
    Handle<Label> label_;
    Tween recolour_;
};

class NavOrb : public Fluent<NavOrb, NeonButton> {
public:
    enum Mode : unsigned char { Galaxy, System, Compact };

    explicit NavOrb(Mode mode);
    void mode(Mode mode);
    void texts(const Text& title, const Text& subtitle);

protected:
    void draw(Canvas& canvas) override;

private:
    void draw_system(Canvas& canvas);
    void draw_compact(Canvas& canvas);

    Mode mode_;
    Text title_, subtitle_;
};

class NavBar : public Fluent<NavBar, Row> {
public:
    NavBar();

    void show_active(const Text& screen, bool animated);
    void refresh_orbs();
    void refresh_marks();
    Node* tab(const Text& station) const;

    Signal<Text> chosen;

protected:
    void build() override;
    void resized() override;
    void notified(Notice notice) override;
    void translated() override;

private:
    class Glide;
    void fit();
    void fit_phone(bool flat);
    void follow(bool animated);

    Text screen_;
    Handle<NavOrb> galaxy_, system_;
    Handle<Glide> glide_;
};
