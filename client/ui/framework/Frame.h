#pragma once
#include "ui/framework/UILogicBase.h"
#include "ui/framework/Window.h"
#include "ui/framework/facade/UI.h"
#include "ui/widgets/anim/UIAnimationControlRunTime.h"

namespace VlkGame {

enum class LoadStatus { NONE, OK, ERROR, WAIT, DESTROYED };

// A screen: loads its template, has a logic, comes and goes with its tweens, and lies over the screen it was opened from.
// The frame manager owns it.
class Frame : public Window {
  DESCRIBE(Frame, Window)

 public:
  using Window::Window;

  Action<> OnLoaded, OnLoadFailed;  // the template has come, or there is none
  Action<Frame*> OnClosed;          // once
  bool IsPreLoad = false;
  bool InvokeOnShow = true;
  bool HasBlackBg = false;
  int BlackAlpha = 128;
  bool IsClosing = false;  // a hide is on its way; also one that came while the template was loading
  std::any WindowParam, HideReturnValue;
  struct {
    Ref<Frame> ParentFrame;
    int SynType = 0;
  } ParentLogicInfo;  // of a sub-screen
  std::vector<SubUIlogicInfo> SubUILogicList;

  UILogicBase* LogicHandler() const { return logicHandler_; }
  void LogicHandler(UILogicBase* logic) { logicHandler_ = logic; }  // the frame owns it from now on
  std::string LogicBaseName() const { return logicHandler_ ? logicHandler_->ClassName() : ""; }

  LoadStatus ResStatus() const { return resStatus_; }
  bool IsResOK() const { return resStatus_ == LoadStatus::OK; }
  void Load(bool async = true);
  void OnLoad(const std::string& name, host::GameObject* object);
  virtual void OnLoadFrame() { OnLoaded(); }
  void MarkMade() { resStatus_ = LoadStatus::OK; }  // with its logic, which may have closed it or opened it again by then

  bool IsOpen() const { return Visible() && !IsClosing; }
  // Not while it goes, nor just after a tap has asked for a screen in its place: a second one would do something else.
  bool TakesClicks() const;
  // With the tweens of the template. False where the logic closed it at once.
  bool Show(const std::any& param = {}, bool isReturn = false);
  // How many seconds the tweens take that hide it.
  float Hide(const std::any& returnValue = {}, bool immediately = false);
  bool IsOnShwTweenPlaying() const { return isShowing_; }
  bool IsUnseen() const;  // it opened in this frame, which is still to be drawn
  void OnShowTweenFinished();
  void LanguageChanged();  // a hidden one follows when it shows again

  // The screen it was opened from comes back when it closes, unless that is cleared before. Where this one has opened a
  // third, it comes back first.
  void AddUIContext(const std::string& openByName, const std::any& openByParam, Frame* opener);
  void ClearUIContext(bool abort = true);
  void RestoreUIContext(Frame* covering);  // that one lies over this no more
  std::string GetOpenByFrameName() const { return context_.Peek() ? context_.Peek()->OpenByName : ""; }
  void HideOpenBy();
  void ShowOpenBy();

  static constexpr int MaxLayerGaps = 100;  // between a screen and the one it lies over

  void DestroyUnlessVisible();  // at the end of its time in memory

  // The canvas that lies lowest.
  host::Canvas* GetBottomPanel(bool forceFresh = false);
  // Raises its canvases over those of the screen it lies on, or back down where that is low enough.
  void SetSupplementOrder(int openerBottomOrder);
  void ResetOrder();                                   // as the template has it
  void SetAddLayer(int add);                           // moves all that it draws
  bool CanvasEnable() const { return canvasEnable_; }  // as asked for last
  void CanvasEnable(bool enable);
  void DisableUICamera();  // all that stands on its node "Camera"

  // Below an object: as the template is, or lying flat and small enough for the world.
  void setParentDoNothing(host::Transform* parent) { Place(parent, host::Vec3(0), 1); }
  void setParent(host::Transform* parent) { Place(parent, {90, 90, 0}, 0.03f); }

 protected:
  // A new one is hidden until it is ready, and what its logic has begun on it by then goes on.
  void TellParts() override {
    if (IsResOK()) Window::TellParts();
  }
  void OnDestroyed() override;

 private:
  using Style = VkGUI::UITweener::Style;
  void Place(host::Transform* parent, const host::Vec3& angles, float scale);
  std::vector<host::Canvas*> Canvases() const;  // as they are now
  void FollowLanguage();
  void PlayShowTweens();
  void LetGo();  // by the fingers that hold something on it
  void Close();

  LoadStatus resStatus_ = LoadStatus::NONE;
  Ref<UILogicBase> logicHandler_;
  UIModalContext context_;
  std::vector<Ref<VkGUI::UITweener>> uiTweens_;
  Ref<UIAnimationControlRunTime> animation_;
  Ref<host::Canvas> bottomCanvas_;
  double busyUntil_ = 0;               // with making way, by the clock of real time
  int openedIn_ = -1, closedIn_ = -1;  // by the count of frames; closed only where it was seen until then
  int supplementLayer_ = 0;            // how far its canvases are raised over their template's orders
  bool isShowing_ = false, canvasEnable_ = true, hasOldLanguage_ = false;
};

}  // namespace VlkGame
