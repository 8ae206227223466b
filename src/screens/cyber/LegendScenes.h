// The pages of the machines' dossier, drawn from the pictures of the machines.
#pragma once
#include "kit/widgets/LegendWindow.h"

namespace LegendScenes {

void draw(Canvas& canvas, const Rect& rect, const LegendWindow::Moment& moment);

}
