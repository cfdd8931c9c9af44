#pragma once
#include <memory>
#include <string>

#include "host/assets/LoadRequest.h"

namespace Velkin::Resources::Standard {

// Finds out, in the background, whether a file is the one that a bundle map describes: by its length, and by its MD5 where
// the map has one.
class FileCheck : public host::LoadRequest {
 public:
  FileCheck(std::string path, int64_t size, std::string md5) : path_(std::move(path)), size_(size), md5_(std::move(md5)) {}
  static std::shared_ptr<FileCheck> Begin(std::string path, int64_t size, std::string md5);
  bool Right() const { return right_; }

 private:
  using LoadRequest::Begin;
  void Prepare() override;
  void Build() override {}

  std::string path_;
  int64_t size_;
  std::string md5_;
  bool right_ = false;
};

bool HasLength(const std::string& path, int64_t size);
bool IsMd5(std::string_view text);

}  // namespace Velkin::Resources::Standard
