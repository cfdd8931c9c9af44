/*
 * Masks listed words through the shared matcher, with one tree of words for the whole program; the
 * shorter calls lead to the one that passes Mask for the end of the text.
 */
#include "ui/widgets/text/DirtWordService.h"

namespace VlkGame::UIUtil {
namespace {

using Matcher = Utils::DirtWordService;

DirtWordNode& Root() {
  // Never freed, so it can still be used while other statics are destroyed.
  static auto* root = new DirtWordNode;
  return *root;
}

}  // namespace

void DirtWordService::Initialize(const std::vector<std::string>& words) { Matcher::AddDirtWords(words, Root()); }

std::string DirtWordService::ReplaceDirtWord(std::string_view text, const DirtWordNode& root, std::vector<DirtWordMatch>& matches) {
  return Matcher::ReplaceDirtWord(text, root, matches, Matcher::AtTheEnd::Mask);
}

std::string DirtWordService::ReplaceDirtWord(std::string_view text, std::vector<DirtWordMatch>& matches) {
  return ReplaceDirtWord(text, Root(), matches);
}

std::string DirtWordService::ReplaceDirtWord(std::string_view text) {
  std::vector<DirtWordMatch> unused;
  return ReplaceDirtWord(text, unused);
}

bool DirtWordService::HasDirtWord(std::string_view text) {
  std::vector<DirtWordMatch> found;
  ReplaceDirtWord(text, found);
  // Goes by the matches, since the masked text itself is thrown away.
  return !found.empty();
}

}  // namespace VlkGame::UIUtil
