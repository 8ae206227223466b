#include "kit/resources/ReqLink.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/audio/AudioHub.h"
#include "kit/resources/ResourceCard.h"
#include "kit/widgets/TapWatch.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Button.h"
#include "rules/economy/ResSources.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/research/ResearchLogic.h"

namespace {

constexpr const char* MORE = "  ›";

// The dashes below a linked text or chip; it also recognises the tap on its parent.
class ReqUnderline : public Fluent<ReqUnderline> {
public:
    ReqUnderline() { name("ReqUnderline").pointer(Pointer::Ignore).cover(); }

    void link(ReqLink::Callback callback) { callback_ = std::move(callback); }
    void mark(const Colour& colour) { redraw_with(colour_, colour); }

    void hear(const Event& event) {
        if (tap_.tapped(event, true)) follow();
    }

protected:
    // Taps are watched before the widgets hear them, and left to them. What lies under a window is not touched.
    bool input_first(const Event& event) override {
        if (event.release(Mouse::Left) || (event.press(Mouse::Left) && is_touched(event.window))) hear(event);
        return false;
    }

    bool input(const Event& event) override {
        if (event.accept()) follow();
        return event.accept();
    }

    void notified(Notice notice) override {
        if (notice == Notice::FocusIn || notice == Notice::FocusOut) redraw();
    }

    void draw(Canvas& canvas) override {
        if (has_focus()) canvas.rect_outline(area(), palette::WHITE, 1.5f);
        if (colour_.a == 0) return;

        float from = 6, to = width() - 6, y = height() - 1.5f;
        if (auto* label = dynamic_cast<Label*>(parent())) {
            if (label->line_count() != 1) return;
            const TextStyle& style = label->style();
            from = 0;
            to = std::min(to, style.font.width(text::trim(text::replace(label->text(), "›", "")), style.size));
            y = std::min(y, height() / 2 + 0.62f * style.size);
        }
        for (float x = from; x < to; x += 6) canvas.line({x, y}, {std::min(x + 3, to), y}, colour_.faded(0.55f));
    }

private:
    void follow() {
        if (!callback_) return;
        AudioHub::sfx("tab_switch");
        auto callback = callback_;                     // it may free the link
        callback();
    }

    bool is_touched(Vec2 point) {
        if (!parent()->rect_on_screen().has(point)) return false;
        const Node* touched = stage().node_at(point);
        return touched && parent()->contains(*touched);
    }

    ReqLink::Callback callback_;
    Colour colour_ = {0, 0, 0, 0};
    TapWatch tap_;
};

ReqUnderline* underline_of(Node& node) {
    auto* found = node.find<ReqUnderline>();
    return found && found->parent() == &node ? found : nullptr;
}

}

bool ReqLink::open_resource(Node& host, const Text& resource, double need) {
    return !resource.empty() && !ResSources::disabled(resource) && ResourceCard::open(host, resource, need);
}

bool ReqLink::open_tech(const Text& id) { return !ResearchLogic::node(id).empty() && Navigator::go({"research", "tech", id}); }

bool ReqLink::open_building(const Text& id) { return !id.empty() && Navigator::go({"colony", "building", id}); }

bool ReqLink::open_ship(const Text& id) { return !FleetLogic::ship(id).empty() && Navigator::go({"fleet", "ship", id}); }

bool ReqLink::go(const Text& type, const Text& id) {
    if (type == "tech") return open_tech(id);
    if (type == "building") return open_building(id);
    if (type == "ship") return open_ship(id);

    if (type == "branch") return Navigator::go({"research", "section", id});
    if (type == "coats") return Navigator::go({"ship", "coats", id});
    if (type == "deck") return Navigator::go({"ship", "part", "deck"});
    if (type == "hub") return Navigator::open_hub(id);
    if (type == "deal") return Navigator::go({"hub", "deal", id});
    if (type == "fleet") return Navigator::go({"fleet", "part", id});
    if (type == "system") return Navigator::go({"galaxy", "system", id});
    if (type == "orbital") return Navigator::go({"system", "orbital", id});
    if (type == "workshop") return Navigator::go({"ship", "workshop", id});
    return type == "screen" && Navigator::go({id});
}

void ReqLink::lead(Label& label, const Text& words, const Destination& to, Callback way) {
    const bool leads = !to.empty() && !words.empty();
    label.text(leads ? words + MORE : words);
    if (!leads) return unbind(label);

    tap(label, way ? std::move(way) : [to] { Navigator::go(to); });
    underline_of(label)->mark(palette::ORANGE);
}

void ReqLink::tap(Node& node, Callback callback) {
    const bool is_button = dynamic_cast<Button*>(&node);
    if (!is_button) node.pointer(Pointer::Pass);
    node.cursor(Cursor::Hand);
    ReqUnderline* underline = underline_of(node);
    if (!underline) underline = &node.adopt_internal(make<ReqUnderline>());
    underline->focus(is_button ? Focus::None : Focus::All);
    underline->link(std::move(callback));
}

void ReqLink::unbind(Node& node) {
    if (ReqUnderline* underline = underline_of(node)) underline->free();
    if (dynamic_cast<Label*>(&node)) node.pointer(Pointer::Ignore);
}

bool ReqLink::bind_resource(Node& node, const Text& resource, double need) {
    if (resource.empty() || ResSources::disabled(resource)) return false;

    tap(node, [&node, resource, need] { open_resource(node, resource, need); });
    underline_of(node)->mark(StorageLogic::color(resource));
    underline_of(node)->focus(Focus::None);            // prices are everywhere: Tab would take all day
    node.tooltip(ResSources::res_name(resource));
    return true;
}

void ReqLink::bind_link(Node& node, const Text& kind, const Text& id, double need, Callback closer) {
    tap(node, [&node, kind, id, need, closer] {
        if (kind == "resource") return void(open_resource(node, id, need));
        if (closer) closer();
        go(kind, id);
    });
    underline_of(node)->mark(palette::ORANGE);
}

Owned<Label> ReqLink::make_req(const Text& kind, const Text& id, int64_t level, Callback closer) {
    Text name = kind == "tech" ? ResSources::tech_name(id) : kind == "building" ? ResSources::building_name(id)
              : kind == "ship" ? ResSources::ship_name(id) : ResSources::res_name(id);
    if (level > 1) name = name + " " + fill(tr("rc.req.level"), {{"n", level}});
    Text key = kind == "tech" || kind == "building" || kind == "ship" ? "rc.req." + kind : Text("rc.req.resource");

    auto label = make<Label>(fill(tr(key), {{"name", name}}) + MORE);
    UiKit::style_label(*label, UiKit::Role::Body, palette::ORANGE).font(UiKit::FONT_BOLD).wrap();
    label->min_height(UiKit::on_phone(40, 30));
    bind_link(*label, kind, id, 0, std::move(closer));
    return label;
}

bool ReqLink::try_header_click(Node& host, Vec2 window_point) {
    Text resource = Navigator::current()->resource_at(window_point);
    return !resource.empty() && open_resource(host, resource);
}
