/*
 * Checks ReplaceAll row by row: replacements that contain the part itself, overlapping matches,
 * and an empty part, which leaves the text as it was.
 */
#include "host/base/Strings.h"

TEST(Strings, ReplacingEndsWhateverIsPutIn) {
  for (auto [text, part, with, replaced] : {std::tuple{"a::b::c", "::", ".", "a.b.c"},
                                            {"{0} of {0}", "{0}", "{0}{0}", "{0}{0} of {0}{0}"},
                                            {"aaa", "aa", "", "a"},
                                            {"abc", "", "x", "abc"}})
    EXPECT_EQ(host::ReplaceAll(text, part, with), replaced);
}
