// Finds what players could not read on a screen: texts that were cut, and texts that lie on each other. It looks at
// what was really drawn, so that labels and hand-drawn letters count alike.
#pragma once
#include "platform/tree/Stage.h"

#include <vector>

std::vector<Text> texts_in_sight(Stage& stage);
std::vector<Text> unreadable_texts(Stage& stage);      // "cut: …", "no text: key" and "over each other: … | …"
std::vector<Text> unreadable_texts_to_the_end(Stage& stage);           // also of all that has to be scrolled to

std::vector<Text> out_of_reach(Stage& stage);          // buttons and texts that no scrolling brings into the window

// What eyes and thumbs miss on a phone: "7 pixels high: …" of letters below eleven, and "24×12 pixels to press: …" of
// buttons below forty.
std::vector<Text> too_small_for_phones(Stage& stage);
