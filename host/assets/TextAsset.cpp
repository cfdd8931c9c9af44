#include "host/assets/TextAsset.h"

namespace host {

REGISTER(TextAsset);

std::string_view TextAsset::Text() const {
  std::string_view text = content_;
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  return text;
}

}  // namespace host
