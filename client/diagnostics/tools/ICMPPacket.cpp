#include "diagnostics/tools/ICMPPacket.h"

#include "host/base/Text.h"

namespace Tuvrak::Tools {
namespace {

// Each number in as many bytes as its type has, then the data.
template <class... Numbers>
Bytes Body(const Bytes& data, Numbers... numbers) {
  Bytes body;
  auto put = [&](auto number) {
    for (size_t i = 0; i < sizeof number; ++i) body.push_back(uint8_t(number >> 8 * i));
  };
  (put(numbers), ...);
  body.insert(body.end(), data.begin(), data.end());
  return body;
}

template <class Kind>
bool Is(const ICMPMessage& message) {
  return dynamic_cast<const Kind*>(&message);
}

// A reply stands before the request that it derives from.
constexpr std::pair<bool (*)(const ICMPMessage&), uint8_t> kTypes[] = {
    {Is<ICMPEchoReply>, 0},
    {Is<ICMPEcho>, 8},
    {Is<ICMPDestinationUnreachable>, 3},
    {Is<ICMPSourceQuench>, 4},
    {Is<ICMPRedirect>, 5},
    {Is<ICMPTimeExceeded>, 11},
    {Is<ICMPParameterProblem>, 12},
    {Is<ICMPTimestampReply>, 14},
    {Is<ICMPTimestamp>, 13},
    {Is<ICMPInformationReply>, 16},
    {Is<ICMPInformationRequest>, 15},
};

}  // namespace

Bytes ICMPEcho::GetBytes() const {
  Bytes text;
  for (char16_t unit : host::ToUtf16(Data)) text.push_back(unit < 128 ? uint8_t(unit) : '?');
  return Body(text, Identifier, SequenceNumber);
}
Bytes ICMPIPHeaderReply::GetBytes() const { return Body(Data, uint32_t(0)); }
Bytes ICMPRedirect::GetBytes() const { return Body(Data, uint32_t(GatewayInternetAddress)); }
Bytes ICMPParameterProblem::GetBytes() const { return Body(Data, uint32_t(Pointer)); }
Bytes ICMPTimestamp::GetBytes() const {
  return Body({}, Identifier, SequenceNumber, uint32_t(OriginateTimestamp), uint32_t(ReceiveTimestamp),
              uint32_t(TransmitTimestamp));
}
Bytes ICMPInformationRequest::GetBytes() const { return Body({}, Identifier, SequenceNumber); }

Bytes ICMPPacket::GetBytes() {
  if (Message) {
    PacketData = Message->GetBytes();
    auto kind = std::ranges::find_if(kTypes, [&](const auto& entry) { return entry.first(*Message); });
    if (kind != std::end(kTypes)) Type = kind->second;
  }
  Bytes packet = Body(PacketData, Type, Code, uint16_t(0));
  Checksum = GetChecksum(packet, 0, int(packet.size()) - 1);
  packet[2] = uint8_t(Checksum);
  packet[3] = uint8_t(Checksum >> 8);
  return packet;
}

uint16_t ICMPPacket::GetChecksum(std::span<const uint8_t> packet, int start, int end) {
  if (start < 0 || end >= std::ssize(packet)) throw std::out_of_range("[ICMPPacket.GetChecksum] beyond the packet");
  uint32_t sum = 0;
  for (int i = start; i <= end; ++i) sum += uint32_t(packet[size_t(i)]) << (i - start) % 2 * 8;
  while (sum >> 16) sum = (sum & 0xFFFF) + (sum >> 16);
  return uint16_t(~sum);
}

}  // namespace Tuvrak::Tools
