/*
 * Puts text widgets on a test screen, lets frames pass with Run and checks what is drawn, measured
 * or heard. Most tests build their text through Label or Rich, and compare the mesh with the
 * generator's layout or with positions worked out from the size of the box. Time matters in the
 * rolling tests, where each Run carries on from the state the last one left. The tests on
 * languages change the current language first and then raise the event that the widgets listen to.
 */
#include <random>

#include "facade/Localize.h"
#include "host/canvas/Selectable.h"
#include "localization/LocalizationMod.h"
#include "ui/framework/controls/GameLabel.h"
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/loading/LazyLoadText.h"
#include "ui/widgets/text/AdvancedText.h"
#include "ui/widgets/text/AdvancedTextLayers.h"
#include "ui/widgets/text/NumberRoller.h"
#include "ui/widgets/text/TextLocalize.h"
#include "ui/widgets/text/TextRoller.h"
#include "ui/widgets/text/TextSpacing.h"
#include "ui/widgets/text/TextVariant.h"

using namespace VkGUI;
using host::TextAnchor;

namespace {

class Texts : public WidgetTest {
 protected:
  template <class T>
  T* Label(std::string_view words, Vec2 size = {400, 100}) {
    // The font is made at the first call and then shared by the labels of a test, which can also
    // take it away and give it back through the member.
    auto* text = Add<T>(size);
    if (!font) font = AddFont();
    text->Font(font);
    text->FontSize(20);
    text->text(words);
    return text;
  }
  // Gives a text whose "[coin]" is drawn as a picture. The frame at the end lets it build its
  // layers once, so that a test begins with a settled text.
  AdvancedText* Rich(std::string_view words, Vec2 size = {400, 100}) {
    auto* symbols = Add<ImageFont>();
    symbols->SymbolData({{assets->AddSprite("coin"), "[coin]"}});
    auto* text = Label<AdvancedText>(words, size);
    text->ImageFont(symbols);
    Run(0);
    return text;
  }
  template <class Layer>
  static const std::vector<host::UIVertex>& Drawn(AdvancedText* text) {
    // The layers are components on children of the text, and the mesh is read by reference. A
    // result kept over a frame may show the new mesh, so values to be compared later have to be
    // copied.
    return text->gameObject()->GetComponentInChildren<Layer>()->Mesh().vertices;
  }
  host::Font* font = nullptr;
};

TEST_F(Texts, ALinkIsUnderlinedOnEachLineAndTapped) {
  // The width of 110 forces the link onto a second line, which gives two boxes and two underlines
  // of four corners each.
  auto* text = Rich("go <a href=shop>to the market</a>", {110, 100});
  std::string heard;
  text->HrefClickEvent = {screen, [&](const std::string& name) { heard += name; }};
  const auto& boxes = text->Hrefs().at(0).boxes;
  ASSERT_EQ(boxes.size(), 2u);
  const auto& lines = Drawn<AdvancedUnderline>(text);
  ASSERT_EQ(lines.size(), 8u);
  // The line hangs from the lower edge of the box and is 2 thick: its first corner lies on that
  // edge, and the opposite one at the right end 2 below.
  EXPECT_EQ(Vec2(lines[4].position), Vec2(boxes[1].x, boxes[1].y));
  EXPECT_EQ(Vec2(lines[6].position), Vec2(boxes[1].xMax(), boxes[1].y - 2));

  Vec2 middle = Middle(text->gameObject());
  // Boxes are measured from the middle of the object. 20 to the left of the first box lies the
  // word before the link, and a tap there must not count.
  Tap(middle + Vec2(boxes[0].x - 20, boxes[0].Center().y));
  EXPECT_EQ(heard, "");
  Tap(middle + boxes[1].Center());
  EXPECT_EQ(heard, "shop");

  text->text("no link");
  Run(0);
  EXPECT_TRUE(Drawn<AdvancedUnderline>(text).empty());
  auto* behind = Panel(screen, "Behind", {400, 100})->AddComponent<host::Button>();
  // The first sibling is drawn first and so lies behind the text. The tap has to reach it, since a
  // text without links must not catch it.
  behind->transform()->SetAsFirstSibling();
  behind->OnClick += [&] { heard += " behind"; };
  Tap(middle);
  EXPECT_EQ(heard, "shop behind");
}

TEST_F(Texts, LinksKeepTheirWordsBetweenPictures) {
  auto* text = Rich("");
  // Pictures become tags of another length, which shifts the links after them. A picture at the
  // end of a link does not belong to its words. In the last row the link's tag splits the key;
  // once it is taken out "[coin]" is whole again, becomes a picture, and the link begins behind
  // it.
  for (auto [words, linked] : {
           std::pair("[coin]<a href=1>ab</a>", "ab"),
           {"[coin] <a href=1>a[coin]b</a>[coin]", "a<quad width=1.00>b"},
           {"<a href=1>ab[coin]</a>c", "ab"},
           {"[co<a href=1>in]ab</a>", "ab"},
       }) {
    text->text(words);
    const HrefInfo& link = text->Hrefs().at(0);
    // The end is inclusive, hence the 1. The words are plain ASCII, so that positions in units are
    // also positions in bytes.
    EXPECT_EQ(text->Generator().Text().substr(size_t(link.startIndex), size_t(link.endIndex - link.startIndex + 1)), linked)
        << words;
  }
}

TEST_F(Texts, PicturesStandUprightInTheSameFrameAlsoInAClone) {
  auto* text = Rich("a");
  text->IsGradient(true);
  // The emoji and the Arabic word shift and reorder what stands before the picture. The typed quad
  // has no sprite and must add no corners, so that four remain, those of the coin.
  text->text("😀مرحبا [coin]<quad>");
  // Cloned before a frame has passed, when the text is new but not yet drawn. The clone must use
  // the layer that was copied with it and not add a second child.
  auto* clone = GameObject::Instantiate(text->gameObject(), screen->transform())->GetComponent<AdvancedText>();
  Run(0);
  for (AdvancedText* one : {text, clone}) {
    EXPECT_EQ(one->transform()->ChildCount(), 1);
    const auto& corners = Drawn<AdvancedTextImage>(one);
    ASSERT_EQ(corners.size(), 4u);
    // Corner 0 is the lower left and corner 2 the upper right. The texture coordinates below run
    // the same way, or the picture would be mirrored or upside down.
    EXPECT_TRUE(corners[0].position.x < corners[2].position.x && corners[0].position.y < corners[2].position.y);
    EXPECT_EQ(corners[0].uv, Vec2(0, 0));
    EXPECT_EQ(corners[1].uv, Vec2(0, 1));
    // The gradient colours pictures too: it is dark at the lower corner and full at the upper one.
    EXPECT_TRUE(corners[0].color.r == 0 && corners[1].color.r == 255);
  }
  const float before = Drawn<AdvancedTextImage>(text)[0].position.x;
  text->rectTransform()->SetSize(0, 500);
  Run(0);
  // The box grows by 100 about its middle, from 400 to 500, so its left edge and the text on it
  // move 50 to the left.
  EXPECT_EQ(Drawn<AdvancedTextImage>(text)[0].position.x, before - 50);
}

TEST_F(Texts, WhateverAPlayerTypesIsDrawn) {
  auto* text = Rich("", {90, 50});
  // Mixes halves of tags, numbers that are huge, negative or not numbers, a byte that is not valid
  // UTF-8 and letters that join.
  const char* pieces[] = {"[coin]",
                          "<a href=",
                          "</a>",
                          "</A>",
                          ">",
                          "<b>",
                          "</b>",
                          "<size=1e30>",
                          "<size=nan>",
                          "</size>",
                          "\n",
                          "<quad width=1e30 size=inf>",
                          "<quad width=-9>",
                          "<color=",
                          "</color>",
                          "😀",
                          "\xff",
                          "لا",
                          " ",
                          "word"};
  // The seed is fixed and the standard lays down the generator's sequence, so a failing round
  // comes back on each run.
  std::minstd_rand next(1);
  for (int round = 0; round < 300; ++round) {
    std::string words;
    for (int i = 0; i < 6; ++i) words += pieces[next() % std::size(pieces)];
    text->text(words);
    Run(0);
    // The sum of both coordinates is not finite as soon as one of them is infinite or not a
    // number, so one test covers both.
    for (const host::UIVertex& vertex : text->Mesh().vertices)
      ASSERT_TRUE(std::isfinite(vertex.position.x + vertex.position.y)) << words;
  }
}

TEST_F(Texts, FixedSizesShareTheirGlyphs) {
  auto* text = Label<FixedSizeText>("W");
  // Sizes up to 40 are rendered at 40 and larger ones at the next step of ten, so 41 takes 50 and
  // 55 takes 60.
  for (auto [size, drawn] : {std::pair(24, 40), {40, 40}, {41, 50}, {55, 60}})
    EXPECT_EQ(text->FontFixedSizeForRender(float(size)), drawn);
  // A copy, because the generator lays out anew after the change of size. At 20 and at 40 the same
  // glyph is used, so its place in the texture stays and the width simply doubles.
  host::UIVertex small = text->Generator().Vertices()[2];
  float width = text->PreferredWidth();
  text->FontSize(40);
  EXPECT_EQ(text->Generator().Vertices()[2].uv, small.uv);
  EXPECT_EQ(text->PreferredWidth(), width * 2);
  text->fontFixedSize(-5);
  text->fontFixedSizeIncreaseStep(-3);
  // Neither a negative size nor a negative step may get through; the result ends at 1.
  EXPECT_EQ(text->FontFixedSizeForRender(55), 1);
}

TEST_F(Texts, BestFitGoesByItsMode) {
  auto* text = Label<FixedSizeText>("several short words in a row", {200, 60});
  text->BestFit(true);
  text->MinSize(4);
  text->MaxSize(40);
  float oneLine = text->Generator().FontSizeUsed();
  EXPECT_EQ(text->Generator().Lines().size(), 1u);
  // The size is the largest that fits: one more would make the line wider than the box of 200.
  EXPECT_GT(text->Generator().Extents().width * (oneLine + 1) / oneLine, 200);
  EXPECT_EQ(text->PreferredHeight(), text->Generator().Extents().height);

  text->fontBestFitMode(FontBestFitMode::Vertical);
  // In this mode the words may wrap, so the height of 60 is the limit and the letters can grow.
  // The 28 characters, blanks included, must still be visible.
  EXPECT_GT(text->Generator().FontSizeUsed(), oneLine);
  EXPECT_EQ(text->Generator().VisibleCharacters(), 28);
  text->MinSize(38);
  // The minimum wins even where the text no longer fits.
  EXPECT_EQ(text->Generator().FontSizeUsed(), 38);
}

TEST_F(Texts, SpacingKeepsEachLineAligned) {
  auto* text = Label<host::Text>("a <b>b</b>\ncd");
  text->gameObject()->AddComponent<TextSpacing>()->Spacing(2);
  // The first line has three places, a, the blank and b; the tags have none. With a spacing of 2,
  // b moves by 2 * 2 = 4 from the left. Centred, the blank stays and its neighbours move by 2 each
  // way, while c and d stand half a place from the middle and move by 1.
  for (auto [alignment, expected] : {std::pair(TextAnchor::UpperLeft, "0 4 0 2 "),
                                     {TextAnchor::MiddleCenter, "-2 2 -1 1 "},
                                     {TextAnchor::LowerRight, "-4 0 -2 0 "}}) {
    text->Alignment(alignment);
    Run(0);
    std::string moved;
    // Takes one corner from each of the four drawn letters; the blank has no quad. The difference
    // from the generator's vertices is the shift made by the effect alone.
    for (size_t at = 3; at < 16; at += 4)
      moved += ToText(text->Mesh().vertices[at].position.x - text->Generator().Vertices()[at].position.x) + " ";
    EXPECT_EQ(moved, expected);
  }
}

TEST_F(Texts, ALongTitleRollsRoundAndComesBack) {
  auto* text = Label<host::TextMesh>("a rather long title");
  text->Alignment(TextAnchor::MiddleCenter);
  // Switched off while the roller is added, so that OnEnable finds the mask already set.
  text->gameObject()->SetActive(false);
  auto* roller = text->gameObject()->AddComponent<TextRoller>();
  roller->m_MaskComponent = Node(screen, "Mask", {1000, 30})->transform()->rectTransform();
  text->gameObject()->SetActive(true);
  auto x = [&] { return text->rectTransform()->AnchoredPosition().x; };
  Run(2);
  // The mask of 1000 is wider than the text, so nothing rolls.
  EXPECT_EQ(x(), 0);

  roller->m_MaskComponent->SizeDelta({50, 30});
  roller->ResetPos();
  Run(1);
  EXPECT_EQ(x(), 0);
  Run(0.5f);
  // Of the 1.5 seconds so far one went into waiting and a few frames into settling and measuring.
  // The rest, at 100 units a second, makes a little less than 50.
  EXPECT_NEAR(x(), -47, 5);
  Run(roller->TextSize() / 100 - 0.2f);
  // By now it has gone out on the left, jumped to the right of the mask and not yet come home.
  EXPECT_GT(x(), 0);
  Run(0.8f);
  EXPECT_EQ(x(), 0);
  Run(1);
  EXPECT_EQ(text->Alignment(), TextAnchor::MiddleLeft);
  text->text("x");
  Run(1.5f);  // in another language it fits
  EXPECT_TRUE(x() == 0 && text->Alignment() == TextAnchor::MiddleCenter);
  text->text("a rather long title");
  Run(1.5f);
  EXPECT_LT(x(), 0);
  // Copied in mid-roll, the clone must still stand at the original place with the original
  // alignment.
  auto* copy = GameObject::Instantiate(text->gameObject(), screen->transform())->GetComponent<host::TextMesh>();
  EXPECT_TRUE(copy->rectTransform()->AnchoredPosition().x == 0 && copy->Alignment() == TextAnchor::MiddleCenter);
  // Measured without a font, the text gets another width once the font is there, and that alone
  // must set it rolling.
  text->Font(nullptr);
  roller->ResetPos();
  Run(0.1f);
  text->Font(font);
  Run(1.5f);
  EXPECT_LT(x(), 0) << "its font came late";
  roller->Enabled(false);
  EXPECT_TRUE(x() == 0 && text->Alignment() == TextAnchor::MiddleCenter);
}

TEST_F(Texts, NumbersCount) {
  GameObject* node = Label<host::Text>("")->gameObject();
  auto* roller = node->AddComponent<NumberRoller>();
  std::string shown;
  NumberRoller::CallBack hear{screen, [&](int64_t value) { shown += ToText(value) + " "; }};
  auto after = [&](float seconds) {
    Run(seconds);
    // Hands over what was heard so far and clears it, so that each check sees its own part.
    return std::exchange(shown, "");
  };
  // The last step is cut to the target, and a step of 0 goes there at once. In the last row the
  // distance is larger than an int64_t can hold, so the steps must not overflow: the lowest value
  // plus the highest is -1, and the third step has just 1 left.
  for (auto [from, to, step, expected] : {std::tuple<int64_t, int64_t, int64_t, std::string>(0, 10, 3, "3 6 9 10 "),
                                          {10, 0, -4, "6 2 0 "},
                                          {0, 10, 0, "10 "},
                                          {INT64_MIN, INT64_MAX, INT64_MAX, "-1 9223372036854775806 9223372036854775807 "}}) {
    roller->RollingNumber(node, from, to, 0.1f, step, hear);
    EXPECT_EQ(after(1), expected);
  }
  roller->RollingNumber(node, 0, 100, 0.1f, 10, hear);
  // A second call takes the place of the first, whose tens up to 100 are not heard any more.
  roller->RollingNumberInTime(node, 500, 13, 0.3f, true, hear);
  EXPECT_EQ(after(1), "10 11 12 13 ");
  auto* text = node->GetComponent<host::Text>();
  int rounds = 0;
  NumberRoller::CallBack showGold{screen, [&](int64_t value) {
                                    text->text(ToText(value) + " gold");
                                    if (value != 100) return;
                                    ++rounds;
                                    // Starts the next count from within the callback of the one
                                    // that is just ending, so the roller must not clear the new
                                    // count afterwards.
                                    roller->RollingNumber(node, 0, 100, 0.1f, 10, showGold);
                                  }};
  roller->RollingNumber(node, 0, 100, 0.1f, 10, showGold);
  Run(0.3f);
  // Switching off jumps to the end value and reports it. The callback then starts a new count,
  // which must neither loop for ever nor replace the text shown.
  node->SetActive(false);
  EXPECT_EQ(text->text(), "100 gold");
  Run(0.3f);
  node->SetActive(true);
  rounds = 0;
  // A round takes ten steps of 0.1 seconds, about one second, so more than one fits in if the
  // counting went on after waking.
  Run(2.5f);
  EXPECT_GT(rounds, 1) << "one that always counts anew";

  auto* mesh = Label<host::TextMesh>("");
  mesh->gameObject()->AddComponent<NumberRollerTextMesh>()->RollingNumberInTime(mesh->gameObject(), 0, 100, 1, false);
  Run(0.5f);
  EXPECT_THAT(std::stoi(mesh->text()), testing::AllOf(testing::Gt(50), testing::Lt(100)));
  // A clone made halfway shows the end value, while the original counts on to it.
  EXPECT_EQ(GameObject::Instantiate(mesh->gameObject())->GetComponent<host::TextMesh>()->text(), "100");
  Run(0.6f);
  EXPECT_EQ(mesh->text(), "100");
}

TEST_F(Texts, FontsAndKeysFollowTheLanguage) {
  std::string language = "en";
  host::Font* fonts[] = {AddFont("en.ttf"), AddFont("de.ttf")};
  // Both lookups read the variable when they are called, so a test changes the language by
  // assigning it and raising the event.
  Externals::GetFontByUsage = {screen, [&](FontUsage) { return language + ".ttf"; }};
  TextLocalize::GetLang = {screen, [&](std::string_view key) { return language + std::string(key); }};
  auto *lazy = Add<LazyLoadText>(), *fixed = Add<LazyLoadText>();
  fixed->gameObject()->AddComponent<TextLocalize>();  // without a usage
  auto label = Bind<VlkGame::GameLabel>(lazy->gameObject()), unmoved = Bind<VlkGame::GameLabel>(fixed->gameObject());
  label->SetLanguageKey("1");
  unmoved->SetLanguageKey("2");
  auto* plain = Add<host::Text>();
  auto* keyed = plain->gameObject()->AddComponent<LanguageText>();
  keyed->Key = "3";
  // One request only: the text without a usage asks for no font.
  EXPECT_EQ(assets->Answer(), "en.ttf ");
  EXPECT_EQ(lazy->Font(), fonts[0]);

  language = "de";
  Externals::OnLanguageChanged();
  // Raised twice before the font arrives, and still a single request may go out.
  Externals::OnLanguageChanged();
  EXPECT_EQ(assets->Answer(), "de.ttf ");
  EXPECT_EQ(lazy->Font(), fonts[1]);
  // The label without a usage keeps its English text, because its TextLocalize does not listen.
  // LanguageText follows by itself.
  EXPECT_EQ(lazy->text() + fixed->text() + plain->text(), "de1en2de3");
  // One that never woke leaves nobody behind who listens.
  auto* hidden = Add<host::Text>();
  hidden->gameObject()->SetActive(false);
  // Counted before the label is bound, since binding and setting a key are what could add a
  // listener.
  const size_t listeners = Externals::OnLanguageChanged.Count();
  Bind<VlkGame::GameLabel>(hidden->gameObject())->SetLanguageKey("4");
  host::DestroyNow(hidden->gameObject());
  EXPECT_EQ(Externals::OnLanguageChanged.Count(), listeners);
  keyed->Enabled(false);
  language = "en";
  Externals::OnLanguageChanged();
  // Switched off, the text no longer follows and keeps the German words.
  EXPECT_EQ(plain->text(), "de3");
}

TEST_F(Texts, TheFirstVariantOfTheLanguageIsUsed) {
  using namespace SlgGame;
  auto* text = Label<host::TextMesh>("a b");
  auto* variant = text->gameObject()->AddComponent<TextVariant>();
  variant->LangVariants = {
      {.ApplicableLanguages = LanguageFlags::繁中, .FontSize = 11},
      {.ApplicableLanguages = LanguageFlags::英语, .SizeDelta = {90, 30}, .FontSize = 12, .SpacingOptions = {1, 2, 50, 4}}};
  // The language has to be current before the event is raised, because the listener asks
  // LocalizationMod for it.
  auto speak = [](GameLanguage language) {
    LocalizationInfo info;
    info.language = language;
    LocalizationMod::Inst().AddLocalizationInfo(info);
    LocalizationMod::Inst().SetLang(language, true);
    Facade::Localize::OnLangChanged();
  };
  speak(GameLanguage::English);
  EXPECT_EQ(std::tuple(text->FontSize(), text->WordSpacing(), text->LineSpacing(), text->rectTransform()->Size().x),
            std::tuple(12, 2, 1.5f, 90));
  auto* copy = GameObject::Instantiate(text->gameObject())->GetComponent<host::TextMesh>();
  // Lets the copy's Start run, which chooses the English variant again. That it still knows its
  // original size of 20 shows with Thai, which has no variant.
  Run(0);
  EXPECT_EQ(copy->FontSize(), 12);
  speak(GameLanguage::Thai);
  EXPECT_EQ(copy->FontSize(), 20);
  EXPECT_EQ(std::tuple(text->FontSize(), text->WordSpacing(), text->LineSpacing(), text->rectTransform()->Size().x),
            std::tuple(20, 0, 1, 400));
  // Appends the present layout as a setting for all languages. English still finds its own setting
  // first, and Traditional Chinese, which counts as 简中, passes over the first two and takes this
  // one.
  variant->AddSingleVariant();
  speak(GameLanguage::English);
  speak(GameLanguage::ChineseTraditional);
  EXPECT_EQ(text->FontSize(), 20);
}

}  // namespace
