// How every menu and list of choices looks.
#pragma once
#include "platform/widgets/Choice.h"

namespace UiKit {

MenuStyle menu_style();

}
