#include "screens/economy/MaterialsTable.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Refusals.h"
#include "kit/Remembered.h"
#include "kit/Visible.h"
#include "kit/hub/HubKit.h"
#include "kit/pictures/IconLib.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/NeonProgress.h"
#include "platform/tree/Stage.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/research/ResearchLogic.h"

using namespace palette;

namespace {

constexpr double REFRESH_SECONDS = 0.5;
constexpr float CHIP_MARK = 20, ALLOY_MARK = 24, BIG_MARK = 40;

Label& words(Node& in, const Text& text, float size, const Colour& colour, const Font& font = UiKit::FONT_REGULAR) {
    return in.add<Label>(text).font(font).font_size(UiKit::readable(size)).colour(colour).pointer(Pointer::Ignore);
}

Text name_of(const Text& id) { return tr((MaterialsLogic::def(id).empty() ? "res." : "mat.") + id); }

StyleBox card(float side, float above, const Colour& fill, const Colour& edge) {
    StyleBox box;
    box.fill = fill;
    box.border = edge;
    box.margin[0] = box.margin[2] = side;
    box.margin[1] = box.margin[3] = above;
    return box.all_borders(1).all_radii(10);
}

// Its picture or line icon, else a square in its colour.
void add_mark(Node& in, const Text& id, float side, bool dim) {
    Text big = "res_big." + id;
    Texture picture = side >= BIG_MARK && IconLib::has(big) ? IconLib::texture(big) : HubKit::tex("res." + id);
    Colour colour = MaterialsLogic::color(id);
    in.add<Drawing>([id, picture, colour, dim](Canvas& canvas, Vec2 size) {
        HubKit::draw_glyph(canvas, id, picture, {Vec2(), size}, colour, 0.4f, dim);
    }).min_size(side, side).center_y().pointer(Pointer::Ignore);
}

Text what_it_takes(const Text& id) { return ResearchLogic::level_needed("resources", MaterialsLogic::def(id).research_level); }

Text recipe_text(const Text& id) {
    List parts;
    for (auto [input, amount] : MaterialsLogic::def(id).recipe) parts.append(name_of(input) + " ×" + fmt_num(amount.real()));
    return text::join(parts, " · ");
}

Text time_text(double seconds) {
    if (seconds >= 60) return paired(fmt("%d", to_whole(std::ceil(seconds / 60))), tr("ui.mat.min"));
    return paired(fmt("%d", to_whole(seconds)), tr("ui.mat.sec"));
}

}

MaterialsTable::MaterialsTable() : Fluent(8) { expand_x(); }

void MaterialsTable::open_workshop() {
    if (!std::exchange(open_, true)) renew();
}

const Node& MaterialsTable::place_of(const Text& id) const {
    const Node* card = find("Card " + id);
    return card ? *card : *this;
}

void MaterialsTable::build() {
    title_ = &UiKit::glow_text(add<Label>().font(UiKit::FONT_DISPLAY).font_size(18).colour(WHITE), CYAN, 0.8f);
    body_ = &add<Column>(8);
    open_ = UiKit::remembered("materials").flag("workshop");
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { refresh_later(); });
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { refresh_later(); });
    refresh();
}

void MaterialsTable::refresh_later() {
    if (std::exchange(waiting_, true)) return;
    after(REFRESH_SECONDS, [this] {
        waiting_ = false;
        refresh();
    });
}

void MaterialsTable::renew() {
    shown_ = {};
    if (body_) refresh();
}

void MaterialsTable::translated() { renew(); }

void MaterialsTable::notified(Notice notice) {
    if (notice == Notice::WindowResized) later_once("renew", [this] { renew(); });
}

// Stock counts by tenths, so that a trickle does not build the table anew.
Text MaterialsTable::signature() const {
    List parts = List::of(open_, Sim::events());
    for (const MaterialsLogic::Material& material : MaterialsLogic::all()) {
        parts.append(to_whole(10 * MaterialsLogic::amount(material.id)));
        if (material.is_craftable()) parts.append(MaterialsLogic::check_craft(material.id));
    }
    return canonical(parts);
}

void MaterialsTable::refresh() {
    if (!Sim::started()) return;

    title_->text(capitals(tr("ui.mat.title")));
    if (shown_.anew(signature())) {
        fill();
    }
    for (auto& [id, bar] : running_)
        if (bar) bar->value(MaterialsLogic::progress(id));
}

void MaterialsTable::fill() {
    UiKit::remembered("materials").set("workshop", open_);
    body_->free_children();
    running_.clear();
    add_group("mat.group.metal", List::of("metal", "base"));
    add_group("mat.group.stone", List::of("stone"));
    add_group("mat.group.gas", List::of("gas"));
    add_workshop_button();
    if (open_) {
        for (const char* group : {"alloy", "composite", "stone", "gas"})       // diamonds and tritium are made, too
            for (const MaterialsLogic::Material& material : MaterialsLogic::of_group(group))
                if (material.is_craftable()) add_alloy(material.id);
    }
    add_premium();
}

// --- the stock

void MaterialsTable::add_group(const Text& title, const List& groups) {
    words(*body_, capitals(tr(title)), 12, MUTED, UiKit::FONT_BOLD);
    auto& flow = body_->add<Flow>(6);
    for (Text group : groups)
        for (const MaterialsLogic::Material& material : MaterialsLogic::of_group(group)) add_chip(flow, material.id);
}

void MaterialsTable::add_chip(Node& in, const Text& id) {
    bool open = MaterialsLogic::is_unlocked(id);
    float shade = open ? 1 : 0.5f;
    auto& chip = in.add<Panel>(card(8, UiKit::is_phone() ? 6 : 4, GRAPHITE_3.with_alpha(0.88f * shade),
                                    LINE.mix(NEON_BLUE, 0.35f).faded(shade)));
    chip.tooltip(open ? tr("mat." + id + ".desc") : what_it_takes(id)).pointer(Pointer::Pass);

    auto& row = chip.add<Row>(6);
    add_mark(row, id, CHIP_MARK, !open);
    words(row, tr("mat." + id), 13, open ? WHITE : MUTED);
    double amount = MaterialsLogic::amount(id);
    if (open) words(row, fmt_num(amount), 13, amount > 0 ? WHITE : MUTED, UiKit::FONT_MONO);
}

// --- the workshop

void MaterialsTable::add_workshop_button() {
    auto& button = body_->add<NeonButton>(tr(open_ ? "ui.mat.alloys_hide" : "ui.mat.alloys_show"), NeonButton::Ghost, NEON_BLUE);
    button.emoji("build", 16).least_height(UiKit::touchable(38)).text_size(UiKit::readable(14)).name("Workshop");
    button.pressed.connect(this, [this] {
        open_ = !open_;
        renew();
    });
}

void MaterialsTable::add_alloy(const Text& id) {
    bool open = MaterialsLogic::is_unlocked(id);
    auto& column = body_->add<Panel>(card(10, 10, GRAPHITE_2.with_alpha(0.9f), LINE)).name("Card " + id).add<Column>(6);
    auto& head = column.add<Row>(8);
    add_mark(head, id, ALLOY_MARK, !open);
    words(head, tr("mat." + id), 15, open ? WHITE : MUTED).shorten().expand_x();
    words(head, "×" + fmt_num(MaterialsLogic::amount(id)), 14, WHITE, UiKit::FONT_MONO);
    words(column, tr("mat." + id + ".desc"), 12, MUTED).wrap();
    add_recipe(column, id);
    add_order(column, id);
}

void MaterialsTable::add_recipe(Node& in, const Text& id) {
    Text time = time_text(MaterialsLogic::craft_seconds(id));
    words(in, labelled(tr("ui.mat.recipe"), fmt("%s · %s %s", recipe_text(id), tr("ui.mat.time"), time)), 12, HubKit::TEXT_SOFT).wrap();
    if (!MaterialsLogic::pending_task(id).empty()) running_.push_back({id, &in.add<NeonProgress>(CYAN)});
}

void MaterialsTable::add_order(Node& in, const Text& id) {
    const Text refusal = MaterialsLogic::check_craft(id);
    if (refusal == "busy") {
        words(in, tr("ui.mat.crafting"), 13, CYAN);
        return;
    }
    auto& button = in.add<NeonButton>(tr("ui.mat.craft"), NeonButton::Ghost, NEON_BLUE);
    button.least_height(UiKit::touchable(38)).text_size(UiKit::readable(15)).min_width(150).align_x(Align::Begin);
    button.name("Craft " + id).enabled(refusal.empty());
    button.pressed.connect(this, [this, id] {
        if (!MaterialsLogic::start_craft(id).empty()) renew();
    });
    if (refusal.empty()) return;

    auto& reason = words(in, refusal_text(refusal, {"mat.err"}), 12, ORANGE).wrap();
    if (refusal == "locked") ReqLink::lead(reason, what_it_takes(id), ResearchLogic::way_to_level("resources"));
}

// What nobody makes.
void MaterialsTable::add_premium() {
    auto& column = body_->add<Column>(4).opacity(0.6f);
    auto& row = column.add<Row>(6);
    Colour dark = MaterialsLogic::color("dark_matter");
    row.add<ColourRect>(dark).min_size(10, 10).center_y();
    words(row, tr("mat.dark_matter"), 14, MUTED);
    words(row, fmt_num(Sim::get_resource("dark_matter")), 14, dark, UiKit::FONT_MONO);
    words(column, tr("ui.mat.premium_note"), 12, MUTED).wrap();
    if (double known = Sim::get_resource("ancient_knowledge"); known > 0)
        words(column, tr("res.ancient_knowledge") + " ×" + fmt_num(known), 12, MaterialsLogic::color("ancient_knowledge"));
}
