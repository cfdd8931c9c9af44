#pragma once
#include <string>

#include "host/base/Ref.h"

namespace SlgGame {

class CommonContent;

// What an object says, in a head widget.
class DialogBubble : public host::Tracked {
 public:
  // For `hideTime` seconds; below 0 until Hide; 0 hides that type at once. `tips`: plain tips take the text too.
  void Show(CommonContent& content, int32_t uiType, const std::string& text, const std::string& headIcon, float hideTime,
            bool tips);
  void Hide();

 private:
  Ref<CommonContent> content_;
  int32_t showDialogUIType = -1;
};

// The effect in which the bearer of a bounty appears, by that bounty's quality.
void PlayBountyBirthEffect(const CommonContent& content, int64_t bountyId);

}  // namespace SlgGame
