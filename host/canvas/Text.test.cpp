/*
 * Checks how texts are laid out: where lines break, which quads they give, how much room they ask
 * for, what their tags do, and how they share one glyph texture. The fixture makes labels in a
 * Latin font that falls back to a Chinese one, and the tests read lines, places and vertices
 * straight from a text's generator. Where a mesh, a material or the shared texture counts, they
 * let the loop run some frames first. The tests of colours and of font files need no canvas.
 */
#include "host/base/Text.h"

#include "host/base/Files.h"
#include "host/canvas/CanvasTest.h"
#include "host/canvas/CanvasTree.h"
#include "host/canvas/Font.h"
#include "host/canvas/TextMesh.h"
#include "host/canvas/TextTags.h"
#include "host/draw/Material.h"
#include "host/draw/Sprite.h"
#include "host/testing/Media.h"

using namespace host;

namespace {

class Texts : public CanvasTest {
 protected:
  void SetUp() override {
    CanvasTest::SetUp();
    font = Font::Load(kLatinFont);
    han = Font::Load(kChineseFont);
    font->Fallbacks().push_back(han);
  }
  void TearDown() override {
    // The labels use the fonts, so the base class is torn down before these are destroyed.
    CanvasTest::TearDown();
    DestroyNow(font);
    DestroyNow(han);
  }
  // Each call adds one more label and leaves the older ones standing, so references into their
  // generators stay good.
  Text* Label(std::string_view words, Vec2 size = {200, 100}, float fontSize = 20) {
    auto* text = Add<Text>(root, size);
    text->Font(font);
    text->FontSize(fontSize);
    text->text(words);
    return text;
  }
  // The lines as they were broken.
  static std::string Lines(const Text* text) {
    // Lines tell their starts in UTF-16 units, not in bytes, so the text is cut in that form.
    std::u16string units = ToUtf16(text->text());
    const auto& lines = text->Generator().Lines();
    std::string found;
    for (size_t i = 0; i < lines.size(); ++i) {
      // A line reaches to the start of the next, so blanks and the newline at its end appear
      // before the "|".
      size_t end = i + 1 < lines.size() ? size_t(lines[i + 1].start) : units.size();
      found += ToUtf8(std::u16string_view(units).substr(size_t(lines[i].start), end - size_t(lines[i].start))) + "|";
    }
    return found;
  }
  Font *font = nullptr, *han = nullptr;
};

TEST_F(Texts, LinesBreakWhereTheirScriptAllows) {
  struct Case {
    const char *text, *lines;
  };
  // Even an empty text has one line, and a newline at the end opens another: "one\n\ntwo\n" gives
  // four. A word with no place to break is cut where it meets the edge.
  for (const Case& c :
       std::initializer_list<Case>{{"", "|"},
                                   {"one two three four", "one two |three four|"},
                                   {"one\n\ntwo\n", "one\n|\n|two\n||"},
                                   {"incomprehensibilities", "incompreh|ensibilities|"},
                                   {"天下大势，分久必合。", "天下大势，|分久必合。|"},  // no line begins with a mark
                                   {"army 部队 is 集结中", "army 部队 |is 集结中|"},
                                   {"السلام عليكم يا صديقي", "السلام عليكم |يا صديقي|"}}) {
    EXPECT_EQ(Lines(Label(c.text, {112, 200})), c.lines) << c.text;
  }
}

TEST_F(Texts, EachDrawnCharacterHasFourVertices) {
  auto count = [&](const char* words, bool rich = true) {
    Text* text = Label(words, {500, 100});
    text->RichText(rich);
    return text->Generator().Vertices().size() / 4;
  };
  // Blanks, tabs and newlines get no quad: a, b, c and 中 make four.
  EXPECT_EQ(count("a b\tc\n中"), 4u);
  EXPECT_EQ(count("<b>a</b><size=30>b</size><color=red>c</color>"), 3u);
  EXPECT_EQ(count("<b>a</b>", false), 8u);
  EXPECT_EQ(count("<b>a</i>"), 8u);  // wrongly nested: shown as it is
  // Of nine characters the zero-width one isn't drawn, but it still keeps the tag from being read
  // as one.
  EXPECT_EQ(count("<\u200Bb>a</b>"), 8u) << "an invisible blank";
  EXPECT_EQ(count("<quad width=2.00>a"), 2u);
  // The letter that was joined to the other keeps an empty quad, so both count.
  EXPECT_EQ(count("لا"), 2u);  // one joined glyph
  EXPECT_EQ(count("👍🏽 ☺️ 🏴󠁧󠁢󠁷󠁬󠁳󠁿"), 3u) << "no boxes for skin, colour and region";

  const auto& colored = Label("a<color=#ff000080>b</color>")->Generator().Vertices();
  EXPECT_EQ(colored[0].color, Color32(255, 255, 255, 255));
  EXPECT_EQ(colored[4].color, Color32(255, 0, 0, 128));
  // Right to left: the first letter stands behind the second.
  const auto& arabic = Label("سل")->Generator().Vertices();
  EXPECT_GT(arabic[0].position.x, arabic[4].position.x);
  // Quads follow the order of the text, not of the screen: س, 1 and [ are quads 0, 1 and 2, so the
  // bracket begins at vertex 8. In the other text the tag draws nothing and the bracket comes
  // first.
  for (auto [words, bracket] : {std::pair("س 1 [a] س", 8), {"<color=red>[1]</color> س", 0}})
    EXPECT_EQ(Label(words)->Generator().Vertices()[size_t(bracket)].uv, Label("]")->Generator().Vertices()[0].uv)
        << "brackets turn around, also next to a number: " << words;
  EXPECT_EQ(Label("س。")->Generator().Vertices()[4].uv, Label("。")->Generator().Vertices()[0].uv) << "of another font";
}

TEST_F(Texts, ThePlaceBehindThemIsWhereTheNextLetterComes) {
  for (auto [words, next] : {std::pair("abc", "d"), {"abc سلام", "م"}, {"سلام", "م"}, {"سلام abc", "d"}, {"سلام 12", "3"}}) {
    // The last entry is no letter but the place behind the text. So "abcd" has five entries, and
    // its d stands at size() - 2.
    const float behind = Label(words)->Generator().Characters().back().x;
    const auto& longer = Label(std::string(words) + next)->Generator().Characters();
    EXPECT_NEAR(behind, longer[longer.size() - 2].x, 0.1f) << words;
  }
}

TEST_F(Texts, TheySayHowMuchRoomTheyWant) {
  Text* text = Label("four words of text", {60, 10});
  // At 60 wide each of the four words gets its own line, so a quarter of the height is one line.
  float width = text->PreferredWidth(), line = text->PreferredHeight() / 4;
  EXPECT_GT(width, 150);
  text->rectTransform()->SizeDelta({width, 10});
  EXPECT_EQ(text->PreferredHeight(), line);
  EXPECT_EQ(text->Generator().Lines().size(), 1u);
  text->LineSpacing(2);
  text->rectTransform()->SizeDelta({60, 10});
  // Spacing counts from line to line but not below the last: 3 * 2 + 1 = 7.
  EXPECT_EQ(text->PreferredHeight(), 7 * line);

  // Best fit takes the largest size at which all of it shows.
  text->LineSpacing(1);
  text->rectTransform()->SizeDelta({100, 50});
  text->BestFit(true);
  text->MinSize(8);
  text->MaxSize(60);
  float best = text->Generator().FontSizeUsed();
  EXPECT_GT(best, 12);
  EXPECT_LE(text->Generator().Extents().height, 50.5f);
  text->BestFit(false);
  // One size more must be too high, or best fit has stopped too early. The text has 18 characters,
  // so some of them are then left out.
  text->FontSize(best + 1);
  EXPECT_GT(text->Generator().Extents().height, 50);
  EXPECT_LT(text->Generator().VisibleCharacters(), 18);
}

TEST_F(Texts, TheyStandByTheirAlignment) {
  Text* text = Label("mm\nm", {200, 100});
  auto corner = [&](TextAnchor alignment) {
    text->Alignment(alignment);
    const Rect& extents = text->Generator().Extents();
    // Character 3 is the m of the second line, behind two letters and the newline.
    const auto& last = text->Generator().Characters()[3];
    return Vec4(extents.x, extents.yMax(), last.x, last.width);
  };
  Vec4 left = corner(TextAnchor::UpperLeft), right = corner(TextAnchor::LowerRight), middle = corner(TextAnchor::MiddleCenter);
  // The first line holds two letters as wide as the last one. The rectangle reaches from -100 to
  // 100 and from -50 to 50, so the corners are known exactly; centring may round by a pixel.
  float wide = 2 * left.w, high = text->Generator().Extents().height;
  EXPECT_EQ(Vec3(left), Vec3(-100, 50, -100));
  EXPECT_EQ(Vec3(right), Vec3(100 - wide, -50 + high, 100 - wide / 2));
  EXPECT_NEAR(middle.x, -wide / 2, 1);
  EXPECT_NEAR(middle.y, high / 2, 1);

  // Lines that are left out push none of the others over the edge.
  text->text("m\nm\nm\nm");
  text->rectTransform()->SizeDelta({200, high + 1});
  for (TextAnchor alignment : {TextAnchor::UpperLeft, TextAnchor::MiddleCenter, TextAnchor::LowerRight}) {
    text->Alignment(alignment);
    EXPECT_EQ(text->Generator().VisibleCharacters(), 4);
    for (const auto& vertex : text->Generator().Vertices()) EXPECT_LE(std::abs(vertex.position.y), high / 2 + 1);
  }
}

TEST_F(Texts, RichTextsAskForTheAssetsThatTheirTagsName) {
  auto* text = Add<TextMesh>(root, {400, 50});
  text->Font(font);
  FontAsset other;
  other.font = han;
  auto* texture = new Texture(8, 4);
  auto* coin = new Sprite(texture);
  coin->Name("coin");
  SpriteAsset sheet;
  sheet.sprites = {nullptr, coin};
  std::string asked;
  // The requests are shared by all of these texts and hold locals of this test by reference, so
  // they are reset before it ends.
  TextMesh::FontAssetRequest = [&](TextMesh*, int, const std::string& name) {
    asked += name + " ";
    return name == "Title" ? &other : nullptr;
  };
  TextMesh::SpriteAssetRequest = [&](TextMesh*, int, const std::string& name) {
    asked += name + " ";
    return &sheet;
  };
  auto* glow = new Material;
  TextMesh::MaterialRequest = [&](TextMesh*, const std::string&) { return glow; };
  TextMesh::ReleaseRequest += [&](TextMesh* from) { asked += from == text ? "released" : "?"; };
  // The second text has no material tag and must not keep the material of the first.
  for (auto [words, glows] : {std::pair("<material=Glow>a</material>", true), {"a", false}}) {
    text->text(words);
    Loop::Run(1);
    EXPECT_EQ(text->MaterialForDrawing() == glow, glows) << words;
  }
  text->text(
      "a<font=\"Title\">a</font><font=None>a</font><sprite=\"Icons\" name=\"coin\"><sprite=Icons index=1><sprite=Icons name=none>");
  Loop::Run(2);  // the pictures among the words come a frame later
  // Each tag asks once, in the order of the text, and not again in the second frame.
  EXPECT_EQ(asked, "Title None Icons Icons Icons ");
  // Three letters and two pictures make 5 * 4 = 20; the sprite that wasn't found gets no room.
  EXPECT_EQ(text->Generator().Vertices().size(), 20u);
  // The second letter is in the font of Title. The third finds no font for None and falls back to
  // the text's own, like the first.
  EXPECT_NE(text->Mesh().vertices[0].uv, text->Mesh().vertices[4].uv);
  EXPECT_EQ(text->Mesh().vertices[0].uv, text->Mesh().vertices[8].uv);
  auto* pictures = text->transform()->Child(0)->gameObject()->GetComponent<Graphic>();
  EXPECT_EQ(pictures->Mesh().vertices.size(), 8u);
  EXPECT_EQ(pictures->MainTexture(), texture);
  DestroyNow(text->gameObject());
  EXPECT_TRUE(asked.ends_with("released"));
  // Under an inactive parent the text is never shown, but measuring it asks for assets too, and
  // these must be released as well.
  root->gameObject()->SetActive(false);
  text = Add<TextMesh>(root);
  text->Font(font);
  text->text("<font=None>never shown</font>");
  text->PreferredWidth();
  DestroyNow(text->gameObject());
  EXPECT_TRUE(asked.ends_with("None released"));
  TextMesh::FontAssetRequest = nullptr;
  TextMesh::SpriteAssetRequest = nullptr;
  TextMesh::ReleaseRequest = nullptr;
  TextMesh::MaterialRequest = nullptr;
  DestroyNow(glow);
  DestroyNow(coin);
  DestroyNow(texture);
}

// More glyphs than the shared texture holds: what is on the screen is drawn again.
TEST_F(Texts, TheSharedTextureBeginsAnewWhenItIsFull) {
  Text* text = Label("abc");
  Loop::Run(1);
  int age = Font::AtlasAge();
  Vec2 before = text->Mesh().vertices[0].uv;
  // Each size of a glyph is a picture of its own, so growing sizes fill the texture until its age
  // changes. The limit ends the loop if it never does.
  for (int size = 200; Font::AtlasAge() == age && size < 900; ++size) font->Draw(40, size, false);
  EXPECT_GT(Font::AtlasAge(), age);
  Loop::Run(1);
  EXPECT_NE(text->Mesh().vertices[0].uv, before);
  EXPECT_EQ(canvas->Tree().Batches()[0].texture.get(), Font::Atlas());
}

// Somebody may write more different letters than the texture holds.
TEST_F(Texts, LettersAreDrawnCoarserWhereNotAllHaveRoom) {
  // Eight labels of 700 ideographs, none of them twice: 5600 pictures are wanted at once.
  for (int line = 0; line < 8; ++line) {
    std::u16string letters;
    for (int i = 0; i < 700; ++i) letters += char16_t(0x4e00 + line * 700 + i);
    Label(ToUtf8(letters), {800, 9000}, 60);
  }
  constexpr float kSlow = 1.2f;  // a phone may take so long to draw them all
  Loop::Run(3, kSlow);
  const int age = Font::AtlasAge();
  Loop::Run(2, kSlow);
  EXPECT_EQ(Font::AtlasAge(), age) << "they aren't drawn anew in each frame";
  // Destroying a child changes the list of children, so a copy is walked.
  for (Transform* line : std::vector(root->Children().begin(), root->Children().end())) DestroyNow(line->gameObject());
  Loop::Run(1, 11);
  EXPECT_EQ(Font::AtlasAge(), age + 1) << "later they are sharp again";
}

TEST(TextTags, ColorsAreReadInAllTheirForms) {
  // In the short form each digit counts twice: F is 0xFF, 0 stays 0 and A is 0xAA = 170.
  EXPECT_EQ(ParseColor("#F0A"), Color32(255, 0, 170, 255));
  EXPECT_EQ(ParseColor("#ff000080"), Color32(255, 0, 0, 128));
  EXPECT_EQ(ParseColor("orange"), Color32(255, 165, 0, 255));
  for (const char* wrong : {"", "#", "#12345", "#ggg", "#1234567890", "Red"}) EXPECT_FALSE(ParseColor(wrong)) << wrong;
}

TEST(Fonts, BrokenOnesAreRefusedAndHugeGlyphsLeftOut) {
  EXPECT_EQ(Font::Decode("123", "bad.ttf"), nullptr);
  std::string file = ReadFile(kLatinFont);
  const size_t entry = file.find("head");
  // An entry of a font's table directory begins with a tag, a checksum and an offset of four bytes
  // each, highest byte first. So the offset of "head" stands 8 bytes after the start of its tag.
  size_t head = 0;
  for (const char byte : file.substr(entry + 8, 4)) head = head << 8 | uint8_t(byte);
  file.replace(head + 18, 2, {0, 32});  // units in the font's size: there are 2048
  Font* font = Font::Decode(file, "huge.ttf");
  const int age = Font::AtlasAge();
  // With 32 units instead of 2048 the outlines grow 2048 / 32 = 64 times as large.
  EXPECT_EQ(font->Draw(40, 400, false).width, 0);
  EXPECT_EQ(Font::AtlasAge(), age);  // it didn't make room by throwing out the others
  DestroyNow(font);
}

TEST_F(Texts, MeshesTakeSpacingMarginsAndAnEllipsis) {
  auto* text = Add<TextMesh>(root, {200, 100});
  text->Font(font);
  text->FontSize(20);
  text->text("a b\nc");
  auto size = [&] { return Vec2(text->PreferredWidth(), text->PreferredHeight()); };
  Vec2 plain = size(), corner = text->Generator().Vertices()[0].position;
  text->CharacterSpacing(10);
  text->WordSpacing(50);
  text->ParagraphSpacing(100);
  text->Margin({1, 2, 4, 8});
  // At size 20 the spacings are 2 for a character, 10 for a word and 20 for a paragraph. The
  // widest line is "a b": 2 each after a and the blank, none after b, 10 for the blank, and
  // margins of 1 + 4. The height gains 20 for the newline and margins of 2 + 8.
  EXPECT_EQ(size() - plain, Vec2(2 * 2 + 10 + 5, 20 + 10));
  EXPECT_LT(glm::distance(Vec2(text->Generator().Vertices()[0].position), corner + Vec2(1, -2)), 0.01f);

  text->OverflowMode(TextOverflowMode::Ellipsis);
  text->text("words and more words, far more of them than would ever fit into these few lines of a small box");
  for (HorizontalWrapMode mode : {HorizontalWrapMode::Wrap, HorizontalWrapMode::Overflow}) {
    text->HorizontalOverflow(mode);
    const TextGenerator& shown = text->Generator();
    // The dots come after all letters, so the last vertex is theirs, and its right edge in the
    // texture tells which glyph it is.
    EXPECT_EQ(shown.Vertices().back().uv.x, font->Draw(font->Find(U'…').glyph, 20, false).uMax);
    EXPECT_LE(shown.Vertices().back().position.x, 100);
    EXPECT_EQ(shown.Characters()[size_t(shown.VisibleCharacters()) + 1].vertex, -1);
  }
  text->text("السلام عليكم يا صديقي السلام عليكم");
  const auto& vertices = text->Generator().Vertices();
  EXPECT_LT(vertices.back().position.x, vertices[0].position.x - 100) << "behind the last word, which is the leftmost";
}

}  // namespace
