// Why something is refused, in words: by the first family of texts that knows the code.
#pragma once
#include "base/text.h"

Text refusal_text(const Text& code, std::initializer_list<const char*> families);
