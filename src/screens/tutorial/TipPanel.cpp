#include "screens/tutorial/TipPanel.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "platform/tree/Stage.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/missions/MissionAim.h"
#include "rules/missions/MissionLogic.h"
#include "rules/npc/NpcLogic.h"

#include <algorithm>
#include <cmath>

namespace {

using UiKit::Role;

constexpr float LEAST_BUTTON = 84, BUTTON_HEIGHT = 36, ICON_BUTTON = 26, ICON = 22;
constexpr float FACE = 62, FACE_PHONE = 32, FACE_GAP = 10, SIDES = 4;
constexpr float APART = 24;                            // hint and reward, where both fit into one line
constexpr float NARROW = 760;
constexpr int LINES = 2, LINES_EXPANDED = 4, LINES_EXPANDED_PHONE = 5;
constexpr std::string_view SENTENCE_ENDS[] = {". ", "! ", "? ", "。", "！", "？"};
constexpr float PHONE_TEXT = 180;                      // pixels that a text may take on a phone

}


TipPanel::TipPanel() : Fluent(palette::NEON_BLUE) { name("TipPanel"); }

void TipPanel::build_panel() {
    padding(UiKit::touchable(UiKit::is_phone() ? 9 : 6) / 0.7f).glow(0.35f).white_tick(false).fill_alpha(0.84f);
    auto& all = add<Margin>(SIDES, 0).add<Row>(FACE_GAP);
    if (!UiKit::is_phone()) face_ = &all.add<NpcPortrait>().min_size(FACE, 1.12f * FACE).center_y().pointer(Pointer::Pass);
    auto& column = all.add<Column>(UiKit::touchable(5)).expand_x();
    add_head(column);
    column.add<Drawing>([](Canvas& canvas, Vec2 size) {
        canvas.rect({0, 0, size.x, 1}, palette::LINE);
        canvas.rect({0, 0, std::min(0.3f * size.x, 120.0f), 1}, palette::CYAN.with_alpha(0.8f));
    }).min_height(1);
    add_texts(column);
    if (!UiKit::is_flat_phone()) return;
    buttons_->move_to(all);                            // a low window has no line for them alone
    go_->move_to(all);
}

void TipPanel::add_head(Node& in) {
    auto& head = in.add<Row>(UiKit::touchable(6));         // some icons turn
    float side = UiKit::on_phone(40, ICON_BUTTON);
    if (UiKit::is_phone()) {
        const float face = UiKit::touchable(FACE_PHONE);
        face_ = &head.add<NpcPortrait>().min_size(face, 1.12f * face).center_y().pointer(Pointer::Pass);
    }
    icon_ = &head.add<NeonIcon>("info", UiKit::touchable(ICON)).animated().center_y();
    title_ = &head.add<Label>().wrap().expand_x().center_y();
    title_->style({UiKit::font_tracked(UiKit::FONT_DISPLAY, 1), UiKit::font_size(Role::Caption) + UiKit::touchable(1), palette::CYAN});

    buttons_ = &head.add<Row>(UiKit::touchable(3)).center_y();
    auto sign = [&](SignButton::Sign what) -> SignButton& { return buttons_->add<SignButton>(what).min_size(side, side).center_y(); };
    more_ = &sign(SignButton::More);
    previous_ = &sign(SignButton::Previous);
    counter_ = &UiKit::style_label(buttons_->add<Label>().center_y(), Role::Caption, palette::MUTED);
    next_ = &sign(SignButton::Next);
    auto& hide = sign(SignButton::Hide).tooltip(tr("tips.ui.hide")).accessible(tr("tips.ui.hide"));

    more_->pressed.connect(this, [this] { expand(!expanded_); });
    previous_->pressed.connect(this, [this] { turned(-1); });
    next_->pressed.connect(this, [this] { turned(1); });
    hide.pressed.connect(this, [this] { hidden_by_player(); });
}

void TipPanel::add_texts(Node& in) {
    const bool phone = UiKit::is_phone();
    row_ = &in.add<Row>(UiKit::touchable(10));
    scroll_ = &row_->add<Scroll>(Scrolling::Off, phone ? Scrolling::Automatic : Scrolling::WithoutBar).expand_x().center_y();
    texts_ = &scroll_->add<HubKit::Pressable>().focus(Focus::None);
    texts_->pressed.connect(this, [this] { expand(!expanded_); });
    auto& column = texts_->add<Column>(UiKit::touchable(2));
    auto line = [](Node& place, const Colour& colour, float smaller = 0) -> Label& {
        return place.add<Label>().style({UiKit::FONT_REGULAR, UiKit::font_size(Role::Body) - smaller, colour}).wrap();
    };
    text_ = &line(column, palette::WHITE.with_alpha(0.95f));
    asides_ = &column.add<Row>(UiKit::touchable(2));
    hint_ = &line(*asides_, palette::CYAN).expand_x();

    fact_row_ = &column.add<Row>(7);
    fact_row_->add<ColourRect>(palette::LILAC).min_width(3);
    fact_ = &line(*fact_row_, palette::LILAC_SMALL, 1).expand_x();

    foot_ = phone ? &in.add<Row>(UiKit::touchable(10)) : row_.get();
    Node& last = phone ? static_cast<Node&>(*foot_) : *asides_;
    reward_ = &last.add<Label>().style({UiKit::FONT_BOLD, UiKit::font_size(Role::Body) - 1, palette::ORANGE});
    if (phone) reward_->wrap().expand_x().center_y();
    go_ = &foot_->add<NeonButton>(Text(), NeonButton::Primary, palette::NEON_BLUE).center_y().align_x(Align::End).least_height(0);
    go_->text_size(UiKit::font_size(Role::Body)).min_size(UiKit::touchable(LEAST_BUTTON), UiKit::on_phone(44, BUTTON_HEIGHT));
    go_->pressed.connect(this, [this] { acted(); });
}


Text TipPanel::step_title() {
    const auto [number, total] = MissionLogic::progress();
    Text step = fmt(tr("mission.ui.step"), number, total);
    return capitals(fmt("%s  ·  %s", step, tr(MissionLogic::active_step().title_key)));
}

TipPanel::Action TipPanel::action(const TipPages& pages, const Text& screen, const Destination& way) {
    if (pages.empty()) return None;
    if (pages.current()->kind == TipPages::Page::Tip) return Understood;
    if (MissionLogic::active_step().condition.type() == "ack") return Understood;
    return way.empty() || way == Destination{screen} ? None : Go;
}

void TipPanel::show_page(const TipPages& pages, const Text& screen, const Destination& way) {
    const TipPages::Page* page = pages.current();
    if (!page || !title_) return;

    mission_ = page->kind == TipPages::Page::Mission;
    const Text key = mission_ ? MissionLogic::active_step().title_key : page->id;
    if (!(key == key_)) expanded_ = false;
    key_ = key;
    mission_ ? show_mission() : show_tip(page->id);
    Row& beside = mission_ ? *foot_ : *row_;           // a tip on a phone takes no line for its button
    if (UiKit::is_phone() && go_->parent() != &beside) go_->move_to(beside);
    foot_->visible(mission_ || foot_.get() == row_.get());

    bool several = pages.count() > 1;
    counter_->text(fmt("%d / %d", pages.index() + 1, pages.count())).visible(several);
    previous_->visible(several).tooltip(tr("tips.ui.prev")).accessible(tr("tips.ui.prev")).enabled(pages.index() > 0);
    next_->visible(several).tooltip(tr("tips.ui.next")).accessible(tr("tips.ui.next")).enabled(pages.index() + 1 < pages.count());

    const Action action = TipPanel::action(pages, screen, way);
    go_->visible(action != None);
    go_->text(action != Go ? tr("tips.ui.got_it") : way.screen == screen ? tr("rc.go") : tr("ui.screen." + way.screen) + "  ›");
}

void TipPanel::show_mission() {
    const MissionLogic::Step step = MissionLogic::active_step();
    const MissionLogic::Member& speaker = MissionLogic::crew(step.speaker);
    icon_->hide();
    face_->visible(!speaker.empty());
    face_->set_npc(NpcLogic::get_npc(speaker.id));
    face_->tooltip(fmt("%s · %s", tr(speaker.name_key), tr(speaker.role_key)));
    title_->text(step_title()).colour(palette::CYAN);
    const Record named = {{"place", GalaxyGen::ensure().at(MissionAim::star_of(step.condition)).name()}};
    show_texts(fill(tr(step.text_key), named), fill(tr(step.hint_key), named), step.reward.reward_text(), {});
}

void TipPanel::show_tip(const Text& id) {
    const TipLogic::Tip& tip = TipLogic::tip(id);
    face_->hide();
    icon_->show();
    icon_->icon(tip.icon);
    const bool warns = tip.accent == palette::ORANGE || tip.accent == palette::RED;
    title_->text(capitals(tr(tip.title_key))).colour(warns ? tip.accent : palette::CYAN);

    const bool with_fact = TipLogic::real_enabled() && !tip.real_key.empty();
    const Text fact = with_fact ? labelled(capitals(tr("tips.ui.real_title")), tr(tip.real_key)) : Text();
    show_texts(tr(tip.text_key), {}, {}, fact);
}

void TipPanel::show_texts(const Text& text, const Text& hint, const Text& reward, const Text& fact) {
    text_->text(text).visible(!text.empty());
    hint_->text(hint).visible(!hint.empty());
    reward_->text(fmt(tr("mission.reward"), reward)).visible(!reward.empty());
    asides_->visible(!hint.empty() || (!reward.empty() && !UiKit::is_phone()));
    fact_->text(fact);
    fact_row_->visible(!fact.empty() && (expanded_ || !UiKit::is_handheld()));
}


// Longer texts are cut. On phones what a mission asks is whole as far as the screen allows.
float TipPanel::text_limit(float content, float line) const {
    bool phone = UiKit::is_phone();
    int lines = !expanded_ ? LINES : phone ? LINES_EXPANDED_PHONE : LINES_EXPANDED;
    float limit = float(lines) * line + (expanded_ ? 4 : 2);
    const float most = std::min(UiKit::touchable(PHONE_TEXT), stage().size().y / (expanded_ ? 2 : 4));
    if (UiKit::is_handheld() && mission_) limit = std::max(limit, most);
    return content <= limit + 3 ? content : limit;
}

float TipPanel::fit(float width) {
    if (!scroll_) return 0;

    float spacing = UiKit::is_phone() || width < NARROW ? 0 : -2, size = UiKit::font_size(Role::Body);
    for (Label* label : {text_.get(), hint_.get(), fact_.get()}) label->line_spacing(spacing);

    float frame = 2 * std::max(6.0f, UiKit::touchable(UiKit::is_phone() ? 9 : 6));
    float room = width - frame - 2 * SIDES;
    if (!UiKit::is_phone() && face_->visible()) room -= FACE + FACE_GAP;
    if (go_->visible() && !(UiKit::is_phone() && mission_)) room -= go_->least_width() + UiKit::touchable(10);
    if (buttons_->parent() == go_->parent()) {
        more_->visible(expanded_ || !mission_);        // what a mission asks is hardly ever cut
        room -= buttons_->least_width() + FACE_GAP;
    }
    asides_->upright_below(UiKit::FONT_REGULAR.width(hint_->text(), size) + APART + reward_->least_width());
    float content = texts_->least_height(std::max(room, 80.0f));
    float shown = std::round(text_limit(content, UiKit::FONT_REGULAR.line_height(size)));
    bool more = content > shown + 3 || (!fact_->text().empty() && !fact_row_->visible());
    if (content > shown + 3 && !expanded_ && !mission_) end_with_sentence(std::max(room, 80.0f), shown);
    more_->visible(more || expanded_).sign(expanded_ ? SignButton::Less : SignButton::More);
    Text tip = tr(expanded_ ? "tips.ui.collapse" : "tips.ui.expand");
    more_->tooltip(tip).accessible(tip);
    texts_->enabled(more || expanded_);
    scroll_->min_height(shown);
    scroll_->value({});
    return least_height(width);
}

// What is folded does not stop in the middle of one, unless the first is too long.
void TipPanel::end_with_sentence(float width, float most) {
    const Text all = text_->text();
    for (size_t end = all.view().size(); end > 0; --end) {
        const std::string_view begun = all.view().substr(0, end);
        const bool ends = std::any_of(std::begin(SENTENCE_ENDS), std::end(SENTENCE_ENDS), [&](auto mark) { return begun.ends_with(mark); });
        if (ends && text_->text(begun).least_height(width) <= most) return;
    }
    text_->text(all);
}

void TipPanel::expand(bool on) {
    expanded_ = on;
    resized_by_player();
}

void TipPanel::slide_page(int from) { UiKit::reveal(*row_, {8.0f * float(from), 0}, 0.18); }
