/*
 * Collects the block positions of one or two rectangles and has the fog controller reveal them in
 * a freshly cleared picture, then wakes the first player found under the scene's roots.
 */
#include "diagnostics/map/TestInnerCity.h"

#include "engine/core/D.h"
#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "render/camera/InnerCityFogController.h"

using host::Vec2;

REGISTER(TestInnerCity);

void TestInnerCity::TestAdd() {
  auto* fog = GetComponent<InnerCityFogController>();
  if (!fog) return VlkGame::D::Error("[TestInnerCity.TestAdd] {0} has no fog controller", Name());
  fog->ForceAwake();
  fog->InitAndClear(Width, Height, {}, 1);
  std::vector<Vec2> points;
  auto collect = [&](Vec2 corner, Vec2 blocks) {
    // A fractional size counts its last block whole: 1.5 gives two.
    for (int i = 0; float(i) < blocks.x; ++i)
      for (int j = 0; float(j) < blocks.y; ++j) points.push_back(corner + Vec2(i, j));
  };
  collect(pos, size);
  if (usePos2) collect(pos2, size2);
  // The centre is that of the first rectangle even when there are two: pos (13, 1) and size (3, 2)
  // give (14.5, 2).
  fog->DetectArea(pos + size * 0.5f, points, playAni);
  fog->ForceRefresh();
  for (host::Transform* root : gameObject()->scene()->Roots())
    if (auto* player = root->gameObject()->GetComponentInChildren<InnerCityFogPlayer>()) return player->ForceAwake();
}

void TestInnerCity::Fields(host::FieldList& f) {
  f("Width", Width);
  f("Height", Height);
  f("pos", pos);
  f("size", size);
  f("playAni", playAni);
  f("usePos2", usePos2);
  f("pos2", pos2);
  f("size2", size2);
}
