// A chapter of the story over the whole window: its picture, and a few sentences at a time. Some open with a line that
// can be heard, and where the system has a voice it reads the page aloud.
#pragma once
#include "kit/PhoneSizes.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonPanel.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Picture.h"
#include "rules/story/StoryLogic.h"

class ChapterReader : public Fluent<ChapterReader> {
public:
    static ChapterReader& open(Node& from, const StoryLogic::Chapter& chapter);    // above all that is shown
    static Text clip_of(const Text& chapter);          // of its spoken line; "" when nobody has recorded one
    explicit ChapterReader(const StoryLogic::Chapter& chapter);

    void show_page(int page);
    void next();                                       // closes after the last page
    void back() { show_page(page_ - 1); }
    void close();
    int page() const { return page_; }

protected:
    void build() override;
    void resized() override;
    void notified(Notice notice) override;
    void leaving() override;
    bool input_last(const Event& event) override;

private:
    void add_picture();
    void add_header();
    void add_text();
    void place_picture();
    void place_header();
    void place_text();
    void turn_page();
    void find_narrator();
    void read_aloud();
    void hush();
    int last() const { return int(pages_.size()) - 1; }

    StoryLogic::Chapter chapter_;
    Text narrator_;                                    // a voice of the system
    std::vector<Text> pages_;
    int page_ = 0;
    float pixel_ = UiKit::pixel();                     // for which it was made
    bool closing_ = false, reading_ = false;
    Tween turning_;
    Handle<TextureRect> picture_;
    Handle<Drawing> foreground_, shade_;
    Handle<Margin> header_;
    Handle<NeonPanel> panel_;
    Handle<Box> head_;
    Handle<Label> counter_, text_;
    Handle<Scroll> scroll_;
    Handle<NeonButton> listen_, read_, back_, next_;
};
