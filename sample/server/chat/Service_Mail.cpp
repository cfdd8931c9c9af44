/*
 * Answers the requests about mail, whose letters lie in boxes of the users and are numbered per
 * box. Sending files a copy with the receivers and one with the sender; the sender's copy
 * remembers under which ids the others lie, and a recall follows these to take them back. Both
 * ways end in Deliver. Pulling hands out headers, while a payload takes a request of its own.
 */
#include "sample/server/chat/Service.h"

namespace sample::chat {
namespace {

template <class Request>
Letter& LetterOf(User& user, const Request& request) {
  auto& letters = user.boxes[request.boxtype()].letters;
  Require<SCError_Request_Error>(letters.contains(request.mid()));
  return letters.at(request.mid());
}

}  // namespace

// Gives the id that it has in that box.
int64_t Service::Deliver(User& to, MailBoxType box, Letter letter) {
  // Erasing leaves lastId as it is, so an id doesn't come back: after letters 1 to 3, with 3
  // recalled, the next is 4.
  int64_t id = ++to.boxes[box].lastId;
  letter.header.set_id(id);
  letter.header.set_seqid(id);
  // A recall command arrives as read, or it would raise the unread count.
  letter.header.set_unread(box == RECEIVE && letter.payload.type() != MailRecall);
  letter.header.mutable_data()->set_type(letter.payload.type());
  to.boxes[box].letters[id] = std::move(letter);
  SCNMailNotify news;
  news.set_boxtype(box);
  if (box == RECEIVE) Notify(to.Id(), news);
  return id;
}

void Service::OfferMail() {
  On<CSMailSend>([this](User& user, const CSMailSend& request) {
    Require<SCError_Request_Error>(request.targets_size() > 0 && request.payload().type() != MailRecall);
    // A set, so that someone named directly and also through a group gets one copy.
    std::set<std::string> receivers;
    for (const Conversation& target : request.targets()) {
      if (target.type() == Single) receivers.insert(Other(target.target()).Id());
      else
        for (auto& [id, member] : TalkOf(user, target).members)
          if (id != user.Id()) receivers.insert(id);
    }
    Letter letter{.payload = request.payload()};
    MailData& data = *letter.header.mutable_data();
    data.set_sender(user.Id());
    data.set_senderversion(user.info.version());
    *data.mutable_senderextra() = request.extra();
    data.set_timestamp(Stamp());
    data.set_title(request.title());
    *data.mutable_targets() = request.targets();
    // Copied before the loop: the ids of the copies belong in the sender's letter and not in those
    // delivered.
    Letter sent = letter;
    for (const std::string& id : receivers) {
      user.contacts[id] = data.timestamp();
      // A receiver who blocked the sender gets no letter and no entry in copies, yet becomes a
      // contact, and the request succeeds.
      if (!Other(id).blocked.contains(user.Id())) sent.copies.emplace_back(id, Deliver(Other(id), RECEIVE, letter));
    }
    Deliver(user, SEND, sent);
  });
  On<CSMailRecall>([this](User& user, const CSMailRecall& request) {
    Require<SCError_Request_Error>(request.boxtype() == SEND);
    // A copy, since the next line erases the letter while its copies are still needed.
    Letter sent = LetterOf(user, request);
    user.boxes[SEND].letters.erase(request.mid());
    for (auto& [receiver, id] : sent.copies) {
      Other(receiver).boxes[RECEIVE].letters.erase(id);
      RecallMailPayload command;
      // This is the receiver's own id for the letter, which may differ from request.mid().
      command.set_id(id);
      Letter recall{.header = sent.header};
      recall.header.mutable_data()->clear_title();
      recall.payload.set_type(MailRecall);
      recall.payload.set_data(command.SerializeAsString());
      Deliver(Other(receiver), RECEIVE, recall);
    }
  });

  // Before the mail 0 lie the newest.
  On<CSMailPull>([](User& user, const CSMailPull& request) {
    // With letters 1 to 5 and a count of 2, pulling before 4 collects 1, 2, 3, turns them round
    // and gives 3, 2; pulling after 2 gives 3, 4. Both leave one over, so more is set.
    std::vector<const Mail*> side;
    for (auto& [id, letter] : user.boxes[request.boxtype()].letters)
      if (request.before() ? request.mid() == 0 || id < request.mid() : id > request.mid()) side.push_back(&letter.header);
    if (request.before()) std::ranges::reverse(side);
    SCMailPull reply;
    for (const Mail* mail : side)
      if (reply.mails_size() < request.count()) *reply.add_mails() = *mail;
    reply.set_more(reply.mails_size() < std::ssize(side));
    return reply;
  });
  On<CSMailPayload>([](User& user, const CSMailPayload& request) {
    SCMailPayload reply;
    *reply.mutable_payload() = LetterOf(user, request).payload;
    return reply;
  });
  On<CSMailUnreadCount>([](User& user, const CSMailUnreadCount&) {
    SCMailUnreadCount reply;
    reply.set_count(
        int32_t(std::ranges::count_if(user.boxes[RECEIVE].letters, [](auto& entry) { return entry.second.header.unread(); })));
    return reply;
  });
  On<CSMailContact>([](User& user, const CSMailContact& request) {
    SCMailContact reply;
    for (auto& [id, version] : user.contacts) {
      if (version <= request.version()) continue;
      MailContact& contact = *reply.add_context();
      contact.set_pid(id);
      contact.set_version(version);
    }
    return reply;
  });

  On<CSMailRead>([](User& user, const CSMailRead& request) { LetterOf(user, request).header.set_unread(false); });
  On<CSMailDelete>([](User& user, const CSMailDelete& request) { user.boxes[request.boxtype()].letters.erase(request.mid()); });
  On<CSMailReadAll>([](User& user, const CSMailReadAll& request) {
    for (auto& [id, letter] : user.boxes[request.boxtype()].letters) letter.header.set_unread(false);
    return SCMailReadAll();
  });
  // In the SEND box this takes all letters, since Deliver marks as unread only what goes to
  // RECEIVE.
  On<CSMailDeleteReadAll>([](User& user, const CSMailDeleteReadAll& request) {
    std::erase_if(user.boxes[request.boxtype()].letters, [](auto& entry) { return !entry.second.header.unread(); });
    return SCMailDeleteReadAll();
  });
}

}  // namespace sample::chat
