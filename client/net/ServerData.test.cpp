/*
 * Checks that servers share one position in their address lists: after `three` moves on to "b",
 * `two` answers -1 with its own second, "e".
 */
#include "net/ServerData.h"

using namespace Tuvrak::ServerData;

TEST(ServerData, ServersShareTheAddressInUse) {
  ServerInfo three, two;
  three.Url = "a,b,c";
  two.Url = "d,e";
  EXPECT_EQ(three.GetUrl(0), "a");
  EXPECT_EQ(three.SwitchNextUrl(), "b");
  EXPECT_EQ(two.GetUrl(-1), "e");
  EXPECT_EQ(three.SwitchNextUrl(), "c");
  EXPECT_EQ(three.SwitchNextUrl(), "a");
  EXPECT_EQ(three.GetUrl(2), "c");
  EXPECT_EQ(two.GetUrl(-1), "d");  // has no third
  EXPECT_EQ(two.GetUrl(-5), "d");
  EXPECT_EQ(ServerInfo().GetUrl(-1), "");
}
