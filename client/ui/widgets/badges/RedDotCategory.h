#pragma once
// A node of the badge tree. It counts marked ids, a direct count and its children. A positive count is a number of things,
// a negative one asks for attention without a number, and positive ones hide negative ones.
// Ids begin at 1: anything lower means the node itself. Listeners run inside the change. Main thread only.
#include <map>
#include <memory>
#include <set>
#include <string>

#include "host/base/Action.h"

namespace SlgGame {

class RedDotCategory {
 public:
  using Listener = Func<void, int64_t>;

  // Those who listen to one id.
  struct Entry {
    Action<int64_t> Acts;
    void Invoke(int64_t value) const { Acts(value); }
    Entry& operator+=(const Listener& listener) {
      Acts += listener;
      return *this;
    }
    Entry& operator-=(const Listener& listener) {
      Acts -= listener;
      return *this;
    }
  };

  RedDotCategory(RedDotCategory* parent, int32_t deepLevel) : parent_(parent), deepLevel_(deepLevel) {}
  RedDotCategory(const RedDotCategory&) = delete;

  RedDotCategory& Category(std::string_view segment, int32_t depth);  // made where it is missing

  void AddListener(int64_t id, const Listener& listener);  // hears of the present count at once
  void RemoveListener(int64_t id, const Listener& listener);

  void Set(int64_t id);
  void Reset(int64_t id);
  void Reset();                  // with all below it
  void SetCount(int32_t count);  // 0 is Reset()
  void SetCountDirect(int32_t count) { SetCount(count); }
  void SetMaxCount(int32_t max);

  int32_t GetCount() { return Check(-1); }
  int32_t Check(int64_t id);

  void SetDirtyParent();
  void TriggerParent();

 private:
  void Announce();
  void Tell(int64_t id, int64_t value);

  RedDotCategory* parent_;
  int32_t deepLevel_;  // -1 for the root, which has no count
  Action<int64_t> action_;
  std::map<std::string, RedDotCategory, std::less<>> categories_;
  std::set<int64_t> ids_;
  std::map<int64_t, Entry> entries_;
  int32_t directCount_ = 0, maxCount_ = INT32_MAX, cachedCount_ = 0;
  bool dirty_ = false;  // then all above it are, too
};

}  // namespace SlgGame
