#pragma once
#include <tsl/ordered_map.h>

#include <algorithm>
#include <cstdint>
#include <vector>

#include "host/objects/GameObject.h"

namespace Chess::Utility {

// Lists of values by key. A value is some kind of pointer; a key goes when its last value is taken.
template <class TType, class TValue>
class ObjectCounter {
 public:
  using List = std::vector<TValue>;

  explicit ObjectCounter(int32_t maxCount = INT32_MAX) : m_MaxCount(maxCount) {}
  int32_t maxCount() const { return m_MaxCount; }
  void maxCount(int32_t count) { m_MaxCount = count; }

  // Gives how many the key has then. With `autoDestroy`, a scene object beyond the cap is destroyed instead.
  int32_t AddValue(const TType& type, TValue value, bool autoDestroy = false, bool autoDelRepeat = true) {
    if (!value) return 0;
    List& list = mPool[type];
    if (autoDelRepeat && std::ranges::count(list, std::to_address(value), &Address)) return int32_t(list.size());
    if constexpr (std::is_convertible_v<TValue, host::GameObject*>)
      if (autoDestroy && std::ssize(list) >= m_MaxCount) {
        host::Destroy(value);
        return int32_t(list.size());
      }
    list.push_back(std::move(value));
    return int32_t(list.size());
  }

  // It lasts until a key comes or goes.
  List* GetList(const TType& type, bool autoAdd = false) { return autoAdd || mPool.contains(type) ? &mPool[type] : nullptr; }
  int32_t GetTypeCount(const TType& type) const { return mPool.contains(type) ? int32_t(mPool.at(type).size()) : 0; }
  int32_t GetTotalCount() const {
    size_t count = 0;
    for (const auto& [type, list] : mPool) count += list.size();
    return int32_t(count);
  }
  std::vector<TType> GetAllTypes() const {
    std::vector<TType> types;
    for (const auto& [type, list] : mPool) types.push_back(type);
    return types;
  }

  // The last one, or none.
  TValue PopupValue(const TType& type) {
    List* list = GetList(type);
    if (!list || list->empty()) return {};
    TValue value = std::move(list->back());
    list->pop_back();
    Left(type, *list);
    return value;
  }
  void RemoveType(const TType& type) { mPool.erase(type); }
  // Both give how many are left.
  int32_t RemoveValue(const TType& type, const TValue& value) {
    List* list = value ? GetList(type) : nullptr;
    if (!list) return 0;
    if (auto found = std::ranges::find(*list, Address(value), &Address); found != list->end()) list->erase(found);
    return Left(type, *list);
  }
  int32_t RemoveDestroyed(const TType& type) {
    List* list = GetList(type);
    if (list) std::erase_if(*list, [](const TValue& value) { return !value; });
    return list ? Left(type, *list) : 0;
  }

 private:
  static auto* Address(const TValue& value) { return std::to_address(value); }
  int32_t Left(const TType& type, const List& list) {
    auto left = int32_t(list.size());
    if (!left) RemoveType(type);
    return left;
  }

  tsl::ordered_map<TType, List> mPool;
  int32_t m_MaxCount;
};

template <class TType, class TValue>
using CommonCounter = ObjectCounter<TType, TValue>;

}  // namespace Chess::Utility
