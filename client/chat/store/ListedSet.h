#pragma once
#include <tsl/ordered_set.h>

#include <vector>

namespace Tessaly::IM::DB {

// What the service lists at each login and changes one by one in between: joined conversations, friends, the blocked.
template <class T, class Hash = std::hash<T>>
class ListedSet {
 public:
  std::vector<T> All() const { return {members_.begin(), members_.end()}; }
  bool Has(const T& member) const { return members_.contains(member); }
  // True where that changed something.
  bool Insert(const T& member) { return members_.insert(member).second; }
  bool Delete(const T& member) { return members_.erase(member) > 0; }

  // Takes the list of a login. `rms` and `ins` get who went and who came, but only with `reinit`.
  template <class Members>
  void Init(const Members& listed, bool reinit, std::vector<T>& rms, std::vector<T>& ins) {
    auto before = std::exchange(members_, {});
    for (const auto& member : listed) members_.insert(T(member));
    rms.clear();
    ins.clear();
    if (!reinit) return;
    std::ranges::copy_if(before, std::back_inserter(rms), [&](const T& member) { return !members_.contains(member); });
    std::ranges::copy_if(members_, std::back_inserter(ins), [&](const T& member) { return !before.contains(member); });
  }

 private:
  tsl::ordered_set<T, Hash> members_;
};

}  // namespace Tessaly::IM::DB
