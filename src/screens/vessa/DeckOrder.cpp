#include "screens/vessa/DeckOrder.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/art/GroundMaterials.h"

namespace {

struct ZoneSign { const char *letter, *emoji; };
constexpr ZoneSign SIGNS[] = {{"V", "star"},  {"E", "energy"}, {"S", "settings"}, {"W", "shield"}, {"L", "heart"},
                              {"H", "users"}, {"A", "ship"},   {"B", "build"},    {"M", "crate"},  {"C", "science"}};

Text sign_of(const Text& letter) {
    for (const ZoneSign& sign : SIGNS)
        if (letter == sign.letter) return sign.emoji;
    return "build";
}

// Only room counts: what is missing besides can be had.
bool has_room(const Text& code) { return code.empty() || List::of("resources", "slots", "vessa_level", "tech").has(code); }

bool is_locked(const Text& code) { return !code.empty() && code != "resources" && code != "slots"; }

Text refusal(const DeckOrder& order, const Text& code) {
    if (code == "resources") return tr("build.warn.resources");
    return refusal_text(code, {order.kind == DeckOrder::Kind::Upgrade ? "vessa.upgrade.err" : "vessa.err"});
}

void describe_new(BuildRequest& request, const DeckOrder& order) {
    const VessaLogic::Module& def = VessaLogic::module_def(order.module);
    request.badge = fill(tr("build.confirm.badge_build"), {{"n", def.need_vessa}, {"name", DeckOrder::zone_name(def.zone)}});
    request.about = tr("vessa.m." + order.module + ".desc");
    request.facts = List::of(fill(tr("build.confirm.cells"), {{"n", def.size.cells()}}));
    if (def.energy_use > 0) request.facts.append(fmt("%s −%s", tr("vessa.v5.st.energy"), text::trimmed(def.energy_use, 1)));
    request.cost = VessaLogic::module_cost(order.module);
    request.seconds = VessaLogic::build_seconds(order.module);
    request.can_turn = def.size.width != def.size.height && order.fits();
    request.ok = tr("build.confirm.ok_build");
}

void describe_upgrade(BuildRequest& request, const DeckOrder& order) {
    const int64_t level = VessaLogic::mod_level(order.at), next = level + 1;
    auto factor = [](int64_t of) { return text::trimmed(VessaLogic::effect_mult(of), 2); };
    request.level = next;
    request.badge = fill(tr("build.confirm.badge_up"), {{"a", level}, {"b", next}});
    request.about = tr("vessa.m." + order.module + ".desc");
    request.changes = List::of(fmt("%s ×%s → ×%s", tr("ui.vessa.effect"), factor(level), factor(next)));
    request.cost = VessaLogic::module_cost(order.module, next);
    request.seconds = VessaLogic::build_seconds(order.module, next);
    request.ok = fmt(tr("ui.vessa.upgrade"), next);
}

void describe_end(BuildRequest& request, const DeckOrder& order) {
    const int64_t level = VessaLogic::mod_level(order.at);
    request.level = level;
    request.badge = fill(tr("build.confirm.badge_demolish"), {{"n", level}});
    request.about = tr("build.confirm.demolish_text");
    for (auto [id, amount] : VessaLogic::module_total_cost(order.module, level))
        if (const double back = std::floor(amount.real() * VessaLogic::REFUND); back > 0) request.cost.set(id, back);
    request.ok = tr("build.confirm.ok_demolish");
}

BuildItem item_for(const VessaLogic::Module& def, Cell near) {
    const Text& module = def.id;
    const DeckOrder order = DeckOrder::new_module(module, near);
    BuildItem item;
    item.id = module;
    item.category = def.zone;
    item.name = DeckOrder::name_of(module);
    item.step_line = fmt("%d×%d", def.size.width, def.size.height);
    item.group = def.need_vessa;
    item.group_title = fmt("%s %d", tr("vessa.v5.vessa_level"), item.group);
    item.line = item.line_full = tr("vessa.m." + module + ".desc");
    item.cost = VessaLogic::module_cost(module);
    item.seconds = VessaLogic::build_seconds(module);
    item.code = order.check();
    item.can = item.code.empty();
    item.blocked = is_locked(item.code);
    if (item.blocked) item.reason = refusal(order, item.code);
    if (item.code == "tech")
        item.reason = {fmt(tr("vessa.ui.need_tech"), ColonyTexts::tech(def.need_tech)), {"research", "tech", def.need_tech}};
    return item;
}

}


DeckOrder DeckOrder::new_module(const Text& module, Cell near) {
    const VessaLogic::Module& def = VessaLogic::module_def(module);
    std::vector<Cell> places;
    if (near != Cell{}) places.push_back(near);
    DeckPlan::each_cell([&](Cell cell) {
        if (VessaLogic::zone_at(cell) == def.zone) places.push_back(cell);
    });
    for (Cell place : places)
        for (bool turned : {false, true})
            if (DeckOrder order{Kind::Build, module, place, turned}; (!turned || def.size.width != def.size.height) && order.fits())
                return order;
    return {Kind::Build, module};
}

DeckOrder DeckOrder::for_module(Kind kind, const Built& module) { return {kind, module.module, module.at, module.turned}; }

Text DeckOrder::check() const {
    if (kind == Kind::Upgrade) return VessaLogic::check_upgrade(at);
    if (kind == Kind::Build) return at == Cell{} ? Text("occupied") : VessaLogic::check_place(at, module, turned);
    for (const BuildWork& order : VessaLogic::orders())
        if (order.at == at) return "busy";
    return {};
}

bool DeckOrder::fits() const { return has_room(check()); }

BuildRequest DeckOrder::request() const {
    BuildRequest request;
    request.kind = kind;
    request.id = module;
    request.name = name_of(module);
    request.land = GroundMaterials::deck_texture();
    if (kind == Kind::Build) describe_new(request, *this);
    if (kind == Kind::Upgrade) describe_upgrade(request, *this);
    if (kind == Kind::Demolish) describe_end(request, *this);
    const Text code = check();
    request.warning = kind == Kind::Demolish && !code.empty() ? refusal_text(code, {"vessa.upgrade.err"}) : refusal(*this, code);
    if (code == "resources") request.shortages = ColonyTexts::shortages({}, request.cost);
    return request;
}

bool DeckOrder::carry_out() const {
    if (kind == Kind::Build) return !VessaLogic::start_build(at, module, turned).empty();
    return kind == Kind::Upgrade ? !VessaLogic::start_upgrade(at).empty() : VessaLogic::demolish(at);
}


std::vector<BuildCategory> DeckOrder::categories() {
    std::vector<BuildCategory> all;
    List known;
    DeckPlan::each_cell([&](Cell cell) {
        const Text letter = VessaLogic::zone_at(cell);
        if (letter.empty() || known.has(letter)) return;
        known.append(letter);
        all.push_back({letter, sign_of(letter), zone_name(letter)});
    });
    return all;
}

std::vector<BuildItem> DeckOrder::items(Cell near) {
    std::vector<BuildItem> all;
    for (const VessaLogic::Module& module : VessaLogic::modules()) all.push_back(item_for(module, near));
    return all;
}

Text DeckOrder::name_of(const Text& module) { return tr("vessa.m." + module); }

// "Bridge — helm and watch": the first words name it, the rest explains.
Text DeckOrder::zone_name(const Text& letter) { return text::split(tr("vessa.zone." + VessaLogic::zone_id(letter)), " —").front(); }
