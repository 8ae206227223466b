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

// "locale" is the language whose texts came last, "chosen" another one that is still awaited: without a connection a page
// can only begin in the former.
Record saved() {
    auto content = user::read(SETTINGS);
    return content ? read_json(*content).record() : Record();
}

void save(const Record& choice) {
    if (Value(saved()) != Value(choice)) user::write_safely(SETTINGS, write_json(choice), {}, user::Flush::Behind);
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
    send_for("i18n/" + std::string(known) + ".csv", [known] {
        if (known != wanted) return;
        save({{"locale", known}});
        translations::set_locale(known);
        locale_changed(known);
    });
    if (locale() != known) save({{"locale", locale()}, {"chosen", known}});            // a page may have to start anew for the texts
}

Text display_name(const Text& code) { return names().text(code, code); }

void start(const Text& system_locale) {
    const Record settings = saved();
    const Text known = settings.text("locale", language_of(system_locale));
    translations::set_locale(known);
    set_locale(settings.text("chosen", known));
}

}
