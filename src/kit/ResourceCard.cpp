#include "kit/ResourceCard.h"

struct ResourceCard::Parts {};

ResourceCard* ResourceCard::open(Node&, const Text&, double) { return nullptr; }
bool ResourceCard::is_open_any() { return false; }
