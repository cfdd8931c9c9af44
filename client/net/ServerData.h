#pragma once
// What is asked of the login and server-list service, and what it answers.
#include <cstdint>
#include <string>
#include <vector>

namespace Tuvrak::ServerData {

struct ClientAllListRequest {
  std::string AreaId, PtId, strUID, AppLevelUpVerCode;
};
struct ClientRecommentRquest {
  std::string AreaId, PtId, strUID, AppLevelUpVerCode, ServerIds;
};
struct ClientRecordRquest {
  std::string AreaId, PtId, strUID, ServerIds;
};
struct ClientAllListRequestNew {
  std::string strUID, AppLevelUpVerCode, ServiceId, Type, DeviceId;
};
struct ClientTencentFriendRquest {
  std::string openid, token;
  int32_t channelid = 0;
  std::string os, sign;
};

struct ClientRoleInfo {
  int64_t item1 = 0;
  std::string item2, item3, item4;
};
struct ClientLoginServerRoleInfo {
  std::vector<ClientRoleInfo> roleIDs;
  int32_t serverID = 0;
};
struct ClientLoginServerAllRoleInfo {
  std::vector<ClientLoginServerRoleInfo> roleData;
};

struct StrSID {
  std::string sid, strPlatName, strAppId;
};
struct ClinetLoginRoleInfo {
  StrSID strSID;
  int64_t ltime = 0;
  std::string strMD5;
};
struct ServerVerifySIDData {
  int64_t lTime = 0;
  std::string strAccountName, strCM = "1", strPlatformUserID, strToken, QQ, ZtSign;
};

// One server. Which of a server's addresses is in use is shared by all servers of its kind, so that a dead line is left
// everywhere at once.
struct ServerInfo {
  int32_t ServerOrder = 0, ServerId = 0;
  std::string ServerName, StartTime;
  int32_t Status = 0;
  std::string Url;  // addresses, separated by commas
  int32_t ServerPort = 0;
  std::string MaintainTxt, MaintainStarTime, MaintainTerminalTime, SerVersion, CliVersion, AreaId, PtId, newstatus, suggeststatus,
      ExtendParams;
  int32_t RegNum = 0, Unum = 0;

  mutable std::vector<std::string> urlsArray;  // those of Url, from the first use on
  static int32_t urlsArrayIndex;
  // -1 asks for the address in use; any other index also takes it into use. One that there isn't means the first.
  std::string GetUrl(int32_t forceIndex) const;
  std::string SwitchNextUrl() const;
};

struct ServerInfoJson {
  int32_t ServerOrder = 0, ServerId = 0, busyStatus = 0;
  std::vector<int32_t> ListMapOnline;
  std::string ServerName, StartTime;
  int32_t Status = 0;
  std::string Url;
  int32_t ServerPort = 0;
  std::string MaintainTxt, MaintainStarTime, MaintainTerminalTime, SerVersion, CliVersion, Forceup, SerNickName, AreaId, PtId,
      freeip, freeport, newstatus, suggeststatus, zhuanshuid, ExtendParams;
  int32_t RegNum = 0, Unum = 0;

  mutable std::vector<std::string> urlsArray;  // those of Url, from the first use on
  static int32_t urlsArrayIndex;
  std::string GetUrl(int32_t forceIndex) const;
  std::string SwitchNextUrl() const;
};

struct ServersData {
  std::vector<ServerInfo> ListServerData;
  bool IsAllPause = false;
  int32_t ServerCount = 0;
  std::string strMaintainTxt, strMaintainStarTime, strMaintainTerminalTime;
};
struct ServersDataJson {
  std::vector<ServerInfoJson> ListServerData;
  bool IsAllPause = false;
  int32_t ServerCount = 0;
  std::string strMaintainTxt, strMaintainStarTime, strMaintainTerminalTime;
};
struct RecommendServersData {
  std::vector<ServerInfo> ListServerData, RecommendListServerData;
  std::string ClientInfo, LoginServerRoleInfo;
};
struct ServersDataNew {
  std::vector<ServerInfo> ListServerData, RecommendListServerData;
  std::string ClientInfo, LoginServerRoleInfo, AllServerList;
  int32_t IsInWhite = 0;
};

}  // namespace Tuvrak::ServerData
