/*
 * Checks the scene's calls on a content against its view state and runs the matching hook. A call
 * out of turn is dropped, and the state stays as it was. Init, show and hide set the new state
 * before their hook runs, so the hook already sees it, while a release sets Released last.
 */
#include "worldmap/objects/display/ObjectContentBase.h"

#include "engine/core/D.h"
#include "host/base/Raised.h"
#include "host/base/Type.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"

namespace SlgGame {

using enum Velkin::BigSceneFx::eViewContentState;

// They are linked on the stack, since a map may end, and its contents with it, while one is at work.
class ObjectContent::Work {
 public:
  explicit Work(const ObjectContent& content) : content_(&content), outer_(std::exchange(innermost_, this)) {}
  Work(const Work&) = delete;
  ~Work() { innermost_ = outer_; }

  // Walks from the innermost piece of work outwards, so a content is found even while another
  // one's hook runs within its own.
  static bool Has(const ObjectContent& content) {
    const Work* work = innermost_;
    while (work && work->content_ != &content) work = work->outer_;
    return work;
  }

 private:
  static inline const Work* innermost_ = nullptr;
  const ObjectContent* const content_;
  const Work* const outer_;
};

bool ObjectContent::IsAtWork() const { return Work::Has(*this); }

void ObjectContent::Refuse(const char* format) const {
  VlkGame::D::Error(format, host::FullName(typeid(*this)), NameOf(ViewState()));
}

void ObjectContent::OnInit() {
  // Released is allowed as well as Null, since a content is bound again after its release.
  if (ViewState() != Null && ViewState() != Released) return Refuse("{0}Content.OnInit 状态错误; State={1}");
  if (!Data()) return Refuse("{0}.OnInit OBJ is Null! State={1}");
  const Work work(*this);
  ViewState(Inited);
  InitContent();
}

void ObjectContent::OnShow() {
  if (ViewState() != Inited && ViewState() != Hide) return Refuse("{0}Content.OnShow 状态错误; State={1}");
  const Work work(*this);
  ViewState(Showing);
  // After a hide too, everything counts as changed.
  ShowOrRefreshContent(false, DataRefreshedBitFlag::All);
}

void ObjectContent::OnHide() {
  if (ViewState() != Showing) return Refuse("{0}Content.OnHide 状态错误; State={1}");
  const Work work(*this);
  ViewState(Hide);
  HideContent();
}

void ObjectContent::OnEvent(IObjEventData& eventData) {
  const Work work(*this);
  Content::OnEvent(eventData);
}

void ObjectContent::OnRelease() {
  if (ViewState() == Showing) return Refuse("{0}Content.OnRelease 状态错误; State={1}");
  // A release may remove its object, which releases the content.
  if (ViewState() == Null || ViewState() == Released || releasing_) return;
  const host::Raised releasing(releasing_);
  const Work work(*this);
  ReleaseContent();
  // Comes after the hook, so steps queued during the release are cancelled too.
  Steps.Cancel();
  ViewState(Released);
}

#define FORWARD(name, params, args) \
  void FSMForwarder::name params { BaseFSM->name args; }
CONTENT_EVENTS(FORWARD)
#undef FORWARD

}  // namespace SlgGame
