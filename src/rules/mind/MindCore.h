// The record of every character that remembers and feels. Owner of the section `mind`.
#pragma once
#include "base/values.h"

namespace MindCore {

bool has_a(const Text& id);                // makes nothing, unlike every other question about a character
void migrate();

}
