#include "screens/vessa/DeckGrid.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "kit/Visible.h"
#include "kit/pictures/SpaceBuilderArt.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "screens/colony/art/BuildingArt.h"
#include "screens/colony/art/GroundMaterials.h"
#include "screens/vessa/DeckOrder.h"

namespace {

constexpr double STILL_FRAME = 2;                      // seconds, while nobody is at it
constexpr float SLAB = 0.55f, NAME_ABOVE = 0.3f;         // in half cells: its thickness, and where names float
constexpr Colour SLAB_TOP = Colour::hex(0x1b3f78), SLAB_LEFT = Colour::hex(0x0c2147), SLAB_RIGHT = Colour::hex(0x102b5a);
constexpr Colour PALE_LIGHT = {0.7f, 0.88f, 1, 0.45f};
constexpr Colour SHAFT = {0.02f, 0.05f, 0.12f, 0.9f}, YARD = {0.47f, 0.54f, 0.67f, 0.82f};

Text zone(Cell cell) { return VessaLogic::zone_at(cell); }

// The cell across each side of a diamond, in the order of its corners.
std::array<Cell, 4> neighbours(Cell cell) {
    return {{{cell.x, cell.y - 1}, {cell.x + 1, cell.y}, {cell.x, cell.y + 1}, {cell.x - 1, cell.y}}};
}

CellSize size_of(const Built& module) { return VessaLogic::module_def(module.module).size.turned(module.turned); }

// A building stands on a square; on a long place it takes the middle.
float tile_of(CellSize cells, float half) {
    const int64_t area = cells.width * cells.height;
    return half * (area >= 4 ? 3.8f : area > 1 ? 2.7f : 2);
}

}


DeckGrid::DeckGrid() { pointer(Pointer::Stop).clip(true, 10).expand_x(); }

void DeckGrid::build() {
    floor_ = &add<Drawing>([this](Canvas& canvas, Vec2) { draw_floor(canvas); }).cover().behind(true).pointer(Pointer::Ignore);
    names_ = &add<Drawing>([this](Canvas& canvas, Vec2) { draw_names(canvas); }).cover().pointer(Pointer::Ignore);
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) {
        names_->redraw();                              // they make way for new countdowns
        redraw();
    });
}

void DeckGrid::select(Cell cell) {
    selected_ = cell;
    if (names_) names_->redraw();
    redraw();
}

void DeckGrid::preview(const Text& module, bool turned) {
    preview_ = module;
    preview_turned_ = turned;
    redraw();
}

void DeckGrid::resized() {
    plan_ = DeckPlan::fit(size());
    redraw();
}

void DeckGrid::translated() {
    if (names_) names_->redraw();
}

void DeckGrid::step(double dt) {
    if (!visible_in_tree() || !Sim::started()) return;

    time_ += dt;
    waited_ += dt;
    if (!UiKit::pictures_move() && (!stage().beats() || waited_ < STILL_FRAME)) return;
    waited_ = 0;
    effects_.update({VessaLogic::modules_on_deck(), VessaLogic::orders()}, time_);
    redraw();
}

bool DeckGrid::input(const Event& event) {
    const Cell cell = tap_.tapped(event, area().has(event.at)) ? plan_.cell_at(event.at) : Cell();
    if (cell != Cell()) {
        select(cell);
        cell_pressed(cell);
    }
    return TapWatch::hears(event);
}

Text DeckGrid::tooltip_at(Vec2 point) const {
    const Built module = VessaLogic::module_at(plan_.cell_at(point));
    return module.empty() ? Text() : fmt("%s · %s %d", DeckOrder::name_of(module.module), tr("ui.vessa.level"), module.level);
}


// --- the floor: drawn once for each size

void DeckGrid::draw_floor(Canvas& canvas) const {
    if (Texture yard = SpaceBuilderArt::vessa_background()) SpaceBuilderArt::cover(canvas, yard, area(), YARD);
    draw_sides(canvas);
    DeckPlan::each_cell([&](Cell cell) { draw_cell(canvas, cell); });
    DeckPlan::each_cell([&](Cell cell) {
        if (zone(cell).empty()) return;
        const DeckPlan::Diamond corners = plan_.diamond(cell);
        const Colour colour = VessaLogic::zone_color(zone(cell)).with_alpha(0.65f);
        const auto next = neighbours(cell);
        for (size_t i = 0; i < next.size(); ++i)
            if (zone(next[i]) != zone(cell)) canvas.line(corners[i], corners[(i + 1) % 4], colour, 1.5f);
    });
}

void DeckGrid::draw_sides(Canvas& canvas) const {
    const Vec2 down = {0, SLAB * plan_.half};
    DeckPlan::each_cell([&](Cell cell) {
        if (zone(cell).empty()) return;
        const auto [top, right, bottom, left] = plan_.diamond(cell);
        if (zone({cell.x, cell.y + 1}).empty()) canvas.polygon(std::array{left, bottom, bottom + down, left + down}, SLAB_LEFT);
        if (zone({cell.x + 1, cell.y}).empty()) canvas.polygon(std::array{bottom, right, right + down, bottom + down}, SLAB_RIGHT);
    });
}

void DeckGrid::draw_cell(Canvas& canvas, Cell cell) const {
    if (zone(cell).empty()) {
        canvas.polygon(plan_.diamond(cell, {1, 1}, -SLAB * plan_.half), SHAFT);
        return;
    }
    static const Texture plain = GroundMaterials::deck_texture();
    const Texture painted = SpaceBuilderArt::vessa_floor(), floor = painted ? painted : plain;
    const Colour colour = VessaLogic::zone_color(zone(cell));
    const DeckPlan::Diamond corners = plan_.diamond(cell);
    canvas.polygon(corners, SLAB_TOP.mix(colour, 0.22f));
    if (floor) {
        const CellSize grid = VessaLogic::grid_size();
        const Vec2 share = {1 / float(grid.width), 1 / float(grid.height)}, from = Vec2{float(cell.x), float(cell.y)} * share;
        const Vec2 to = from + share;
        const Colour tint = palette::WHITE.mix(colour, 0.3f).with_alpha(0.7f);
        canvas.polygon(corners, std::array{tint, tint, tint, tint}, std::array{from, Vec2{to.x, from.y}, to, Vec2{from.x, to.y}}, floor);
    }
    canvas.polyline(corners, colour.with_alpha(0.18f), 1, true);
}

// Something small is always under way in the open shafts.
void DeckGrid::draw_shaft_light(Canvas& canvas, Cell cell) const {
    constexpr double CROSSINGS = 0.6;                  // a second
    if (!zone(cell).empty() || UiKit::reduce_motion()) return;
    const float along = float(posmod(time_ * CROSSINGS + 0.13 * double(7 * cell.x + 3 * cell.y), 1.0));
    const Vec2 at = plan_.at(float(cell.x) + 0.5f, float(cell.y) + along, -SLAB * plan_.half);
    canvas.disc(at, std::max(1.0f, 0.06f * plan_.half), PALE_LIGHT);
}

float DeckGrid::text_size() const { return std::floor(clamp(plan_.half / 2, 9.0f, 14.0f)); }

// On phones only the chosen zone has room for its name; the others keep a dot in their colour.
void DeckGrid::draw_names(Canvas& canvas) const {
    const bool phone = UiKit::is_handheld();
    const float size = phone ? std::ceil(UiKit::px(11)) : std::floor(clamp(plan_.half / 2, 8.0f, 13.0f));
    const Text chosen = zone(selected_);
    std::vector<Item> works = items();
    std::erase_if(works, [](const Item& item) { return item.state != State::Rising && item.state != State::Raised; });
    std::vector<Rect> written;
    for (auto [letter, about] : VessaLogic::zones()) {
        Vec2 sum;
        int cells = 0;
        DeckPlan::each_cell([&, wanted = Text(letter)](Cell cell) {
            if (zone(cell) != wanted) return;
            sum += plan_.at(float(cell.x) + 0.5f, float(cell.y) + 0.5f, NAME_ABOVE * plan_.half);
            ++cells;
        });
        if (cells == 0) continue;

        const Text name = phone && chosen != letter ? Text() : capitals(DeckOrder::zone_name(letter));
        const float wide = UiKit::FONT_BOLD.width(name, size), beside = wide / 2 + 2.5f * text_size();
        Vec2 centre = sum / float(cells);
        for (const Item& item : works) {               // the clock of work that is going on comes first
            const Vec2 from = centre - ring_at(item);
            const float below = ring_radius() + 2.2f * text_size();
            if (std::fabs(from.x) < beside && from.y > -ring_radius() && from.y < below + size) centre.y += below + size - from.y;
        }
        const Colour colour = VessaLogic::zone_color(letter);
        if (name.empty()) {
            canvas.disc(centre, 4, palette::GRAPHITE);
            canvas.disc(centre, 2.5f, colour);
            continue;
        }
        const float left = clamp(centre.x - wide / 2, 4.0f, std::max(4.0f, width() - wide - 4));
        for (const Rect& other : written)              // such a clock may have moved it onto the next name
            if (const Rect place = {left, centre.y, wide, size}; place.overlaps(other)) centre.y = other.bottom() + 2;
        written.push_back({left, centre.y, wide, size});
        canvas.text_outline(UiKit::FONT_BOLD, {left, centre.y}, name.view(), size, 4, palette::GRAPHITE.with_alpha(0.85f));
        canvas.text(UiKit::FONT_BOLD, {left, centre.y}, name.view(), size, colour.lightened(0.45f).with_alpha(0.92f));
    }
}


// --- what stands on it

std::vector<DeckGrid::Item> DeckGrid::items() const {
    std::vector<Item> all;
    for (const Built& module : VessaLogic::modules_on_deck()) all.push_back({module});
    for (const BuildWork& order : VessaLogic::orders()) {
        const Clock::Task task = Clock::task(order.task);
        all.push_back({order, order.raises ? State::Raised : State::Rising, task.empty() ? 1 : Clock::task_progress(task),
                       task.empty() ? 0 : Clock::task_remaining(task)});
    }
    if (!preview_.empty() && selected_ != Cell{}) all.push_back({{preview_, selected_, 1, preview_turned_}, State::Preview});
    std::erase_if(all, [](const Item& item) { return VessaLogic::module_def(item.module).empty(); });

    auto depth = [](const Item& item) {
        const CellSize cells = size_of(item);
        return 2 * (item.at.x + cells.width + item.at.y + cells.height) + (item.state == State::Preview);
    };
    std::stable_sort(all.begin(), all.end(), [&](const Item& a, const Item& b) { return depth(a) < depth(b); });
    return all;
}

void DeckGrid::draw(Canvas& canvas) {
    if (!Sim::started()) return;

    DeckPlan::each_cell([&](Cell cell) { draw_shaft_light(canvas, cell); });
    if (preview_.empty() && selected_ != Cell{}) UiKit::draw_glow_outline(canvas, plan_.diamond(selected_), palette::CYAN, 2, 0.8f, 3);
    const std::vector<Item> all = items();
    for (const Item& item : all) draw_item(canvas, item);
    for (const Item& item : all)                       // nothing that stands in front hides its time
        if (item.state == State::Rising || item.state == State::Raised) draw_work(canvas, item);
    for (const BuildFx::Effect& effect : effects_.effects()) draw_effect(canvas, effect);
}

void DeckGrid::draw_item(Canvas& canvas, const Item& item) const {
    if (item.state == State::Raised) return;           // the module itself stands there already

    const CellSize cells = size_of(item);
    const Vec2 centre = plan_.at(float(item.at.x) + float(cells.width) / 2, float(item.at.y) + float(cells.height) / 2);
    const bool chosen = item.state == State::Built && preview_.empty() && VessaLogic::module_at(selected_).at == item.at;
    if (item.state == State::Preview) {
        const Text code = VessaLogic::check_place(item.at, item.module, item.turned);
        const Colour colour = code.empty() || code == "resources" ? palette::CYAN : palette::MUTED;
        UiKit::draw_glow_outline(canvas, plan_.diamond(item.at, cells), colour, 2, 0.9f, 3);
    }
    if (chosen) UiKit::draw_glow_outline(canvas, plan_.diamond(item.at, cells), palette::CYAN, 2, 0.8f, 3);

    using Look = BuildingArt::State;
    const Look look = item.state == State::Preview ? Look::Preview : item.state == State::Rising ? Look::Rising : Look::Built;
    const double own_time = (UiKit::reduce_motion() ? 0 : time_) + 1.7 * double(item.at.x) + 2.9 * double(item.at.y);
    BuildingArt::draw(canvas, centre, tile_of(cells, plan_.half), item.module, item.level, own_time, look, item.progress);
}

float DeckGrid::ring_radius() const { return clamp(0.45f * plan_.half, 8.0f, 15.0f); }

Vec2 DeckGrid::ring_at(const Item& item) const {
    const DeckPlan::Diamond place = plan_.diamond(item.at, size_of(item));
    return (place[0] + place[2]) / 2 - Vec2{0, plan_.half / 2};
}

void DeckGrid::draw_work(Canvas& canvas, const Item& item) const {
    const DeckPlan::Diamond place = plan_.diamond(item.at, size_of(item));
    if (item.state == State::Rising) BuildFx::draw_outline(canvas, place, float(effects_.begun(item.at, time_)), time_);
    BuildFx::draw_ring(canvas, ring_at(item), ring_radius(), item.progress, item.seconds, text_size());
}

void DeckGrid::draw_effect(Canvas& canvas, const BuildFx::Effect& effect) const {
    const DeckPlan::Diamond place = plan_.diamond(effect.at, size_of({effect.building, effect.at, 1, effect.turned}));
    BuildFx::draw_end(canvas, place, effect, time_, DeckOrder::name_of(effect.building), text_size(), 0.5f);
}
