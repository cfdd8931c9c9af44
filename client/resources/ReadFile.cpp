/*
 * Reads a whole file either through a web request or directly, depending on where it lies. Both
 * ways end in the same task, and ReadText builds on ReadBytes.
 */
#include "resources/ReadFile.h"

#include <stdexcept>

#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Strings.h"
#include "host/web/WebRequest.h"

namespace Velkin::Resources {

bool IsReadByWeb(const std::string& path) {
  // Both must hold: files outside the packaged folder are read directly on every platform.
  return host::Folders::PackagedByWebOnly() && path.starts_with(host::Folders::PackagedAssets());
}

STTask<std::string> ReadBytes(std::string path) {
  if (IsReadByWeb(path)) {
    // Shared with the callback, which ends the task later; the task is taken before the pointer
    // moves there.
    auto read = std::make_shared<STTaskCompletionSource<std::string>>();
    auto task = read->Task();
    host::WebRequest::Get(path)->Send([read = std::move(read)](host::WebRequest& request) {
      if (request.Result() == host::WebResult::Success) read->SetResult(request.TakeText());
      else read->SetException(std::make_exception_ptr(std::runtime_error(request.Url() + ": " + request.Error())));
    });
    co_return co_await task;
  }
  // What this throws comes out of the task, as the web error does.
  co_return host::ReadFile(path);
}

STTask<std::string> ReadText(std::string path) {
  std::string text = co_await ReadBytes(std::move(path));
  if (text.starts_with(host::kByteOrderMark)) text.erase(0, host::kByteOrderMark.size());
  co_return text;
}

}  // namespace Velkin::Resources
