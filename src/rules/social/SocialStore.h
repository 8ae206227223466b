// The two sections of the profile that SocialLogic keeps, healed on every access.
#pragma once
#include "base/values.h"

namespace SocialStore {

Record friends();                                      // {list, incoming, outgoing, blocked, notices}
Record letters();                                      // {threads, queue, reports, me}

}
