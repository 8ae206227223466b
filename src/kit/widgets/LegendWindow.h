// A short story over the whole window: one slowly moving picture and one spoken paragraph at a time, above a bed of
// sound. When a paragraph has been read out, the page turns by itself.
//
//     LegendWindow::open(*this, {.pages = {{"cyberlore.p1", {"assets/art/x.webp"}, AudioHub::voice_path("legend_01")}},
//                                .title = tr("cyberlore.dossier.title")});
#pragma once
#include "base/palette.h"
#include "platform/layout/Containers.h"
#include "platform/textures/Texture.h"
#include "platform/widgets/Button.h"

#include <optional>

class Scroll;

// What keys do in anything that is read page by page; false for all others.
template <class Book> bool turn_by_key(Book& book, const Event& event) {
    if (event.cancel()) book.close();
    else if (event.accept() || event.pressed(Keys::Right)) book.next();
    else if (event.pressed(Keys::Left)) book.back();
    else return false;
    return true;
}

class LegendWindow : public Fluent<LegendWindow> {
public:
    struct Page {
        Text text;                                     // its key
        std::vector<Text> arts;                        // files; the first that there is
        Text voice;                                    // a file, "" for none
        Texture atlas_art;                             // when there is no file
    };
    struct Moment {                                    // of a picture that is drawn by its owner
        int page;
        double time;
        Vec2 focus;
        float alpha;
    };
    struct Story {
        std::vector<Page> pages;
        Text title, kicker, bed;                       // the bed is a file
        int first = 0;
        Colour ink = Colour::hex(0x07080b), accent = palette::CYAN, text = palette::WHITE;
        Text next = "cyberlore.btn.next", back = "cyberlore.btn.back", skip = "cyberlore.btn.skip", close = "cyberlore.btn.close";
        bool instant = false;                          // nothing moves
        std::function<void(Canvas&, const Rect&, const Moment&)> paint;    // pages without a picture
        std::function<Button&(Node& in, const Text& text, bool ghost)> make_button;
        std::function<void()> closed;                  // when the window has gone
    };

    static constexpr double AUTO_DELAY = 1.4, KB_SECONDS = 16;

    static LegendWindow& open(Node& from, Story story);    // above all that is shown
    explicit LegendWindow(Story story);

    void next();
    void back();
    void close();

    int index() const { return index_; }
    bool is_done() const { return done_; }
    bool is_wide() const { return wide_; }
    Vec2 art_focus() const;
    Texture frame_tex(int page);

    Signal<> closed;                                   // it begins to close
    Signal<int> frame_changed;

protected:
    void build() override;
    void resized() override;
    void leaving() override;
    void step(double dt) override;
    bool input(const Event& event) override;
    bool input_last(const Event& event) override;

private:
    bool quiet() const;
    int last() const { return int(story_.pages.size()) - 1; }
    Button& make_button(Node& in, const Text& key, bool ghost);
    void build_texts();
    void show_page(int page);
    void show_texts();
    void show_paragraph();
    void style_paragraph();
    void narrate();
    void stop_narration();
    void draw_art(Canvas& canvas);
    void draw_page(Canvas& canvas, int page, float alpha, double time);
    void draw_picture(Canvas& canvas, const Texture& art, int page, float alpha, float eased);
    void draw_shade(Canvas& canvas) const;
    void draw_dashes(Canvas& canvas, Vec2 size) const;

    Story story_;
    int index_ = 0, previous_ = -1;
    bool done_ = false, wide_ = false, shown_ = false;
    double zoom_time_ = 0, turn_in_ = -1;              // the second below 0: the page stays
    float mix_ = 1;                                    // of the new picture over the old one
    float pixel_ = 0;                                  // that the texts were made for
    Text narration_;
    std::vector<std::optional<Texture>> pictures_;
    Handle<Node> art_, dashes_;
    Handle<Scroll> paragraphs_;
    Handle<Column> column_;
    Handle<Label> counter_, paragraph_;
    Handle<Button> back_, next_, skip_;
};
