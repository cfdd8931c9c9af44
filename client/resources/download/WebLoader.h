#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/STTask.h"
#include "host/base/Action.h"

namespace host {
class WebRequest;
}

namespace Velkin::Resources::Standard {

struct DownloadFile {
  std::string name;
  std::string url, host;  // the host only where the address has a number instead of a name
  std::string path;
  int32_t size = 0;
  std::string md5;  // empty where there is none
};

// Brings one file to the device, in several attempts where it must. Each goes on where the last one ended. A file that isn't
// what it should be is deleted and fetched again.
class WebLoader : public host::Tracked {
 public:
  using Done = Func<void, const std::string& /* error, empty for none */>;
  enum class State : uint8_t { Wait, Downing, Retry, Over };

  explicit WebLoader(DownloadFile file);
  ~WebLoader();

  const DownloadFile& File() const { return file_; }
  State Now() const { return state_; }
  uint64_t DownloadedBytes() const;
  const std::string& DownError() const { return error_; }

  void Start();
  // Gives up an attempt that doesn't get on.
  void Update();

  bool Prioritized = false;  // also while others are paused
  std::vector<Done> Waiting;

 private:
  void OnAnswer(host::WebRequest& request);
  STTask<> Check();
  void Fail(std::string error);

  const DownloadFile file_;
  std::shared_ptr<host::WebRequest> request_;
  State state_ = State::Wait;
  std::string error_;
  int attempts_ = 0;
  // Since when so few bytes have come.
  uint64_t slowBytes_ = 0;
  float slowSince_ = 0;
};

}  // namespace Velkin::Resources::Standard
