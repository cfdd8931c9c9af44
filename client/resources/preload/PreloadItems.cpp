/*
 * Does the loading and letting go for the single items of a pack. Load and Release guard the
 * State, which goes from NONE through WAIT to OK and back, and leave the work to DoLoad and
 * DoRelease. Assets reach OK in a callback, custom actions within the call, and screens in
 * UpdateLoading, which therefore has to be called on after the step was begun.
 */
#include "resources/preload/PreloadItems.h"

#include "host/base/Clock.h"
#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"
#include "resources/TheResources.h"
#include "ui/framework/FrameMgr.h"

using Velkin::Resources::TheResources;

namespace SlgGame::Preload {

using Velkin::Resources::IResourceManager;

void IPreloadItem::Load() {
  if (State != ResStatus::NONE) return;
  // Set before DoLoad, which may call OnLoaded at once; set afterwards, it would overwrite OK.
  State = ResStatus::WAIT;
  StartLoadTime = host::Clock::Coarse(host::Clock::Time());
  DoLoad();
}

void IPreloadItem::Release() {
  // An item still waiting holds no reference yet, so there is nothing to give back.
  if (State != ResStatus::OK) return;
  State = ResStatus::NONE;
  DoRelease();
}

// When the item is gone by then, nobody is called, and no reference is taken.
template <class T>
void PreloadAsset::Get() {
  TheResources()->GetAsset<T>(Name, {this, [this](const std::string&, T* asset) {
                                       // A null asset ends the wait too; `held_` then stays empty,
                                       // and DoRelease gives nothing back.
                                       held_ = asset;
                                       OnLoaded();
                                     }});
}

void PreloadAsset::DoLoad() { Get<host::Object>(); }
void PreloadSprite::DoLoad() { Get<host::Sprite>(); }

void PreloadAsset::DoRelease() {
  // A restart ends the asset, and all references with it. Those of a newer one belong to others.
  if (std::exchange(held_, nullptr)) TheResources()->ReleaseAsset(Name);
}

void PreloadInstantiateAsset::DoLoad() {
  TheResources()->Instantiate<host::GameObject>(Name, {this, [this](const std::string& name, host::GameObject* instance) {
                                                         // Given back at once, so this item keeps nothing and
                                                         // needs no DoRelease.
                                                         if (instance) TheResources()->ReleaseInstance(name, instance);
                                                         OnLoaded();
                                                       }});
}

void PreloadCustomAction::DoLoad() {
  if (CustomAction) CustomAction();
  OnLoaded();
}

void PreloadUIInitAndShow::DoLoad() { VlkGame::Facade::UI::ShowUI(Name, OnShowParam, {}, true, CallOnShow, true); }

void PreloadUIInitAndShow::UpdateLoading() {
  if (State != ResStatus::WAIT || !VlkGame::FrameMgr::Inst().IsUILoaded(Name)) return;
  OnLoaded();
  // A screen that is visible by now was opened by someone else and must stay.
  if (!VlkGame::Facade::UI::IsVisible(Name)) VlkGame::Facade::UI::HideUI(Name, std::string("preload"));
}

}  // namespace SlgGame::Preload
