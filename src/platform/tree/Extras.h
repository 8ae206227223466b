// What only few nodes have; made when first set.
#pragma once
#include "platform/tree/Node.h"

#include <optional>

struct Node::Extras {
    Text name, tooltip, accessible_name, accessible_description;
    std::vector<Text> groups;
    std::optional<Record> meta;
    std::vector<std::pair<Notice, std::unique_ptr<Signal<>>>> signals;
    std::vector<std::pair<const void*, std::shared_ptr<void>>> attached;   // by the address that stands for the type

    Colour tint = {1, 1, 1, 1};
    Vec2 motion, scale = {1, 1}, pivot = {0.5f, 0.5f};
    float turn = 0, clip_radius = 0;
    int order = 0;
    std::shared_ptr<Material> material;
    Texture live;
    Rect live_rect;

    Cursor cursor = Cursor::Arrow;
    Focus focus = Focus::None;
    bool keeps_focus = false, own_drag = false;
    Handle<Node> focus_before, focus_after;
};
