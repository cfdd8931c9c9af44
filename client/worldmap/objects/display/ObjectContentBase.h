#pragma once
// The content that shows one map object. It checks each call of the scene's queues against its state, and makes of them:
//
//   InitContent -> ShowOrRefreshContent <-> HideContent -> ReleaseContent
//
// Its layer's handler owns it, and binds it to one object after another.
#include <memory>

#include "worldmap/objects/display/KindInfo.h"
#include "worldmap/objects/model/DelayedSteps.h"
#include "worldmap/scene/events/IContentEventInterface.h"
#include "worldmap/scene/layers/Content.h"

namespace SlgGame {

class ObjectDataBase;

class ObjectContent : public Velkin::BigSceneFx::Content {
 public:
  DelayedSteps Steps;  // for what only draws: they end with the release

  virtual ObjectDataBase* Data() const = 0;
  virtual void Data(ObjectDataBase* obj) = 0;
  bool IsShowing() const { return ViewState() == Velkin::BigSceneFx::eViewContentState::Showing; }
  // One of its hooks or events is running. Its object stays until that has ended.
  bool IsAtWork() const;

  void OnInit() override;
  void OnShow() override;
  void OnHide() override;
  void OnRelease() override;
  void OnEvent(IObjEventData& eventData) override;

  virtual void InitContent() = 0;
  virtual void ShowOrRefreshContent(bool isRefresh, uint64_t dataDirtyMask) = 0;
  virtual void HideContent() = 0;
  virtual void ReleaseContent() = 0;
  virtual void RemoveContent() = 0;

 private:
  friend class ObjectLayerHandler;
  class Work;
  void Refuse(const char* format) const;

  Ref<ObjectDataBase> bound_;  // the last one; it may be gone
  bool releasing_ = false;
};

class FSMInterface : public IContentEventInterface {
 public:
  virtual ~FSMInterface() = default;
  virtual void OnInit() = 0;
  virtual void OnRelease() = 0;
  virtual void OnContentShowOrRefresh(bool isRefresh, uint64_t dataDirtyMask) = 0;
  virtual void OnContentHide() = 0;
  virtual EObjectViewStateType CurrentStateType() const = 0;
};

// Hands each event to its state machine. A class of its own, so that FSMContent can override one of them.
class FSMForwarder : public IContentEventInterface {
 public:
  std::unique_ptr<FSMInterface> BaseFSM;

#define FORWARD(name, params, args) void name params override;
  CONTENT_EVENTS(FORWARD)
#undef FORWARD

 protected:
  ~FSMForwarder() = default;
};

class FSMContent : public ObjectContent, public FSMForwarder {
 public:
  void OnRefresh(uint64_t dataDirtyMask) override { ShowOrRefreshContent(true, dataDirtyMask); }

 protected:
  FSMContent() { _eventInterface = this; }
};

// A content that knows the class of its object.
template <class T, class Base>
class ContentOf : public Base {
 public:
  using Base::Base;
  T* OBJ = nullptr;

  ObjectDataBase* Data() const final { return OBJ; }
  void Data(ObjectDataBase* obj) final { OBJ = static_cast<T*>(obj); }
};

template <class T>
using ObjectContentBase = ContentOf<T, ObjectContent>;
template <class MAPOBJ>
using AbstractObjectContent = ContentOf<MAPOBJ, FSMContent>;

}  // namespace SlgGame
