// Paints the ground that colonies stand on and the deposits under their buildings: first its shape, then light over it.
#pragma once
#include "base/values.h"
#include "platform/textures/Image.h"

#include <map>
#include <string>

class GroundPainter {
public:
    // A row of grounds.csv.
    struct Recipe {
        std::string name, shader, row;
        std::vector<int> variants;                     // none: a single picture without a number
        int group = 0;
        unsigned seed = 0;
        float palette[18] = {};                        // six colours

        std::vector<std::pair<std::string, int>> pictures() const;     // names and variants
        bool is_deposit() const { return shader == "ore.frag"; }
    };

    static std::vector<Recipe> recipes();
    Image paint(const Recipe& recipe, int variant);

private:
    unsigned program(const std::string& shader, int group);

    std::map<std::string, unsigned> programs_;
};
