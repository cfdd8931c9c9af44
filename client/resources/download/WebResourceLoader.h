#pragma once
#include <list>
#include <string_view>
#include <unordered_map>

#include "resources/download/WebLoader.h"

namespace Velkin::Resources::Standard {

// The files that a provider wants from the content servers, a few at a time.
class WebResourceLoader {
 public:
  // Whoever asks for a file that is on the list already waits for the same one: two must not write it at the same time.
  void AddWebResourceLoader(DownloadFile file, WebLoader::Done done, bool prioritize);
  // The same for a file that is known by its length alone. The callback gets the name, and the error if there was one.
  void AddWebResourceLoader(const std::string& name, int32_t size, std::string fullUrl, std::string hostName,
                            std::string downloadPath, Func<void, const std::string&, const std::string&> cb, bool prioritize);
  // Once a frame. Without `canStartNew` only the prioritized ones start.
  void Update(bool canStartNew);
  // Drops those that have not begun, but for the prioritized ones. Nobody hears of them any more.
  std::vector<std::string> Stop();
  // The same, for other files: what came so far doesn't count.
  void BeginAnew();
  void TryLeaveScene();  // nobody is in a hurry any more

  // The one that writes this file; none where it isn't wanted.
  const WebLoader* Find(std::string_view path) const;
  bool HaveResourceInLoad(const std::string& name) const;
  uint64_t GetDownloadBytes(const std::string& name) const;  // all ones unless it is running or has just ended
  // Of all files that came since the beginning, and of those that are coming.
  uint64_t GetDownLoadSize() const { return downLoadSize_ + downingSize_; }
  Func<void, uint64_t> UpdateDownLoadProgress;
  void UpdateResDownProgress() const;

 private:
  std::list<WebLoader> loaderList_;
  std::unordered_map<std::string_view, std::list<WebLoader>::iterator> byPath_;
  uint64_t downLoadSize_ = 0, downingSize_ = 0;
};

}  // namespace Velkin::Resources::Standard
