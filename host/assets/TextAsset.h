#pragma once
#include "host/objects/Object.h"

namespace host {

// A text or any other content, as it was packed.
class TextAsset : public Object {
  DESCRIBE(TextAsset, Object)

 public:
  TextAsset() = default;
  explicit TextAsset(std::string content) : content_(std::move(content)) {}

  // Without the mark that some editors put in front of UTF-8.
  std::string_view Text() const;
  const std::string& Bytes() const { return content_; }

 private:
  std::string content_;
};

}  // namespace host
