#include "rules/core/Loc.h"

#include "base/files.h"

namespace Loc {

Signal<Text> locale_changed;
std::function<void(const std::string&, std::function<void()>)> send_for = [](const std::string&, const std::function<void()>& arrived) {
    arrived();
};

namespace {

constexpr const char* SETTINGS = "settings.json";

Text wanted;                                           // the last choice: the table of another may still be on its way

const Record& names() {
    static const Record own_names{{"ru", "Русский"},  {"en", "English"}, {"zh", "中文"},   {"es", "Español"},
                                  {"pt", "Português (BR)"}, {"de", "Deutsch"}, {"fr", "Français"}, {"ja", "日本語"},
                                  {"ko", "한국어"},   {"tr", "Türkçe"}};
    return own_names;
}

Text saved_choice() {
    auto content = user::read(SETTINGS);
    return content ? read_json(*content).record().text("locale") : Text();
}

Text language_of(const Text& system_locale) {
    std::string_view code = system_locale;
    return code.substr(0, code.find_first_of("_-."));
}

}


const List& locales() { return translations::locales(); }

Text locale() { return translations::locale(); }

void set_locale(const Text& code) {
    Text known = locales().has(code) ? code : Text("en");
    wanted = known;
    // First: a page may have to start anew for the texts.
    if (saved_choice() != known) user::write_safely(SETTINGS, write_json(Record{{"locale", known}}), {}, user::Flush::Behind);
    send_for("i18n/" + std::string(known) + ".csv", [known] {
        if (known != wanted) return;
        translations::set_locale(known);
        locale_changed(known);
    });
}

Text display_name(const Text& code) { return names().text(code, code); }

void start(const Text& system_locale) {
    Text choice = saved_choice();
    set_locale(choice.empty() ? language_of(system_locale) : choice);
}

}
