#include "screens/hub/Dashboard.h"

#include "base/numbers.h"
#include "base/preferences.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "rules/shop/ShopLogic.h"
#include "screens/shop/TaskBoost.h"

using namespace palette;
using HubKit::fs;
using HubKit::u;
using HubWidgets::Role;

namespace {

constexpr float TEXT_LEFT = 32, LEAST_LINE = 34, MOST_LINE = 46, LINE_GAP = 2;
constexpr float BANNER_ROOM = 72;                      // that words leave to the picture
constexpr const char *PREFERENCES = "hub_widgets", *ART = "assets/art/hub/hq_overview.webp";
constexpr Vec2 ART_CELL = {384, 160};
constexpr int ART_COLUMNS = 2, BOX_CELLS = 4;

float least_line() { return std::round(UiKit::for_thumb(u(LEAST_LINE))); }

Colour title_colour(const Text& id) {
    if (id == "queue") return Colour::hex(0x61d9e8);
    if (id == "fleet") return Colour::hex(0x84b5ff);
    return id == "goals" ? Colour::hex(0xc5a3f2) : Colour::hex(0xf0c286);
}

Colour tone_colour(const Text& tone, const Colour& plain) {
    if (tone == "danger") return RED;
    if (tone == "warn") return ORANGE;
    return tone == "lit" ? CYAN : plain;
}

bool any_of_tone(const HubDash::Content& content, const char* tone) {
    for (const HubDash::Line& line : content.lines)
        if (line.tone == tone) return true;
    return false;
}

// Four signs between two hairlines part the advice from the overview.
void draw_signals(Canvas& canvas, Vec2 size) {
    static const std::vector<Vec2> signs[] = {{{0.5f, 0.05f}, {1, 0.95f}, {0, 0.95f}, {0.5f, 0.05f}},
                                              {{0.15f, 0.05f}, {0.15f, 0.95f}, {0.85f, 0.6f}, {0.5f, 0.05f}, {0.15f, 0.05f}},
                                              {{0.1f, 0.05f}, {0.9f, 0.05f}, {0.1f, 0.95f}, {0.9f, 0.95f}}};
    const Colour line = HubKit::EDGE.with_alpha(0.7f);
    float side = u(10), step = u(22), x = size.x / 2 - 1.5f * step, cy = size.y / 2;
    canvas.line({0, cy}, {x - step, cy}, line);
    canvas.line({x + 4 * step, cy}, {size.x, cy}, line);
    canvas.circle({x, cy}, side / 2, WHITE, 1.2f);
    canvas.disc({x, cy}, u(1.5), WHITE);
    for (std::vector<Vec2> sign : signs) {
        x += step;
        for (Vec2& point : sign) point = Vec2{x - side / 2, cy - side / 2} + point * side;
        canvas.polyline(sign, MUTED.with_alpha(0.7f), 1.2f);
    }
}

}

// --- the whole

void Dashboard::build() {
    now_ = &add<DashLine>(true).hide();
    add<Drawing>(draw_signals).min_size(u(96), u(18)).pointer(Pointer::Ignore);
    grid_ = &add<HubWidgets::AutoGrid>(300.0f, UiKit::is_phone() ? 1 : 2);
    for (Text id : HubDash::IDS) boxes_.push_back(&grid_->add<DashBox>(id).expand_x());
    refresh();
}

void Dashboard::tick() {
    if (visible_in_tree()) refresh();
}

void Dashboard::refresh() {
    if (boxes_.empty()) return;

    HubDash::Line now = HubDash::now_action();
    now_->set_data(now);
    now_->visible(!now.empty());
    boxes_[0]->apply(HubDash::queue_data());

    const HubDash::Line threat = HubDash::threat_data();
    HubDash::Content fleet = HubDash::fleet_data();
    if (!threat.empty()) {
        fleet.lines.insert(fleet.lines.begin(), threat);
        fleet.summary = threat.sum + (threat.sum.empty() || fleet.summary.empty() ? "" : " · ") + fleet.summary;
    }
    boxes_[1]->apply(fleet);
    boxes_[2]->apply(HubDash::goals_data());
    boxes_[3]->apply(HubDash::res_data());
}

void Dashboard::fill_height(float height) {
    if (boxes_.empty()) return;

    for (auto& box : boxes_) box->line_height(0);
    int columns = std::max(grid_->columns(), 1), lines = 0, highest = 0;
    for (int i = 0; i < int(boxes_.size()); ++i) {
        if (i % columns == 0) highest = 0;
        int own = boxes_[size_t(i)]->folded() ? 0 : boxes_[size_t(i)]->lines_shown();
        lines += std::max(own - highest, 0);
        highest = std::max(highest, own);
    }
    float spare = height - least_height(width());
    if (lines == 0 || spare <= 0) return;
    for (auto& box : boxes_) box->line_height(std::floor(least_line() + spare / float(lines)));
}

// --- a box

DashBox::DashBox(const Text& id) : id_(id) {
    StyleBox look;
    look.fill = {0.025f, 0.055f, 0.11f, 0.68f};
    look.border = Colour::hex(0x304764);
    style(look.all_borders(1).all_radii(u(10)).all_margins(std::round(u(9))));
    pointer(Pointer::Pass);
}

bool DashBox::is_collapsed(const Text& id) { return preferences::get(PREFERENCES, "c_" + id, UiKit::is_phone()).flag(); }

void DashBox::set_collapsed(const Text& id, bool folded) {
    preferences::set(PREFERENCES, "c_" + id, folded);
    preferences::save();
}

void DashBox::build() {
    auto& column = add<Column>(u(6));
    add_header(column);
    body_ = &column.add<Column>(u(LINE_GAP)).expand_y();
    auto& room = body_->add<Margin>(u(TEXT_LEFT), u(4), u(4), u(4));
    empty_ = &HubWidgets::lbl(room, tr("ui.hubw.empty." + id_), Role::Body, MUTED).font_size(fs(14));
    lines_ = &body_->add<DashLines>().expand();
    if (id_ == "queue") add_queue_buttons();
    fold(is_collapsed(id_));
}

void DashBox::add_header(Node& column) {
    auto& header = column.add<HubKit::Pressable>().min_height(u(52)).accessible(tr("ui.hubw." + id_));
    banner_ = &header.add<DashBanner>(id_);
    auto& row = header.add<Margin>(u(5), 0, u(4), 0).add<Row>(u(11));
    chevron_ = &row.add<Drawing>([this](Canvas& canvas, Vec2 size) {
        HubKit::chevron(canvas, size / 2, 0.28f * size.x, !folded_, MUTED.with_alpha(0.95f), std::max(1.4f, u(1.6)));
    }).min_size(u(16), u(16)).center_y().pointer(Pointer::Ignore);

    auto& texts = row.add<Column>(1).expand_x().center_y();
    title_ = &HubWidgets::title(texts, tr("ui.hubw." + id_)).wrap(Wrap::None).shorten().font_size(fs(17)).pointer(Pointer::Ignore);
    summary_ = &HubWidgets::lbl(texts, "", Role::Caption, MUTED).lines_at_most(2).font_size(fs(14)).pointer(Pointer::Ignore);
    row.add<Node>().min_width(u(BANNER_ROOM)).pointer(Pointer::Ignore);
    header.pressed.connect(this, [this] {
        fold(!folded_);
        set_collapsed(id_, folded_);
    });
}

void DashBox::add_queue_buttons() {
    screens_ = &HubWidgets::hbox(*body_, 6);
    for (auto [screen, icon] : Record{{"colony", "build"}, {"research", "research"}}) {
        auto& button = HubWidgets::btn(*screens_, tr("ui.screen." + screen), icon, false, true);
        button.pressed.connect(this, [to = screen] { Navigator::go({to}); });
    }
    auto& room = body_->add<Margin>(0, u(6), 0, 0);
    boost_ = &HubWidgets::btn(room, tr("shop.cat.boosters"), "time", false, true).min_height(u(44));
    boost_->pressed.connect(this, [] { Navigator::open_hub("boosters"); });
    boost_room_ = &room.hide();
}

void DashBox::fold(bool folded) {
    folded_ = folded;
    body_->visible(!folded);
    summary_->visible(folded);
    banner_->opacity(folded ? 0.5f : 1);               // the summary may run over it
    chevron_->redraw();
}

void DashBox::line_height(float height) { lines_->wished(height); }

void DashBox::apply(const HubDash::Content& content) {
    title_->colour(any_of_tone(content, "danger") ? RED : any_of_tone(content, "warn") ? ORANGE : title_colour(id_));
    Text first = content.lines.empty() ? empty_->text() : content.lines.front().text;
    summary_->text(content.summary.empty() ? first : content.summary);
    empty_->parent()->visible(content.lines.empty());
    lines_->visible(!content.lines.empty());
    if (screens_) screens_->visible(content.lines.empty());
    if (boost_room_) boost_room_->visible(content.boostable);

    lines_shown_ = int(content.lines.size());
    for (size_t i = 0; i < std::max(made_.size(), content.lines.size()); ++i)
        show_line(i, i < content.lines.size() ? &content.lines[i] : nullptr);
}

// Lines are made when first needed and hidden when not; in the queue each has its own button.
void DashBox::show_line(size_t index, const HubDash::Line* data) {
    if (index == made_.size()) {
        auto& holder = lines_->add<Row>();
        auto& line = holder.add<DashLine>().expand_x();
        made_.push_back({&holder, &line, id_ == "queue" ? &holder.add<TaskBoost>() : nullptr});
    }
    Made& made = made_[index];
    made.holder->visible(data != nullptr);
    if (!data) return;
    made.line->set_data(*data);
    if (made.boost) made.boost->bind_task(ShopLogic::find_task(data->task));
}

// --- lines

DashLine::DashLine(bool lit) : lit_(lit) {
    pressed.connect(this, [this] { Navigator::go(Destination(line_.to)); });
}

void DashLine::set_data(const HubDash::Line& line) {
    if (line == line_) return;

    if (line.icon != line_.icon) picture_ = HubKit::painted(line.icon);
    line_ = line;
    tooltip(line.tip);
    accessible(line.text, line.right);
    enabled(!line.to.empty());
    redraw();
}

void DashLine::draw(Canvas& canvas) {
    if (line_.empty()) return;

    float inset = lit_ ? u(9) : 0, left = inset + u(TEXT_LEFT), right = width() - inset - u(4);
    if (lit_) HubKit::light_bar(canvas, area(), HubKit::glass(canvas, area(), 0.55f), 0.8f);

    Colour icon = tone_colour(line_.tone, HubKit::rovideze(2)), colour = tone_colour(line_.tone, WHITE.with_alpha(0.9f));
    float cy = height() / 2 - (line_.ratio >= 0 ? 2 : 0), side = u(20);
    HubKit::draw_glyph(canvas, line_.icon, picture_, {inset + u(4), cy - side / 2, side, side}, icon, 0.4f);

    float aside = UiKit::FONT_MONO.width(line_.right, fs(12)), room = right - aside - u(8) - left;
    const bool whole = UiKit::FONT_REGULAR.width(line_.text, fs(13)) <= room;      // else it takes two smaller lines
    const float size = fs(whole ? 13 : 11);
    const std::vector<Text> words = break_text(UiKit::FONT_REGULAR, size, line_.text, room, 2).lines;
    for (size_t i = 0; i < words.size(); ++i)
        HubKit::draw_text(canvas, UiKit::FONT_REGULAR, left, cy + 1.15f * size * (float(i) - float(words.size() - 1) / 2), words[i], size,
                          colour);
    HubKit::draw_text(canvas, UiKit::FONT_MONO, right - aside, cy, line_.right, fs(12), colour);
    if (line_.ratio >= 0) draw_bar(canvas, left, right, tone_colour(line_.tone, HubKit::rovideze(1)));
}

// Only its tip shines, so that twenty bars whisper and still can be read.
void DashLine::draw_bar(Canvas& canvas, float left, float right, const Colour& colour) const {
    float thick = std::max(u(3), 2.0f), y = height() - 3 - thick / 2 - (lit_ ? u(2) : 0);
    canvas.line({left, y}, {right, y}, HubKit::TRACK, thick);
    if (line_.ratio <= 0.005) return;
    float length = std::max(thick, (right - left) * float(clamp(line_.ratio, 0.0, 1.0)));
    Vec2 points[] = {{left, y}, {left + 0.7f * length, y}, {left + length, y}};
    Colour colours[] = {colour.with_alpha(0.38f), colour.with_alpha(0.72f), colour};
    canvas.polyline(points, colours, thick);
}

void DashLines::wished(float height) {
    if (height == wished_) return;
    wished_ = height;
    content_changed();
}

int DashLines::count() {
    int count = 0;
    for ([[maybe_unused]] Node& line : members()) ++count;
    return count;
}

float DashLines::content_height(float) {
    float each = clamp(wished_, least_line(), std::round(u(MOST_LINE)));
    return float(count()) * (each + LINE_GAP);
}

// A box beside a longer one ends where that one ends, as far as its lines may grow.
void DashLines::arrange(Vec2 size) {
    int lines = count();
    float share = std::floor(size.y / float(std::max(lines, 1))) - LINE_GAP, y = 0;
    float each = clamp(share, least_line(), std::round(u(MOST_LINE)));
    for (Node& line : members()) {
        place(line, {0, y, size.x, each});
        y += each + LINE_GAP;
    }
}

// --- pictures

DashBanner::DashBanner(const Text& id, float alpha) : cell_(0), alpha_(alpha) {
    static const List cells = List::of("queue", "fleet", "goals", "res", "rank", "weekly");
    cell_ = int(std::max<int64_t>(cells.find(id), 0));
    Vec2 at = {float(cell_ % ART_COLUMNS) * ART_CELL.x, float(cell_ / ART_COLUMNS) * ART_CELL.y};
    if (Texture all = Texture::load(ART)) picture_ = all.cell({at, ART_CELL});
    pointer(Pointer::Ignore);
}

void DashBanner::draw(Canvas& canvas) {
    float wide = std::min(width(), height() * (cell_ < BOX_CELLS ? 3.5f : 2.4f)), high = std::min(height(), wide / 2.4f);
    if (!picture_ || wide <= 0) return;
    float strip = std::min(ART_CELL.y, ART_CELL.x * high / std::max(wide, 1.0f));
    Rect part = {0, (ART_CELL.y - strip) / 2, ART_CELL.x, strip};
    canvas.texture_part(picture_, {width() - wide, (height() - high) / 2, wide, high}, part, {1, 1, 1, alpha_});
}
