#include "resources/download/WebResourceLoader.h"

#include "resources/ResLogger.h"
#include "resources/download/DownLoaderInfoConfig.h"

namespace Velkin::Resources::Standard {

using State = WebLoader::State;

void WebResourceLoader::AddWebResourceLoader(DownloadFile file, WebLoader::Done done, bool prioritize) {
  auto found = byPath_.find(file.path);
  auto loader = found != byPath_.end() ? found->second : loaderList_.emplace(loaderList_.end(), std::move(file));
  byPath_.try_emplace(loader->File().path, loader);
  loader->Waiting.push_back(std::move(done));
  if (!prioritize) return;
  loader->Prioritized = true;
  loaderList_.splice(loaderList_.begin(), loaderList_, loader);
}

void WebResourceLoader::Update(bool canStartNew) {
  if (loaderList_.empty()) return;
  std::list<WebLoader> over;
  int active = 0;
  downingSize_ = 0;
  for (auto next = loaderList_.begin(); next != loaderList_.end();) {
    auto loader = next++;
    loader->Update();
    State state = loader->Now();
    if (state == State::Over) {
      byPath_.erase(loader->File().path);
      over.splice(over.end(), loaderList_, loader);
    } else if (state == State::Downing) {
      ++active;
      downingSize_ += loader->DownloadedBytes();
    } else if (active < DownLoaderInfoConfig::MaxDownLoadCount && (canStartNew || loader->Prioritized)) {
      ++active;
      loader->Start();
    }
  }
  for (WebLoader& loader : over)
    if (loader.DownError().empty()) downLoadSize_ += loader.DownloadedBytes();
  ResLogger::Guard([&] {
    if (UpdateDownLoadProgress) UpdateDownLoadProgress(GetDownLoadSize());
  });
  for (WebLoader& loader : over)
    for (auto& done : loader.Waiting) ResLogger::Guard([&] { done(loader.DownError()); });
}

std::vector<std::string> WebResourceLoader::Stop() {
  std::vector<std::string> dropped;
  loaderList_.remove_if([&](WebLoader& loader) {
    bool drop = loader.Now() == State::Wait && !loader.Prioritized;
    if (!drop) return false;
    dropped.push_back(loader.File().name);
    byPath_.erase(loader.File().path);
    return true;
  });
  return dropped;
}

void WebResourceLoader::TryLeaveScene() {
  for (WebLoader& loader : loaderList_)
    if (loader.Now() == State::Wait) loader.Prioritized = false;
}

const WebLoader* WebResourceLoader::Find(std::string_view path) const {
  auto found = byPath_.find(path);
  return found == byPath_.end() ? nullptr : &*found->second;
}

}  // namespace Velkin::Resources::Standard
