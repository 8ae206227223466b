// Packs what captains know of language: pack_talk FOLDER INDEX. The build runs it whenever a file of data/bots/talk has changed.
#include "base/files.h"
#include "base/text.h"
#include "rules/bots/PhrasePacker.h"

#include <cstdio>

int main(int count, char** arguments) {
    if (count != 3) return 1;
    packaged::set_root(arguments[1]);
    const PhrasePacker::Packed packed = PhrasePacker::pack([](const char* name) {
        return packaged::read(fmt("%s.json", name)).value_or("");
    });
    for (const Text& fault : packed.faults) std::fprintf(stderr, "%s\n", fault.c_str());
    const std::string target = arguments[2];
    const size_t folder = target.rfind('/');
    user::set_root(target.substr(0, folder));
    return packed.faults.empty() && user::write_safely(target.substr(folder + 1), packed.block) ? 0 : 1;
}
