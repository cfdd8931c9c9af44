/*
 * Decides which screens exist, which count as open and when they are destroyed. Show finds or
 * makes a frame; a new one comes back through FrameLoaded, gets its logic there and joins the
 * loaded ones in Enter. Hide takes it off again and may leave its end to a timer. frames_ holds
 * the frames that exist, visible_ the names asked for, so a name can stand there while its
 * template still loads. Hooks on the way may open, close or destroy screens, which is why lookups
 * and tests are repeated after them.
 */
#include "ui/framework/FrameMgr.h"

#include <algorithm>

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/device/Screen.h"
#include "host/objects/Scene.h"
#include "ui/framework/Frame.h"
#include "ui/widgets/tween/VkGUITools.h"

using host::Clock;
using host::GameObject;
using VlkGame::Facade::UI;

namespace VlkGame {
namespace {

// Those come and go over other screens.
const std::vector<std::string> kNotReported{"UI-StepGuide.prefab", "UI-WarningDetail.prefab", "UI-SceneCam.prefab"};

bool Contains(const std::vector<std::string>& names, std::string_view name) {
  return std::ranges::find(names, name) != names.end();
}

}  // namespace

FrameMgr& FrameMgr::Inst() {
  static auto* inst = new FrameMgr;
  return *inst;
}

void FrameMgr::Start() {
  DefaultDelayDestroyTime = 30;
  FillExternals();
  if (!UI::Externals::Check()) D::Error("Facade.UI.Externals 有属性 并未赋值！");
  UI::GetFrame = [this](const std::string& name) { return GetFrame(name); };
  UI::GetFrames = {this, &FrameMgr::GetFrameList};
  ScreenAspectRatio = float(host::Screen::Width()) / float(host::Screen::Height());
}

void FrameMgr::ResetUIRootForScreen(GameObject* root) {
  root_ = root;
  for (host::Camera* camera : root->GetComponentsInChildren<host::Camera>()) {
    if (camera->Name() == "UICamera") uiCamera = camera;
    else if (camera->Name() == "UICamera2") uiCamera2 = camera;
    else if (camera->Name() == "UICameraHide") uiCameraHide = camera;
  }
  VkGUI::VkGUITools::UICamera = uiCamera;
}
void FrameMgr::ShowUI(bool show) {
  if (root_) root_->SetActive(show);
}

Frame* FrameMgr::GetFrame(std::string_view name) const {
  auto found = std::ranges::find(frames_, name, &Frame::ResName);
  return found == frames_.end() ? nullptr : *found;
}
// True from the request on, also while the template loads; whether it is on the screen is the
// frame's own Visible().
bool FrameMgr::IsVisible(std::string_view name) const { return Contains(visible_, name); }
bool FrameMgr::IsUILoaded(std::string_view name) const {
  Frame* frame = GetFrame(name);
  return frame && frame->IsResOK();
}
// Goes back from the name added last. With A, the background and UI-StepGuide.prefab open in this
// order, the names in kNotReported as exceptions lead to A.
std::string FrameMgr::GetLastVisibleFrame(const std::vector<std::string>& except) const {
  for (size_t i = visible_.size(); i-- > 0;)
    if (visible_[i] != BLACK_BACKGROUND && !Contains(except, visible_[i])) return visible_[i];
  return "";
}
void FrameMgr::VisibleFrameClosed() { UI::OnVisibleFrameChanged(GetLastVisibleFrame(kNotReported)); }

// Answers null while the template still loads, since the logic is made only in FrameLoaded.
UILogicBase* FrameMgr::ShowFrame(const std::string& name, const std::any& param, bool withBack, int blackAlpha,
                                 const UIModalContextElement& openBy, bool asyncLoad, bool invokeOnShow, bool isPreload) {
  Frame* frame = Show(name, {param, openBy, withBack, blackAlpha, asyncLoad, invokeOnShow, isPreload});
  if (!frame || !frame->Alive()) return nullptr;
  if (!isPreload) UI::OnVisibleFrameChanged(GetLastVisibleFrame());
  return frame->LogicHandler();
}

Frame* FrameMgr::Show(const std::string& name, const ShowWay& way) {
  Trace(name);
  UI::OnPreLoadFrame(name);
  // Together with the first that wants it, or that one would stand in full light for some frames.
  if (way.withBack && !GetFrame(name) && !GetFrame(BLACK_BACKGROUND))
    Show(BLACK_BACKGROUND, {.param = {}, .openBy = {}, .asyncLoad = way.asyncLoad, .isPreload = true});
  Frame* frame = GetFrame(name);  // only now: whoever heard of these may have opened or destroyed it
  // It is wanted again, so the destruction that an earlier hide has scheduled is called off.
  if (frame) UI::Externals::Cancel({frame, &Frame::DestroyUnlessVisible});
  if (frame && way.isPreload) return frame;  // there is nothing left to load ahead
  const bool isNew = !frame;
  if (isNew) {
    // Listed before Load, which may run FrameLoaded or LoadFailed inside its call; both count on a
    // frame that can be looked up by name.
    frame = frames_.emplace_back(new Frame(name));
    frame->HasBlackBg = way.withBack;
    frame->BlackAlpha = way.blackAlpha;
    frame->OnLoaded += [this, frame] { FrameLoaded(frame); };
    frame->OnLoadFailed += [this, frame] { LoadFailed(frame); };
  }
  // A later request overwrites these, so a frame asked for twice while it loads shows with the
  // last parameter.
  frame->IsPreLoad = way.isPreload;
  frame->InvokeOnShow = way.invokeOnShow;
  frame->WindowParam = way.param;

  // It counts as open before its hooks run, since they may close it again.
  const bool isAsked = IsVisible(name);
  if (!way.isPreload && !isAsked) visible_.push_back(name);
  if (frame->IsResOK() || !isAsked) AddUIContext(frame, way.openBy);  // while it loads, the first opener counts
  if (isNew) {
    frame->Load(way.asyncLoad);
  } else if (frame->IsResOK()) {
    Enter(*frame);
  } else {
    // Takes back a hide that came while it loaded; FrameLoaded then enters it as usual.
    frame->IsClosing = false;
    frame->ParentLogicInfo = {};  // whoever else wanted it may have left by the time it comes
  }
  if (!frame->Alive()) return nullptr;  // there is no such template, or its hooks have closed all screens
  if (name == BLACK_BACKGROUND) UILogicFact::EnableFrame(*frame, true);
  return frame;
}

void FrameMgr::Enter(Frame& frame) {
  if (!frame.IsPreLoad) {
    if (!frame.CanvasEnable()) frame.CanvasEnable(true);  // it was switched off with all others
    if (frame.GetOpenByFrameName().empty()) frame.ResetOrder();
    HideSameOrder(frame);
    PlaceOverOpener(frame);
    const bool isBlack = frame.ResName == BLACK_BACKGROUND;
    if (!isBlack) SetBlackBack();
    if (!IsVisible(frame.ResName)) {  // a screen that left for it, or who heard of the background, has closed it again
      if (!isBlack) SetBlackBack();
      return;
    }
  }
  if (frame.InvokeOnShow) frame.Show(frame.WindowParam);
  else frame.IsClosing = false;
  if (!frame.IsPreLoad) frame.HideOpenBy();  // not before, or the player would see neither while this one loads
  DelayGC(frame.ResName);
}

void FrameMgr::AddUIContext(Frame* frame, const UIModalContextElement& openBy) {
  Frame* opener = GetFrame(openBy.OpenByName);
  if (!opener || opener == frame) return;
  frame->AddUIContext(openBy.OpenByName, openBy.OpenByParam, opener);
  modalNoDestroy_.insert(openBy.OpenByName);
}

void FrameMgr::FrameLoaded(Frame* frame) {
  try {
    UILogicFact::MakeUILogic(*frame);
  } catch (...) {
    D::Error("[FrameMgr.FrameLoaded] {0}: {1}", frame->ResName, host::ExceptionText());
    return LoadFailed(frame);
  }
  if (!frame->Alive()) return;  // its logic has closed all screens
  frame->setParentDoNothing(root_ ? root_->transform() : nullptr);
  if (UILogicBase* logic = frame->LogicHandler()) {
    if (logic->NeedUpdateByFrame) updateLogics_.push_back(logic);
    if (logic->NeedLateUpdateByFrame) lateUpdateLogics_.push_back(logic);
  }
  // Hidden before it is marked as made: TellParts passes nothing on until then, so the logic
  // doesn't hear of a hide that nobody asked for.
  frame->Visible(false);
  frame->MarkMade();
  if (frame->ResName == BLACK_BACKGROUND) return SetBlackBack();  // for whoever wants it by now
  const auto& [parent, steps] = frame->ParentLogicInfo;
  // A sub-screen that was to show with its parent has no place once the parent isn't open.
  const bool parentLeft = parent && (steps & ESubLogicType::Show) && !parent->IsOpen();
  // Read and reset in one step: the frame may stay in memory, and HideFrame passes over one that
  // is marked as closing.
  const bool wasClosed = std::exchange(frame->IsClosing, false);
  if (wasClosed || parentLeft)  // it ends as if it had been shown
    return Hide(frame->ResName, {.delay = GetDelayDestroyTime(frame->ResName)});

  Enter(*frame);
  if (frame->IsPreLoad) frame->SetUIVisibleForPreload(false);
}

// What was there before comes back; the next request tries again.
void FrameMgr::LoadFailed(Frame* frame) {
  // Forgotten first, so that a hook run by ShowOpenBy can ask for the same name and get a new
  // frame. Destroyed only afterwards, since OnDestroyed clears the context that ShowOpenBy needs.
  Forget(*frame);
  frame->ShowOpenBy();
  host::DestroyNow(frame);
  UI::OnVisibleFrameChanged(GetLastVisibleFrame());
}

void FrameMgr::HideFrame(const std::string& name, const std::any& returnValue, bool destroy, bool clearOpenBy) {
  Frame* frame = GetFrame(name);
  if (frame && frame->IsClosing) return;
  Hide(name, {returnValue, destroy, clearOpenBy, false, GetDelayDestroyTime(name)});
}

void FrameMgr::Hide(const std::string& name, const HideWay& way) {
  Frame* frame = GetFrame(name);
  if (!frame) return;
  // Off the list before the hooks run, so that they see the screen as closed.
  const bool wasAsked = std::erase(visible_, frame->ResName) > 0;
  // Done before the hide, or Close would bring the opener back.
  if (way.clearOpenBy) frame->ClearUIContext();
  if (!frame->IsResOK()) {
    frame->IsClosing = true;  // it isn't shown when it comes
    frame->ShowOpenBy();
    if (wasAsked) VisibleFrameClosed();
    return;
  }

  const UILogicBase* logic = frame->LogicHandler();
  // A frame whose logic has CloseAutoDestroy set, or that has no logic, isn't destroyed from here,
  // neither at once nor later.
  const bool ends = logic && !logic->CloseAutoDestroy, atOnce = ends && way.atOnce;
  const bool wasVisible = frame->Visible();
  if (wasVisible && frame->IsClosing && !atOnce) return;  // it is on its way out
  const float hideTime = wasVisible ? frame->Hide(way.returnValue, atOnce) : 0;
  // A visible one reports this itself at the end of Close; a hidden one doesn't get there.
  if (wasAsked && !wasVisible) VisibleFrameClosed();
  if (!frame->Alive() || frame->IsOpen()) return;  // its own hooks have done that, or opened it again

  if (atOnce) {
    // DestroyFrame spares a visible frame, so it must be hidden by then.
    frame->Visible(false);
    return DestroyClosed(*frame);
  }
  if (ends && (way.destroy || !UI::Externals::CanCacheObject)) DestroyLater(*frame, way.delay, hideTime);
  if (wasVisible && frame->HasBlackBg) SetBlackBack();
  if (frame->ResName == BLACK_BACKGROUND) UILogicFact::EnableFrame(*frame, false);
}

void FrameMgr::DestroyLater(Frame& frame, float delay, float hideTime) {
  // A later hide replaces the timer of an earlier one. With a tween of 0.5 and a delay of 30 it is
  // due after 30.6 seconds, and so after Close. A negative delay sets no timer, and the frame
  // stays in memory.
  Func<void> destroy{&frame, &Frame::DestroyUnlessVisible};
  UI::Externals::Cancel(destroy);
  if (delay >= 0) UI::Externals::After(hideTime + delay + 0.1f, destroy);
}
// An opener stays until the screen that it opened is gone.
void FrameMgr::DestroyClosed(Frame& frame) {
  if (modalNoDestroy_.contains(frame.ResName)) DestroyLater(frame, GetDelayDestroyTime(frame.ResName), 0);
  else DestroyFrame(&frame);
}
void FrameMgr::DestroyFrame(Frame* frame) {
  if (frame && !frame->Visible()) host::DestroyNow(frame);
}
void FrameMgr::Forget(Frame& frame) {
  // The name goes only with a frame that was still listed. LoadFailed forgets a frame and then
  // destroys it, which leads here a second time, when a new frame may already have the same name
  // in visible_.
  if (std::erase(frames_, &frame)) std::erase(visible_, frame.ResName);
}
void FrameMgr::DestroyFrameByName(const std::string& name) { DestroyFrame(GetFrame(name)); }

float FrameMgr::GetDelayDestroyTime(const std::string& name) const {
  auto own = delayDestroy_.find(name);
  return own == delayDestroy_.end() ? DefaultDelayDestroyTime : own->second;
}

void FrameMgr::ClearContext(Frame* frame) {
  if (frame) frame->ClearUIContext();
}

void FrameMgr::HideFramesExcept(const std::vector<std::string>& keep, bool destroy) {
  std::vector<std::string> leaving = visible_;
  std::erase_if(leaving, [&](const std::string& name) { return Contains(keep, name); });
  for (const std::string& name : leaving) ClearContentText(name);
  for (const std::string& name : leaving) Hide(name, {.destroy = destroy});
  SetBlackBack();  // it went with them
}

// One level deep: the sub-screens of a sub-screen aren't added, as the loop goes over the names
// given and not over the growing list.
std::vector<std::string> FrameMgr::WithSubScreens(const std::vector<std::string>& names) const {
  std::vector<std::string> all = names;
  for (const std::string& name : names)
    if (Frame* frame = GetFrame(name))
      for (const SubUIlogicInfo& sub : frame->SubUILogicList) all.push_back(sub.SubLogicName);
  return all;
}

// Unlike HideFramesExcept this goes through frames_ and so reaches hidden and loading ones too.
// The names are collected first, since Hide may destroy frames.
void FrameMgr::HideAllFrames(bool destroy, const std::vector<std::string>& excludes) {
  std::vector<std::string> kept = WithSubScreens(excludes), leaving;
  for (Frame* frame : frames_)
    if (!Contains(kept, frame->ResName)) leaving.push_back(frame->ResName);
  for (const std::string& name : leaving) ClearContentText(name);
  for (const std::string& name : leaving) Hide(name, {.atOnce = destroy, .delay = GetDelayDestroyTime(name)});
  SetBlackBack();
}

// They may come and go meanwhile.
template <class Pass>
void FrameMgr::ForFrames(Pass pass) {
  // The copy holds Refs, which turn empty when their frame is destroyed: if the pass over the
  // first destroys the second, that one is left out. Frames made meanwhile aren't visited.
  for (const Ref<Frame>& frame : std::vector<Ref<Frame>>(frames_.begin(), frames_.end()))
    if (frame) pass(*frame);
}

void FrameMgr::DestroyAllHiddenFrames() {
  ForFrames([&](Frame& frame) {
    if (frame.IsResOK() && !frame.Visible()) Hide(frame.ResName, {.atOnce = true});
  });
}

void FrameMgr::ClearOnLeaveScene() {
  ForFrames([&](Frame& frame) {
    // These are still loading. Marked as closing they don't show when they come, and without a
    // context they bring no opener back.
    if (!frame.IsResOK()) Hide(frame.ResName, {.clearOpenBy = true});
  });
}

void FrameMgr::CloseAllFrameCanvas(const std::vector<std::string>& excludes) {
  std::vector<std::string> kept = WithSubScreens(excludes);
  ForFrames([&](Frame& frame) {
    if (frame.LocalVisible() && !Contains(kept, frame.ResName)) frame.CanvasEnable(false);
  });
  SetBlackBack();  // it isn't for those
}
void FrameMgr::OpenAllFrameCanvas() {
  ForFrames([](Frame& frame) { frame.CanvasEnable(true); });
  SetBlackBack();
}

void FrameMgr::SetInActivityAfterHideParam(int seconds, std::vector<std::string> excludes) {
  hideFrameActivity_.SetTimeAfterHide(seconds);
  hideFrameActivity_.SetExcludeUi(std::move(excludes));
}
void FrameMgr::OnWindowVisibleChanged(const std::string& name, bool visible) {
  if (!deactivates_) return;
  // A hidden name without a frame is passed over, such as that of a frame which Forget has already
  // taken off the list.
  if (visible) hideFrameActivity_.RemoveHideUi(name);
  else if (GetFrame(name)) hideFrameActivity_.AddHideUi(name);
}

void FrameMgr::Update() {
  double now = Clock::RealTime();
  std::erase(updateLogics_, nullptr);
  // By index, since an Update may open a screen and so lengthen the list. Entries that have become
  // null are skipped here and erased only at the start of a pass, so that the indexes hold.
  for (size_t i = 0; i < updateLogics_.size(); ++i) {
    UILogicBase* logic = updateLogics_[i];
    // With an interval of 1 and a LastUpdateTime of 10, a logic isn't due at 11 but in the first
    // pass after that.
    if (!logic || !logic->Frame->Visible() || !logic->NeedUpdateByFrame || now - logic->LastUpdateTime <= logic->UpdateInterval)
      continue;
    logic->LastUpdateTime = Clock::Coarse(now);
    try {
      logic->Update();
    } catch (...) {
      D::Error("[{0}.Update] {1}", logic->ClassName(), host::ExceptionText());
    }
  }
  if (deactivates_) hideFrameActivity_.Update();
}

void FrameMgr::LateUpdate() {
  std::erase(lateUpdateLogics_, nullptr);
  for (size_t i = 0; i < lateUpdateLogics_.size(); ++i) {
    UILogicBase* logic = lateUpdateLogics_[i];
    if (!logic || !logic->Frame->Visible() || !logic->NeedLateUpdateByFrame) continue;
    try {
      logic->LateUpdate();
    } catch (...) {
      D::Error("[{0}.LateUpdate] {1}", logic->ClassName(), host::ExceptionText());
    }
  }
}

void FrameMgr::OnLanguageChanged() {
  ForFrames([](Frame& frame) {
    if (frame.LogicHandler()) frame.LanguageChanged();
  });
}

host::RoutineHandle FrameMgr::StartCoroutine(host::Routine routine) {
  // Made for the first routine. It outlives scene changes, so the routines can go on until Dispose
  // destroys it.
  if (!routineHolder_) {
    routineHolder_ = GameObject::Create("UI routines");
    host::Scene::DontDestroyOnLoad(routineHolder_);
  }
  return routineHolder_->transform()->StartRoutine(std::move(routine));
}
void FrameMgr::StopCoroutine(host::RoutineHandle routine) {
  if (routineHolder_) routineHolder_->transform()->StopRoutine(routine);
}

void FrameMgr::DelayGC(const std::string& name) {
  // More than 10 seconds must have passed: after a request that counted at 20, those at 25 and 30
  // do nothing and one at 31 counts again. lastGC_ holds the time of the request, a second before
  // CallGC is due.
  if (!UINeedsGC.contains(name) || Clock::RealTime() - lastGC_ <= 10) return;
  lastGC_ = Clock::RealTime();
  UI::Externals::After(1, {this, &FrameMgr::CallGC});
}
void FrameMgr::CallGC() { UI::TryGCCache(); }

void FrameMgr::Trace(const std::string& name) {
  if (!EnableTraceUIShowInfo) return;
  if (traces_.size() == MaxTraceUIShowCount) traces_.erase(traces_.begin());
  traces_.push_back({name, Clock::FrameCount()});
}
std::string FrameMgr::GetTraceUIShowInfo() const {
  std::string text;
  // Newest first: A in frame 100 and then B in 120 give "B@120,A@100". Then ",@0" follows for each
  // entry lacking to the full count; without entries the text stays empty.
  for (size_t i = traces_.size(); i-- > 0;)
    text += (text.empty() ? "" : ",") + host::Format("{0}@{1}", traces_[i].uiName, traces_[i].frame);
  for (size_t i = traces_.size(); i > 0 && i < MaxTraceUIShowCount; ++i) text += ",@0";
  return text;
}

std::string FrameMgr::GetDebugString() const {
  auto lines = [&](const char* title, bool visible) {
    std::string text;
    int count = 0;
    for (const Frame* frame : frames_) {
      if (frame->Visible() != visible) continue;
      ++count;
      const UILogicBase* logic = frame->LogicHandler();
      text += host::Format(" {0}, {1}, NeedUpdate={2}, DestroyTime={3}\n", frame->Name(), frame->LogicBaseName(),
                           logic && logic->NeedUpdateByFrame, GetDelayDestroyTime(frame->ResName));
    }
    return host::Format(title, count) + "\n" + text;
  };
  return lines("显示UI {0}个:", true) + "\n" + lines("隐藏UI {0}个:", false);
}

void FrameMgr::Dispose() {
  // The list is emptied first, so that GetFrame finds nobody while the logics are disposed. Forget
  // then leaves the names alone too, hence the clear that follows.
  for (Frame* frame : std::exchange(frames_, {})) host::DestroyNow(frame);
  visible_.clear();
  updateLogics_.clear();
  lateUpdateLogics_.clear();
  modalNoDestroy_.clear();
  UINeedsGC.clear();
  hideFrameActivity_.Clear();
  host::DestroyNow(routineHolder_);
  ShowUI(true);
  IsHideBlackBack = false;  // whoever hid them is gone after a restart
}

}  // namespace VlkGame
