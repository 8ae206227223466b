// What the research views say about a tech: its state and why, its price, what it gives, opens and leads to.
#pragma once
#include "base/colour.h"
#include "base/text.h"
#include "platform/textures/Texture.h"
#include "rules/research/ResearchLogic.h"

struct TechFacts {
    enum class State : unsigned char { Done, Running, Hidden, Available, Poor, Locked };

    State state = State::Locked;                       // Poor: all is known for it, something is short
    Text code;                                         // of the refusal; empty when it can start
    Text line;                                         // one short sentence about it
    Text science, time;                                // of the next level, while it can be paid for
    Text left;                                         // of its research, while that runs
    double progress = 0;

    static TechFacts of(const Text& id);
    bool hidden() const { return state == State::Hidden; }
};

// Branches, by id. One that nobody knows is a cyan star. The biocode and planet control have pictures too.
namespace TechBranch {

Colour colour(const Text& branch);
Text icon(const Text& branch);
Text name(const Text& branch);
Texture picture(const Text& branch);                   // five wide, two high, the thing in the middle
Texture chapter_picture(int64_t chapter);              // of the biocode
bool exists(const Text& branch);                       // and has techs

}

namespace TechTexts {

Text name(const Text& id);                             // "???" while nobody has asked the question
Text refusal(const Text& id, const Text& code);
List effects(const ResearchLogic::Tech& tech);       // a line each
List unlocks(const ResearchLogic::Tech& tech);
List dependents(const Text& id);                       // ids, by tier
Text time_aboard();                                    // how slowly it passes while the Vessa flies
Text tier(int64_t tier);                               // with the number of techs that open it

}
