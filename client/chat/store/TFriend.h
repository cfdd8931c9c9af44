#pragma once
// The lists that live in memory only and are filled anew at every login. Records go in and come out as copies.
#include <optional>

#include "chat/proto/CloneableEx.h"
#include "chat/store/ListedSet.h"
#include "messages/chat/records.h"

namespace Tessaly::IM::DB {

class TBlackList : public ListedSet<std::string> {};

class TFriend : public ListedSet<std::string> {
 public:
  std::vector<Proto::Held<Proto::FriendRemarkName>> AllRemarks() const { return Copies(remarks_); }
  void InitRemark(const Proto::List<Proto::FriendRemarkName*>& remarkName) { remarks_ = Copies(remarkName); }
  std::optional<std::string> GetRemarkName(std::string_view id) const;
  void SetRemarkName(std::string_view id, std::string_view remarkName);

 private:
  Proto::FriendRemarkName* Find(std::string_view id) const;

  std::vector<Proto::Held<Proto::FriendRemarkName>> remarks_;
};

class TCollect {
 public:
  std::vector<Proto::Held<Proto::CollectionMsg>> All() const { return Copies(datas_); }
  void Init(const Proto::List<Proto::CollectionMsg*>& msgs) { datas_ = Copies(msgs); }
  void Add(const Proto::CollectionMsg& msg) { datas_.push_back(Copy(msg)); }
  void Remove(int64_t id);

 private:
  std::vector<Proto::Held<Proto::CollectionMsg>> datas_;
};

}  // namespace Tessaly::IM::DB
