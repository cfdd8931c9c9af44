#pragma once
// A developer's tool on this machine talks to the game through a socket file that only the game's user may open. A message
// is one line: its id, a blank and its text. One tool at a time; the last to come is served. Main thread only.
#include <string>
#include <string_view>

#include "host/base/Action.h"

namespace host {

class EditorConnection {
 public:
  // Throws std::runtime_error where it can't listen.
  explicit EditorConnection(std::string path);
  ~EditorConnection();
  EditorConnection(const EditorConnection&) = delete;

  Action<std::string_view, std::string_view> Received;  // id and text; an exception is logged
  void Send(std::string_view id, std::string_view text);
  // Takes in what has come and passes on what was sent. Never waits.
  void Poll();

 private:
  void Read();
  void HangUp();

  std::string path_, in_, out_;
  int listener_ = -1, tool_ = -1;
};

}  // namespace host
