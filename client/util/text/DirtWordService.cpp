/*
 * Holds listed words in a tree with one UTF-16 unit a step, and masks them in texts. Adding a word
 * grows a path from the root; a search follows the text down the tree as far as it matches and
 * then judges the node where it stopped. The calls without a root share one tree, which Initialize
 * adds to without clearing it.
 */
#include "util/text/DirtWordService.h"

#include "host/base/Text.h"

namespace Utils {
namespace {
DirtWordNode& Root() {
  // Never deleted, so it can still be searched while the program's statics are being destroyed.
  static auto* root = new DirtWordNode;
  return *root;
}
}  // namespace

DirtWordNode* DirtWordNode::AppendChild(char16_t c, bool canTerminate) {
  auto& child = children[c];
  if (!child) {
    child = std::make_unique<DirtWordNode>();
    child->word = word + c;
  }
  // Only ever switched on: "abc" added after "ab" passes through the node of "ab" and leaves its
  // mark alone.
  child->CanTerminate |= canTerminate;
  return child.get();
}

const DirtWordNode* DirtWordNode::operator[](char16_t c) const {
  auto found = children.find(c);
  return found == children.end() ? nullptr : found->second.get();
}

void DirtWordService::Initialize(const std::vector<std::string>& words) { AddDirtWords(words, Root()); }

void DirtWordService::AddDirtWords(const std::vector<std::string>& words, DirtWordNode& root) {
  for (std::string_view word : words) {
    while (word.starts_with('\r')) word.remove_prefix(1);
    while (word.ends_with('\r')) word.remove_suffix(1);
    // With the '\r' of a line end still on it, a word would match only in front of another '\r'.
    // Spaces stay part of the word.
    AddDirtWord(word, root);
  }
}

void DirtWordService::AddDirtWord(std::string_view word, DirtWordNode& node) {
  std::u16string characters = host::ToUtf16(word);
  DirtWordNode* at = &node;
  // Only the last character marks an end. An empty word takes no step, so the root never counts as
  // a word.
  for (size_t i = 0; i < characters.size(); ++i) at = at->AppendChild(characters[i], i + 1 == characters.size());
}

std::string DirtWordService::ReplaceDirtWord(std::string_view text, const DirtWordNode& root, std::vector<DirtWordMatch>& matches,
                                             AtTheEnd atTheEnd) {
  matches.clear();
  std::u16string characters = host::ToUtf16(text);
  for (size_t start = 0; start < characters.size();) {
    const DirtWordNode* node = &root;
    size_t end = start;
    while (end < characters.size()) {
      const DirtWordNode* child = (*node)[characters[end]];
      if (!child) break;
      node = child;
      ++end;
      if (node->Terminated()) break;
    }
    // Where the text ends within a longer word, it may go on.
    const bool isOver = node->Terminated() || end < characters.size();
    if (node->CanTerminate && (isOver || atTheEnd == AtTheEnd::Mask)) {
      matches.push_back({int(start), host::ToUtf8(node->word)});
      // One star for each unit keeps the length, so `end` and the indices of later matches still
      // fit the text as it came in.
      characters.replace(start, end - start, end - start, u'*');
    }
    // The character that stopped the walk gets a try of its own as a beginning. Where not even one
    // step was possible, the search moves on by one, or it would never end.
    start = end > start ? end : start + 1;
  }
  return host::ToUtf8(characters);
}

std::string DirtWordService::ReplaceDirtWord(std::string_view text, std::vector<DirtWordMatch>& matches) {
  return ReplaceDirtWord(text, Root(), matches);
}

std::string DirtWordService::ReplaceDirtWord(std::string_view text) {
  std::vector<DirtWordMatch> matches;
  return ReplaceDirtWord(text, matches);
}

// Runs the whole replacement and so follows its rules: with "ab" and "abc" listed, a text that
// ends in "ab" has no match.
bool DirtWordService::HasDirtWord(std::string_view text) {
  std::vector<DirtWordMatch> matches;
  ReplaceDirtWord(text, matches);
  return !matches.empty();
}

}  // namespace Utils
