#include "screens/system/SystemMap.h"

struct SystemMap::Parts {
    int64_t system = 0, selected = -1;
    Record star, sister;
    List bodies;
    Vec2 offset;
    float zoom = 1;
    MapHits<int64_t> scouts;
    MapHits<Text> expeditions;
    Handle<Node> star_layer, arc_layer;
};

SystemMap::SystemMap() : parts_(new Parts) {}

SystemMap::~SystemMap() = default;

void SystemMap::build() {
    clip();
    parts_->star_layer = &add<Node>().cover().pointer(Pointer::Ignore);
    parts_->arc_layer = &add<Node>().cover().pointer(Pointer::Ignore);
}

void SystemMap::set_system(int64_t index, const Record& star, const List& bodies) {
    parts_->system = index;
    parts_->star = star;
    parts_->bodies = bodies;
    select(-1);
}

int64_t SystemMap::system_index() const { return parts_->system; }
const Record& SystemMap::star() const { return parts_->star; }
const List& SystemMap::bodies() const { return parts_->bodies; }
void SystemMap::mark_surfaces(std::set<int64_t>) {}
void SystemMap::set_arc_level(int64_t) {}
int64_t SystemMap::body_at(Vec2) const { return -1; }
int64_t SystemMap::selected() const { return parts_->selected; }
void SystemMap::select(int64_t body) { parts_->selected = body; }
void SystemMap::set_view_area(const Rect&) {}
void SystemMap::set_inset(Vec2) {}
Vec2 SystemMap::view_center() const { return area().center(); }
void SystemMap::zoom_at(Vec2, float) {}
void SystemMap::zoom_step(float) {}
void SystemMap::view_to(Vec2, float, int64_t) {}
void SystemMap::follow_at(int64_t, Vec2) {}
void SystemMap::focus_body(int64_t) {}
void SystemMap::focus_planet(int64_t) {}
void SystemMap::auto_focus() {}
void SystemMap::show_all(bool) {}
MapSpot SystemMap::body_screen(int64_t) const { return {}; }
MapSpot SystemMap::star_screen() const { return {}; }
MapSpot SystemMap::vessa_screen() const { return {}; }
MapSpot SystemMap::sister_screen() const { return {}; }
const Record& SystemMap::sister() const { return parts_->sister; }
const MapHits<int64_t>& SystemMap::scouts_drawn() const { return parts_->scouts; }
const MapHits<Text>& SystemMap::expeditions_drawn() const { return parts_->expeditions; }
std::vector<SystemMap::Sun> SystemMap::stellar_components() const { return {}; }
int64_t SystemMap::stellar_component_at(Vec2) const { return -1; }
Vec2 SystemMap::world_to_screen(Vec2 world) const { return world * parts_->zoom + parts_->offset; }
float SystemMap::zoom() const { return parts_->zoom; }
float SystemMap::start_zoom() const { return 1; }
float SystemMap::body_scale() const { return 1; }
float SystemMap::earth_width() const { return 10; }
float SystemMap::innermost_orbit() const { return 0; }
Node& SystemMap::star_layer() { return *parts_->star_layer; }
Node& SystemMap::arc_layer() { return *parts_->arc_layer; }
void SystemMap::step(double) {}
void SystemMap::draw(Canvas&) {}
void SystemMap::resized() {}
void SystemMap::translated() {}
bool SystemMap::input(const Event&) { return false; }
