/*
 * Answers a tool's request for the resource report over a local socket. OnEnable opens the
 * connection in debug mode, Update polls it, and messages with the editor's id go to
 * OnHandleEditorMessage, which replies with the report as JSON. The macros below define how the
 * command and the report map to JSON.
 */
#include "diagnostics/resources/RemoteDebuggerInRuntime.h"

#include <nlohmann/json.hpp>

#include "engine/core/VlkRoot.h"
#include "facade/ZDebug.h"
#include "host/base/Folders.h"
#include "host/base/Log.h"
#include "resources/DebugReport.h"
#include "resources/TheResources.h"

using nlohmann::json;

namespace Velkin::Resources {

REGISTER(RemoteDebuggerInRuntime);

// With defaults, a command without CommandType reads as 0, so "{}" also asks for the report. The
// report types below have no such leniency when read.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(RemoteCommand, CommandType)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(DebugBundleInfo, BundleName, RefCount, Status)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(DebugProviderInfo, AssetPath, SpawnScene, SpawnTime, LoadingTime, RefCount, Status,
                                   DependBundleInfos)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(DebugPackageData, PackageName, ProviderInfos)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(DebugReport, FrameCount, PackageDatas)

std::string RemoteDebuggerInRuntime::SocketPath() { return host::Folders::PersistentData() + "/editor.sock"; }

void RemoteDebuggerInRuntime::OnEnable() {
  // Outside debug mode connection_ stays empty, and Update and the reply both check for that.
  if (!SlgGame::Facade::ZDebug::IsDebug) return;
  connection_.emplace(SocketPath()).Received += {this, [this](std::string_view id, std::string_view text) {
                                                   if (id == RemoteDebuggerDefine::kMsgSendEditorToPlayer)
                                                     OnHandleEditorMessage(text);
                                                 }};
}

void RemoteDebuggerInRuntime::Update() {
  if (connection_) connection_->Poll();
}

void RemoteDebuggerInRuntime::OnHandleEditorMessage(std::string_view message) {
  RemoteCommand command;
  try {
    json::parse(message).get_to(command);
  } catch (const json::exception&) {
    return host::Console::Write(host::LogType::Error, "[RemoteDebuggerInRuntime] the editor's message is no command");
  }
  struct NotImplemented : std::logic_error {
    using logic_error::logic_error;
  };
  // Thrown outside the try block above, so an unknown command reaches the caller, while malformed
  // JSON only becomes an error line.
  if (command.CommandType != 0) throw NotImplemented(std::to_string(command.CommandType));
  IResourceManager* resources = TheResources();
  if (!resources || !connection_) return;
  // The report goes out on one line. Bytes that are not valid UTF-8 are replaced, since dump would
  // otherwise throw on them.
  connection_->Send(RemoteDebuggerDefine::kMsgSendPlayerToEditor,
                    json(resources->GetDebugReport()).dump(-1, ' ', false, json::error_handler_t::replace));
}

}  // namespace Velkin::Resources
