// Plates over the map, and the numbers of battles.
#include "benchmarks/Bench.h"
#include "host/base/Format.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Image.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Text.h"
#include "host/canvas/UIMesh.h"
#include "host/draw/Camera.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/heads/popups/BattleUIMod.h"
#include "worldmap/objects/heads/testing/HeadsRig.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/Facade.h"

using namespace SlgGame;
using namespace host;

namespace {

// A board, a badge and five letters' worth of pictures.
constexpr int kQuads = 7;

// A rig whose prefabs are built in code, with castles in a grid and a plate over each. Add may be
// called again to grow the number of plates.
struct Plates : HeadsRig {
  explicit Plates(int count = 0) {
    templates["Plate.prefab"] = [](GameObject& root) {
      GameObject::CreateWith<RectTransform>("Board", root.transform())->AddComponent<Image>();
      GameObject::CreateWith<RectTransform>("Badge", root.transform())->AddComponent<Image>();
      GameObject::CreateWith<RectTransform>("OwnDamage", root.transform())->AddComponent<Text>()->text("Rowan");
    };
    // The pop-ups ask for this name, so both are built by the same function.
    templates["UI-3DOwnDamage.prefab"] = templates["Plate.prefab"];
    Add(count);
  }
  void Add(int count) {
    for (int i = 0; i < count; ++i) {
      GameObject* castle = GameObject::Create("Castle");
      // 32 by 32 places, 0.4 apart, from -6.4 to 6 about the start. Plate 1,024 falls on the place
      // of plate 0 again, so 2,000 plates cover no more ground than 1,024.
      points.push_back(kStart + Vec3(i % 32 - 16, 0, i / 32 % 32 - 16) * 0.4f);
      castle->transform()->Position(points.back());
      // The new empty slot is handed over to be filled, and keeps the plate for later calls.
      GameSceneUIMod::CreateOrRefresh(shown.emplace_back(), "Plate.prefab", castle->transform(), 0, false, eUI3DType::LowDynamic,
                                      0);
    }
    // What was asked for has to arrive before the frames that set the plates up, so measurements
    // start with finished ones.
    Arrive();
    Frames(2);
  }
  void Pass() {
    heads.LateUpdate();
    Canvas::ForceUpdateCanvases();
  }
  // The sign of the step flips each time, so the camera swings between two spots 0.1 apart and
  // never drifts away, however many passes are run.
  void Move() {
    Transform* camera = map->Active->CameraTransform();
    camera->Position(camera->Position() + Vec3(step = -step, 0, 0));
    Pass();
  }
  template <class Run>
  static double SecondsOf(Run run) {
    // Borrows the timer of a ratio: the other side is empty and only our seconds are read.
    bench::Ratio timed;
    timed.Ours(run);
    timed.Theirs([] {});
    return timed.oursSeconds;
  }

  std::vector<std::shared_ptr<GameSceneUIBase>> shown;
  std::vector<Vec3> points;
  float step = 0.1f;
};

}  // namespace

RATIO("1,024 plates under a moving camera / projecting the points and moving their vertices", 3) {
  Plates plates(1024);
  // Seven quads of four vertices make 28 a plate, or 28,672 in all.
  std::vector<UIVertex> shape(4 * kQuads), vertices(plates.points.size() * shape.size());
  bench.Ours([&] { plates.Move(); });
  bench.Theirs([&] {
    Camera* camera = plates.map->Active->Camera();
    Mat4 toClip = camera->Projection() * camera->View();
    UIVertex* to = vertices.data();
    for (const Vec3& point : plates.points) {
      Vec4 clip = toClip * Vec4(point, 1);
      // After the division by w the picture runs from -1 to 1, so half of 1280 by 720 gives pixels
      // from the centre.
      Vec3 place(Vec2(clip) / clip.w * Vec2(640, 360), 0);
      for (const UIVertex& vertex : shape) {
        *to = vertex;
        // The shape shrinks with distance: at a w of 60 it is drawn at half size.
        to++->position = vertex.position * (30 / clip.w) + place;
      }
    }
    bench::Keep(vertices);
  });
}

RATIO("1,024 plates under a still camera / under a moving one", 0.1) {
  Plates plates(1024);
  bench.Ours([&] { plates.Pass(); });
  bench.Theirs([&] { plates.Move(); });
}

FACT("1,024 plates under a moving camera, heap allocations a frame") {
  Plates plates(1024);
  // Two moves take the camera to both of its spots before anything is counted.
  plates.Move();
  plates.Move();
  return ToText(bench::AllocationsOf([&] { plates.Move(); }));
}

FACT("2,000 plates / 200: a moving frame (aim 11), a warm free and create (aim 1)") {
  Plates plates(200);
  auto move = [&] { plates.Move(); };
  auto renew = [&] {
    // Frees one plate and fills the same slot again, so the number of plates stays the same from
    // pass to pass.
    GameSceneUIMod::Free(plates.shown[100]);
    GameSceneUIMod::CreateOrRefresh(plates.shown[100], "Plate.prefab", plates.kStart, 0, eUI3DType::LowDynamic, 0);
  };
  // Both are timed with 200 plates, so this has to come before the others are added.
  double moved = plates.SecondsOf(move), renewed = plates.SecondsOf(renew);
  plates.Add(1800);
  // Ten times the plates: a moving frame should grow about as much, while renewing a single plate
  // should not grow at all.
  return Format("{0:F2}, {1:F2}", plates.SecondsOf(move) / moved, plates.SecondsOf(renew) / renewed);
}

RATIO("a warm pop-up from queued to released / instantiating its template", 0.2) {
  Plates plates;
  // The same parts as the pop-up's prefab, so the other side clones an equal tree.
  GameObject* source = GameObject::CreateTemplate("Number", new RectTransform);
  plates.templates["Plate.prefab"](*source);
  // The whole life of one number: queued, started by the first update, loaded, and dealt with by
  // the second, so passes do not add up.
  auto pop = [&] {
    plates.numbers.PopUp3DHead(nullptr, EHeadUIType::OwnDamage, plates.kStart, "120", 0, 0, {}, 0);
    plates.numbers.Update();
    plates.Arrive();
    plates.numbers.Update();
  };
  // One round before the timing, so that the passes find everything warm.
  pop();
  bench.Ours(pop);
  bench.Theirs([&] {
    DestroyNow(GameObject::Instantiate(source, plates.heads.GetUIRootInfo(eUI3DType::Dynamic)->root));
    // Finishes the destroys within the pass, so that their cost is counted and nothing is left for
    // the next.
    RunDestroys();
  });
  DestroyNow(source);
}
