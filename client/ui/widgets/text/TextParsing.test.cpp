/*
 * Feeds short strings to the word filter, the tag scanner, the link parser and the picture font,
 * and compares what comes back with results written out by hand. Many cases are rows of input and
 * expected text, with the found records joined into one string so that a row reads at a glance.
 * Positions count UTF-16 units, so an emoji takes two. The tests on ImageFont run on the widget
 * fixture because they need sprites, and they fill the symbol table before looking anything up in
 * it.
 */
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/text/DirtWordService.h"
#include "ui/widgets/text/HrefText.h"
#include "ui/widgets/text/ImageFont.h"
#include "ui/widgets/text/TextFormatting.h"

using namespace VkGUI;
using namespace VlkGame::Utils;
using VlkGame::UIUtil::DirtWordService;

namespace {

TEST(WidgetWords, HaveAListOfTheirOwnAndCountAtTheEnd) {
  DirtWordService::Initialize({"ab\r", "abcd"});
  // The return after "ab" is dropped from the list. In "abce" and "x abc" the search has gone on
  // towards "abcd" and fails there without falling back to "ab", while "abx" leaves that path at
  // once and is masked. Case counts.
  for (auto [text, masked] : {std::pair("x ab", "x **"), {"abx", "**x"}, {"abce", "abce"}, {"x abc", "x abc"}, {"AB", "AB"}})
    EXPECT_EQ(DirtWordService::ReplaceDirtWord(text), masked);
  EXPECT_TRUE(DirtWordService::HasDirtWord("abcd"));
  EXPECT_FALSE(::Utils::DirtWordService::HasDirtWord("abcd"));
}

// A closing tag carries 32768 on top of its kind, so 32772 closes a colour, which has 4. A quad is
// closed on the spot by a change of length 0, and its parameters add their flags: 32 + 4 + 8 = 44.
// A wrong closing tag or one left open empties the whole result, but an unfinished tag at the end
// keeps what came before it.
TEST(TextFormatting, FindsTagsAsTheCanvasDoes) {
  for (auto [text, expected] : {
           // start+length:flags, then the links
           std::pair("a<color=red>b</COLOR>", "1+11:4 13+8:32772 "),
           {"😀<quad width=1.5>", "2+16:32 2+0:32800 "},
           {"<quad size=9 color=red>", "0+23:44 0+0:32812 "},
           {"<a href=x>b</a>", "0+10:4 11+4:32772 0-14 "},
           {"<br><b>x</b>", "4+3:1 8+4:32769 "},
           {"<b>x</i>", ""},
           {"<b>x", ""},
           {"<b></b><x>", ""},
           {"<color=red>x</A>", ""},
           {"<i></i><color=red", "0+3:2 3+4:32770 "},
       }) {
    // Both lists start with a stale entry, which has to be gone even where nothing is found.
    std::vector<TextFormatChange> changes(1);
    std::vector<TagIndexes> links(1);
    TextFormatting::GetFormatString(text, changes, links);
    std::string found;
    for (const auto& change : changes) found += Format("{0}+{1}:{2} ", change.startPosition, change.skipCharacters, change.flags);
    for (const auto& link : links) found += Format("{0}-{1} ", link.start, link.end);
    EXPECT_EQ(found, expected) << text;
    EXPECT_TRUE(TextFormatting::ValidateFormat(changes));
    // An empty list is valid and has nothing to take away. Otherwise the last change closes a tag,
    // and without it the list must fail.
    if (changes.empty()) continue;
    changes.pop_back();
    EXPECT_FALSE(TextFormatting::ValidateFormat(changes));
  }
}

TEST(TextFormatting, ReadsParameters) {
  std::vector<TextFormatChange> changes;
  std::vector<TagIndexes> links;
  // Short colours double each digit, so A becomes AA, which is 170. Sizes that are no number give
  // 0, and an unreadable height gives 1.
  TextFormatting::GetFormatString(
      "<color='#F0A'><color=Red><size=12><size=big><quad x=0.5 width=2 height=no></size></size></color></color>", changes, links);
  ASSERT_EQ(changes.size(), 10u);
  EXPECT_EQ(changes[0].format.color, (host::Color32{255, 0, 170, 255}));
  EXPECT_EQ(changes[1].format.color, host::Color32());
  EXPECT_EQ(changes[2].format.size, 12);
  EXPECT_EQ(changes[3].format.size, 0);
  EXPECT_EQ(changes[4].format.imageRect, (host::Rect{0.5f, 0, 2, 1}));

  int pos = 1;
  bool closing = false;
  // The position ends on the closing bracket, not behind it.
  EXPECT_EQ(TextFormatting::GetTag(u"x</size>", pos, closing), kTagSize);
  EXPECT_TRUE(closing && pos == 7);
}

TEST(HrefText, TakesTheTagsOut) {
  // Ends are inclusive: 城 is at 2 and the emoji at 3 and 4. Inner links are listed before outer
  // ones, and a tag without its partner vanishes without making a link.
  for (auto [text, expected] : {
           std::pair("a <a href=1>城😀</a>!", "a 城😀! 1:2-4"),
           {"<a href=o>x<a href=i>y</a></a>", "xy i:1-1 o:0-1"},
           {"x</a><a href=1>y", "xy"},
           {"<a>x<a href=1", "<a>x<a href=1"},
       }) {
    HrefText parser;
    std::string found = parser.resolveText(text);
    for (const HrefInfo& link : parser.getHrefList()) found += Format(" {0}:{1}-{2}", link.name, link.startIndex, link.endIndex);
    EXPECT_EQ(found, expected);
  }
}

using ImageFonts = WidgetTest;

TEST_F(ImageFonts, BothFormsFollowTheTable) {
  auto* font = Add<ImageFont>();
  EXPECT_EQ(font->ReplaceTextV2("A1").replacedText, "A1");
  host::Sprite *square = assets->AddSprite("square"), *wide = assets->AddSprite("wide", 16);
  font->SymbolData({{square, "A1"}, {wide, "A10"}, {nullptr, "[x]"}, {square, ""}, {wide, "😀", {8, 0, 4, 8}}});

  ReplacementInfoV2 second = font->ReplaceTextV2("城A10[x]😀");
  // This form takes the short key A1 and leaves the 0, whereas ReplaceText below finds A10. A key
  // without a sprite stays as text.
  EXPECT_EQ(second.replacedText, "城<quad width=1.00>0[x]<quad width=0.50>");
  ASSERT_EQ(second.symbols.size(), 2u);
  const SymbolSpriteInfoV2& smile = second.symbols[1];
  // Before the emoji stand 1 + 3 + 3 = 7 units, and afterwards 1 + 17 + 1 + 3 = 22. A tag of 17
  // units replaces 2, hence 15 more.
  EXPECT_EQ(std::tuple(smile.startPositionOrigin, smile.startPositionCurrent, smile.replacedLength, smile.lengthChanged),
            std::tuple(7, 22, 2, 15));
  EXPECT_EQ(smile.verts[0].uv, Vec2(0.5f, 1));
  EXPECT_EQ(smile.verts[2].uv, Vec2(0.75f, 0));

  ReplacementInfo first = font->ReplaceText("A10 [x]", 0, false);
  EXPECT_EQ(first.ReplacedText, "<quad width=2.00> [x]");
  EXPECT_EQ(first.PureText, "_ [x]");
  // Index 16 is the last unit of the tag, marked 2; the blank has 0 and the letters have 1.
  EXPECT_THAT(std::vector(first.isText.begin() + 16, first.isText.end()), testing::ElementsAre(2, 0, 1, 1, 1));

  first = font->ReplaceText("A1 A1", 30, true);
  ASSERT_EQ(first.Symbols.size(), 2u);
  EXPECT_EQ(std::tuple(first.Symbols[0].Index, first.Symbols[1].Index, first.ReplacedSpriteLength), std::tuple(9, 27, 66));
  EXPECT_TRUE(first.isText.empty());
}

TEST_F(ImageFonts, KeysFoldTheSize) {
  auto* font = Add<ImageFont>();
  auto* atlas = assets->Add("atlas", new host::Texture(512, 512));
  // Sprites are named by their width, so each call needs a width of its own.
  auto keyOf = [&](float width, float height) {
    return font->GenKey(ImageFont::CalcUV(*assets->Add(ToText(width), new host::Sprite(atlas, {0, 0, width, height}))));
  };
  EXPECT_EQ(keyOf(1, 1), 48);
  font->SymbolData({{assets->Add("whole", new host::Sprite(atlas)), "x"}});
  EXPECT_EQ(keyOf(40, 20), 33);
  EXPECT_EQ(keyOf(400, 20), 17);
  EXPECT_EQ(font->GenKey({}), 48);
  EXPECT_EQ(log.Take(), "Invalid UV\n");
}

}  // namespace
