#pragma once
// A pool a class, for the main thread. Nothing is reset: who gets an object sets all that he uses.
#include <tsl/ordered_map.h>

#include <cstdint>
#include <memory>
#include <type_traits>
#include <typeindex>
#include <vector>

namespace Assets::AOTAssembly::Game::Link {

// Can't be returned twice: its id is 0 while it lies in the pool.
class IPooled {
 public:
  virtual ~IPooled() = default;
  virtual uint32_t inPoolID() const = 0;
  virtual void inPoolID(uint32_t id) = 0;
};

class Pooled : public IPooled {
 public:
  uint32_t inPoolID() const override { return inPoolID_; }
  void inPoolID(uint32_t id) override { inPoolID_ = id; }

 protected:
  Pooled() = default;

 private:
  uint32_t inPoolID_ = 0;
};

struct IdGenerator {
  static constexpr uint32_t InvalidId = 0;
  static uint32_t GenNewId();
};

struct PoolUtilsTypes {
  // The classes of which a pool has made an object.
  static std::vector<std::type_index> list;
};

template <class T = void>
class PoolUtils {
 public:
  static int Count() { return int(items.size()); }
  static int NewCount() { return newCount; }
  static int AcquireCount() { return acquireCount; }

  static std::shared_ptr<T> Get() {
    std::shared_ptr<T> item;
    if (items.empty()) {
      if (newCount++ == 0) PoolUtilsTypes::list.emplace_back(typeid(T));
      item = std::make_shared<T>();
    } else {
      item = std::move(items.back());
      items.pop_back();
    }
    ++acquireCount;
    if constexpr (std::is_base_of_v<IPooled, T>) item->inPoolID(IdGenerator::GenNewId());
    return item;
  }

  static void Return(std::shared_ptr<T> item) {
    if (!item) return;
    if constexpr (std::is_base_of_v<IPooled, T>) {
      if (item->inPoolID() == IdGenerator::InvalidId) return;
      item->inPoolID(IdGenerator::InvalidId);
    }
    --acquireCount;
    items.push_back(std::move(item));
  }

  static void ClearPool() { items.clear(); }

 private:
  static inline std::vector<std::shared_ptr<T>> items;
  static inline int32_t newCount = 0, acquireCount = 0;
};

// Shortcuts: PoolUtils<>::GetList<int>(). Lists and maps go back empty.
template <>
class PoolUtils<void> {
 public:
  template <class T>
  static std::shared_ptr<T> Get() {
    return PoolUtils<T>::Get();
  }
  template <class T>
  static void Return(std::shared_ptr<T> item) {
    PoolUtils<T>::Return(std::move(item));
  }

  template <class T>
  static auto GetList() {
    return Get<std::vector<T>>();
  }
  template <class T>
  static void ReturnList(std::shared_ptr<std::vector<T>> list) {
    if (list) list->clear();
    Return(std::move(list));
  }

  template <class TKey, class TValue>
  static auto GetDict() {
    return Get<tsl::ordered_map<TKey, TValue>>();
  }
  template <class TKey, class TValue>
  static void ReturnDict(std::shared_ptr<tsl::ordered_map<TKey, TValue>> dict) {
    if (dict) dict->clear();
    Return(std::move(dict));
  }
};

}  // namespace Assets::AOTAssembly::Game::Link
