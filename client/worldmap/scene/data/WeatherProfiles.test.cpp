/*
 * Checks colour lookups in a tiny picture whose single red pixel shows which column and row were
 * read, and what remains when a picture can't be loaded.
 */
#include "worldmap/scene/data/WeatherProfiles.h"

#include "host/draw/Picture.h"
#include "worldmap/view/testing/ViewTest.h"

namespace Velkin::BigSceneFx {
namespace {

struct ExplorePicture : ViewTest {
  ExplorePicture() : ViewTest(Files{{"builtin/Explore.png", OneRedPixel()}}) {}
  static std::string OneRedPixel() {
    host::Picture picture(4, 2, {0, 0, 0, 255});
    picture.At(3, 0).r = 255;
    const auto png = picture.Png();
    return {png.begin(), png.end()};
  }
};

TEST_F(ExplorePicture, IsReadFromTheLowerLeftAndNeverBeyondItsEdge) {
  const ExploreCtrlTex picture("Explore");
  // No colour byte is negative, so a refusal can't pass for a black pixel.
  constexpr int kRefused = -1;
  // With 4 columns 0.99 falls in column 3 and 0.74 in column 2; with 2 rows 0.5 is already row 1.
  for (auto [x, y, red] :
       {std::tuple{0.99f, 0.f, 255}, {0.74f, 0.f, 0}, {0.99f, 0.5f, 0}, {1.f, 0.f, kRefused}, {0.f, NAN, kRefused}}) {
    host::Color32 color{};
    EXPECT_EQ(picture.GetColorByOffset(x, y, color) ? color.r : kRefused, red) << x << " " << y;
  }
  EXPECT_TRUE(ExploreCtrlTex("Missing").Width() == 0 && Logged("Get Texture Failded : Missing"));
}

}  // namespace
}  // namespace Velkin::BigSceneFx
