#include "screens/story/ChapterReader.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/audio/AudioHub.h"
#include "kit/hub/HubWidgets.h"
#include "kit/pictures/IllustrationAtlas.h"
#include "kit/widgets/LegendWindow.h"
#include "platform/sound/Speech.h"
#include "platform/tree/Layer.h"
#include "rules/missions/MissionLogic.h"
#include "screens/story/StoryPages.h"

using HubKit::u;

namespace {

constexpr int LAYER = 120, VOICE_PRIORITY = 25;
constexpr float DARK = 0.96f, INSET = 10, WIDEST = 940, LETTERS = 20, BUTTON = 48;
constexpr float KEPT = 0.7f, PADDING = 18;             // what panels keep of their padding, and what is left
constexpr float MOST_TEXT = 0.34f;                     // of the window's height, the rest scrolls
constexpr float SHADE = 1.4f, SIDE_BY_SIDE = 640, NEXT = 220;

constexpr float VOLUME = 0.7f, SPEED = 0.9f;           // of the system's voice

// A page turns: the picture comes from a little closer and from the side, the text letter by letter.
constexpr float NEARER = 1.08f, ASIDE = 12, DIM_PICTURE = 0.65f, DIM_TEXT = 0.35f;
constexpr double MOVE = 0.55, BRIGHTEN = 0.4, PER_LETTER = 0.012, SHORTEST = 0.45, LONGEST = 1.8;

const Record LINES = {{"c01", "tamm_kettle"}, {"c03", "adeyin_sheet_two"}, {"c04", "salm_bread"},
                      {"c05", "okuri_lamps"}, {"c19", "nona_knock"}, {"c23", "tamm_sheet_one"}};

// Where the thing that a picture shows stands in it, for windows that cut off its sides.
float focus_of(const Text& chapter) {
    const bool central = List::of("c01", "c14", "c19", "c20", "c21").has(chapter);
    return central ? 0.56f : 0.66f;
}

NeonButton& add_button(Node& in, const char* text, const char* name, NeonButton::Variant variant = NeonButton::Ghost) {
    const Colour accent = variant == NeonButton::Primary ? palette::NEON_BLUE : palette::CYAN;
    return in.add<NeonButton>(tr(text), variant, accent).least_height(u(BUTTON)).min_width(u(2 * BUTTON)).name(name);
}

// So that the title can be read on any picture.
void draw_shade(Canvas& canvas, Vec2 size) {
    const Vec2 corners[] = {{0, 0}, {size.x, 0}, size, {0, size.y}};
    const Colour dark = palette::GRAPHITE.with_alpha(0.9f), clear = palette::GRAPHITE.with_alpha(0), shades[] = {dark, dark, clear, clear};
    canvas.polygon(corners, shades);
}

// Marks on the glass between the reader and the picture.
void draw_foreground(Canvas& canvas, Vec2 size) {
    const Colour ink = palette::CYAN.with_alpha(0.24f);
    for (int i = 0; i < 5; ++i) {
        Vec2 at = {size.x * (0.12f + 0.18f * float(i)), size.y * (i % 2 ? 0.77f : 0.22f)};
        canvas.line(at - Vec2{5, 0}, at + Vec2{5, 0}, ink);
        canvas.line(at - Vec2{0, 5}, at + Vec2{0, 5}, ink);
    }
    canvas.line({12, size.y - 13}, {55, size.y - 13}, ink);
    canvas.line({size.x - 55, 13}, {size.x - 12, 13}, ink);
}

}


ChapterReader& ChapterReader::open(Node& from, const StoryLogic::Chapter& chapter) {
    return from.top().add<Layer>(LAYER).add<ChapterReader>(chapter);
}

ChapterReader::ChapterReader(const StoryLogic::Chapter& chapter) : chapter_(chapter), pages_(StoryPages::split(tr(chapter.body_key))) {
    if (!clip_of(chapter.id).empty()) pages_.insert(pages_.begin(), quoted(tr("story.voice." + chapter.id)));
    cover().pointer(Pointer::Stop).focus(Focus::All);
    keep_focus(true);
}

Text ChapterReader::clip_of(const Text& chapter) {
    const Text clip = LINES.text(chapter);
    return AudioHub::voice_path(clip).empty() ? Text() : clip;
}

// --- what it is made of

void ChapterReader::build() {
    add<ColourRect>(palette::GRAPHITE.with_alpha(DARK)).cover();
    add_picture();
    add<Node>().cover().pointer(Pointer::Ignore).backdrop(true);
    add_header();
    add_text();
    show_page(0);
    resized();
    grab_focus();
    UiKit::fade(*this, 0, 1);
}

void ChapterReader::add_picture() {
    picture_ = &add<TextureRect>(IllustrationAtlas::texture("story", chapter_.id), PictureFit::Stretch);
    foreground_ = &add<Drawing>(draw_foreground).cover();
}

void ChapterReader::add_header() {
    shade_ = &add<Drawing>(draw_shade);
    header_ = &add<Margin>(u(PADDING));
    head_ = &header_->add<Box>(false, u(10));
    auto& title = head_->add<Label>(tr(chapter_.title_key)).wrap().expand_x().center_y();
    UiKit::style_label(title, UiKit::Role::H2);
    auto& row = head_->add<Row>(u(14));
    counter_ = &row.add<Label>().center_y();
    UiKit::style_label(*counter_, UiKit::Role::Mono, palette::CYAN);
    row.spacer();
    add_button(row, "story.legend.close", "Close").pressed.connect(this, [this] { close(); });
}

void ChapterReader::add_text() {
    panel_ = &add<NeonPanel>().padding(u(PADDING) / KEPT).white_tick(false).fill_alpha(0.86f);
    auto& column = panel_->add<Column>(u(12));
    scroll_ = &column.add<Scroll>().expand();
    text_ = &scroll_->add<Label>().wrap().line_spacing(4).text_align(Align::Begin, Align::Begin).name("Page");
    text_->style({UiKit::FONT_REGULAR, HubKit::fs(LETTERS), palette::WHITE});

    Text listen = fmt("%s · %s", tr("story.legend.listen"), tr(MissionLogic::crew(chapter_.speaker).name_key));
    auto& foot = column.add<Row>(u(10)).upright_below(u(SIDE_BY_SIDE));
    auto& aloud = foot.add<Flow>(u(10)).expand_x();
    listen_ = &add_button(aloud, "story.legend.listen", "Listen").text(listen);
    listen_->pressed.connect(this, [this] {
        hush();
        AudioHub::voice(clip_of(chapter_.id), VOICE_PRIORITY, "story_legend", true);
    });
    read_ = &add_button(aloud, "story.legend.tts", "ReadAloud");
    read_->pressed.connect(this, [this] { read_aloud(); });
    find_narrator();
    every(1, [this] { find_narrator(); });             // the system lists its voices after the first question

    auto& buttons = foot.add<Row>(u(10));
    back_ = &add_button(buttons, "story.legend.previous", "Back");
    back_->pressed.connect(this, [this] { back(); });
    next_ = &add_button(buttons, "story.legend.next", "Next", NeonButton::Primary).min_width(u(NEXT)).expand_x();
    next_->pressed.connect(this, [this] { next(); });
}

// --- where it stands

void ChapterReader::resized() {
    if (!panel_ || width() < 10) return;

    place_picture();
    place_header();
    place_text();
}

void ChapterReader::place_picture() {
    const Vec2 natural = picture_->texture().size();
    if (natural.x <= 0) return;

    const Vec2 drawn = natural * std::max(width() / natural.x, height() / natural.y);
    const float x = clamp(width() / 2 - drawn.x * focus_of(chapter_.id), width() - drawn.x, 0.0f);
    picture_->rect({{x, (height() - drawn.y) / 2}, drawn});
}

void ChapterReader::place_header() {
    head_->upright(width() < height());
    const float wide = width() - 2 * INSET;
    header_->rect({INSET, INSET, wide, header_->least_height(wide)});
    shade_->rect({0, 0, width(), SHADE * header_->rect().bottom()});
}

// As high as the page needs. It grows upwards, so that the buttons stay where they are.
void ChapterReader::place_text() {
    const float wide = std::min(width() - 2 * INSET, u(WIDEST));
    const float needed = text_->least_height(wide - 2 * u(PADDING));
    scroll_->min_height(std::min(needed, MOST_TEXT * height()));

    const float high = panel_->least_height(wide);
    panel_->rect({std::round((width() - wide) / 2), height() - INSET - high, wide, high});
}

// --- turning pages

void ChapterReader::show_page(int page) {
    hush();
    page_ = clamp(page, 0, last());
    text_->text(text::trim(pages_[size_t(page_)]));
    scroll_->value({});
    counter_->text(fmt("%d / %d", page_ + 1, pages_.size()));
    listen_->visible(page_ == 0 && !clip_of(chapter_.id).empty());
    back_->enabled(page_ > 0);
    next_->text(tr(page_ == last() ? "story.legend.done" : "story.legend.next"));
    place_text();
    turn_page();
}

void ChapterReader::turn_page() {
    turning_.finish();
    if (UiKit::reduce_motion()) return;

    const double reading = clamp(PER_LETTER * double(text::length(text_->text())), SHORTEST, LONGEST);
    turning_ = animate();
    turning_.run(0, 1, reading, [this](float share) { text_->shown_share(share); });
    turning_.run(DIM_TEXT, 1, BRIGHTEN, [this](float level) { text_->opacity(level); }).ease(Ease::SineOut);
    turning_.run(DIM_PICTURE, 1, BRIGHTEN, [this](float level) { picture_->opacity(level); }).ease(Ease::SineOut);
    turning_.run(1, 0, MOVE, [this](float away) {
        picture_->scale(1 + (NEARER - 1) * away).motion({ASIDE * away, 0});
        foreground_->motion({-ASIDE * away, 0});
    }).ease(Ease::SineOut);
}

void ChapterReader::next() {
    if (page_ == last()) close();
    else show_page(page_ + 1);
}

void ChapterReader::close() {
    if (std::exchange(closing_, true)) return;

    pointer(Pointer::Ignore);
    UiKit::fade(*this, opacity(), 0, UiKit::D_EXIT, [layer = Handle<Node>(parent())] {
        if (layer) layer->free();
    });
}

// --- reading aloud

void ChapterReader::find_narrator() {
    if (narrator_.empty())
        for (const Text& voice : speech::voices(text::split(translations::locale(), "_").front())) {
            Text name = text::lower(voice);
            if (text::has(name, "child") || text::has(name, "kid")) continue;
            narrator_ = voice;
            break;
        }
    if (read_->visible() == !narrator_.empty()) return;
    read_->visible(!narrator_.empty());
    resized();
}

void ChapterReader::read_aloud() {
    hush();
    turning_.finish();
    speech::speak(text_->text(), narrator_, VOLUME, 1, SPEED);
    reading_ = true;
}

// Only what it has begun itself: others may speak, too.
void ChapterReader::hush() {
    if (std::exchange(reading_, false)) speech::stop();
}

void ChapterReader::notified(Notice notice) {
    if (notice == Notice::Paused) hush();              // a hidden page makes no sound
    if (notice != Notice::WindowResized || closing_ || UiKit::still_suits(pixel_)) return;
    later_once("anew", [this] {                        // a phone was folded
        parent()->add<ChapterReader>(chapter_).show_page(page_);
        free();
    });
}

void ChapterReader::leaving() { hush(); }

// --- what players do

bool ChapterReader::input_last(const Event& event) { return !closing_ && turn_by_key(*this, event); }
