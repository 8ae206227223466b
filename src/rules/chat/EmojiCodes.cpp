#include "rules/chat/EmojiCodes.h"

#include "base/catalogue.h"

namespace {

Catalogue emoji("data/emoji.json");

}


Text EmojiCodes::replace(std::string_view message, const std::function<Text(const Text& id)>& by) {
    std::string replaced;
    while (!message.empty()) {
        const size_t end = message[0] == ':' ? message.find(':', 1) : message.npos;
        const Text id = end == message.npos ? Text() : Text(message.substr(1, end - 1));
        const bool known = !id.empty() && emoji().has(id);
        replaced += known ? by(id).view() : message.substr(0, 1);
        message.remove_prefix(known ? end + 1 : 1);
    }
    return replaced;
}
