#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Utils {

// A place in the tree of listed words, reached by the characters of `word`.
struct DirtWordNode {
  // `canTerminate`: a listed word ends there; once said, that stays.
  DirtWordNode* AppendChild(char16_t c, bool canTerminate);
  const DirtWordNode* operator[](char16_t c) const;
  bool Terminated() const { return children.empty(); }
  char16_t Character() const { return word.empty() ? 0 : word.back(); }  // that leads here

  std::map<char16_t, std::unique_ptr<DirtWordNode>> children;
  std::u16string word;
  bool CanTerminate = false;
};

struct DirtWordMatch {
  int Index;  // of the first character, in UTF-16 units
  std::string word;
};

// Puts stars in place of listed words. One pass from left to right: a longer word goes before a shorter one, and where a
// beginning leads nowhere the search goes on behind it. Fill it before any search; then all threads may search.
class DirtWordService {
 public:
  // Of a listed word that ends the text and also begins a longer one.
  enum class AtTheEnd { Spare, Mask };

  static void Initialize(const std::vector<std::string>& words);
  static void AddDirtWords(const std::vector<std::string>& words, DirtWordNode& root);  // lines of a file
  static void AddDirtWord(std::string_view word, DirtWordNode& node);

  static std::string ReplaceDirtWord(std::string_view text, const DirtWordNode& root, std::vector<DirtWordMatch>& matches,
                                     AtTheEnd atTheEnd = AtTheEnd::Spare);
  static std::string ReplaceDirtWord(std::string_view text, std::vector<DirtWordMatch>& matches);
  static std::string ReplaceDirtWord(std::string_view text);
  static bool HasDirtWord(std::string_view text);
};

}  // namespace Utils
