/*
 * Loads one effect asset, copies it into a fixed pool and shows a free copy where a single finger
 * taps. Start requests the asset and OnLoaded fills the pool; from then on Update hides copies
 * whose time is up and turns a touch that ended without moving into PlayClickEffect. The flags
 * waits_ and loaded_ tell Dispose how far loading got.
 */
#include "game/input/CommonInputEventHandler.h"

#include <algorithm>

#include "engine/core/D.h"
#include "facade/Assets.h"
#include "facade/Touch.h"
#include "host/base/Clock.h"
#include "host/draw/Camera.h"
#include "host/objects/Scene.h"
#include "host/window/Input.h"
#include "resources/IResourceManager.h"
#include "ui/framework/FrameMgr.h"

using host::GameObject;
using SlgGame::Facade::Assets;

namespace SlgGame {

void CommonInputEventHandler::Start() {
  Facade::Touch::CloseTouchScreenEffect += {this, &CommonInputEventHandler::CloseTouchTipsEffect};
  if (!Assets::HasAsset || !Assets::HasAsset(EffectName)) return;  // a game without the effect has none
  waits_ = true;
  Assets::GetAsset(EffectName, {this, &CommonInputEventHandler::OnLoaded}, Velkin::Resources::LoadPriority::Default);
}

void CommonInputEventHandler::OnLoaded(const std::string& name, host::Object* asset) {
  if (!asset) return;
  // Dispose clears waits_ when it comes during loading. An asset that arrives after that is given
  // back here, since no pool will use it.
  if (!std::exchange(waits_, false)) {
    Assets::ReleaseAsset(name);
    return;
  }
  auto* model = dynamic_cast<GameObject*>(asset);
  if (!model) {
    VlkGame::D::Error("[CommonInputEventHandler.Start] Load {0} As GameObject return null!", name);
    Assets::ReleaseAsset(name);
    return;
  }
  for (EffectInfo& effect : _effectPool) {
    effect.go = GameObject::Instantiate(model);
    effect.go->SetActive(false);
    host::Scene::DontDestroyOnLoad(effect.go);
  }
  loaded_ = true;
}

void CommonInputEventHandler::Update() {
  if (closeTouchEffect || !loaded_) return;
  for (EffectInfo& effect : _effectPool) {
    if (!effect.isShow || host::Clock::Time() - effect.startTime <= EffectDuration) continue;
    effect.isShow = false;
    if (effect.go) effect.go->SetActive(false);
  }
  if (host::Input::TouchCount() != 1) return;
  const host::Touch& touch = host::Input::GetTouch(0);
  if (touch.phase == host::TouchPhase::Began) _isMoved = false;
  else if (touch.phase == host::TouchPhase::Moved) _isMoved = true;
  else if (touch.phase == host::TouchPhase::Ended && !_isMoved) PlayClickEffect({touch.position, 0});
}

void CommonInputEventHandler::PlayClickEffect(const host::Vec3& screenPos) {
  host::Camera* camera = VlkGame::FrameMgr::Inst().uiCamera;
  if (!loaded_ || glm::any(glm::isnan(screenPos)) || !camera || !camera->ActiveAndEnabled()) return;
  // With every copy showing, a further tap is dropped rather than cutting an earlier effect short.
  auto free = std::ranges::find(_effectPool, false, &EffectInfo::isShow);
  if (free == _effectPool.end() || !free->go) return;
  free->isShow = true;
  free->startTime = host::Clock::Time();
  free->go->transform()->Position(camera->ScreenToWorldPoint(screenPos));
  free->go->SetActive(true);
}

void CommonInputEventHandler::CloseTouchTipsEffect(bool close) {
  if (closeTouchEffect == close) return;
  closeTouchEffect = close;
  // While the effects are closed Update does nothing, so copies still showing wouldn't time out
  // and have to be hidden here.
  for (EffectInfo& effect : _effectPool) {
    effect.isShow = false;
    if (effect.go) effect.go->SetActive(false);
  }
}

void CommonInputEventHandler::Dispose() {
  Facade::Touch::CloseTouchScreenEffect -= {this, &CommonInputEventHandler::CloseTouchTipsEffect};
  waits_ = false;
  // Without loaded_ there are no copies, and OnLoaded has released or will release whatever
  // arrives, so releasing here too would be once too often.
  if (!std::exchange(loaded_, false)) return;
  for (EffectInfo& effect : _effectPool) {
    host::DestroyNow(effect.go.get());
    effect = {};
  }
  Assets::ReleaseAsset(EffectName);
}

}  // namespace SlgGame
