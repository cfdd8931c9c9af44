#pragma once
#include "host/base/Math.h"
#include "util/text/DirtWordService.h"

namespace VlkGame::UIUtil {

using ::Utils::DirtWordMatch;
using ::Utils::DirtWordNode;

// Puts stars in place of listed words in what players write. It searches as Utils::DirtWordService does, with a list of its
// own, and also masks a word at the very end of a text that begins a longer one.
class DirtWordService {
 public:
  static void Initialize(const std::vector<std::string>& words);
  static void AddDirtWord(std::string_view word, DirtWordNode& root) { ::Utils::DirtWordService::AddDirtWord(word, root); }

  static std::string ReplaceDirtWord(std::string_view text, const DirtWordNode& root, std::vector<DirtWordMatch>& matches);
  static std::string ReplaceDirtWord(std::string_view text, std::vector<DirtWordMatch>& matches);
  static std::string ReplaceDirtWord(std::string_view text);
  static bool HasDirtWord(std::string_view text);

  static float DistanceTo(const host::Vec2& a, const host::Vec2& b) { return glm::distance(a, b); }
};

// For builds that let everything pass.
class DirtWordServiceCompact {
 public:
  static void Initialize(const std::vector<std::string>& /*words*/) {}
  static std::string ReplaceDirtWord(std::string_view text) { return std::string(text); }
};

}  // namespace VlkGame::UIUtil
