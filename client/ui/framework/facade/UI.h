#pragma once
// How everybody opens and closes screens, and hears of them. A screen is known by the name of its template.
#include <any>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "host/base/Action.h"
#include "ui/framework/UIModalContext.h"

namespace host {
class GameObject;
class Object;
class Sprite;
enum class SystemLanguage : int32_t;
}  // namespace host

namespace VkGUI {
enum class FontUsage : int32_t;
}
namespace Velkin::Resources {
enum class LoadPriority : int32_t;
}

namespace VlkGame {

class Frame;
class UILogicBase;

namespace Facade {

// What the game wants of a screen.
struct UICommonConfig {
  bool IsBlackBg = false;  // the shared black background lies under it
  int Alpha = 128;         // 0 to 255
};

struct UI {
  // None while the template still loads, and where no logic class is registered for it. A preloaded screen stays hidden.
  static UILogicBase* ShowUI(const std::string& name, const std::any& param = {}, const UIModalContextElement& openBy = {},
                             bool loadAsync = true, bool invokeOnShow = true, bool isPreload = false);
  static void HideUI(const std::string& name, const std::any& returnVal = {}, bool needDestroy = false, bool clearOpenBy = false);
  static void HideUIAndDestroy(const std::string& name) { HideUI(name, {}, true); }
  static bool IsVisible(const std::string& name);
  static Func<Frame*, const std::string&> GetFrame;  // both ask the frame manager
  static Func<std::vector<Frame*>> GetFrames;
  static void ClearContentText(const std::string& name);  // its opener stays hidden when it closes
  static void HideAllFrames(bool destroy, const std::vector<std::string>& excludes = {});
  static void DestroyAllHiddenFrames();
  static void CloseAllFrameCanvas(const std::vector<std::string>& excludes);
  static void OpenAllFrameCanvas();

  // Objects that serve as templates instead of what would be loaded by that name.
  static void RegisterInternalAsset(const std::string& name, host::GameObject* asset);
  static host::GameObject* GetUIAssetInternal(const std::string& name);  // a new instance
  static bool TryReleaseUIAssetInternal(const std::string& name, host::GameObject* instance);

  using NameAction = Action<const std::string&>;
  static NameAction OnPreLoadFrame;       // every request to show a screen
  static Action<UILogicBase*> InitFrame;  // it has loaded, with its logic
  static NameAction OnOpenFrameBeforeOnShow, OnOpenFrame, OnShowTweenFinished, OnShowAgain;
  static NameAction OnPreCloseFrame, OnCloseFrame;
  static NameAction OnVisibleFrameChanged;  // the topmost screen may be another one; empty for none
  static Action<UILogicBase*> OnOpenFrameCanvas, OnCloseFrameCanvas;
  static Action<> TryGCCache;  // a good moment to drop caches

  static Action<host::GameObject*> OnClick;    // any control
  static NameAction ValidAudio, InValidAudio;  // clicks on buttons that react, and that don't; with their sound if any
  static NameAction StopValidAudio, StopEffectAudio;

  // The hot-update half both fills and raises these.
  static NameAction EffectAudio;
  static Action<> ScreenResolutionChg, ReleaseAllHeadUI;
  static Action<int64_t> FreeHeadUI;
  static Func<int> GetTotalHeadUICount;

  // What the game gives to its screens.
  struct Externals {
    template <class T>
    using Got = Func<void, const std::string&, T*>;
    template <class T>
    using Get = Func<void, const std::string&, Got<T>, Velkin::Resources::LoadPriority>;

    // Timers: an action, its seconds, whether it repeats, whether it can pause. The first is spare.
    static Func<void, Func<void>, float, bool, bool> SetTimeout1, SetTimeout;
    static Func<void, const Func<void>&> RemoveTimeaction;
    // The delayed steps of the screens go through those slots; before they are filled, straight to the timer module.
    // Without seconds to wait the step runs at once.
    static void After(float seconds, Func<void> step, bool canPause = true);
    static void Cancel(const Func<void>& step);

    static Velkin::Resources::LoadPriority DefaultUIPriority;  // for the game's own loads
    // Assets by name, bound to the resource manager when the screens start. Callbacks get none for what can't be loaded.
    static Get<host::Object> GetAssetAction;
    static Get<host::Sprite> GetSpriteAssetAction;
    static Get<host::GameObject> GetInstanceAssetAction;
    static Func<host::Object*, const std::string&> GetAssetSyncAction;
    static Func<host::Sprite*, const std::string&> GetSpriteAssetSyncAction;
    static Func<host::GameObject*, const std::string&> GetInstanceAssetSyncFunc;
    static Action<const std::string&> ReleaseAssetAction;
    static Action<const std::string&, host::GameObject*> ReleaseInstanceAssetAction, ReleaseAndDestroyInstanceAction;
    static Func<std::string, const std::vector<std::string>&> GetSpritesInArrayLogic;  // chooses one

    // An empty name leaves the font as it is.
    static Func<std::string, VkGUI::FontUsage> GetFontByUsage, GetFontTextMeshByUsage;
    static Func<host::SystemLanguage> GetCurrentLanguage;
    static Action<> OnLanguageChanged;

    static Func<float> GetScreenCutoutHeight;  // pixels
    static Func<std::optional<UICommonConfig>, const std::string&> FunGetUICommonCfg;

    // Effects that may be shown, once the check is on.
    static bool IsOpenCheckEffectLoad;
    static std::optional<std::unordered_set<std::string>> CheckEffectSet;
    static bool CanLoadEffect(const std::string& effect);

    static int LayerDefUI, LayerOutUI, LayerDefEffect;  // of screens, of effects on a hidden canvas and on one that shows
    static bool CanCacheObject;                         // hidden screens stay until somebody asks to destroy them
    static bool UseUIBindingInfo;                       // node ids are looked up in the UIControllerBinding of templates first

    // Whether the screens have what they can't do without.
    static bool Check();
    static bool CheckRegisterEvent() { return true; }
  };
};

}  // namespace Facade
}  // namespace VlkGame
