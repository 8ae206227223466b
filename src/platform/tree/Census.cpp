#include "platform/tree/Census.h"

#include "platform/tree/Extras.h"

#include <algorithm>

Census::Membership& Census::membership(Node& node) {
    const std::type_info* type = &typeid(node);
    auto at = std::lower_bound(memberships_.begin(), memberships_.end(), type,
                               [](const Membership& m, const std::type_info* t) { return std::less<>()(m.type, t); });
    if (at == memberships_.end() || at->type != type) at = memberships_.insert(at, {type, 0, {}});
    for (; at->checked < classes_.size(); ++at->checked)
        if (classes_[at->checked].kind.matches(&node)) at->lists.push_back(at->checked);
    return *at;
}

void Census::touch(Node& node) {
    if (!classes_.empty())
        for (size_t list : membership(node).lists) {
            classes_[list].fresh = false;
            classes_[list].nodes.clear();
        }
    if (node.extras_)
        for (const Text& group : node.extras_->groups) group_changed(group);
}

void Census::came(Node& node) { touch(node); }

void Census::went(Node& node) { touch(node); }

void Census::reordered() {
    for (auto& list : classes_) list.fresh = false;
    for (auto& list : groups_) list.fresh = false;
}

void Census::group_changed(std::string_view group) {
    for (auto& list : groups_) {
        if (list.name != group) continue;
        list.fresh = false;
        list.nodes.clear();
    }
}

template <class Belongs> void Census::collect(const Node& node, std::vector<Node*>& into, const Belongs& belongs) {
    for (Node* child : node.children_) {
        if (!child->in_tree_) continue;
        if (belongs(child)) into.push_back(child);
        collect(*child, into, belongs);
    }
}

const std::vector<Node*>& Census::list(const Node& root, Kind kind) {
    auto at = std::find_if(classes_.begin(), classes_.end(),
                           [&](const ClassList& list) { return list.kind.type == kind.type; });
    if (at == classes_.end()) at = classes_.insert(at, {kind, {}, false});
    if (!at->fresh) {
        at->nodes.clear();
        collect(root, at->nodes, [this, number = size_t(at - classes_.begin())](Node* node) {
            const std::vector<size_t>& lists = membership(*node).lists;
            return std::binary_search(lists.begin(), lists.end(), number);
        });
        at->fresh = true;
    }
    return at->nodes;
}

const std::vector<Node*>& Census::group(const Node& root, std::string_view name) {
    auto at = std::find_if(groups_.begin(), groups_.end(), [&](const GroupList& list) { return list.name == name; });
    if (at == groups_.end()) at = groups_.insert(at, {name, {}, false});
    if (!at->fresh) {
        at->nodes.clear();
        collect(root, at->nodes, [&](Node* node) { return node->in_group(name); });
        at->fresh = true;
    }
    return at->nodes;
}
