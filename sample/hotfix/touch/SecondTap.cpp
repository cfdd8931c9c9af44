#include "sample/hotfix/touch/SecondTap.h"

#include "host/base/Clock.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/GraphicRaycaster.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Screen.h"
#include "host/objects/Scene.h"
#include "host/window/Input.h"
#include "ui/widgets/EmptyGraphic.h"

using host::EventSystem;
using host::GameObject;
using host::Input;

namespace SlgGame::Hotfix {

// Over all screens.
class SecondTap::Shield : public VkGUI::EmptyGraphic {
  DESCRIBE(Shield, VkGUI::EmptyGraphic)

 public:
  bool IsRaycastLocationValid(const host::Vec2& point, const host::Camera*) const override { return Inst().HoldsBack(point); }
};

SecondTap& SecondTap::Inst() {
  static SecondTap inst;
  return inst;
}

void SecondTap::Start() {
  shield_ = GameObject::CreateWith<host::RectTransform>("SecondTap");
  host::Scene::DontDestroyOnLoad(shield_.get());
  constexpr int kOverAll = 30'000;
  shield_->AddComponent<host::Canvas>()->SortingOrder(kOverAll);
  shield_->AddComponent<host::GraphicRaycaster>();
  shield_->AddComponent<Shield>();
}

void SecondTap::Dispose() { host::Destroy(shield_); }

void SecondTap::Update() {
  constexpr float kLongest = 0.05f;  // nobody sees more while a frame takes its time, as where a screen loads
  lifted_ = Input::MouseButton(0) ? 0 : lifted_ + std::min(host::Clock::RealDeltaTime(), kLongest);
}

bool SecondTap::HoldsBack(const host::Vec2& point) {
  constexpr float kMoment = 0.4f, kSamePlace = 0.06f;  // in seconds, and in heights of the screen
  if (looksBelow_ || !Input::MouseButtonDown(0)) return false;
  looksBelow_ = true;
  std::vector<host::RaycastResult> hits;
  EventSystem::RaycastAll(point, hits);
  looksBelow_ = false;
  const Ref<GameObject> below =
      hits.empty() ? nullptr : EventSystem::HandlerOf<host::IPointerClickHandler>(hits[0].gameObject.get());
  const bool again = lifted_ < kMoment && glm::distance(point, place_) < kSamePlace * float(host::Screen::Height());
  if (again && !below.Same(tapped_)) return true;
  tapped_ = below;
  place_ = point;
  return false;
}

}  // namespace SlgGame::Hotfix
