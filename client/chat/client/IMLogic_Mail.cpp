// Mail. Pulls list headers; a content is fetched when it is first asked for.
#include "chat/client/Operations.h"
#include "chat/store/MessagePage.h"
#include "host/base/Format.h"

namespace Tessaly::IM {

using namespace Proto;
using IM::Mail::MailContentCreator;

namespace {

// Builds a request of type T for one box. The check runs in the caller's thread, before anything
// is sent or queued, so a wrong box type ends in an exception there, and the callbacks below see
// only SEND or RECEIVE.
template <class T>
Held<T> AboutBox(MailBoxType boxType) {
  if (boxType != SEND && boxType != RECEIVE) throw std::invalid_argument(Format("there is no mail box {0}", boxType));
  Held<T> request = T::New();
  request->BoxType(boxType);
  return request;
}

template <class T>
Held<T> AboutMail(int64_t id, int64_t seqId, MailBoxType boxType) {
  Held<T> request = AboutBox<T>(boxType);
  request->Mid(id);
  request->SeqId(seqId);
  return request;
}

// 0 where it is damaged.
int64_t RecalledBy(const Held<MailPayload>& payload) {
  // Null as well for a payload with another kind of content, so 0 covers that case too.
  auto command = std::dynamic_pointer_cast<Msg::RecallMailContent>(MailContentCreator::Read(payload));
  return command ? command->Payload->Id() : 0;
}

}  // namespace

void IMLogic::MailUnreadCount(Handler<int32_t> successHandler, FailedHandler failedHandler) {
  Ask<SCMailUnreadCount>(
      CSMailUnreadCount::New(), [=, this](const SCMailUnreadCount& reply) { Post(successHandler, reply.Count()); }, failedHandler);
}

void IMLogic::MailPull(int64_t id, int64_t seqId, MailBoxType boxType, int32_t count, bool before,
                       Handler<std::vector<IM::Mail::Mail>, bool> successHandler, FailedHandler failedHandler) {
  auto request = AboutMail<CSMailPull>(id, seqId, boxType);
  request->Count(count);
  request->Before(before);
  Ask<SCMailPull>(request, [=, this](const SCMailPull& reply) { OnMailsPulled(reply, boxType, successHandler); }, failedHandler);
}

void IMLogic::OnMailsPulled(const SCMailPull& reply, MailBoxType boxType,
                            const Handler<std::vector<IM::Mail::Mail>, bool>& handler) {
  std::vector<const Proto::Mail*> page(reply.MailsList().begin(), reply.MailsList().end());
  // The comparison of neighbours below needs ascending ids, in whatever order the reply has them.
  // The handler gets the mails in this order too.
  std::ranges::stable_sort(page, {}, [](const Proto::Mail* mail) { return mail->Id(); });
  DB::TMailBase& table = *db_->TMail(boxType);
  std::vector<IM::Mail::Mail> mails;
  SenderVersions senders;

  Sqlite::Handle::Transaction transaction(*db_->DataBase);
  // 0 means that there is no neighbour yet, so nothing is deleted ahead of the first mail. On a
  // page of 5, 6 and 9, the 9 finds 6 before it where 8 would have to be, and 7 and 8 are dropped
  // from the store.
  int64_t previous = 0;
  for (const Proto::Mail* mail : page) {
    // Ids have no gaps: what lies between two neighbours is gone.
    if (previous > 0 && mail->Id() - 1 != previous) table.Delete(previous, mail->Id());
    // Set before the header is checked: a mail without one still exists and must not look like a
    // gap.
    previous = mail->Id();
    if (!mail->Data()) {
      LogBadInput(Format("mail {0} lacks its header", mail->Id()));
      continue;
    }
    senders.Saw(mail->Data()->Sender(), mail->Data()->SenderVersion());
    IM::Mail::Mail header(*mail, boxType);
    // A recall is stored like other mails but not listed. If its content is already known, the
    // mail it names is deleted again, since this page may just have put it back, and leaves the
    // list: of 5, 6 and a 7 that recalls 5, the handler gets 6.
    table.Insert(header);
    if (header.Type != Proto::MailRecall) {
      mails.push_back(std::move(header));
    } else if (auto followed = table.Item(header.Id)) {
      int64_t recalled = RecalledBy(followed);
      table.Delete(recalled);
      std::erase_if(mails, [=](const auto& listed) { return listed.Id == recalled; });
    } else {
      FollowRecall(*mail, boxType);
    }
  }
  senders.Expire(*db_);
  transaction.Commit();
  // Recalls and entries without a header are left out, so the list can be shorter than the page,
  // even empty, while More still says that there is more to pull.
  Post(handler, mails, reply.More());
}

// Only its content names the mail that it recalls. It is stored, so that this is told once; after an error the next pull
// that lists it tries again.
void IMLogic::FollowRecall(const Proto::Mail& recall, MailBoxType boxType) {
  // The id is copied, because recall belongs to a reply that need not live until this answer
  // arrives.
  auto onReply = [=, this, id = recall.Id()](const SCMailPayload& reply) {
    // Stored even if no id can be read from it, so that the next pull doesn't fetch it again.
    db_->TMail(boxType)->Item(id, *reply.Payload());
    int64_t recalled = RecalledBy(reply.Payload());
    if (recalled == 0) return;
    db_->TMail(boxType)->Delete(recalled);
    handler_.OnMailRecalled(recalled, boxType);
  };
  Send<SCMailPayload>(*AboutMail<CSMailPayload>(recall.Id(), recall.SeqId(), boxType), onReply, nullptr);
}

void IMLogic::MailSend(const HeldVector<Conversation>& targets, const IM::Mail::MailSendStruct& msStruct, bool isReply,
                       Done successHandler, FailedHandler failedHandler) {
  if (!msStruct.Content) throw std::invalid_argument("a mail without content");
  auto request = CSMailSend::New();
  request->TargetsList(CloneableEx::Clone(targets));
  request->Reply(isReply);
  request->Title(msStruct.Title);
  request->Payload(msStruct.Content->Encoded());
  request->ExtraList(msStruct.ExtraList);
  Tell(request, successHandler, failedHandler);
}

void IMLogic::MailRead(int64_t id, int64_t seqId, MailBoxType boxType, Done successHandler, FailedHandler failedHandler) {
  Tell(AboutMail<CSMailRead>(id, seqId, boxType), successHandler, failedHandler);
}

void IMLogic::MailDelete(int64_t id, int64_t seqId, MailBoxType boxType, Done successHandler, FailedHandler failedHandler) {
  Tell(AboutMail<CSMailDelete>(id, seqId, boxType), successHandler, failedHandler, [=, this] { db_->TMail(boxType)->Delete(id); });
}

void IMLogic::MailRecall(int64_t id, int64_t seqId, MailBoxType boxType, Done successHandler, FailedHandler failedHandler) {
  Tell(AboutMail<CSMailRecall>(id, seqId, boxType), successHandler, failedHandler, [=, this] {
    db_->TMail(boxType)->Delete(id);
    // The same event as for a recall that is found in a pull, so the listener needs to handle just
    // one.
    handler_.OnMailRecalled(id, boxType);
  });
}

void IMLogic::MailContent(int64_t id, int64_t seqId, MailBoxType boxType,
                          Handler<std::shared_ptr<IM::Mail::MailContent>> successHandler, FailedHandler failedHandler) {
  auto answer = [=, this](const Held<MailPayload>& payload) {
    if (successHandler) Post(successHandler, MailContentCreator::Read(payload));
  };
  auto onReply = [=, this](const SCMailPayload& reply) {
    db_->TMail(boxType)->Item(id, *reply.Payload());
    answer(reply.Payload());
  };
  // The request is built here and not inside the task, so that a wrong box type still reaches the
  // caller. A stored content is answered without asking the service; otherwise, also while the
  // store is closed, it is left to Send, and a reply is stored before it is passed on.
  EnqueueTask([=, this, request = AboutMail<CSMailPayload>(id, seqId, boxType)] {
    if (auto stored = db_->IsOpen() ? db_->TMail(boxType)->Item(id) : nullptr) return answer(stored);
    Send<SCMailPayload>(*request, onReply, Posting(failedHandler));
  });
}

void IMLogic::MailContact(int64_t maxVersion, Handler<HeldVector<Proto::MailContact>> successHandler, FailedHandler failedHandler) {
  auto request = CSMailContact::New();
  request->Version(maxVersion);
  Ask<SCMailContact>(
      request, [=, this](const SCMailContact& reply) { Post(successHandler, HeldList(reply.ContextList())); }, failedHandler);
}

void IMLogic::MailReadAll(MailBoxType boxType, Done successHandler, FailedHandler failedHandler) {
  Tell(AboutBox<CSMailReadAll>(boxType), successHandler, failedHandler);
}

void IMLogic::MailDeleteReadAll(MailBoxType boxType, Done successHandler, FailedHandler failedHandler) {
  Tell(AboutBox<CSMailDeleteReadAll>(boxType), successHandler, failedHandler);
}

}  // namespace Tessaly::IM
