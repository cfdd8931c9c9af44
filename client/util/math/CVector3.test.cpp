/*
 * Checks lengths, normalizing, indexing and borders of the shared vector and rectangle, and the
 * scaling of server positions.
 */
#include "util/math/CVector3.h"

using namespace Zoruv;
using host::Vec3;

namespace {

TEST(CVector3, IsAVector) {
  CVector3 v(3, 0, 4), tiny(0.000001f, 0, 0);
  EXPECT_EQ(CVector3::Distance(v, {3, 12, 9}), 13);
  v.Normalize();
  tiny.Normalize();
  EXPECT_TRUE(v == Vec3(0.6f, 0, 0.8f) && tiny == CVector3::zero);
  v[1] = 5;
  EXPECT_EQ(std::as_const(v)[1], 5);
  EXPECT_THROW(v[3], std::out_of_range);
  CRect all(0, 0, 10, 10);
  // The last one reaches 8 + 3 = 11, beyond the border at 10.
  EXPECT_TRUE(all.Contains(all) && all.Contains({2, 2, 3, 3}) && !all.Contains({8, 8, 3, 3}));
}

TEST(CPos, TakesTheServersHundredths) {
  CPos pos;
  EXPECT_TRUE(pos.SetServerPos(150, 275) && !pos.SetServerPos(150, 275));
  // The conversion runs UpdateHeight, and y stays 0.
  EXPECT_EQ(Vec3(pos), Vec3(1.5f, 0, 2.75f));  // there is no map
}

}  // namespace
