#include "ui/widgets/badges/RedDotManager.h"

#include "engine/core/ClearMode.h"
#include "host/base/Text.h"

namespace SlgGame {

RedDotManager& RedDotManager::Inst() {
  static auto* inst = new RedDotManager;
  return *inst;
}

RedDotCategory& RedDotManager::Category(const std::string& path) {
  RedDotCategory*& node = splitCache_[path];
  if (node) return *node;
  node = &root_;
  for (int32_t depth = 0; std::string_view segment : host::Split(path, ":")) node = &node->Category(segment, depth++);
  return *node;
}

void RedDotManager::Listen(const void* listenObject, const RedDotCategory::Listener& callback, const std::string& path,
                           int64_t id) {
  if (!callback) return;
  auto record = std::make_shared<RedDotListener>(&Category(path), id);
  // It goes with its record: whoever stops listening inside a change hears no more of that. One who listens may read all at
  // once; the others have heard so by the time that the count before reaches them.
  const RedDotCategory::Listener listener{record, [callback, id, node = record->mCategroy](int64_t count) {
                                            if (count == node->Check(id)) callback(count);
                                          }};
  record->mAction = listener;
  listenObjects_[listenObject].push_back(record);  // first: the callback may stop listening at once
  record->mCategroy->AddListener(id, listener);
}

void RedDotManager::StopListen(const void* listenObject) {
  if (auto gone = listenObjects_.extract(listenObject))
    for (const auto& listener : gone.mapped()) listener->mCategroy->RemoveListener(listener->mID, listener->mAction);
}

void RedDotManager::Clear(int clearMode) {
  if (clearMode == ClearMode::ForLogin) root_.Reset();
}

}  // namespace SlgGame
