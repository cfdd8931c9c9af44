/*
 * Runs the debug module: Awake admits it in debug mode only, and Start waits for the game's
 * modules before the slots of ZDebug are filled. Update moves log lines into the cache, times the
 * three-finger hold and turns the GUI pass on or off. The gesture is separate and advances only
 * when a caller asks for it. At the end, map replies are answered with a request for the details
 * of the objects they list.
 */
#include "diagnostics/debug/DebugMod.h"

#include "app/GameMain.h"
#include "facade/Game.h"
#include "facade/Message.h"
#include "facade/ZDebug.h"
#include "host/base/Clock.h"
#include "host/device/Device.h"
#include "host/device/Preferences.h"
#include "host/device/Screen.h"
#include "host/gui/Gizmos.h"
#include "host/gui/Gui.h"
#include "host/objects/GameObject.h"
#include "host/window/Input.h"
#include "messages/game/basics.h"
#include "messages/game/map_sync.h"
#include "resources/GameConfig.h"
#include "ui/framework/facade/UI.h"

using host::Input;
using host::Vec2;
using SlgGame::Facade::ZDebug;

namespace SlgGame {

REGISTER(DebugMod);

namespace {

using Screens = VlkGame::Facade::UI;

// Set by Awake once it has accepted the mode and emptied by OnDestroy, so callers of Inst() must
// expect null.
Ref<DebugMod> inst;
int64_t lastInstanceId = 0;

}  // namespace

DebugMod* DebugMod::Inst() { return inst; }

void DebugMod::Awake() {
  if (!ZDebug::IsDebug && !GameConfig::FORCE_OPEN_DEBUG) throw std::logic_error("IsDebug=false情况下不应该启动DebugMod!!!");
  inst = this;
  logCache.Initialize(10'000);
  host::Gizmos::Drawing() += {this, &DebugMod::OnDrawGizmos};
}

void DebugMod::Start() {
  // A component that Awake has refused never became the instance, so it must not fill the slots.
  if (Inst() == this) Facade::Game::OnModuleMgrStart += {this, &DebugMod::OnModulesStart};
}

void DebugMod::OnModulesStart() {
  ZDebug::ShowFPS = {this, [this] { ShowFPS(true); }};
  ZDebug::HideFPS = {this, [this] { ShowFPS(false); }};
  ZDebug::ShowDebugUI = {this, [] { Screens::ShowUI(UIDebugPrefab); }};
  ZDebug::HideDebugUI = {this, [] { Screens::HideUI(UIDebugPrefab); }};
  ZDebug::GetLogString = {&logCache, &LogCache::GetLogString};
  ZDebug::GetLogList = {&logCache, &LogCache::GetLogList};
  ZDebug::OnSetRetSimpleMapData = &DebugRequestMapData::OnSetRetSimpleMapData;
  // With nothing stored, the console is shown and the error popup stays off.
  FullDebugShow(host::Preferences::GetInt(FullDebugShowKey, 1) > 0);
  AutoPopupErrorLog = host::Preferences::GetInt("Debug_AutoPopupErrorLog", 0) > 0;
}

void DebugMod::OnDestroy() {
  logCache.Dispose();
  // Several slots point at this component or its log cache and would dangle if they outlived it.
  ZDebug::ShowFPS = ZDebug::HideFPS = ZDebug::ShowDebugUI = ZDebug::HideDebugUI = nullptr;
  ZDebug::GetLogString = nullptr;
  ZDebug::GetLogList = nullptr;
  ZDebug::OnSetRetSimpleMapData = nullptr;
  Facade::Game::OnModuleMgrStart -= {this, &DebugMod::OnModulesStart};
  host::Gizmos::Drawing() -= {this, &DebugMod::OnDrawGizmos};
  ClearGameObjectRect();
  inst = nullptr;
}

void DebugMod::FullDebugShow(bool show) {
  _fullDebugShow = show;
  // The flag is kept even when there is no console yet to switch.
  if (GameMain* main = GameMain::Inst(); main && main->IngameConsole) main->IngameConsole->SetActive(show);
}

void DebugMod::ShowFPS(bool isShow) {
  if (isShow) Screens::ShowUI(UIFPSPrefab);
  else Screens::HideUI(UIFPSPrefab);
}

void DebugMod::Update() {
  logCache.Update();
  // The first frame with three fingers only arms the timer; later frames add their time. Lifting
  // one finger starts over, so two holds of 2.5 seconds don't add up to the 3 needed.
  if (Input::TouchCount() < 3 || !_startTiming) {
    _startTiming = Input::TouchCount() >= 3;
    _countTiming = 0;
  } else if ((_countTiming += host::Clock::DeltaTime()) > 3) {
    _startTiming = false;
    Screens::ShowUI(UIDebugPrefab);
  }

  // The GUI pass runs only while somebody listens.
  if (std::exchange(_showsButton, IsDisableUIMode) == IsDisableUIMode) return;
  // Reached only when the mode has changed, so the listener is added once and removed once.
  if (_showsButton) host::Gui::Drawing() += {this, &DebugMod::OnGUI};
  else host::Gui::Drawing() -= {this, &DebugMod::OnGUI};
}

void DebugMod::OnGUI() {
  if (!IsDisableUIMode || !host::Gui::Button({0, 0, 150, 50}, "##restore")) return;
  IsDisableUIMode = false;
  ZDebug::ExitUIDisableMode();
}

void DebugMod::FeedGesture() {
  auto add = [&](Vec2 point) {
    // Points within 10 pixels of the last one are dropped, so a resting hand adds no steps.
    if (gestureDetector.empty() || glm::distance(point, gestureDetector.back()) > 10) gestureDetector.push_back(point);
  };
  bool mobile = host::Device::Current().IsMobile();
  // Lifting the button, or any number of touches but one, ends the row of loops as well as the
  // current stroke.
  if (mobile ? Input::TouchCount() != 1 : Input::MouseButtonUp(0)) {
    gestureDetector.clear();
    gestureCount = 0;
  } else if (mobile) {
    const host::Touch& touch = Input::GetTouch(0);
    if (touch.phase == host::TouchPhase::Canceled || touch.phase == host::TouchPhase::Ended) gestureDetector.clear();
    if (touch.phase == host::TouchPhase::Moved) add(touch.position);
  } else if (Input::MouseButton(0)) {
    add(Input::MousePosition());
  }
}

bool DebugMod::isGestureDone() {
  FeedGesture();
  if (gestureDetector.size() <= 9) return false;
  Vec2 sum(0), before(0);
  float length = 0;
  for (size_t i = 0; i + 2 < gestureDetector.size(); ++i) {
    Vec2 step = gestureDetector[i + 1] - gestureDetector[i];
    sum += step;
    length += glm::length(step);
    // A negative product means a turn of more than 90 degrees, which breaks the row. The first
    // step is compared with zero and passes.
    if (glm::dot(step, std::exchange(before, step)) < 0) {
      gestureDetector.clear();
      gestureCount = 0;
      return false;
    }
  }
  int size = host::Screen::Width() + host::Screen::Height();
  // A loop is a long way that ends near its start. On a screen of 800 by 600 the way must exceed
  // 350 pixels and the net shift stay below 175.
  if (length <= float(size / 4) || glm::length(sum) >= float(size / 8)) return false;
  gestureDetector.clear();
  // The points are dropped but the count stays, so the next loop of the same stroke adds to it.
  return ++gestureCount > 4;
}

void DebugRequestMapData::OnSetRetSimpleMapData(const Message::MessageBase& reply) {
  auto* simple = dynamic_cast<const Message::SCRetSimpleMapData*>(&reply);
  if (!simple) return;
  // Kept because ReqDetailObjData isn't given the instance; a direct call uses that of the latest
  // reply.
  lastInstanceId = simple->InstanceId();
  static std::vector<int64_t> ids;
  ids.clear();
  for (const auto* object : simple->SimpleMapObjsList()) ids.push_back(object->ObjId());
  ReqDetailObjData(ids, simple->SerNum());
}

void DebugRequestMapData::ReqDetailObjData(const std::vector<int64_t>& ids, int32_t serial) {
  auto request = Message::CSReqFullMapData::New();
  request->ObjIdsList(ids);
  request->SerNum(serial);
  request->InstanceId(lastInstanceId);
  Facade::Message::SendMsgDirectly(request);
}

}  // namespace SlgGame
