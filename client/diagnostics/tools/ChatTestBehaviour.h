#pragma once
// Logs in to a chat test server and lets a developer fire each operation of the chat client by a button. Every answer goes to
// the log; the lists that come back are kept, and the ...Index settings choose the entry that later actions use.
#include "chat/client/IMLogic.h"
#include "host/canvas/Selectable.h"
#include "net/side/NetHandler.h"
#include "net/side/NetLogic.h"

namespace Tessaly::IM::Host {

class ChatTestBehaviour : public host::Component {
  DESCRIBE_AS("Tessaly.IM.Host.ChatTestBehaviour", ChatTestBehaviour, host::Component)

 public:
  struct UserInfo {
    std::string UserId, Token;
    void Fields(host::FieldList& f);
  };
  struct ConvInfo {
    std::string Id;
    int32_t Line = 0;
  };
  struct FriendRequest {
    std::string Id;
    bool Incoming = false;
    std::string Reason;
    Proto::FriendRequestState State{};
    bool Unread = false;
    int64_t Timestamp = 0;
  };

  // These are read when the component wakes.
  std::string Host, DeviceId;
  int32_t Port = 10288;
  bool PreferIPV4 = false;
  std::vector<UserInfo> _UserInfos{{"12313"}, {"12314"}, {"12315"}, {"12316"}};
  int32_t UserIndex = 0;

  int32_t UserForTestIndex = 1;
  int32_t GroupIndex = 0, ChannelIndex = 0, FriendIndex = 0, BlackListIndex = 0, FriendRequestIndex = 0;
  Proto::ConversationType ConvType = Proto::Single;
  bool SendMeMsg = false, GetBeforeMsg = true;
  int32_t MsgCount = 10;
  // By the name of their action, which is that of their field too. They are bound once the connection is up.
  std::map<std::string, Ref<host::Button>> Buttons;

  Net::NetState State = Net::NetState::Unconnected;
  IMStatus Status = IMStatus::LoggedOut;
  std::vector<ConvInfo> Groups, Channels;
  std::vector<std::string> FriendList, BlackList;
  std::vector<FriendRequest> FriendRequests;

  static std::vector<std::string> ActionNames();
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;
  void OnDestroy() override;

 private:
  struct Actions;

  void OnStateChanged(Net::NetState state);

  Net::NetHandler connection_;
  IMHandler events_;
  std::string userId_;
  std::optional<Net::NetLogic> _Net;
  std::optional<IMLogic> _Logic;  // from the start of the login on
};

}  // namespace Tessaly::IM::Host
