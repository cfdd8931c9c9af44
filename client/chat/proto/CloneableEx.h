#pragma once
#include <vector>

#include "messages/chat/MsgDef.h"

namespace Tessaly::IM::Proto {

template <class T>
concept ICloneable = requires(const T& record) {
  { record.Clone() } -> std::same_as<Held<T>>;
};

struct CloneableEx {
  template <ICloneable T>
  static std::vector<Held<T>> Clone(const std::vector<Held<T>>& list) {
    std::vector<Held<T>> clones;
    clones.reserve(list.size());
    for (const Held<T>& record : list) clones.push_back(record->Clone());
    return clones;
  }
};

// Copies of any list of records, which share nothing with those or with each other.
template <class Records>
auto Copies(const Records& records) {
  std::vector<decltype(Copy(**std::begin(records)))> copies;
  copies.reserve(std::size(records));
  for (const auto& record : records) copies.push_back(Copy(*record));
  return copies;
}

// The records of a message's list themselves; each keeps the message.
template <class T>
std::vector<Held<T>> HeldList(const List<T*>& list) {
  return {list.begin(), list.end()};
}

}  // namespace Tessaly::IM::Proto
