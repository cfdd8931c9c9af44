#pragma once
#include "host/device/EditorConnection.h"
#include "host/objects/Component.h"

namespace Velkin::Resources {

struct RemoteDebuggerDefine {
  static constexpr std::string_view kMsgSendPlayerToEditor = "e34a5702dd353724aa315fb8011f08c3";
  static constexpr std::string_view kMsgSendEditorToPlayer = "4d1926c9df5b052469a1c63448b7609a";
};

struct RemoteCommand {
  int32_t CommandType = 0;  // 0: send the report
};

// Tells a developer's tool which assets and bundles are loaded. Listens while it is enabled, and only in debug mode.
class RemoteDebuggerInRuntime : public host::Component {
  DESCRIBE(RemoteDebuggerInRuntime, host::Component)

 public:
  static std::string SocketPath();

  // The JSON of a RemoteCommand. Throws for a command that there isn't.
  void OnHandleEditorMessage(std::string_view message);

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void OnEnable() override;
  void Update() override;
  void OnDisable() override { connection_.reset(); }

 private:
  std::optional<host::EditorConnection> connection_;
};

}  // namespace Velkin::Resources
