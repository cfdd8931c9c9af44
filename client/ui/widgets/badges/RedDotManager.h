#pragma once
#include <unordered_map>

#include "ui/widgets/badges/RedDotCategory.h"

namespace SlgGame {

struct RedDotListener {
  RedDotCategory* mCategroy = nullptr;
  int64_t mID = 0;
  RedDotCategory::Listener mAction;
};

// Owns the tree of badges, whose nodes stay for good. Paths are segments with ':' between them (RedDotCategoryNames).
class RedDotManager {
 public:
  static RedDotManager& Inst();

  RedDotCategory& Category(const std::string& path);
  int32_t GetListenCount(const std::string& path, int64_t id) { return Category(path).Check(id); }

  // `listenObject` is any address, by which all of its callbacks are taken out again.
  void Listen(const void* listenObject, const RedDotCategory::Listener& callback, const std::string& path, int64_t id);
  void StopListen(const void* listenObject);

  void Clear(int clearMode);  // a login empties every count; caps and listeners stay

 private:
  RedDotCategory root_{nullptr, -1};
  std::unordered_map<const void*, std::vector<std::shared_ptr<RedDotListener>>> listenObjects_;
  std::unordered_map<std::string, RedDotCategory*> splitCache_{2000};
};

}  // namespace SlgGame
