// Timers and assets of the screens come from the timer module and the resource manager.
#include "engine/core/TimerMod.h"
#include "engine/core/VlkRoot.h"
#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"
#include "resources/IResourceManager.h"
#include "resources/TheResources.h"
#include "ui/framework/FrameMgr.h"

using host::GameObject;
using Velkin::Resources::IResourceManager;
using Velkin::Resources::LoadPriority;
using Velkin::Resources::TheResources;

namespace VlkGame {
namespace {

using Externals = Facade::UI::Externals;
using AssetName = const std::string&;

// Who asks always gets an answer, also for a name that nobody knows.
template <class T>
void Get(AssetName name, Externals::Got<T> got, LoadPriority priority) {
  // Without a manager, or for an unknown name, the callback gets null before this function
  // returns. Callers must therefore be ready for an answer in the midst of their request.
  if (!TheResources() || !TheResources()->HasAsset(name)) got(name, nullptr);
  else TheResources()->GetAsset<T>(name, std::move(got), priority);
}
template <class T>
T* GetSync(AssetName name) {
  // Null stands for both cases, no manager and an unknown name.
  return TheResources() && TheResources()->HasAsset(name) ? TheResources()->GetAssetSync<T>(name) : nullptr;
}

}  // namespace

// Connects the static hooks of the UI facade with the engine. TheResources() is asked at each call
// and not kept, so the hooks can be set before there is a manager.
void FrameMgr::FillExternals() {
  Externals::SetTimeout = [](Func<void> fun, float time, bool loop, bool canPause) {
    TimerMod::SetTimeout(std::move(fun), time, loop, canPause);
  };
  // There is no timer handle: the function that was passed to SetTimeout is itself what names the
  // timer.
  Externals::RemoveTimeaction = [](const Func<void>& fun) { TimerMod::RemoveTimeaction(fun); };
  Externals::GetAssetAction = &Get<host::Object>;
  Externals::GetSpriteAssetAction = &Get<host::Sprite>;
  Externals::GetAssetSyncAction = &GetSync<host::Object>;
  Externals::GetSpriteAssetSyncAction = &GetSync<host::Sprite>;
  // Answers null like Get, but hands out a new instance instead of the asset itself, and that is
  // released by other hooks.
  Externals::GetInstanceAssetAction = [](AssetName name, Externals::Got<GameObject> got, LoadPriority priority) {
    if (!TheResources() || !TheResources()->HasAsset(name)) got(name, nullptr);
    else TheResources()->Instantiate<GameObject>(name, std::move(got), priority);
  };
  Externals::GetInstanceAssetSyncFunc = [](AssetName name) {
    host::Object* instance = TheResources() && TheResources()->HasAsset(name) ? TheResources()->InstantiateSync(name) : nullptr;
    // The cast lets null through, so a missing asset needs no check of its own.
    return dynamic_cast<GameObject*>(instance);
  };
  // When the manager is gone there is nothing left to give back to, and the call does nothing.
  Externals::ReleaseAssetAction = Func<void, AssetName>([](AssetName name) {
    if (TheResources()) TheResources()->ReleaseAsset(name);
  });
  // An instance is given back together with the name that it was made from.
  Externals::ReleaseInstanceAssetAction = Func<void, AssetName, GameObject*>([](AssetName name, GameObject* instance) {
    if (TheResources()) TheResources()->ReleaseInstance(name, instance);
  });
  Externals::ReleaseAndDestroyInstanceAction = Func<void, AssetName, GameObject*>([](AssetName name, GameObject* instance) {
    if (TheResources()) TheResources()->ReleaseAndDestroyInstance(name, instance);
  });
}

}  // namespace VlkGame
