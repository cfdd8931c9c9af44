#include "resources/download/WebResourceLoader.h"

#include <algorithm>
#include <filesystem>

#include "resources/ResLogger.h"
#include "resources/download/DownLoaderInfoConfig.h"

namespace Velkin::Resources::Standard {

using State = WebResLoaderState;
using Config = DownLoaderInfoConfig;

void WebResourceLoader::AddWebResourceLoader(DownloadFile file, WebLoader::Done done, bool prioritize) {
  if (file.name.empty() || file.url.empty()) return;
  auto found = byPath_.find(file.path);
  if (found != byPath_.end() && found->second->File().DiffersFrom(file)) {
    // The server has a newer one. Whoever waits gets that.
    auto outdated = found->second;
    byPath_.erase(found);
    auto newer = loaderList_.emplace(outdated, file);
    newer->Waiting = std::move(outdated->Waiting);
    newer->Prioritized = outdated->Prioritized;
    const bool begun = outdated->State() != State::Wait;
    loaderList_.erase(outdated);
    // What came of the old one is no beginning of the newer.
    std::error_code none;
    if (begun) std::filesystem::remove(newer->File().path, none);
    found = byPath_.try_emplace(newer->File().path, newer).first;
  }
  auto loader = found != byPath_.end() ? found->second : loaderList_.emplace(loaderList_.end(), std::move(file));
  byPath_.try_emplace(loader->File().path, loader);
  loader->Waiting.push_back(std::move(done));
  if (!prioritize) return;
  loader->Prioritized = true;
  loaderList_.splice(loaderList_.begin(), loaderList_, loader);
}

void WebResourceLoader::AddWebResourceLoader(const std::string& name, int32_t size, std::string fullUrl, std::string hostName,
                                             std::string downloadPath, Func<void, const std::string&, const std::string&> cb,
                                             bool prioritize) {
  auto done = [name, cb = std::move(cb)](const std::string& error) {
    if (cb) cb(name, error);
  };
  AddWebResourceLoader({name, std::move(fullUrl), std::move(hostName), std::move(downloadPath), size}, std::move(done), prioritize);
}

void WebResourceLoader::Update(bool canStartNew) {
  if (loaderList_.empty()) return;
  std::list<WebLoader> over;
  int active = 0;
  downingSize_ = 0;
  for (auto next = loaderList_.begin(); next != loaderList_.end();) {
    auto loader = next++;
    loader->Update();
    State state = loader->State();
    if (state == State::Over) {
      byPath_.erase(loader->File().path);
      over.splice(over.end(), loaderList_, loader);
    } else if (state == State::Downing) {
      ++active;
      downingSize_ += loader->DownloadedBytes();
    } else if (active < Config::MaxDownLoadCount && (canStartNew || loader->Prioritized)) {
      ++active;
      if (state == State::Retry) loader->RetryStartLoad();
      else
        loader->StartLoad(Config::OpenLimitDownSpeed ? WebResDownloadMode::LimitSpeed : WebResDownloadMode::MaxSpeed,
                          Config::LimitDownLoadSpeed);
    }
  }
  for (WebLoader& loader : over) {
    if (loader.DownError().empty()) downLoadSize_ += loader.DownloadedBytes();
    loader.SetToWaitRemove();
  }
  ResLogger::Guard([&] { UpdateResDownProgress(); });
  for (WebLoader& loader : over)
    for (auto& done : loader.Waiting) ResLogger::Guard([&] { done(loader.DownError()); });
}

void WebResourceLoader::UpdateResDownProgress() const {
  if (UpdateDownLoadProgress) UpdateDownLoadProgress(GetDownLoadSize());
}

std::vector<std::string> WebResourceLoader::Stop() {
  std::vector<std::string> dropped;
  loaderList_.remove_if([&](WebLoader& loader) {
    bool drop = loader.State() == State::Wait && !loader.Prioritized;
    if (!drop) return false;
    dropped.push_back(loader.File().name);
    byPath_.erase(loader.File().path);
    return true;
  });
  return dropped;
}

void WebResourceLoader::BeginAnew() {
  Stop();
  downLoadSize_ = 0;
}

void WebResourceLoader::TryLeaveScene() {
  for (WebLoader& loader : loaderList_)
    if (loader.State() == State::Wait) loader.Prioritized = false;
}

const WebLoader* WebResourceLoader::Find(std::string_view path) const {
  auto found = byPath_.find(path);
  return found == byPath_.end() ? nullptr : &*found->second;
}

bool WebResourceLoader::HaveResourceInLoad(const std::string& name) const {
  return std::ranges::find(loaderList_, name, &WebLoader::ResName) != loaderList_.end();
}

uint64_t WebResourceLoader::GetDownloadBytes(const std::string& name) const {
  auto found = std::ranges::find(loaderList_, name, &WebLoader::ResName);
  bool begun = found != loaderList_.end() && (found->State() == State::Downing || found->State() == State::Over);
  return begun ? found->DownloadedBytes() : ~uint64_t(0);
}

}  // namespace Velkin::Resources::Standard
