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

// What a tap is for, by what it has hit; none for the open map.
GameObject* TakerOf(GameObject* hit) {
  auto* list = hit ? hit->GetComponentInParent<host::ScrollRect>() : nullptr;
  if (list) return list->gameObject();
  GameObject* handler = EventSystem::HandlerOf<host::IPointerClickHandler>(hit);
  return handler ? handler : hit;
}

const host::PointerEventData* FingerThatIsDown() {
  const EventSystem* events = EventSystem::Current();
  if (!events || !Input::MouseButton(0)) return nullptr;
  return events->Pointer(Input::TouchCount() ? Input::GetTouch(0).fingerId : host::kMouseLeft);
}

}  // namespace

// Over all screens, around the place of the tap.
class SecondTap::Shield : public VkGUI::EmptyGraphic, public host::IPointerClickHandler {
  DESCRIBE(Shield, VkGUI::EmptyGraphic)

 public:
  void OnPointerClick(host::PointerEventData&) override {}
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
  constexpr int kOverAll = 32'000;  // also over a dropdown's list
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
  constexpr float kMoment = 0.4f;
  constexpr float kLongest = 0.05f;  // nobody sees more while a frame takes its time, as where a screen loads
  left_ -= std::min(host::Clock::RealDeltaTime(), kLongest);
  const host::PointerEventData* finger = FingerThatIsDown();
  if (isNew_ && finger && IsNear(finger->pressPosition) && !finger->dragging) {
    isShielded_ = true;  // it may still scroll, but its end is no tap
    return;
  }
  isNew_ = isShielded_ = false;
  if (finger) {
    if (Input::MouseButtonDown(0)) {
      place_ = finger->position;
      tapped_ = TakerOf(finger->pressRaycast.gameObject);
    }
    left_ = finger->dragging ? 0 : kMoment;  // who drags opens nothing
  } else if (left_ > 0) {
    std::vector<host::RaycastResult> hits;
    EventSystem::RaycastAll(place_, hits);
    GameObject* taker = hits.empty() ? nullptr : TakerOf(hits[0].gameObject);
    isNew_ = !tapped_.Same(Ref(taker));
    isShielded_ = isNew_ && taker && !taker->GetComponent<host::ScrollRect>();  // a list or the map can be scrolled at once
  }
}

}  // namespace SlgGame::Hotfix
