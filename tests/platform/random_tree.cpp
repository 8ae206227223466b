#include "tests/platform/random_tree.h"

#include "platform/layout/Layout.h"

#include <algorithm>

Owned<Node> Plan::make() const {
    auto done = [](auto node) { return Owned<Node>(node.release()); };
    switch (kind) {
        case Text: return done(::make<Words>(seed, words, false));
        case WrappedText: return done(::make<Words>(seed, words, true));
        case InRow: {
            auto row = ::make<Row>(gap);
            row->justify(justify);
            if (turns) row->upright_below(below);
            return done(std::move(row));
        }
        case InColumn: {
            auto column = ::make<Column>(gap);
            column->justify(justify);
            return done(std::move(column));
        }
        case InFlow: {
            auto flow = ::make<Flow>(gap, line_gap);
            flow->justify(justify).last_to_end(to_end);
            return done(std::move(flow));
        }
        case InGrid: {
            auto grid = ::make<Grid>(columns, gap, line_gap);
            grid->cell_width(cell);
            return done(std::move(grid));
        }
        case InMargin: return done(::make<Margin>(margin[0], margin[1], margin[2], margin[3]));
        case InCenter: return done(::make<Center>(limit));
        case InScroll: return done(::make<Scroll>(x, y));
        default: return ::make<Node>();
    }
}

void Plan::wish(Node& node) const {
    node.min_size(least);
    node.expand_x(ratio.x);
    node.expand_y(ratio.y);
    if (fit_x < 3) node.align_x(Align(fit_x));
    else node.fill_x();
    if (fit_y < 3) node.align_y(Align(fit_y));
    else node.fill_y();
    node.zoom(zoom);
    node.visible(visible);
    if (pinned) {
        node.size(place.size());
        node.pin(pin, place.position());
    } else {
        node.grow(Align::Begin, Align::Begin);
        node.anchors(fractions, place.x, place.y, place.right(), place.bottom());
    }
}

Owned<Node> Plan::build() const {
    auto node = make();
    wish(*node);
    for (auto& child : children) node->adopt(child->build());
    return node;
}


RandomTree::RandomTree(int64_t seed) : random_(seed) {
    window_ = {units(50, 900), units(50, 700)};
    plan_ = std::make_unique<Plan>();
    plan_->fractions = {0, 0, 1, 1};
    all_.push_back(plan_.get());
    for (int i = int(random_.whole(5, 80)); i > 0; --i) grow(any());
    live_ = plan_->build();

    auto link = [](auto& self, Plan& plan, Node& node) -> void {
        plan.live = &node;
        for (size_t i = 0; i < plan.children.size(); ++i) self(self, *plan.children[i], *node.child(int(i)));
    };
    link(link, *plan_, *live_);
}

Plan& RandomTree::any() { return *all_[size_t(random_.whole(0, int64_t(all_.size()) - 1))]; }

void RandomTree::random_wishes(Plan& plan) {
    plan.least = sometimes(0.3) ? Vec2{units(0, 120), units(0, 60)} : Vec2();
    plan.ratio = {sometimes(0.4) ? units(1, 8) / 2 : 0, sometimes(0.3) ? units(1, 8) / 2 : 0};
    plan.fit_x = sometimes(0.7) ? 3 : int(random_.whole(0, 2));
    plan.fit_y = sometimes(0.7) ? 3 : int(random_.whole(0, 2));
    plan.zoom = sometimes(0.1) ? units(2, 8) / 4 : 1;
    plan.visible = !sometimes(0.1);
    plan.pinned = sometimes(0.3);
    plan.pin = {units(0, 2) / 2, units(0, 2) / 2};
    plan.place = {units(-20, 60), units(-20, 60), units(0, 200), units(0, 100)};
    plan.fractions = sometimes(0.5) ? Rect(0, 0, 1, 1) : Rect(units(0, 2) / 4, 0, units(0, 2) / 4, units(0, 4) / 4);
}

std::unique_ptr<Plan> RandomTree::random_plan() {
    auto plan = std::make_unique<Plan>();
    plan->kind = Plan::Kind(random_.whole(0, Plan::KINDS - 1));
    plan->seed = random_.whole(1, 1000);
    plan->words = int(random_.whole(0, 12));
    plan->columns = int(random_.whole(1, 4));
    plan->gap = units(0, 10);
    plan->line_gap = units(0, 10);
    plan->cell = sometimes(0.4) ? units(20, 200) : 0;
    plan->turns = sometimes(0.3);
    plan->below = sometimes(0.7) ? units(50, 400) : 0;
    plan->to_end = sometimes(0.3);
    plan->justify = Align(random_.whole(0, 2));
    for (float& margin : plan->margin) margin = units(0, 12);
    plan->limit = sometimes(0.5) ? Vec2{units(0, 300), units(0, 200)} : Vec2();
    plan->x = Scrolling(random_.whole(0, 2));
    plan->y = Scrolling(random_.whole(0, 2));
    random_wishes(*plan);
    return plan;
}

void RandomTree::grow(Plan& parent) {
    if (parent.is_text()) return;
    auto plan = random_plan();
    plan->parent = &parent;
    all_.push_back(plan.get());
    if (parent.live) plan->live = &parent.live->adopt(plan->build());
    parent.children.push_back(std::move(plan));
}

void RandomTree::change() {
    Plan& plan = any();
    Node* node = plan.live;
    switch (random_.whole(0, 9)) {
        case 0: grow(plan); break;
        case 1: {                                      // without its children, so that the tree keeps its size
            if (!plan.parent || !plan.children.empty()) break;
            node->free();
            std::erase(all_, &plan);
            std::erase_if(plan.parent->children, [&](auto& child) { return child.get() == &plan; });
            break;
        }
        case 2: {
            Plan& to = any();
            if (!plan.parent || to.is_text() || node->contains(*to.live)) break;
            auto& from = plan.parent->children;
            auto at = std::find_if(from.begin(), from.end(), [&](auto& child) { return child.get() == &plan; });
            auto moved = std::move(*at);
            from.erase(at);
            moved->parent = &to;
            to.children.push_back(std::move(moved));
            node->move_to(*to.live);
            break;
        }
        case 3: {
            plan.words = std::max(0, plan.words + int(random_.whole(-1, 1)));
            if (auto* words = dynamic_cast<Words*>(node)) words->set(plan.seed, plan.words);
            break;
        }
        case 4:
            if (!plan.parent) break;
            plan.visible = !plan.visible;
            node->visible(plan.visible);
            break;
        case 5:
            if (!plan.parent) break;
            random_wishes(plan);
            plan.wish(*node);
            break;
        case 6: {                                      // the window, by small steps around what the tree needs
            Vec2 need = live_->minimum_size();
            need += {units(-10, 10), units(-10, 10)};
            window_ = sometimes(0.5) ? Vec2{units(50, 900), units(50, 700)} : need;
            window_ = {std::max(window_.x, 0.0f), std::max(window_.y, 0.0f)};
            break;
        }
        case 7: node->minimum_size(); break;
        case 8: node->least_height(units(0, 500)); break;
        case 9: {
            if (plan.kind != Plan::InRow && plan.kind != Plan::InColumn) break;
            plan.gap = std::max(0.0f, plan.gap + units(-1, 1));
            dynamic_cast<Box*>(node)->gap(plan.gap);
            break;
        }
    }
}

void RandomTree::lay_out() { Layout::run(*live_, {}, window_); }


namespace {

std::string place_of(const Plan& plan) {
    std::string path = std::to_string(int(plan.kind));
    for (const Plan* at = plan.parent; at; at = at->parent) path = std::to_string(int(at->kind)) + "/" + path;
    return path;
}

std::string show(const Rect& r) {
    auto number = [](float v) { return std::to_string(int(v)); };
    return number(r.x) + "," + number(r.y) + " " + number(r.w) + "x" + number(r.h);
}

bool lines_up(Plan::Kind kind) { return kind >= Plan::InRow && kind <= Plan::InGrid; }

std::string faults_of_children(const Plan& plan) {
    Node& node = *plan.live;
    const bool has_room = node.rect().w >= node.least_width() && node.rect().h >= node.least_height(node.rect().w);
    std::vector<Rect> placed;
    for (auto& child : plan.children) {
        if (!child->visible) continue;
        const Rect rect = child->live->rect();
        auto fault = [&](const char* what) { return place_of(*child) + " at " + show(rect) + " " + what; };
        if (rect.w < child->live->least_width()) return fault("is too narrow");
        if (rect.h < child->live->least_height(rect.w)) return fault("is too low");
        if (!lines_up(plan.kind)) continue;
        if (has_room && !node.area().has(rect) && !rect.empty()) return fault("sticks out");
        for (const Rect& other : placed)
            if (rect.overlaps(other)) return fault("lies on a sibling");
        placed.push_back(rect);
    }
    return {};
}

// Whoever expands in a row leaves no room over.
std::string faults_of_row(const Plan& plan) {
    if (plan.kind != Plan::InRow || plan.turns) return {};
    bool expands = false;
    float end = 0, least = -plan.gap;
    for (auto& child : plan.children) {
        if (!child->visible) continue;
        expands = expands || (child->ratio.x > 0 && child->fit_x == 3);
        if (child->ratio.x > 0 && child->fit_x != 3) return {};
        end = child->live->rect().right();
        least += child->live->least_width() + plan.gap;
    }
    if (expands && least <= plan.live->width() && end != plan.live->width()) return place_of(plan) + " is not full";
    return {};
}

std::string compare(const Plan& plan, Node& fresh) {
    if (plan.live->rect() != fresh.rect() || plan.live->size() != fresh.size())
        return place_of(plan) + " " + show(plan.live->rect()) + ", but anew " + show(fresh.rect());
    std::string fault = faults_of_children(plan);
    if (fault.empty()) fault = faults_of_row(plan);
    for (size_t i = 0; i < plan.children.size() && fault.empty(); ++i)
        if (plan.children[i]->visible) fault = compare(*plan.children[i], *fresh.child(int(i)));
    return fault;
}

}

std::string RandomTree::faults() {
    auto fresh = plan_->build();
    Layout::run(*fresh, {}, window_);
    return compare(*plan_, *fresh);
}
