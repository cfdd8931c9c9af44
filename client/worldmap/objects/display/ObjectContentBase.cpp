#include "worldmap/objects/display/ObjectContentBase.h"

#include "engine/core/D.h"
#include "host/base/Type.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"

namespace SlgGame {

using enum Velkin::BigSceneFx::eViewContentState;

void ObjectContent::Refuse(const char* format) const {
  VlkGame::D::Error(format, host::FullName(typeid(*this)), NameOf(ViewState()));
}

void ObjectContent::OnInit() {
  if (ViewState() != Null && ViewState() != Released) return Refuse("{0}Content.OnInit 状态错误; State={1}");
  if (!Data()) return Refuse("{0}.OnInit OBJ is Null! State={1}");
  ViewState(Inited);
  InitContent();
}

void ObjectContent::OnShow() {
  if (ViewState() != Inited && ViewState() != Hide) return Refuse("{0}Content.OnShow 状态错误; State={1}");
  ViewState(Showing);
  ShowOrRefreshContent(false, DataRefreshedBitFlag::All);
}

void ObjectContent::OnHide() {
  if (ViewState() != Showing) return Refuse("{0}Content.OnHide 状态错误; State={1}");
  ViewState(Hide);
  HideContent();
}

void ObjectContent::OnRelease() {
  if (ViewState() == Showing) return Refuse("{0}Content.OnRelease 状态错误; State={1}");
  // A release may remove its object, which releases the content.
  if (ViewState() == Null || ViewState() == Released || releasing_) return;
  struct Releasing {
    bool& flag;
    ~Releasing() { flag = false; }
  } releasing{releasing_ = true};
  ReleaseContent();
  Steps.Cancel();
  ViewState(Released);
}

#define FORWARD(name, params, args) \
  void FSMForwarder::name params { BaseFSM->name args; }
CONTENT_EVENTS(FORWARD)
#undef FORWARD

}  // namespace SlgGame
