/*
 * Runs the search on small trees, one for each case, and then on the shared tree. The cases fix
 * the rules that are easy to break: which of two words wins, what happens at the end of the text
 * and where the search goes on.
 */
#include "util/text/DirtWordService.h"

using namespace Utils;

namespace {

TEST(DirtWordService, MasksListedWords) {
  struct Case {
    std::vector<std::string> words;
    // `found` joins the matches in order, each as index, word and a space. The index counts UTF-16
    // units, so a word behind an emoji, which takes two, starts at 2.
    std::string text, expected, found;
  };
  for (const auto& [words, text, expected, found] : {
           Case{{"bad"}, "a bad day", "a *** day", "2bad "},
           Case{{"bad"}, "bad", "***", "0bad "},
           Case{{"abc"}, "xab", "xab", ""},  // the text ends first
           Case{{"abc", "ab"}, "abx", "**x", "0ab "},
           Case{{"ab", "abc"}, "abcx", "***x", "0abc "},
           Case{{"ab", "abc"}, "ab", "ab", ""},    // may still become the longer one
           Case{{"bc", "abd"}, "abc", "abc", ""},  // no way back into what was passed
           Case{{"aa"}, "aaa", "**a", "0aa "},
           Case{{"x"}, "xx", "**", "0x 1x "},
           Case{{"坏人"}, "🏰坏人!", "🏰**!", "2坏人 "},
       }) {
    // A new tree each time, since words can't be taken out again.
    DirtWordNode root;
    for (const std::string& word : words) DirtWordService::AddDirtWord(word, root);
    std::vector<DirtWordMatch> matches;
    EXPECT_EQ(DirtWordService::ReplaceDirtWord(text, root, matches), expected);
    std::string all;
    for (const auto& match : matches) all += std::to_string(match.Index) + match.word + " ";
    EXPECT_EQ(all, found) << text;
  }
}

TEST(DirtWordService, KnowsItsOwnList) {
  // The first word has to lose its '\r' to be found below, and the empty one must not match
  // anything.
  DirtWordService::Initialize({"bad\r", "", "worse"});
  EXPECT_EQ(DirtWordService::ReplaceDirtWord("bad worse"), "*** *****");
  EXPECT_FALSE(DirtWordService::HasDirtWord("good"));
  EXPECT_TRUE(DirtWordService::HasDirtWord("worse"));
}

}  // namespace
