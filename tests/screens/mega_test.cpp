#include "base/catalogue.h"
#include "screens/mega/MegaPanel.h"

#include <gtest/gtest.h>

TEST(MegaPanel, HasAPictureOfEveryStructure) {
    for (Record object : Catalogue("data/megastructures.json")().list("objects"))
        EXPECT_TRUE(MegaPanel::picture_of(object.text("id"))) << object.text("id").c_str();
}
