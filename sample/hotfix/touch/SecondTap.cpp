#include "sample/hotfix/touch/SecondTap.h"

#include "host/base/Clock.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/GraphicRaycaster.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/ScrollRect.h"
#include "host/device/Screen.h"
#include "host/objects/Scene.h"
#include "host/window/Input.h"
#include "ui/widgets/EmptyGraphic.h"

using host::EventSystem;
using host::GameObject;
using host::Input;
using host::Vec2;

namespace SlgGame::Hotfix {
namespace {

constexpr float kMoment = 0.4f;

// What a tap is for, by what it has hit; none for the open map.
GameObject* TakerOf(GameObject* hit) {
  auto* list = hit ? hit->GetComponentInParent<host::ScrollRect>() : nullptr;
  if (list) return list->gameObject();
  GameObject* handler = EventSystem::HandlerOf<host::IPointerClickHandler>(hit);
  return handler ? handler : hit;
}

bool CanBeScrolled(const GameObject* taker) { return !taker || taker->GetComponent<host::ScrollRect>(); }

const host::PointerEventData* FingerThatIsDown() {
  const EventSystem* events = EventSystem::Current();
  if (!events || !Input::MouseButton(0)) return nullptr;
  return events->Pointer(Input::TouchCount() ? Input::GetTouch(0).fingerId : host::kMouseLeft);
}

}  // namespace

// Over all screens, around the place of the tap.
class SecondTap::Shield : public VkGUI::EmptyGraphic {
  DESCRIBE(Shield, VkGUI::EmptyGraphic)

 public:
  bool IsRaycastLocationValid(const Vec2& point, const host::Camera*) const override {
    return Inst().isShielded_ && Inst().IsNear(point);
  }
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

bool SecondTap::IsNear(const Vec2& point) const {
  constexpr float kSamePlace = 0.06f;  // in heights of the screen
  return glm::distance(point, place_) < kSamePlace * float(host::Screen::Height());
}

void SecondTap::Update() {
  constexpr float kLongest = 0.05f;  // nobody sees more while a frame takes its time, as where a screen loads
  left_ -= std::min(host::Clock::RealDeltaTime(), kLongest);
  if (const host::PointerEventData* finger = FingerThatIsDown()) Follow(*finger);
  else LookBelow();
}

void SecondTap::Follow(const host::PointerEventData& finger) {
  if (Input::MouseButtonDown(0) && !(isNew_ && IsNear(finger.position))) {
    isNew_ = false;
    place_ = finger.position;
    tapped_ = TakerOf(finger.pressRaycast.gameObject);
  }
  if (finger.dragging) isNew_ = false;
  if (!isNew_) left_ = finger.dragging ? 0 : kMoment;  // who drags opens nothing
  isShielded_ = isNew_;                                // so that its end is no tap
}

void SecondTap::LookBelow() {
  isNew_ = isShielded_ = false;
  if (left_ <= 0) return;
  std::vector<host::RaycastResult> hits;
  EventSystem::RaycastAll(place_, hits);
  GameObject* taker = hits.empty() ? nullptr : TakerOf(hits[0].gameObject);
  isNew_ = !tapped_.Same(Ref(taker));
  isShielded_ = isNew_ && !CanBeScrolled(taker);
}

}  // namespace SlgGame::Hotfix
