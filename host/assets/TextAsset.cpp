/*
 * Gives the stored text as a view, valid while the asset lives.
 */
#include "host/assets/TextAsset.h"

#include "host/base/Strings.h"

namespace host {

REGISTER(TextAsset);

std::string_view TextAsset::Text() const {
  std::string_view text = content_;
  text = WithoutByteOrderMark(text);
  return text;
}

}  // namespace host
