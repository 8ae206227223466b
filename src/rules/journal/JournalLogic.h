// The journal of everything worth finding. Owner of the section `journal`.
#pragma once
#include "base/values.h"

namespace JournalLogic {

List reconcile();                          // the ids of new finds
Record entry(const Text& id);
List categories();
Record summary();                          // {found, total, unread, percent, named_found, named_total}

}
