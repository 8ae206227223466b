#include "screens/story/StoryPanel.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "kit/audio/AudioHub.h"
#include "kit/hub/HubWidgets.h"
#include "kit/pictures/IllustrationAtlas.h"
#include "kit/resources/ReqLink.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyWay.h"
#include "rules/missions/MissionLogic.h"
#include "rules/npc/NpcLogic.h"
#include "rules/research/ResearchLogic.h"
#include "screens/events/ChoiceButton.h"
#include "screens/npc/NpcPortrait.h"

using HubKit::u;
using HubWidgets::Role;
using StoryLogic::Chapter;

namespace {

constexpr float PICTURE_HEIGHT = 148, PICTURE_WIDTH = 263, SIDE_BY_SIDE = 560, GLYPH = 44, FACE = 56, BUTTON = 48;
constexpr int VOICE_PRIORITY = 25;

Text name_of(const Text& speaker) { return tr(MissionLogic::crew(speaker).name_key); }

// Nowhere for what only takes time, or an answer.
Destination way_to(const Record& wanted) {
    const Text type = wanted.text("type");
    if (type == "any") return way_to(wanted.list("of").at(0));
    if (type == "research") return ResearchLogic::way_to_level(wanted.text("dir"));
    if (type == "research_total") return ResearchLogic::way_to_level(ResearchLogic::ALL_DIRECTIONS);
    return type == "time" || type == "flag" ? Destination() : DailyWay::of({.kind = type});
}

// Two who speak as one have no face.
void add_speaker(Node& in, const Text& speaker) {
    const NpcLogic::Person& who = NpcLogic::get_npc(speaker);
    if (who.empty()) in.add<NeonIcon>(StoryLogic::portrait(speaker), u(GLYPH)).ring().center_y();
    else in.add<NpcPortrait>().min_size(u(FACE), u(1.12f * FACE)).center_y().set_npc(who);
}

}

void StoryPanel::build() {
    if (meta().has("unfolded")) open_ = meta().record("unfolded");     // made anew when a phone is turned
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    every(1, [this] {
        if (visible_in_tree()) show_objective();
    });
    refresh();
}

// Whoever comes for a reward finds it open, also that of an earlier chapter.
void StoryPanel::shown() {
    if (StoryLogic::unclaimed_count() == 0 || StoryLogic::can_claim(StoryLogic::current().id)) return;

    for (const Chapter& chapter : StoryLogic::chapters()) {
        if (!StoryLogic::can_claim(chapter.id)) continue;
        if (!open_.flag(chapter.id)) unfold(chapter.id);
        return show_row(chapter.id);
    }
}

void StoryPanel::refresh() {
    if (!in_tree()) return;

    const Record state = StoryLogic::state();
    const List told = List::of(state.get("unlocked"), state.get("choices"), state.get("claimed"));
    if (!shown_.anew(Sim::started(), told, open_, UiKit::is_phone(), u(1))) return show_objective();

    free_children();
    if (!Sim::started()) {
        add<HubKit::EmptyState>("shop.story_book", tr("rating.no_game"), tr("ui.hq.hint.story"));
        return;
    }
    if (!meta().flag("hub_embedded")) UiKit::style_header(add<Label>(tr("story.ui.title")));
    const bool over = !StoryLogic::ending().empty();
    if (over) add_ending();
    if (over && going_on_) show_top();                 // whoever gave the last answer looks at the middle of the list
    going_on_ = !over;
    add_current();
    for (const StoryLogic::Act& act : StoryLogic::acts()) add_act(act);
}

void StoryPanel::unfold(const Text& chapter) {
    open_.set(chapter, !open_.flag(chapter));
    meta().set("unfolded", open_);
    later_once("refresh", [this] { refresh(); });
}

// There the current chapter unfolds, however far down its row is.
void StoryPanel::show_top() {
    if (auto* scroll = above<Scroll>()) scroll->glide({}, UiKit::D_SLOW);
}

// The headquarters first put the page back to where it was.
void StoryPanel::show_row(const Text& chapter) {
    after_frames(3, [this, chapter] {
        auto* scroll = above<Scroll>();
        if (Node* row = find(chapter); row && scroll) scroll->reveal_at_top(*row, u(10));
    });
}

// --- how it ended, and where it stands

void StoryPanel::add_ending() {
    const StoryLogic::Ending& ending = StoryLogic::ending_def(StoryLogic::ending());
    auto& row = HubWidgets::card(*this, {}, 0.7f).add<Row>(u(14));
    row.add<NeonIcon>("ach.crown", u(GLYPH)).align_y(Align::Begin);
    auto& column = row.add<Column>(u(6)).expand_x();
    HubWidgets::sec(column, tr("story.ui.ending"));
    HubWidgets::title(column, tr(ending.name_key), Role::H2);
    HubWidgets::lbl(column, tr(ending.text_key));
}

void StoryPanel::add_current() {
    const Chapter& chapter = StoryLogic::current();
    auto& card = HubWidgets::card(*this, {}, 0.35f);
    add_head(card, chapter);
    add_objective(card);
    if (chapter.empty()) return;

    const Text id = chapter.id;
    auto& actions = card.add<Flow>(u(8));
    Text label = tr(open_.flag(id) ? "ui.v5hub.story.hide" : "ui.v5hub.story.read");
    HubWidgets::btn(actions, label, "shop.story_book").name("Read").pressed.connect(this, [this, id] { unfold(id); });
    add_reward(actions, chapter);
    if (open_.flag(id)) add_body(chapter);
}

void StoryPanel::add_head(Node& card, const Chapter& chapter) {
    auto& row = card.add<Row>(u(12));
    if (!chapter.empty()) add_speaker(row, chapter.speaker);

    int64_t number = StoryLogic::chapter(), total = StoryLogic::total();
    auto& words = row.add<Column>(u(2)).expand_x().center_y();
    HubWidgets::lbl(words, fmt(tr("ui.v5hub.story.current"), number), Role::Caption, palette::CYAN);
    if (chapter.empty()) {
        HubWidgets::lbl(words, tr("ui.v5hub.story.not_started"));
    } else {
        HubWidgets::title(words, tr(chapter.title_key), Role::H2);
        HubWidgets::lbl(words, name_of(chapter.speaker), Role::Caption, HubKit::TEXT_SOFT);
    }
    double share = double(number) / double(std::max<int64_t>(total, 1));
    row.add<HubKit::Ring>(68.0f).value(fmt("%d/%d", number, total)).ratio(share).expand_x(0).center_y();
}

void StoryPanel::add_objective(Node& card) {
    const Chapter& next = StoryLogic::next_chapter();
    if (next.empty()) {
        HubWidgets::lbl(card, tr("story.ui.finished"));
        return;
    }
    Text act = tr(StoryLogic::act_def(next.act).name_key);
    const Text chapter = fmt(tr("ui.v5hub.story.next"), StoryLogic::chapter() + 1, act);
    if (UiKit::is_handheld()) HubWidgets::sec(card, chapter);       // no room for both
    else HubWidgets::sec(card, tr("story.ui.objective"), chapter);
    wanted_ = &HubWidgets::vbox(card);
    way_ = &card.add<NeonProgress>(palette::NEON_BLUE);
    ready_ = &HubWidgets::lbl(card, tr("story.ui.ready"), Role::Body, palette::NEON_LIME);
    show_objective();
}

// Changes by itself as the days pass.
void StoryPanel::show_objective() {
    const Chapter& next = StoryLogic::next_chapter();
    if (!wanted_ || next.empty()) return;

    const List wanted = StoryLogic::open_parts(next.unlock);
    const StoryLogic::Progress progress = StoryLogic::cond_progress(next.unlock);
    if (size_t(wanted_->child_count()) != wanted.size()) {
        wanted_->free_children();
        for (size_t i = 0; i < wanted.size(); ++i) HubWidgets::lbl(*wanted_, {}, Role::Body, HubKit::TEXT_SOFT);
    }
    int64_t at = 0;
    for (Label* line : wanted_->children<Label>()) {
        const Record part = wanted.at(at++);
        ReqLink::lead(*line, StoryLogic::hint(part), way_to(part));
    }
    way_->value(progress.have / std::max(progress.need, 1.0)).visible(progress.need > 1);
    ready_->visible(StoryLogic::check_advance());
}

// --- the acts

void StoryPanel::add_act(const StoryLogic::Act& act) {
    const std::vector<const Chapter*> chapters = StoryLogic::chapters_of(act.id);
    const int64_t done = std::count_if(chapters.begin(), chapters.end(), [](auto* one) { return StoryLogic::is_unlocked(one->id); });
    HubWidgets::sec(*this, tr(act.name_key), fmt("%d/%d", done, chapters.size()));
    if (done == 0) {
        Text title = fmt(tr("ui.v5hub.story.act_locked"), chapters.size());
        add<HubKit::ActionCard>("state.locked", title).dim(true).enabled(false);
        return;
    }
    for (const Chapter* chapter : chapters) add_row(*chapter);
}

void StoryPanel::add_row(const Chapter& chapter) {
    const Text id = chapter.id;
    const int64_t number = &chapter - StoryLogic::chapters().data() + 1;
    if (!StoryLogic::is_unlocked(id)) {
        add<HubKit::ActionCard>("state.locked", fmt(tr("story.ui.locked"), number)).dim(true).enabled(false);
        return;
    }
    bool is_current = id == StoryLogic::current().id, pays = StoryLogic::can_claim(id);
    Text icon = pays ? "ach.medal_gold" : is_current ? "ui.play" : "state.done";
    auto& card = add<HubKit::ActionCard>(icon, fmt("%d. %s", number, tr(chapter.title_key)));
    card.subtitle(name_of(chapter.speaker)).selected(is_current, true).name(id);
    if (pays) card.tag({tr("ui.v5hub.story.reward"), "gold", {}});
    else if (StoryLogic::choice_pending(id)) card.tag({tr("ui.v5hub.story.choose"), "lit", {}});
    else card.arrow(true);
    card.pressed.connect(this, [this, id, is_current] {
        unfold(id);
        if (!open_.flag(id)) return;
        if (is_current) show_top();
        else show_row(id);
    });
    if (open_.flag(id) && !is_current) add_body(chapter);
}

// --- one chapter

void StoryPanel::add_body(const Chapter& chapter) {
    auto& card = HubWidgets::card(*this);
    auto& sides = card.add<Row>(u(16)).upright_below(u(SIDE_BY_SIDE));
    add_art(sides, chapter);

    auto& words = sides.add<Column>(u(10)).expand_x();
    if (chapter.id != StoryLogic::current().id) add_reward(words.add<Flow>(u(8)), chapter);
    HubWidgets::lbl(words, tr(chapter.body_key));
    if (!chapter.options.empty()) add_choice(words, chapter);
}

void StoryPanel::add_art(Node& in, const Chapter& chapter) {
    auto& column = in.add<Column>(u(8)).align_y(Align::Begin);
    if (Texture art = IllustrationAtlas::texture("story", chapter.id))
        column.add<TextureRect>(art, PictureFit::Cover).min_size(u(PICTURE_WIDTH), u(PICTURE_HEIGHT)).clip(true, u(8));

    auto& watch = column.add<NeonButton>(tr("story.legend.watch"), NeonButton::Primary, palette::NEON_BLUE);
    watch.least_height(u(BUTTON)).name("ChapterLegend");
    watch.pressed.connect(this, [this, chapter] { ChapterReader::open(*this, chapter); });

    const Text clip = ChapterReader::clip_of(chapter.id);
    if (clip.empty()) return;
    auto& listen = HubWidgets::btn(column, fmt(tr("story.ui.listen_en"), name_of(chapter.speaker)), "ui.play").name("ChapterVoice");
    listen.pressed.connect(this, [clip] { AudioHub::voice(clip, VOICE_PRIORITY, "story", true); });
}

void StoryPanel::add_choice(Node& in, const Chapter& chapter) {
    const Text chosen = StoryLogic::choice_of(chapter.id);
    if (chosen.empty()) {
        HubWidgets::title(in, tr("story.ui.choose"));
        HubWidgets::lbl(in, tr("ui.choice.story_note"), Role::Caption, HubKit::TEXT_SOFT);
    }
    for (const StoryLogic::Option& option : chapter.options) {
        const Text label = tr(option.label_key);
        if (option.id == chosen) HubWidgets::lbl(in, fmt(tr("story.ui.chosen"), label), Role::Body, palette::CYAN);
        if (!chosen.empty()) continue;
        in.add<ChoiceButton>(label).pressed.connect(this, [id = chapter.id, answer = option.id] { StoryLogic::choose(id, answer); });
    }
}

void StoryPanel::add_reward(Node& in, const Chapter& chapter) {
    bool waits = StoryLogic::can_claim(chapter.id);
    HubKit::reward_chips(in, chapter.reward, waits);
    if (waits) HubKit::claim_button(in, tr("ui.v5hub.story.claim"), [id = chapter.id] { StoryLogic::claim(id); }).name("Claim");
    else if (StoryLogic::is_claimed(chapter.id))
        HubWidgets::lbl(in, tr("story.ui.claimed"), Role::Caption, HubKit::TEXT_SOFT, false).center_y();
}
