#pragma once
// Builds ICMP messages (RFC 792) for a raw socket. Numbers in a body are little-endian; of 64 bits, the low 32 are sent.
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace Tuvrak::Tools {

using Bytes = std::vector<uint8_t>;

struct ICMPMessage {
  virtual ~ICMPMessage() = default;
  virtual Bytes GetBytes() const = 0;  // without the header
};

struct ICMPEcho : ICMPMessage {
  uint16_t Identifier = 0, SequenceNumber = 0;
  std::string Data;  // sent as ASCII: any other character as "?"
  Bytes GetBytes() const override;
};
struct ICMPEchoReply : ICMPEcho {};

// Base of the error reports.
struct ICMPIPHeaderReply : ICMPMessage {
  Bytes Data;  // the IP header at fault, and the first bytes behind it
  Bytes GetBytes() const override;
};
struct ICMPDestinationUnreachable : ICMPIPHeaderReply {};
struct ICMPSourceQuench : ICMPIPHeaderReply {};
struct ICMPTimeExceeded : ICMPIPHeaderReply {};

struct ICMPRedirect : ICMPMessage {
  uint64_t GatewayInternetAddress = 0;
  Bytes Data;
  Bytes GetBytes() const override;
};

struct ICMPParameterProblem : ICMPMessage {
  uint8_t Pointer = 0;
  Bytes Data;
  Bytes GetBytes() const override;
};

struct ICMPTimestamp : ICMPMessage {
  uint16_t Identifier = 0, SequenceNumber = 0;
  uint64_t OriginateTimestamp = 0, ReceiveTimestamp = 0, TransmitTimestamp = 0;
  Bytes GetBytes() const override;
};
struct ICMPTimestampReply : ICMPTimestamp {};

struct ICMPInformationRequest : ICMPMessage {
  uint16_t Identifier = 0, SequenceNumber = 0;
  Bytes GetBytes() const override;
};
struct ICMPInformationReply : ICMPInformationRequest {};

struct ICMPPacket {
  uint8_t Type = 0, Code = 0;
  uint16_t Checksum = 0;
  Bytes PacketData;
  std::shared_ptr<ICMPMessage> Message;

  // Sets Checksum, and with a message also Type and PacketData.
  Bytes GetBytes();
  // Of RFC 1071; `end` is the last byte that counts. A range that leaves the packet throws std::out_of_range.
  static uint16_t GetChecksum(std::span<const uint8_t> packet, int start, int end);
};

}  // namespace Tuvrak::Tools
