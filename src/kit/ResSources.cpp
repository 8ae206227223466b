#include "kit/ResSources.h"

#include "rules/economy/StorageLogic.h"

namespace ResSources {

bool disabled(const Text& resource) { return StorageLogic::def(resource).empty(); }
Text building_name(const Text& id) { return id; }
Text ship_name(const Text& id) { return id; }
Text tech_name(const Text& id) { return id; }
Text res_name(const Text& id) { return StorageLogic::name_of(id); }

}
