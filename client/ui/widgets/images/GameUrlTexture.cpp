/*
 * Loads a picture in steps: StartLoadingTexture sends a request, OnAnswer has the answer read as a
 * picture, and Show puts that on the raw image. A failed answer, or content that is no picture,
 * ends in LoadingFailed, which sends again until the retries are used up. webRequest_ is the one
 * request that still counts, and is empty when nothing loads. cacheTexture_ belongs to the widget,
 * which destroys it when the address changes and when it goes itself.
 */
#include "ui/widgets/images/GameUrlTexture.h"

#include <filesystem>

#include "engine/core/D.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Guarded.h"
#include "host/draw/Texture.h"
#include "host/web/WebRequest.h"
#include "net/http/WebMedia.h"
#include "ui/widgets/loading/LazyWidget.h"

namespace VlkGame {
namespace {
constexpr double TimeoutSeconds = 30;

// The request is taken by value, so it lives until the reading is over even if the widget drops
// it.
STTask<> Read(std::shared_ptr<host::WebRequest> request, Func<void, host::WebRequest&> then) {
  co_await SlgGame::WebMedia::ReadPicture(request);
  host::Guarded([&] { then(*request); });
}
}  // namespace

// Others choose these names: among the game's own files, one could switch on debug mode.
std::string GameUrlTexture::GetDownloadPath() { return host::Folders::PersistentData() + "/UrlTextures"; }

void GameUrlTexture::OnInit() {
  GameUIComponent::OnInit();
  tex_ = GetComponent<host::RawImage>();
}

std::string GameUrlTexture::Url() const { return tex_ && tex_->Texture() ? tex_->Texture()->Name() : ""; }

void GameUrlTexture::Url(const std::string& url) {
  curRetryCount_ = 0;
  if (url == url_ && (url.empty() || webRequest_ || cacheTexture_)) return;  // one that failed may come by now
  ReleaseTexture();
  url_ = url;
  StartLoadingTexture();
}

void GameUrlTexture::SetGray(bool gray) {
  if (tex_) tex_->Material(gray ? GrayMaterial() : nullptr);
}

bool GameUrlTexture::IsLoading() const { return bool(webRequest_); }

void GameUrlTexture::StartLoadingTexture() {
  StopLoading();
  if (url_.empty()) return;
  webRequest_ = host::WebRequest::GetFromWeb(url_);
  webRequest_->Timeout(TimeoutSeconds);
  webRequest_->Send({this, &GameUrlTexture::OnAnswer});
}

void GameUrlTexture::StopLoading() {
  if (auto request = std::move(webRequest_)) request->Dispose();
}

void GameUrlTexture::ReleaseTexture() {
  // The placeholder comes first, so that the image doesn't hold a texture that is gone.
  if (tex_) tex_->Texture(VkGUI::Placeholder::EmptyTexture());
  host::DestroyNow(cacheTexture_);
}

void GameUrlTexture::OnAnswer(host::WebRequest& request) {
  if (request.Result() == host::WebResult::Success) Read(webRequest_, {this, &GameUrlTexture::Show});
  else LoadingFailed();
}

void GameUrlTexture::Show(host::WebRequest& request) {
  if (webRequest_.get() != &request) return;  // another one is wanted by now
  auto* picture = std::any_cast<host::Picture>(&request.content);
  if (!picture) return LoadingFailed();
  ReleaseTexture();
  cacheTexture_ = new host::Texture(std::move(*picture));
  cacheTexture_->Name(url_);
  cacheTexture_->WrapMode(host::Wrap::Clamp);
  if (tex_) tex_->Texture(cacheTexture_);
  // The copy is made before LoadingFinish, which disposes of the request.
  if (useCache) KeepCopy(request.Text());
  LoadingFinish(&request);
}

void GameUrlTexture::KeepCopy(const std::string& bytes) const {
  // The query is cut off first, as it may hold slashes: /force_debug.txt?v=/1 gives
  // force_debug.txt and not 1. Without a slash, npos + 1 is 0 and the whole address is the name.
  std::string_view address = WithoutQuery(), name = address.substr(address.find_last_of("/\\") + 1);
  if (name.empty() || name == "." || name == "..") return;
  try {
    std::filesystem::create_directories(GetDownloadPath());
    std::string path = GetDownloadPath() + "/" + std::string(name);
    // A copy that is there already stays as it is, even if the address has a new picture.
    if (!std::filesystem::exists(path)) host::WriteFile(path, bytes);
    SlgGame::WebMedia::UseFiles(GetDownloadPath(), {path});
  } catch (const std::exception& e) {
    D::Error("[GameUrlTexture] {0}", e.what());
  }
}

void GameUrlTexture::LoadingFinish(host::WebRequest*) {
  StopLoading();
  curRetryCount_ = 0;
}

void GameUrlTexture::LoadingFailed() {
  StopLoading();
  // With MaxRetryCount at 3 there are up to four requests: the first and three more.
  if (curRetryCount_++ < MaxRetryCount) return StartLoadingTexture();
  curRetryCount_ = 0;
  D::Error("GameTextureUrl download failed! {0}", WithoutQuery());
}

void GameUrlTexture::Dispose() {
  ReleaseTexture();
  StopLoading();
  url_.clear();
  GameUIComponent::Dispose();
}

void GameUrlTexture::OnDestroyed() {
  // This leaves the image alone, where Dispose gives it the placeholder.
  host::DestroyNow(cacheTexture_);
  StopLoading();
  GameUIComponent::OnDestroyed();
}

}  // namespace VlkGame
