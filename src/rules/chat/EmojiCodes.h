// Emoji stand in messages as codes: an id of data/emoji.json between colons, as in ":smile:".
#pragma once
#include "base/values.h"

#include <functional>

namespace EmojiCodes {

Text replace(std::string_view message, const std::function<Text(const Text& id)>& by);     // what is no emoji stays

}
