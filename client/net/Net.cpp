/*
 * Gives storage to the static slots and events through which the rest of the game reaches the
 * connection. NetMod puts its methods into the connection and record slots in Start and takes them
 * out again in Dispose.
 */
#include "net/Net.h"

namespace VlkGame::Facade {

Action<const std::string&, int> Net::StartPlayRecord;
Action<> Net::StartRecord, Net::StopPlayRecord, Net::StopRecord;
Func<bool> Net::IsPlayingRecord, Net::IsRecording;
Action<int, Net::Bytes> Net::RecordMessage;

Action<const std::string&, int, int> Net::Connect;
Action<> Net::Disconnect, Net::ClientAutoReconnect, Net::ReconnectAgain, Net::ForceDisconnect;
Func<bool, int, std::span<uint8_t>> Net::SendRaw;
Func<float> Net::GetNetworkResponseTime;
Func<std::string, const std::string&> Net::GetRealIp;

Action<> Net::OnConnect, Net::OnClose;
Action<const std::string&, bool> Net::OnKick;
Action<> Net::ReturnToLogin, Net::OnConnectError;
Action<> Net::ReConnectStart, Net::ReConnectSuccess, Net::ReConnectFailed;

// NetMod tests ShouldCheckMessageCooldown before it calls it, so leaving it empty means that no
// cooldown applies.
Func<bool> Net::Externals::IsEncrypt, Net::Externals::ShouldCheckMessageCooldown, Net::Externals::IsFull;
Action<int, Net::Bytes> Net::Externals::OnReceivePayload;
Action<> Net::Externals::DoNetworkLoop;

}  // namespace VlkGame::Facade
