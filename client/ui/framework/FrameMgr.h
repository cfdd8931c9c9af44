#pragma once
// Opens and closes all screens. Each is loaded at its first opening, hidden when it closes, and destroyed a while later
// unless it was opened again. Screens lie over each other by the sorting order of their canvas; of two with the same
// order only the later one stays. One black background lies under the topmost screen that wants it.
#include <map>
#include <unordered_set>

#include "engine/core/VlkModule.h"
#include "host/draw/Camera.h"
#include "host/objects/Routine.h"
#include "ui/framework/HideFrameActivityMgr.h"
#include "ui/framework/facade/UI.h"

namespace VlkGame {

class FrameMgr : public VlkModule {
 public:
  static constexpr const char* BLACK_BACKGROUND = "UI-Backblack.prefab";
  static constexpr int MaxTraceUIShowCount = 5;
  static FrameMgr& Inst();

  // The object that holds all screens, with the cameras below it that see them.
  void ResetUIRootForScreen(host::GameObject* root);
  host::GameObject* GetRoot() const { return root_; }
  void ShowUI(bool show);  // all of them
  Ref<host::Camera> uiCamera, uiCamera2, uiCameraHide;
  host::Camera* UICamera() const { return uiCamera; }
  host::Camera* UICamera2() const { return uiCamera2; }
  host::Camera* UICameraHide() const { return uiCameraHide; }
  float ScreenAspectRatio = 1;

  UILogicBase* ShowFrame(const std::string& name, const std::any& param = {}, bool withBack = false, int blackAlpha = 128,
                         const UIModalContextElement& openBy = {}, bool asyncLoad = true, bool invokeOnShow = true,
                         bool isPreload = false);
  void HideFrame(const std::string& name, const std::any& returnValue = {}, bool destroy = false, bool clearOpenBy = false);
  Frame* GetFrame(std::string_view name) const;
  std::vector<Frame*> GetFrameList() const { return frames_; }
  const std::vector<std::string>& VisibleFrames() const { return visible_; }  // in the order they were shown
  int VisibleFrameCount() const { return int(visible_.size()); }
  bool IsVisible(std::string_view name) const;
  bool IsUILoaded(std::string_view name) const;
  // The topmost one, but for the black background and those excepted; empty for none.
  std::string GetLastVisibleFrame(const std::vector<std::string>& except = {}) const;
  void VisibleFrameClosed();

  // Its opener stays hidden when it closes.
  void ClearContentText(const std::string& name) { ClearContext(GetFrame(name)); }
  void ClearContext(Frame* frame);
  // An opener stays in memory until this is called for it, once for each screen that it has opened.
  void RemoveModalNoDestroy(const std::string& name) { modalNoDestroy_.extract(name); }
  void AddUIContext(Frame* frame, const UIModalContextElement& openBy);

  void HideFramesExcept(const std::vector<std::string>& keep, bool destroy = false);
  void HideAllFrames(bool destroy, const std::vector<std::string>& excludes);
  void DestroyAllHiddenFrames();
  void DestroyFrameByName(const std::string& name);
  void DestroyClosed(Frame& frame);  // at the end of its time in memory
  void Forget(Frame& frame);         // it is being destroyed
  void ClearOnLeaveScene();          // no screen that still loads is shown
  void CloseAllFrameCanvas(const std::vector<std::string>& excludes);
  void OpenAllFrameCanvas();

  // How many seconds a closed screen stays in memory.
  float DefaultDelayDestroyTime = 30;
  void SetDelayDestroyTime(const std::string& name, float seconds) { delayDestroy_[name] = seconds; }
  void RemoveDelayDestroyTime(const std::string& name) { delayDestroy_.erase(name); }
  void ClearDelayDestroyTime() { delayDestroy_.clear(); }
  float GetDelayDestroyTime(const std::string& name) const;

  void SetInActivityAfterHideParam(int seconds, std::vector<std::string> excludes);
  void SetInActivityAfterHideEnable(bool enable) { deactivates_ = enable; }
  void OnWindowVisibleChanged(const std::string& name, bool visible);

  void OnLanguageChanged();
  host::RoutineHandle StartCoroutine(host::Routine routine);
  void StopCoroutine(host::RoutineHandle routine);

  std::unordered_set<std::string> UINeedsGC;  // opening these is a good moment to drop caches
  bool IsHideBlackBack = false;               // the black background is left alone
  bool EnableTraceUIShowInfo = true;
  std::string GetTraceUIShowInfo() const;  // the last five requests, the newest first, as name@frame
  std::string GetDebugString() const;

  void Start() override;
  void Update() override;
  void LateUpdate() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

 private:
  struct HideWay {
    std::any returnValue = {};
    bool destroy = false, clearOpenBy = false;
    bool atOnce = false;  // without its tweens, and destroyed
    float delay = 30;     // seconds that it stays in memory
  };
  struct ShowWay {
    const std::any& param;
    const UIModalContextElement& openBy;
    bool withBack = false;
    int blackAlpha = 128;
    bool asyncLoad = true, invokeOnShow = true, isPreload = false;
  };
  Frame* Show(const std::string& name, const ShowWay& way);
  void Hide(const std::string& name, const HideWay& way);
  void Enter(Frame& frame);
  void FrameLoaded(Frame* frame);
  void LoadFailed(Frame* frame);
  void DestroyFrame(Frame* frame);
  void DestroyLater(Frame& frame, float delay, float hideTime);
  std::vector<std::string> WithSubScreens(const std::vector<std::string>& names) const;
  template <class Pass>
  void ForFrames(Pass pass);

  void HideSameOrder(Frame& frame);
  void PlaceOverOpener(Frame& frame);
  Frame* TopmostOverBlack() const;
  void SetBlackBack();

  void DelayGC(const std::string& name);
  void CallGC();
  void Trace(const std::string& name);
  static void FillExternals();

  Ref<host::GameObject> root_, routineHolder_;
  std::vector<Frame*> frames_;  // all there are
  std::vector<std::string> visible_;
  std::unordered_multiset<std::string> modalNoDestroy_;
  std::vector<Ref<UILogicBase>> updateLogics_, lateUpdateLogics_;
  std::map<std::string, float, std::less<>> delayDestroy_;
  HideFrameActivityMgr hideFrameActivity_;
  bool deactivates_ = true;
  double lastGC_ = 0;

  struct UIShowTraceInfo {
    std::string uiName;
    int frame = 0;
  };
  std::vector<UIShowTraceInfo> traces_;  // the newest last
};

}  // namespace VlkGame
