/*
 * Lets the player tap houses in the town, change its light and send the guard walking. It finds
 * its objects by name among the town's roots whenever it needs them, so each use must cope with a
 * town that is still loading. Light and camera are steered through flags that TownLight and
 * TownLife follow in their own updates. Taps go from Update to Pick, which moves the ring and
 * passes the house to Tint.
 */
#include "host/animation/Animator.h"
#include "host/animation/Tween.h"
#include "host/base/Format.h"
#include "host/canvas/EventSystem.h"
#include "host/draw/Camera.h"
#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/physics/Collider.h"
#include "host/window/Input.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "sample/hotfix/town/TownLife.h"
#include "sample/hotfix/town/TownLight.h"
#include "sample/hotfix/town/TownMod.h"

using host::GameObject;
using host::Input;
using host::Tween;
using host::Vec3;

namespace SlgGame::Hotfix {
namespace {

constexpr Vec3 Post{1.05f, 0, -13.2f}, Road{0.95f, 0, -16.2f};  // the guard's two places
constexpr float Stride = 1.3f;                                  // metres a second

// Also those that are switched off; none while the town is loading.
GameObject* InTown(std::string_view name) {
  if (host::Scene* town = host::Scene::Find("Town"))
    for (host::Transform* root : town->Roots())
      if (root->Name() == name) return root->gameObject();
  return nullptr;
}

class TownShow : public Showcase {
 public:
  bool KeepsTown() const override { return true; }

  void Open() override {
    Say("Tap a house");
    Button("Noon", {this, [this] { Light(false); }});
    Button("Dusk", {this, [this] { Light(true); }});
    Button("Guard", {this, &TownShow::Patrol});
    Button("From above", {this, [] { Near(false); }});
  }

  void Update() override {
    host::EventSystem* screens = host::EventSystem::Current();
    // With a finger down the mouse isn't looked at, so a tap that also counts as a mouse press
    // picks once.
    if (Input::TouchCount() > 0) {
      const host::Touch& touch = Input::GetTouch(0);
      // A tap on a button must not pick the house behind it.
      if (touch.phase == host::TouchPhase::Began && !screens->IsPointerOverGameObject(touch.fingerId)) Pick(touch.position);
    } else if (Input::MouseButtonDown(0) && !screens->IsPointerOverGameObject()) {
      Pick(Input::MousePosition());
    }
  }

  // Light and Near just set flags, so the sun and the camera ease back after the show-case has
  // closed.
  void Close() override {
    Light(false);
    Near(false);
    Tint(nullptr);
    if (GameObject* ring = InTown("Chosen")) ring->SetActive(false);
  }

 private:
  void Light(bool dusk) {
    if (auto* light = InTown("Sun") ? InTown("Sun")->GetComponent<TownLight>() : nullptr) light->dusk = dusk;
    Say(dusk ? "Dusk: a low sun, haze, eight lamps and their glow" : "Noon: the sun casts every shadow");
  }

  static void Near(bool near) {
    if (auto* life = InTown("Camera") ? InTown("Camera")->GetComponent<TownLife>() : nullptr) life->atGate = near;
  }

  void Patrol() {
    GameObject* guard = InTown("Guard");
    if (!guard) return;
    Near(true);
    host::Transform* place = guard->transform();
    auto* animator = guard->GetComponent<host::Animator>();
    // Within a metre of Post he goes to Road, from anywhere else to Post. The two lie about three
    // metres apart, so the way is never near zero and gives LookRotation a direction.
    Vec3 to = glm::distance(place->Position(), Post) < 1 ? Road : Post, way = to - place->Position();
    // A walk still under way would go on pulling him towards its own end.
    Tween::KillAll(place);
    Tween::Rotate(place, host::ToEuler(host::LookRotation(way)), 0.4f);
    animator->CrossFade("Walk", 0.3f);
    Say("The guard walks");
    // Length by Stride with linear easing keeps the pace even: from Post to Road it takes about
    // 2.3 seconds. The show-case may close before he arrives, so it is held as a Ref; he still
    // stops and turns, and just the words are left out.
    Tween::Move(place, to, glm::length(way) / Stride).Ease(host::EaseType::linear).OnComplete({animator, [=, show = Ref(this)] {
                                                                                                 animator->CrossFade("Stand", 0.1f);
                                                                                                 Tween::Rotate(place, {0, 190, 0},
                                                                                                               0.4f);
                                                                                                 if (show)
                                                                                                   show->Say("The guard stands");
                                                                                               }});
  }

  void Pick(host::Vec2 point) {
    GameObject *ring = InTown("Chosen"), *camera = InTown("Camera");
    if (!ring || !camera) return;
    host::RaycastHit hit;
    // The ring shows exactly when the ray hits. After a miss hit.collider is null, so Tint gives
    // the last house its colour back and Pick ends.
    ring->SetActive(host::Physics::Raycast(camera->GetComponent<host::Camera>()->ScreenPointToRay(point), hit));
    Tint(hit.collider ? hit.collider->GetComponent<host::Renderer>() : nullptr);
    if (!hit.collider) return Say("Nothing stands there");
    host::Transform* building = hit.collider->transform();
    // True finishes a jump that is still running. Otherwise a second tap would read a position in
    // mid-air, and both ring and house would stay up there.
    Tween::KillAll(building, true);
    Vec3 half = hit.collider->Bounds().extents;
    ring->transform()->LocalPose(building->Position(), host::Quat(1, 0, 0, 0), Vec3(0.1f, 1, 0.1f));
    // Extents are half sizes: a house 4 by 3 metres wide has 2 and 1.5, and gets a radius of 2.3.
    const float radius = std::max(half.x, half.z) * 1.15f;  // it lies on the ground, however large
    Tween::Scale(ring->transform(), {radius, 1, radius}, 0.35f).Ease(host::EaseType::easeOutBack);
    Say(host::Format("{0}, {1:F0} metres away", building->Name(), hit.distance));
    // It jumps to the place where it already stands, so it lands where it was.
    Tween::Jump(building, building->Position(), 0.35f, 1, 0.3f);
  }

  // The old house is cleared before the new one is coloured, so at most one is golden, and null
  // just clears. A property block belongs to one renderer, so houses that share a material keep
  // their colour.
  void Tint(host::Renderer* chosen) {
    if (chosen_) chosen_->SetPropertyBlock(nullptr);
    host::PropertyBlock golden;
    golden.SetColor("_BaseColor", {1.6f, 1.45f, 1, 1});
    if ((chosen_ = chosen)) chosen->SetPropertyBlock(&golden);
  }

  Ref<host::Renderer> chosen_;
};
SHOWCASE("Town", TownShow);

}  // namespace
}  // namespace SlgGame::Hotfix
