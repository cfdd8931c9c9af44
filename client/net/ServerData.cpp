/*
 * Chooses one address from a server's comma-separated list, through an index shared by all servers
 * of the same type.
 */
#include "net/ServerData.h"

#include "host/base/Text.h"

namespace Tuvrak::ServerData {
namespace {

// Splits urls only while list is empty, so a later change of Url isn't noticed.
std::string Pick(const std::string& urls, std::vector<std::string>& list, int32_t& inUse, int32_t forceIndex) {
  if (list.empty())
    for (std::string_view url : host::Split(urls, ",")) list.emplace_back(url);
  if (forceIndex != -1) inUse = forceIndex;
  if (inUse < 0 || size_t(inUse) >= list.size()) inUse = 0;
  return list[size_t(inUse)];
}

}  // namespace

int32_t ServerInfo::urlsArrayIndex = 0;
int32_t ServerInfoJson::urlsArrayIndex = 0;

std::string ServerInfo::GetUrl(int32_t forceIndex) const { return Pick(Url, urlsArray, urlsArrayIndex, forceIndex); }
std::string ServerInfo::SwitchNextUrl() const {
  // May run past the end; Pick then returns to the first: with three addresses, 2 becomes 3 and
  // then 0.
  ++urlsArrayIndex;
  return GetUrl(-1);
}
std::string ServerInfoJson::GetUrl(int32_t forceIndex) const { return Pick(Url, urlsArray, urlsArrayIndex, forceIndex); }
std::string ServerInfoJson::SwitchNextUrl() const {
  ++urlsArrayIndex;
  return GetUrl(-1);
}

}  // namespace Tuvrak::ServerData
