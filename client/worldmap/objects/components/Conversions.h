#pragma once
// From what the server sends to what the map shows.
#include <string>
#include <string_view>

#include "host/base/Math.h"

namespace SlgGame {

namespace Message {
class Vector2Msg;
}

// A place as the server gives it: hundredths, and its y is z here.
struct ServerPos {
  int32_t x = 0, y = 0;

  ServerPos() = default;
  ServerPos(int32_t x, int32_t y) : x(x), y(y) {}
  ServerPos(const Message::Vector2Msg& pos);
  bool operator==(const ServerPos&) const = default;
};

// On the ground.
host::Vec3 WorldPosition(ServerPos pos);
inline host::Quat AboutUp(float degrees) { return glm::angleAxis(glm::radians(degrees), host::Vec3(0, 1, 0)); }

// "[nick]name"
inline std::string NickAndName(std::string_view nick, std::string_view name) {
  std::string text = "[";
  return std::move(text.append(nick).append("]").append(name));
}

}  // namespace SlgGame
