// Sections of the saved game come out of older versions and damaged files. They are completed, never replaced.
#pragma once
#include "base/values.h"

// Adds what `fresh` has and the section lacks or holds as another kind. All else stays.
void heal(Record section, const Record& fresh);

Record healed(Record owner, Key name, const Record& fresh);   // the record under this name, made when missing

Record frozen(Record record);                          // for the fresh ones, which stand at the top of a file
