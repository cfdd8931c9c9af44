/*
 * Holds the shared slots through which the game and its screens reach each other, and passes
 * requests about screens on to the one FrameMgr. Apart from GetFrame and GetFrames the function
 * slots start empty and are filled at run time, so After, Cancel and ShowUI test theirs first and
 * have a fallback. Templates registered by name live in a map of their own; instances are made
 * from it and given back under the same name. All of this is static state, one set for the whole
 * process.
 */
#include "ui/framework/facade/UI.h"

#include <map>

#include "engine/core/TimerMod.h"
#include "host/objects/GameObject.h"
#include "resources/IResourceManager.h"
#include "ui/framework/Frame.h"
#include "ui/framework/FrameMgr.h"

using host::GameObject;

namespace VlkGame::Facade {
namespace {

// Made at the first call, so static initializers elsewhere may register too, and never deleted, so
// no Ref in it is destroyed at exit.
std::map<std::string, Ref<GameObject>>& InternalAssets() {
  static auto* assets = new std::map<std::string, Ref<GameObject>>;
  return *assets;
}

}  // namespace

UI::NameAction UI::OnPreLoadFrame, UI::OnOpenFrameBeforeOnShow, UI::OnOpenFrame, UI::OnShowTweenFinished, UI::OnShowAgain;
UI::NameAction UI::OnPreCloseFrame, UI::OnCloseFrame, UI::OnVisibleFrameChanged;
Action<UILogicBase*> UI::InitFrame, UI::OnOpenFrameCanvas, UI::OnCloseFrameCanvas;
Action<> UI::TryGCCache;
Action<GameObject*> UI::OnClick;
UI::NameAction UI::ValidAudio, UI::InValidAudio, UI::StopValidAudio, UI::StopEffectAudio, UI::EffectAudio;
Action<> UI::ScreenResolutionChg, UI::ReleaseAllHeadUI;
Action<int64_t> UI::FreeHeadUI;
Func<int> UI::GetTotalHeadUICount;
// FrameMgr::Inst() is reached when the slot is called, not while statics are being set up.
Func<Frame*, const std::string&> UI::GetFrame = [](const std::string& name) { return FrameMgr::Inst().GetFrame(name); };
Func<std::vector<Frame*>> UI::GetFrames = [] { return FrameMgr::Inst().GetFrameList(); };

Func<void, Func<void>, float, bool, bool> UI::Externals::SetTimeout1, UI::Externals::SetTimeout;
Func<void, const Func<void>&> UI::Externals::RemoveTimeaction;
Velkin::Resources::LoadPriority UI::Externals::DefaultUIPriority = Velkin::Resources::LoadPriority::MostPrior;
UI::Externals::Get<host::Object> UI::Externals::GetAssetAction;
UI::Externals::Get<host::Sprite> UI::Externals::GetSpriteAssetAction;
UI::Externals::Get<GameObject> UI::Externals::GetInstanceAssetAction;
Func<host::Object*, const std::string&> UI::Externals::GetAssetSyncAction;
Func<host::Sprite*, const std::string&> UI::Externals::GetSpriteAssetSyncAction;
Func<GameObject*, const std::string&> UI::Externals::GetInstanceAssetSyncFunc;
Action<const std::string&> UI::Externals::ReleaseAssetAction;
Action<const std::string&, GameObject*> UI::Externals::ReleaseInstanceAssetAction;
Action<const std::string&, GameObject*> UI::Externals::ReleaseAndDestroyInstanceAction;
Func<std::string, const std::vector<std::string>&> UI::Externals::GetSpritesInArrayLogic;
Func<std::string, VkGUI::FontUsage> UI::Externals::GetFontByUsage, UI::Externals::GetFontTextMeshByUsage;
Func<host::SystemLanguage> UI::Externals::GetCurrentLanguage;
Action<> UI::Externals::OnLanguageChanged;
Func<float> UI::Externals::GetScreenCutoutHeight;
Func<std::optional<UICommonConfig>, const std::string&> UI::Externals::FunGetUICommonCfg;
bool UI::Externals::IsOpenCheckEffectLoad = false;
std::optional<std::unordered_set<std::string>> UI::Externals::CheckEffectSet;
// -1 stands for a layer not yet set; Check tests the default two for it.
int UI::Externals::LayerDefUI = -1, UI::Externals::LayerOutUI = -1, UI::Externals::LayerDefEffect = -1;
bool UI::Externals::CanCacheObject = false;
bool UI::Externals::UseUIBindingInfo = true;

// The test is written so that zero, negative and NaN seconds all run the step at once, before
// After returns; Cancel can't stop such a step. With 0.3 seconds it goes to a timer that doesn't
// repeat.
void UI::Externals::After(float seconds, Func<void> step, bool canPause) {
  if (!(seconds > 0)) step();
  else if (SetTimeout) SetTimeout(std::move(step), seconds, false, canPause);
  else TimerMod::SetTimeout(std::move(step), seconds, false, canPause);
}
// Fill SetTimeout and RemoveTimeaction together: each call looks only at its own slot, and a step
// has to be sought on the side that timed it.
void UI::Externals::Cancel(const Func<void>& step) {
  if (RemoveTimeaction) RemoveTimeaction(step);
  else TimerMod::RemoveTimeaction(step);
}

// With the check on and no set given, no effect passes; an empty set does the same. With the check
// off the set isn't looked at.
bool UI::Externals::CanLoadEffect(const std::string& effect) {
  return !IsOpenCheckEffectLoad || (CheckEffectSet && CheckEffectSet->contains(effect));
}
bool UI::Externals::Check() {
  return LayerDefUI >= 0 && LayerDefEffect >= 0 && SetTimeout && RemoveTimeaction && GetAssetAction && ReleaseAssetAction;
}

// A second asset under the same name replaces the first for later instances.
void UI::RegisterInternalAsset(const std::string& name, GameObject* asset) { InternalAssets()[name] = asset; }
GameObject* UI::GetUIAssetInternal(const std::string& name) {
  auto found = InternalAssets().find(name);
  return found != InternalAssets().end() && found->second ? GameObject::Instantiate(found->second) : nullptr;
}
// False means that the name isn't registered here and the instance was left alone, so the caller
// still has to release it. True means that the instance is destroyed; its template stays
// registered.
bool UI::TryReleaseUIAssetInternal(const std::string& name, GameObject* instance) {
  if (!InternalAssets().contains(name)) return false;
  host::Destroy(instance);
  return true;
}

UILogicBase* UI::ShowUI(const std::string& name, const std::any& param, const UIModalContextElement& openBy, bool loadAsync,
                        bool invokeOnShow, bool isPreload) {
  // An empty slot and a game without settings for this name end alike: no black background and
  // alpha 200. That isn't the 128 of a default UICommonConfig, which counts only when the game
  // returns one.
  auto config = Externals::FunGetUICommonCfg ? Externals::FunGetUICommonCfg(name) : std::nullopt;
  UICommonConfig wanted = config.value_or(UICommonConfig{false, 200});
  return FrameMgr::Inst().ShowFrame(name, param, wanted.IsBlackBg, wanted.Alpha, openBy, loadAsync, invokeOnShow, isPreload);
}
void UI::HideUI(const std::string& name, const std::any& returnVal, bool needDestroy, bool clearOpenBy) {
  FrameMgr::Inst().HideFrame(name, returnVal, needDestroy, clearOpenBy);
}
bool UI::IsVisible(const std::string& name) { return FrameMgr::Inst().IsVisible(name); }
void UI::ClearContentText(const std::string& name) { FrameMgr::Inst().ClearContentText(name); }
void UI::HideAllFrames(bool destroy, const std::vector<std::string>& excludes) {
  FrameMgr::Inst().HideAllFrames(destroy, excludes);
}
void UI::DestroyAllHiddenFrames() { FrameMgr::Inst().DestroyAllHiddenFrames(); }
void UI::CloseAllFrameCanvas(const std::vector<std::string>& excludes) { FrameMgr::Inst().CloseAllFrameCanvas(excludes); }
void UI::OpenAllFrameCanvas() { FrameMgr::Inst().OpenAllFrameCanvas(); }

}  // namespace VlkGame::Facade
