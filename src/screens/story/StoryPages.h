// Cuts the text of a chapter into pages of a few sentences. A blank line turns the page when there is enough on it.
#pragma once
#include "base/values.h"

#include <vector>

namespace StoryPages {

std::vector<Text> split(const Text& chapter);          // at least one page

}
