#pragma once
#include <algorithm>
#include <array>
#include <concepts>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "host/base/Log.h"
#include "util/EnumValues.h"

namespace Utils {

// A map that also lists its values, in the order they came unless the owner sorts them.
template <class K, class V>
class DictionaryEx {
 public:
  // Set by every change of membership; the owner reads and clears it.
  bool IsDirty() const { return dirty_; }
  void IsDirty(bool dirty) { dirty_ = dirty; }

  // A key that is there already keeps its old value.
  void Add(const K& key, V value) { Insert(list_.size(), key, std::move(value)); }
  void Insert(size_t index, const K& key, V value) {
    if (index > list_.size()) throw std::out_of_range("DictionaryEx.Insert");
    if (!map_.emplace(key, value).second) return;
    list_.insert(list_.begin() + std::ptrdiff_t(index), std::move(value));
    dirty_ = true;
  }
  void Remove(const K& key) {
    auto found = map_.find(key);
    if (found == map_.end()) return;
    auto listed = std::find(list_.begin(), list_.end(), found->second);
    if (listed != list_.end()) list_.erase(listed);
    map_.erase(found);
    dirty_ = true;
  }
  // For callers that know where the value stands: the last one takes its place.
  void RemoveAt(const K& key, size_t index) {
    V& gone = list_.at(index);
    map_.erase(key);  // first: the key may be a part of the value
    gone = list_.back();
    list_.pop_back();
    dirty_ = true;
  }
  void Clear() {
    map_.clear();
    list_.clear();
    dirty_ = true;
  }

  int Count() const { return int(list_.size()); }
  bool ContainsKey(const K& key) const { return map_.contains(key); }
  bool TryGetValue(const K& key, V& value) const {
    auto found = map_.find(key);
    value = found == map_.end() ? V() : found->second;
    return found != map_.end();
  }
  V Find(const K& key) const {
    auto found = map_.find(key);
    return found == map_.end() ? V() : found->second;
  }
  template <std::predicate<const V&> Compare>
  V Find(Compare compare) const {
    auto found = std::find_if(list_.begin(), list_.end(), compare);
    return found == list_.end() ? V() : *found;
  }

  V& operator[](size_t index) { return list_.at(index); }
  const V& operator[](size_t index) const { return list_.at(index); }

  // The first exception is logged and ends the walk.
  template <class Act>
  void Run(Act act) {
    try {
      for (size_t i = 0, count = list_.size(); i < count; ++i) act(V(list_.at(i)));
    } catch (...) {
      host::Console::WriteException(std::current_exception());
    }
  }

  // Negative: a before b. Equal values keep their order.
  template <class Compare>
  void Sort(Compare compare) {
    std::stable_sort(list_.begin(), list_.end(), [&](const V& a, const V& b) { return compare(a, b) < 0; });
  }

 private:
  std::unordered_map<K, V> map_;
  std::vector<V> list_;
  bool dirty_ = true;
};

// One slot for every value of an enumeration that counts from 0.
template <class K, class V>
class DictionaryEnum {
 public:
  V& operator[](K key) { return values_.at(size_t(key)); }
  const V& operator[](K key) const { return values_.at(size_t(key)); }

 private:
  std::array<V, EnumValues<K>().size()> values_{};
};

}  // namespace Utils
