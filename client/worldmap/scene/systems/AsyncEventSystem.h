#pragma once
// Waits for the content of a map object, and acts once it is there, loaded, or in view:
//
//   AsyncEventSystem::Inst().AddEventHandler(std::make_shared<ContentShowEventHandler>(layer, id, openPanel, nullptr, 5, false, "goto"));
#include <memory>
#include <string>
#include <vector>

#include "engine/core/LongBitSet.h"
#include "host/base/Action.h"
#include "worldmap/scene/systems/SystemBase.h"

namespace Velkin::BigSceneFx {

using Common::LongBitSet;
class Content;

enum class AsyncEventOpRet : int32_t { Notyet, Done, Timeout, Error };

class IAsyncEventHandler {
 public:
  virtual ~IAsyncEventHandler() = default;
  // Asked once a frame until it answers anything but Notyet.
  virtual AsyncEventOpRet OnUpdate() = 0;
  virtual const std::string& Tag() const = 0;
};

// Callbacks may add and remove handlers: one that is removed isn't asked any more, one that is added from the next frame on.
class AsyncEventSystem : public SystemBase {
 public:
  static AsyncEventSystem& Inst();

  // One that waits for a content to exist is asked at once.
  void AddEventHandler(std::shared_ptr<IAsyncEventHandler> handler);
  // Neither calls back.
  void RemoveEventHandler(const IAsyncEventHandler* handler);
  void RemoveByTag(std::string_view tag);

  void Update() override;
  bool CheckNeedUpdata(float lastUpdateTime) override { return !_eventHandlerList.empty(); }
  void Clear() override {
    _eventHandlerList.clear();
    ++removals_;
  }
  void Dispose() override {
    Clear();
    SystemBase::Dispose();
  }

 private:
  struct Waiting {
    std::shared_ptr<IAsyncEventHandler> handler;
    uint32_t pass;  // the last that asked it, or in which it was added
  };
  AsyncEventSystem() = default;
  void RemoveAt(size_t index);

  std::vector<Waiting> _eventHandlerList;
  uint32_t pass_ = 0, removals_ = 0;
};

// What the three waits share. Their time is game time; a layer that doesn't exist ends them without any call.
class ContentEventHandler : public IAsyncEventHandler {
 public:
  const std::string& Tag() const override { return _tag; }
  void Tag(std::string tag) { _tag = std::move(tag); }
  bool ShowInWarFog() const { return _showInWarFog; }

  ContentEventHandler(int layerId, int64_t entityId, Func<void, Content*> onShow, Func<void> onTimeout, float timeoutTime,
                      bool showInWarFog, std::string tag = {});

 protected:
  // False without the layer.
  bool Find(Content*& content) const;
  // Starts the clock with its first call.
  bool TimedOut();
  AsyncEventOpRet Show(Content* content) const;

  int _layerId;
  int64_t _entityId;
  Func<void, Content*> _onShowHandler;
  Func<void> _onTimeoutHandler;
  float _timeoutTime;
  double _startTime = -1;
  bool _showInWarFog;
  std::string _tag;
};

class ContentExistEventHandler : public ContentEventHandler {
 public:
  ContentExistEventHandler(int layerId, int64_t entityId, Func<void, Content*> onShow, Func<void> onTimeout, float timeoutTime,
                           std::string tag = {})
      : ContentEventHandler(layerId, entityId, std::move(onShow), std::move(onTimeout), timeoutTime, false, std::move(tag)) {}
  AsyncEventOpRet OnUpdate() override;
};

// Until it is loaded. The clock starts when the content exists.
class ContentShowEventHandler : public ContentEventHandler {
 public:
  using ContentEventHandler::ContentEventHandler;
  AsyncEventOpRet OnUpdate() override;
};

// Until the main camera sees its position. The clock starts when the content exists; a time of 0 or less is no limit.
class ContentEnterCameraViewEventHandler : public ContentEventHandler {
 public:
  using ContentEventHandler::ContentEventHandler;
  AsyncEventOpRet OnUpdate() override;
};

}  // namespace Velkin::BigSceneFx
