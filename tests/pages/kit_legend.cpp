#include "screens/cyber/CyberLegend.h"
#include "tests/pages/pages.h"

namespace {

template <int page> void legend(Node& root) { CyberLegend::open(root, page); }

Page pages[] = {{"kit_legend", legend<0>, 6}, {"kit_legend_2", legend<1>, 6}, {"kit_legend_3", legend<2>, 6},
                {"kit_legend_4", legend<3>, 6}, {"kit_legend_5", legend<4>, 6}, {"kit_legend_6", legend<5>, 6}};

}
