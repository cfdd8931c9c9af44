/*
 * Looks up remark names and collected messages by id, with a linear search over the lists in
 * memory.
 */
#include "chat/store/TFriend.h"

namespace Tessaly::IM::DB {

Proto::FriendRemarkName* TFriend::Find(std::string_view id) const {
  auto found = std::ranges::find_if(remarks_, [&](const auto& remark) { return remark->Id() == id; });
  return found == remarks_.end() ? nullptr : found->get();
}

std::optional<std::string> TFriend::GetRemarkName(std::string_view id) const {
  Proto::FriendRemarkName* remark = Find(id);
  return remark ? std::optional<std::string>(remark->RemarkName()) : std::nullopt;
}

void TFriend::SetRemarkName(std::string_view id, std::string_view remarkName) {
  Proto::FriendRemarkName* remark = Find(id);
  // Find points at the held record itself, so a known id is changed in place; only an unknown one
  // gets a new record, and no id is added twice here.
  if (!remark) remark = remarks_.emplace_back(Proto::FriendRemarkName::New()).get();
  remark->Id(id);
  remark->RemarkName(remarkName);
}

void TCollect::Remove(int64_t id) {
  auto found = std::ranges::find_if(datas_, [&](const auto& msg) { return msg->Id() == id; });
  if (found != datas_.end()) datas_.erase(found);
}

}  // namespace Tessaly::IM::DB
