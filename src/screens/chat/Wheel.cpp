#include "screens/chat/Wheel.h"

void Wheel::open(Node& host, const Rect& beside, std::vector<RadialMenu::Item> items, float radius,
                 std::function<void(const Text&)> pick) {
    constexpr float LABELS = 125, HEIGHT = 60;         // beyond the ring
    const Vec2 at = beside.center() - host.window_rect().position();
    const Vec2 least{std::min(radius + LABELS, host.width() / 2), std::min(radius + HEIGHT, host.height() / 2)}, most = host.size() - least;
    RadialMenu::open(host, std::move(items), {std::clamp(at.x, least.x, most.x), std::clamp(at.y, least.y, most.y)}, std::move(pick),
                     radius);
}
