// Who is in the tree: live lists by class and by group, in tree order. They are asked thousands of times a frame, so
// a list is made anew only after somebody who belongs on it came or went.
#pragma once
#include "platform/tree/Node.h"

#include <typeinfo>

class Census {
public:
    struct Kind {
        const std::type_info* type;
        bool (*matches)(Node*);
    };

    void came(Node& node);
    void went(Node& node);
    void reordered();                                  // nobody came or went, but the order changed
    void group_changed(std::string_view group);

    const std::vector<Node*>& list(const Node& root, Kind kind);
    const std::vector<Node*>& group(const Node& root, std::string_view name);

private:
    struct ClassList {
        Kind kind;
        std::vector<Node*> nodes;
        bool fresh;
    };
    struct GroupList {
        Text name;
        std::vector<Node*> nodes;
        bool fresh;
    };
    // Which lists the nodes of one dynamic class belong on, found out with its first node.
    struct Membership {
        const std::type_info* type;
        size_t checked;
        std::vector<size_t> lists;
    };

    void touch(Node& node);
    Membership& membership(Node& node);
    template <class Belongs> static void collect(const Node& node, std::vector<Node*>& into, const Belongs& belongs);

    std::vector<ClassList> classes_;
    std::vector<GroupList> groups_;
    std::vector<Membership> memberships_;              // sorted by type
};
