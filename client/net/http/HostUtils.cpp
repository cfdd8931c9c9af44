#include "net/http/HostUtils.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <netinet/ip.h>
#include <netinet/ip_icmp.h>
#include <pthread.h>
#include <unistd.h>

#include <algorithm>
#include <optional>
#include <thread>

#include "net/Socket.h"
#include "net/http/HttpUtil.h"

namespace SlgGame {
namespace {

using Steady = std::chrono::steady_clock;

struct Packet {
  icmphdr head{};
  uint8_t payload = 1;
  uint8_t rest[3] = {};  // not sent, but summed up
};
constexpr size_t PacketSize = sizeof(icmphdr) + 1;

uint16_t Sum(const Packet& packet) {
  uint16_t words[sizeof packet / 2];
  std::memcpy(words, &packet, sizeof words);
  uint32_t sum = 0;
  for (uint16_t word : words) sum += word;
  while (sum >> 16) sum = (sum & 0xffff) + (sum >> 16);
  return uint16_t(~sum);
}

// Asks all of them at once and waits for the first answer.
std::optional<HostUtils::PingReply> Ping(const std::vector<std::string>& urls, int32_t timeout) {
  // Phones let every program ping this way; elsewhere it can take a right.
  bool raw = false;
  int handle = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, IPPROTO_ICMP);
  if (handle < 0) {
    raw = true;
    handle = socket(AF_INET, SOCK_RAW | SOCK_CLOEXEC, IPPROTO_ICMP);
  }
  if (handle < 0) return {};
  std::unique_ptr<int, void (*)(int*)> closing(&handle, [](int* one) { close(*one); });

  bool asked = false;
  auto start = Steady::now(), end = start + net::Milliseconds(timeout);
  for (size_t i = 0; i < urls.size(); ++i) {
    try {
      for (const net::Address& address : net::Resolve(HttpUtil::GetHost(urls[i]), 0)) {
        if (address.V6()) continue;
        Packet packet;
        packet.head.type = ICMP_ECHO;
        packet.head.un.echo.id = htons(uint16_t(getpid()));
        packet.head.un.echo.sequence = htons(uint16_t(i));
        packet.head.checksum = Sum(packet);
        asked |= sendto(handle, &packet, PacketSize, 0, reinterpret_cast<const sockaddr*>(&address.storage), address.length) > 0;
        break;
      }
    } catch (const std::exception&) {
      // No such host: no answer.
    }
  }
  while (asked) {
    auto left = std::chrono::ceil<net::Milliseconds>(end - Steady::now());
    pollfd on[] = {{handle, POLLIN, 0}};
    if (left.count() <= 0 || !net::Poll(on, left)) return {};
    uint8_t bytes[256];
    sockaddr_in from{};
    socklen_t length = sizeof from;
    ssize_t count = recvfrom(handle, bytes, sizeof bytes, 0, reinterpret_cast<sockaddr*>(&from), &length);
    ssize_t skip = raw && count > 0 ? (bytes[0] & 15) * 4 : 0;  // the IP header
    icmphdr head;
    if (count < skip + ssize_t(sizeof head)) continue;
    std::memcpy(&head, bytes + skip, sizeof head);
    size_t which = ntohs(head.un.echo.sequence);
    if (head.type != ICMP_ECHOREPLY || which >= urls.size()) continue;
    if (raw && head.un.echo.id != htons(uint16_t(getpid()))) continue;
    char text[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &from.sin_addr, text, sizeof text);
    return HostUtils::PingReply{urls[which], text, std::chrono::duration_cast<net::Milliseconds>(Steady::now() - start).count()};
  }
  return {};
}

// "http://host" as "http://host/"; what is no address stays as it is.
std::string Absolute(const std::string& url) {
  std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
  char* text = nullptr;
  if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0)) return url;
  if (curl_url_get(parts.get(), CURLUPART_URL, &text, CURLU_NO_DEFAULT_PORT)) return url;
  return std::unique_ptr<char, decltype(&curl_free)>(text, curl_free).get();
}

}  // namespace

std::string HostUtils::GetValidHost(const std::vector<std::string>& urls, int32_t timeout) {
  for (const std::string& url : urls)
    if (Ping({url}, timeout)) return Absolute(url);
  return urls.empty() ? "" : urls[0];
}

void HostUtils::GetFastHostAsync(const std::vector<std::string>& urls, int32_t timeout, Func<void, const PingReply&> onReply) {
  // Finding a host's address can't be stopped, so nobody waits for this thread.
  std::thread([=] {
    pthread_setname_np(pthread_self(), "ping");
    if (auto reply = Ping(urls, timeout)) onReply(*reply);
  }).detach();
}

}  // namespace SlgGame
