// Where a picture lies. Code and catalogues name it as they like, "scenes/ui/bridge_resources" or with its ending; all
// of them are files under assets/.
#pragma once
#include <string>
#include <string_view>

inline std::string picture_file(std::string_view name) {
    std::string file(name);
    if (file.rfind("assets/", 0) != 0) file = "assets/" + file;
    size_t point = file.rfind('.');
    bool ending = point != file.npos && point > file.rfind('/');
    return ending ? file : file + ".webp";
}
