/*
 * Keeps the waiting handlers and asks each once a frame until it has an answer. Callbacks run
 * inside that loop and may change the list, so entries carry the number of the pass that dealt
 * with them, and a count of removals tells the loop that positions have moved. The content
 * handlers look up their content anew each time they are asked and keep no pointer to it.
 */
#include "worldmap/scene/systems/AsyncEventSystem.h"

#include <algorithm>

#include "host/base/Clock.h"
#include "ui/framework/CameraUtils.h"
#include "worldmap/scene/layers/LayerSystem.h"

namespace Velkin::BigSceneFx {

using enum AsyncEventOpRet;

AsyncEventSystem& AsyncEventSystem::Inst() {
  static AsyncEventSystem* system = new AsyncEventSystem;
  return *system;
}

void AsyncEventSystem::AddEventHandler(std::shared_ptr<IAsyncEventHandler> handler) {
  if (!handler) return;
  // Only Done ends it here; after any other answer it is listed and asked again by Update().
  if (dynamic_cast<ContentExistEventHandler*>(handler.get()) && handler->OnUpdate() == Done) return;
  // Stamped with the present pass, so a running Update() passes over it.
  _eventHandlerList.push_back({std::move(handler), pass_});
}

// Fills the gap with the last entry, so the order changes and `index` then names another handler.
void AsyncEventSystem::RemoveAt(size_t index) {
  std::swap(_eventHandlerList[index], _eventHandlerList.back());
  _eventHandlerList.pop_back();
}

void AsyncEventSystem::RemoveEventHandler(const IAsyncEventHandler* handler) {
  auto found = std::ranges::find(_eventHandlerList, handler, [](const Waiting& waiting) { return waiting.handler.get(); });
  if (found == _eventHandlerList.end()) return;
  RemoveAt(size_t(found - _eventHandlerList.begin()));
  ++removals_;
}

void AsyncEventSystem::RemoveByTag(std::string_view tag) {
  // The tag may be that of a handler that goes.
  if (std::erase_if(_eventHandlerList, [tag = std::string(tag)](const Waiting& waiting) { return waiting.handler->Tag() == tag; }))
    ++removals_;
}

void AsyncEventSystem::Update() {
  ++pass_;
  for (size_t i = 0; i < _eventHandlerList.size();) {
    // Stamped before the call, so a restart from 0 skips those already asked. One that answered
    // Notyet is stepped over here on the next turn.
    if (std::exchange(_eventHandlerList[i].pass, pass_) == pass_) {
      ++i;
      continue;
    }
    // Holds the handler alive even if its own callback removes it.
    std::shared_ptr<IAsyncEventHandler> handler = _eventHandlerList[i].handler;
    uint32_t removals = removals_;
    bool over;
    try {
      over = handler->OnUpdate() != Notyet;
    } catch (...) {
      // Or its callback would come again in every frame.
      RemoveEventHandler(handler.get());
      // The handlers not yet asked keep their older stamp and get their turn in the next Update().
      throw;
    }
    if (removals != removals_) {
      // Searched by pointer, as the index may be stale; finds nothing if the handler removed
      // itself.
      if (over) RemoveEventHandler(handler.get());
      i = 0;  // the others have moved
    } else if (over) {
      // `i` stays, because another entry has moved into its place.
      RemoveAt(i);
    }
  }
}

ContentEventHandler::ContentEventHandler(int layerId, int64_t entityId, Func<void, Content*> onShow, Func<void> onTimeout,
                                         float timeoutTime, bool showInWarFog, std::string tag)
    : _layerId(layerId),
      _entityId(entityId),
      _onShowHandler(std::move(onShow)),
      _onTimeoutHandler(std::move(onTimeout)),
      _timeoutTime(timeoutTime),
      _showInWarFog(showInWarFog),
      _tag(std::move(tag)) {}

bool ContentEventHandler::Find(Content*& content) const {
  Layer* layer = LayerSystem::Inst().GetLayer(_layerId);
  content = layer ? layer->GetContentByKey(_entityId) : nullptr;
  // Tells only whether the layer exists; the content may still be null.
  return layer;
}

bool ContentEventHandler::TimedOut() {
  double now = host::Clock::Time();
  if (_startTime < 0) _startTime = now;
  // With a limit of 5 and a first call at 100, 105 is still in time and anything later is not.
  if (now - _startTime <= _timeoutTime) return false;
  // Taken out before it runs, so it is called at most once.
  if (auto callback = std::exchange(_onTimeoutHandler, nullptr)) callback();
  return true;
}

AsyncEventOpRet ContentEventHandler::Show(Content* content) const {
  if (_onShowHandler) _onShowHandler(content);
  return Done;
}

AsyncEventOpRet ContentExistEventHandler::OnUpdate() {
  Content* content;
  if (!Find(content)) return Error;
  // The limit comes first: content that appears too late is not shown.
  if (TimedOut()) return Timeout;
  return content ? Show(content) : Notyet;
}

AsyncEventOpRet ContentShowEventHandler::OnUpdate() {
  Content* content;
  if (!Find(content)) return Error;
  if (!content) return Notyet;
  // Loaded content is shown even past the limit, which is tested only afterwards.
  if (content->IsLoaded()) return Show(content);
  return TimedOut() ? Timeout : Notyet;
}

AsyncEventOpRet ContentEnterCameraViewEventHandler::OnUpdate() {
  Content* content;
  if (!Find(content)) return Error;
  if (!content) return Notyet;
  if (SlgGame::CameraUtils::IsPosInCameraView(content->GetPosition())) return Show(content);
  // The limit must be tested first, as TimedOut() would already call back.
  return _timeoutTime > 0 && TimedOut() ? Timeout : Notyet;
}

}  // namespace Velkin::BigSceneFx
