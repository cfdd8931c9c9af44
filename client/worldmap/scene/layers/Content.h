#pragma once
// What comes into view and leaves it as one: an object's visuals, a tile, a patch of wood. The queues call its hooks:
//
//   OnInit -> OnShow <-> OnHide -> OnRelease -> (OnInit again)        and when its layer lets it go: OnRemove, Free
//
// A class sets ViewState in its hooks, after calling those of its base, which pass them on to the children. OnRelease may
// come without OnInit. Whoever made a content owns it; a pooled one goes back in Free.
#include <array>
#include <limits>
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "worldmap/scene/Const.h"
#include "worldmap/scene/data/LayerProfiles.h"

namespace SlgGame {
class IContentEventInterface;
class IObjEventData;
}  // namespace SlgGame

namespace Velkin::BigSceneFx {

enum class eViewContentState : int32_t { Null, Inited, Showing, Hide, Released };
const char* NameOf(eViewContentState state);

// What holds for all contents of a layer.
struct LayerSharedData {
  static LayerSharedData Default;  // of those in no layer
  bool DisableLOD3UI = false;
};

class IViewContent {
 public:
  virtual ~IViewContent() = default;
  virtual void OnVisible() = 0;
  virtual void OnInvisible() = 0;
  virtual void OnDispose() = 0;
  virtual bool NeedUpdate() const = 0;
  virtual void OnUpdate() = 0;
  virtual eViewContentState ViewState() const = 0;
  virtual void ViewState(eViewContentState state) = 0;
  virtual void Free() = 0;
};

class IEventListener {
 public:
  virtual ~IEventListener() = default;
  virtual void OnEvent(SlgGame::IObjEventData& eventData) = 0;
};

class Content : public IViewContent, public IEventListener, public host::Tracked {
 public:
  static constexpr int64_t kNoKey = std::numeric_limits<int32_t>::min();
  static constexpr std::array<float, 2> ColliderInfo{1, 1};

  Content(const Content&) = delete;

  const int Id;       // never used twice in a run
  uint32_t Flag = 0;  // what its layer's masks pick it by
  int LastUpdateFrame = 0;
  bool UpdatePerframe = false;  // OnUpdate each frame while it shows; only with NeedUpdate
  Action<> VisibleEvent, InVisibleEvent, DisposeEvent;

  // Its layer sets these when it is added.
  Resources::LoadPriority Priority = Resources::LoadPriority::Default;
  EContentReleaseMode ReleaseMode = EContentReleaseMode::Immediate;
  float DelayReleaseTime = 0;
  int ContentQueueIndex = -1, LayerId = -1, IndexInLayer = -1;
  int64_t LayerMapKey = kNoKey;
  bool IsUnloadingBySystem = false;  // during OnRelease

  // These ask the queues; OnDispose leaves them at once, with all its children.
  void OnVisible() final;
  void OnInvisible() final;
  void OnDispose() final;

  // Set it before the content shows, in OnShow at the latest.
  bool NeedUpdate() const final { return _needUpdate; }
  void NeedUpdate(bool need) { _needUpdate = need; }
  eViewContentState ViewState() const final { return _viewState; }
  void ViewState(eViewContentState state) final { _viewState = childrenState_ = state; }
  void SetDebug(bool debug) { _debug = debug; }
  int GetViewportPos() const;  // of its node: Const::VPOS_...
  LayerSharedData& GetSharedData() const;

  Content* Parent() const { return _parentContent; }
  void Parent(Content* parent) { _parentContent = parent; }
  int ChildCount() const { return int(_childContentList.size()); }
  // Brings the child to this one's state. Throws std::logic_error where the child is further on.
  void AddChild(Content* child);
  // A child that is in a layer leaves that too.
  void RemoveChild(Content* child);
  void RemoveAllChild(bool dispose);

  virtual SlgGame::IContentEventInterface* EventInterface() const { return _eventInterface; }
  virtual const std::string& Name();
  virtual void Name(std::string name) { _name = std::move(name); }
  // Only between OnInit and OnRelease; others are dropped.
  void OnEvent(SlgGame::IObjEventData& eventData) override;

  virtual Vec3 GetPosition() const { return Const::InvalidPos; }
  virtual float GetRadius() const { return 1; }
  // On the ground: widths along x, heights along z.
  virtual void GetColliderInfo(int& width, int& height) const { width = height = 1; }
  virtual bool IsCollideWith(const Vec3& targetCenter, int targetWidth, int targetHeight) const;
  virtual bool IsCollideWith(int width, int height, const Vec3& targetCenter, int targetWidth, int targetHeight) const;

  virtual void Preload() {}
  virtual bool IsLoaded() const;
  void OnUpdate() override {}
  virtual void OnInit() { BringChildren(eViewContentState::Inited, &Content::OnInit); }
  virtual void OnShow() { BringChildren(eViewContentState::Showing, &Content::OnShow); }
  virtual void OnHide() { BringChildren(eViewContentState::Hide, &Content::OnHide); }
  virtual void OnRelease() { BringChildren(eViewContentState::Released, &Content::OnRelease); }
  virtual void OnRemove();
  void Free() override {}

  // For hooks that want to know: each logs where the state doesn't fit.
  void ConditionalCheck_OnInit() { Check("OnInit", IsIdle()); }
  void ConditionalCheck_OnShow() {
    Check("OnShow", _viewState == eViewContentState::Inited || _viewState == eViewContentState::Hide);
  }
  void ConditionalCheck_OnHide() { Check("OnHide", _viewState == eViewContentState::Showing); }
  void ConditionalCheck_OnRelease() { Check("OnRelease", _viewState != eViewContentState::Showing); }
  void ConditionalCheck_OnFree() { Check("Free", IsIdle()); }
  void ConditionCheck_OnRemove() { Check("OnRemove", IsIdle()); }

 protected:
  Content();
  // For those that go back to a pool: who listened to it, its parent and its children have nothing to do with its next user.
  void ForgetUser();

  SlgGame::IContentEventInterface* _eventInterface = nullptr;
  std::string _name;
  bool _debug = false;

 private:
  bool IsIdle() const { return _viewState == eViewContentState::Null || _viewState == eViewContentState::Released; }
  void Check(const char* hook, bool fits);
  void EachChild(void (Content::*hook)());
  void BringChildren(eViewContentState state, void (Content::*hook)());
  void SyncWithParentState(eViewContentState parentState);
  void LeaveLayer();

  friend class ContentSystem;
  eViewContentState _viewState = eViewContentState::Null;
  eViewContentState childrenState_ = eViewContentState::Null;  // in the midst of a hook they may be ahead
  bool isLeaving_ = false;                                     // the queues, whatever its hooks ask
  bool _needUpdate = false;
  Ref<Content> _parentContent;
  std::vector<Ref<Content>> _childContentList;
};

}  // namespace Velkin::BigSceneFx
