#include "net/http/DownloadUtils.h"

#include <filesystem>
#include <fstream>

#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Guarded.h"
#include "host/base/Log.h"
#include "host/draw/Texture.h"
#include "host/web/WebRequest.h"
#include "net/http/WebMedia.h"

namespace SlgGame {
namespace {

namespace fs = std::filesystem;
using host::Console;
using host::LogType;
using host::WebRequest;
using host::WebResult;

// Beside each picture lies the address that it came from: different addresses can end in the same name.
std::string NoteOf(const std::string& path) { return path + ".from"; }

bool IsFrom(const std::string& path, const std::string& url) {
  std::ifstream note(NoteOf(path), std::ios::binary);
  return note && std::string(std::istreambuf_iterator<char>(note), {}) == url && fs::exists(path);
}

void Use(const std::string& path) { WebMedia::UseFiles(fs::path(path).parent_path(), {path, NoteOf(path)}); }

void Keep(const std::string& path, const std::string& url, const std::string& bytes) {
  try {
    fs::remove(NoteOf(path));
    host::WriteFile(path, bytes);
    host::WriteFile(NoteOf(path), url);
    Use(path);
  } catch (const std::exception& error) {
    Console::Write(LogType::Warning, std::string("download not kept: ") + error.what());
  }
}

STTask<> Decode(std::shared_ptr<WebRequest> request, std::string url,
                std::function<void(host::Texture*, const std::string& bytes)> then) {
  const std::string error = co_await WebMedia::ReadPicture(request);
  host::Guarded([&] {
    auto* picture = std::any_cast<host::Picture>(&request->content);
    auto* texture = picture ? new host::Texture(std::move(*picture)) : nullptr;
    if (texture) texture->Name(url);
    else Console::Write(LogType::Error, "Picture \"" + url + "\" can't be read: " + error);
    then(texture, request->Text());
  });
}

}  // namespace

std::string DownloadUtils::GetLocalFilePath(const std::string& file) {
  if (file.empty() || file == "." || file == ".." || file.find_first_of("/\\") != std::string::npos) return "";
  std::string folder = host::Folders::PersistentData() + "/DownloadCache";
  std::error_code error;
  fs::create_directories(folder, error);
  return folder + "/" + file;
}

void DownloadUtils::DownloadTextureAsync(const std::string& url, Func<void, host::Texture*> onTexture, bool cache) {
  std::string path = GetLocalFilePath(url.substr(url.rfind('/') + 1));
  const bool kept = cache && !path.empty() && IsFrom(path, url);
  if (kept) Use(path);
  auto request = kept ? WebRequest::Get("file://" + path) : WebRequest::GetFromWeb(url);
  Console::Write(LogType::Log, "download begin Url:" + request->Url());
  auto show = [=](host::Texture* texture, const std::string& bytes) {
    Console::Write(LogType::Log, "download end url:" + path);
    // The kept file is damaged, or meanwhile another picture of the same name has taken its place.
    const bool isOther = kept && (!texture || !IsFrom(path, url));
    if (texture && !kept && !path.empty()) Keep(path, url, bytes);
    if (onTexture && !isOther) return onTexture(texture);
    host::Destroy(texture);  // also where whoever asked has gone
    if (isOther) DownloadTextureAsync(url, onTexture, false);
  };
  if (kept) {
    Decode(request, url, show);
    return;
  }
  request->Timeout(30);
  request->Send([=](WebRequest& done) {
    if (done.Result() == WebResult::Success) Decode(done.shared_from_this(), url, show);
    else if (onTexture) onTexture(nullptr);
  });
}

Velkin::Tasks::STTask<std::optional<std::string>> DownloadUtils::DownloadTextAsync(const std::string& url, int32_t timeout) {
  auto source = std::make_shared<Velkin::Tasks::STTaskCompletionSource<std::optional<std::string>>>();
  auto request = WebRequest::Get(url);
  request->Timeout(timeout);
  request->Send([source](WebRequest& done) {
    source->SetResult(done.Result() == WebResult::Success ? std::optional(done.TakeText()) : std::nullopt);
  });
  return source->Task();
}

}  // namespace SlgGame
