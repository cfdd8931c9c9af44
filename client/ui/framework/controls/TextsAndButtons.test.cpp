/*
 * Checks labels, buttons, toggles, input fields, badges and images by binding controls to nodes
 * made by hand, tapping them and reading back their state. What callbacks report is gathered in
 * the shared string `heard`; Heard() hands it over and empties it, so an expectation covers what
 * came since the last call, in its order. The hooks of UI, TextLocalize and Externals are static
 * and outlast a test, so what a test sets has to be undone.
 */
#include "host/canvas/Font.h"
#include "host/draw/Material.h"
#include "host/draw/Sprite.h"
#include "host/testing/Media.h"
#include "ui/framework/UITest.h"
#include "ui/framework/controls/GameCheckBox.h"
#include "ui/framework/controls/GameColorMaskImage.h"
#include "ui/framework/controls/GameInputField.h"
#include "ui/framework/controls/GameTextScroll.h"
#include "ui/framework/controls/GameTexture.h"
#include "ui/widgets/input/ControlSound.h"
#include "ui/widgets/text/TextLocalize.h"

using namespace VlkGame;
using host::GameObject;
using host::Vec2;
using Externals = Facade::UI::Externals;

namespace {

// Outside the fixture, so that lambdas without a capture can write to it.
std::string heard;
std::string Heard() { return std::exchange(heard, ""); }

class TextsAndButtons : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    Heard();
    screen = GameObject::Instantiate(Template("Screen", 1));
    host::Loop::Run(1);
  }
  void TearDown() override {
    // Left in place, these would go on being called in the tests that follow.
    UI::ValidAudio = UI::InValidAudio = nullptr;
    UI::OnClick = nullptr;
    VkGUI::TextLocalize::GetLang = nullptr;
    Externals::OnLanguageChanged = nullptr;
    UITest::TearDown();
  }
  template <class T>
  std::shared_ptr<T> Bind(GameObject* node) {
    return GameUIComponent::Make<T>(node, nullptr, nullptr);
  }
  void HearSounds() {
    // The name of the sound follows its kind without a space: "Ding" is heard as "validDing", and
    // a sound with no name as "valid".
    UI::ValidAudio += Func<void, const std::string&>([](const std::string& name) { heard += "valid" + name + " "; });
    UI::InValidAudio += Func<void, const std::string&>([](const std::string& name) { heard += "invalid" + name + " "; });
    UI::OnClick += Func<void, GameObject*>([](GameObject*) { heard += "any "; });
  }
  GameObject* screen = nullptr;
};

TEST_F(TextsAndButtons, LabelsFollowTheLanguage) {
  // Static, because the lambda below captures nothing.
  static std::string language;
  language = "de";
  VkGUI::TextLocalize::GetLang = [](std::string_view key) {
    // "none" stands for a key without a translation, and "bad" asks for a third parameter where
    // two are given. D2 pads to two digits, so 5 becomes 05.
    return key == "none" ? "" : key == "bad" ? "{0} {1} {2}" : language + " {0} {1:D2}";
  };
  GameObject* node = Node(screen, "Title");
  auto* text = node->AddComponent<host::Text>();
  node->AddComponent<host::TextMesh>();  // the plain one counts
  auto label = Bind<GameLabel>(node);
  label->SetLanguageKey("key");
  // Without parameters the places for them stay as they are written.
  EXPECT_EQ(text->text(), "de {0} {1:D2}");
  label->SetLanguageParams("key", std::string("a"), 5);
  EXPECT_EQ(text->text(), "de a 05");
  language = "fr";
  // A label on a hidden screen has to follow the language too, or it would show the old one when
  // the screen opens.
  screen->SetActive(false);
  Externals::OnLanguageChanged();
  EXPECT_EQ(label->Text(), "fr a 05");
  // A text set by hand is not replaced when the language changes, but the key and its parameters
  // are kept, and UpdateText brings them back.
  label->Text("Ada");
  Externals::OnLanguageChanged();
  EXPECT_EQ(label->Text(), "Ada");
  label->UpdateText();
  EXPECT_EQ(label->Text(), "fr a 05");
  label->SetLanguageKey("none");
  EXPECT_EQ(log.Take(), "本地化表key无效！控件:Title,key:none,text:\n");
  // An empty translation is logged and the text before it stays.
  EXPECT_EQ(label->Text(), "fr a 05");
  label->SetLanguageKey("bad");
  EXPECT_THAT(log.Take(), testing::HasSubstr("the text of bad doesn't fit"));

  // The text has six UTF-16 units, two of them for the emoji. A limit of 5 drops the "c"; 4 would
  // split the emoji, so it goes as a whole and three units are left; 6 fits and gets no mark.
  for (auto [limit, cut] : {std::pair(5, "ab城😀 ..."), {4, "ab城 ..."}, {6, "ab城😀c"}}) {
    label->Text("ab城😀c");
    label->SetLimit(limit);
    EXPECT_EQ(label->Text(), cut) << limit;
  }
}

TEST_F(TextsAndButtons, GreyTextsGetTheirColourBack) {
  const host::Color red{1, 0, 0, 1}, blue{0, 0, 1, 1};
  GameObject* node = Node(screen, "Plain");
  node->AddComponent<host::Text>();
  node->AddComponent<host::Shadow>()->EffectColor(blue);
  auto plain = Bind<GameTextComponent>(node);
  plain->Color(red);
  plain->SetGray(true);
  EXPECT_EQ(plain->Color(), GameTextComponent::colorGrayDefault);
  EXPECT_EQ(node->GetComponent<host::Shadow>()->EffectColor(), GameTextComponent::colorGrayShadowDefault);
  plain->SetGray(false);
  EXPECT_TRUE(plain->Color() == red && node->GetComponent<host::Shadow>()->EffectColor() == blue);

  GameObject* mesh = Node(screen, "Mesh");
  // BestFit has to be on for the last check, since FontSize moves the maximum of a mesh only then.
  mesh->AddComponent<host::TextMesh>()->BestFit(true);
  auto rich = Bind<GameTextComponent>(mesh);
  rich->Color(red);
  rich->SetGray(true);
  // SetGray leaves a mesh as it is; SetGrayColor greys it, in a half grey and not in the colour
  // for plain texts.
  EXPECT_EQ(rich->Color(), red);
  rich->SetGrayColor(true);
  EXPECT_EQ(rich->Color(), (host::Color{0.5f, 0.5f, 0.5f, 1}));
  rich->FontSize(30);
  EXPECT_EQ(rich->TextMesh()->MaxSize(), 30);
}

// A screen makes its controls anew each time it opens, and a list clones rows that show.
TEST_F(TextsAndButtons, GreyIsNotTheTemplatesOwnLook) {
  const host::Color red{1, 0, 0, 1}, blue{0, 0, 1, 1};
  auto* own = new host::Material("unlit");
  GameObject* node = Panel(screen, "Button");
  auto* icon = node->GetComponent<host::Image>();
  icon->Color(red);
  icon->Material(own);
  node->AddComponent<host::Button>();
  GameObject* text = Node(node, "Text");
  text->AddComponent<host::Text>()->Color(red);
  text->AddComponent<host::Shadow>()->EffectColor(blue);
  // Binds new controls for each step, so none of them can remember the look from before; it has to
  // be kept with the node.
  auto grey = [&](GameObject* at, bool greys) {
    Bind<GameButton>(at)->ShowEnable(!greys);
    Bind<GameButton>(at)->SetGray(greys);
    Bind<GameImage>(at)->SetGrayColor(greys);
    Bind<GameLabel>(at->transform()->Find("Text")->gameObject())->SetGray(greys);
  };
  grey(node, true);
  // Cloned while grey: the copy starts with the grey colours and still has to find its way back to
  // red and blue.
  GameObject* clone = GameObject::Instantiate(node, screen->transform());
  for (GameObject* at : {node, clone}) {
    const auto* image = at->GetComponent<host::Image>();
    EXPECT_NE(image->Color(), red);
    // Greying what is grey already must not take the grey for the node's own look.
    grey(at, true);
    grey(at, false);
    EXPECT_EQ(at->GetComponent<host::Button>()->Colors(), host::ColorBlock());
    EXPECT_TRUE(image->Color() == red && image->Material() == own);
    host::Transform* label = at->transform()->Find("Text");
    EXPECT_TRUE(label->GetComponent<host::Text>()->Color() == red && label->GetComponent<host::Shadow>()->EffectColor() == blue);
  }
  Bind<GameImage>(node)->SetGrayColor(true);
  Bind<GameImage>(node)->Color(blue);
  Bind<GameImage>(node)->SetGrayColor(false);
  EXPECT_EQ(icon->Color(), blue) << "another colour ends the grey";
  host::DestroyNow(own);
}

TEST_F(TextsAndButtons, LongLinesRunThroughTheirBox) {
  GameObject* node = Node(screen, "News");
  auto* text = node->AddComponent<host::TextMesh>();
  // Without this the line could wrap, and there would be nothing to run.
  text->HorizontalOverflow(host::HorizontalWrapMode::Overflow);
  text->Font(host::Font::Load(host::kLatinFont));
  text->text("a long line of news");
  float width = text->PreferredWidth();
  auto news = Bind<GameTextScroll>(node);
  struct Case {
    float box;
    bool runs;
  };
  // An excess of up to 30 units counts as fitting, so 29 stays still and 31 runs.
  for (auto [box, runs] : {Case{width - 29, false}, Case{width - 31, true}}) {
    news->StartRun(1, box);
    // Still within the half second before a run begins.
    Run(0.4f);
    EXPECT_EQ(news->X(), 0);
    Run(1);
    EXPECT_EQ(news->X() != 0, runs) << box;
    float most = -1000, least = 1000;
    for (int i = 0; i < 1000; ++i) {
      Run(0);
      most = std::max(most, news->X());
      least = std::min(least, news->X());
    }
    // The line goes from 31 down to -31. A frame moves it by a few units, so the highest and
    // lowest places seen may miss the ends by nearly 4.
    if (runs) EXPECT_TRUE(most > 27 && most <= 31.01f && least > -31 && least < -27) << most << " " << least;
    news->Stop();
    EXPECT_EQ(news->X(), 0);
  }
  // The box is just as wide as the text, so nothing moves until a longer text comes. The line then
  // starts as far to the right as the new text is wider than the box.
  news->StartRun(1, width);
  Run(1);
  text->text("a longer line in another language");
  Run(0.2f);
  EXPECT_NEAR(news->X(), text->PreferredWidth() - width, 10);
  text->text("a line");
  Run(0.2f);
  // The short text fits again, so the line goes back to its place without a Stop.
  EXPECT_EQ(news->X(), 0);
  news->StartRun(1, 10);
  // The start is still waiting here, and Dispose has to cancel it.
  news->Dispose(false);  // before it began
  Run(1);
  EXPECT_EQ(news->X(), 0);
  news->X(5);
  news->StartRun(1, 10);
  news->Stop();
  EXPECT_EQ(news->X(), 5) << "its next user has another place for it";
  news->StartRun(1, 10);
  Run(1);
  const auto anew = Bind<GameTextScroll>(node);
  // The older control still runs on this node. It is stopped first, which puts the line back at 5,
  // and the new one notes that place.
  anew->StartRun(1, 10);
  anew->Stop();
  EXPECT_EQ(anew->X(), 5) << "not where the control before had moved it";
}

TEST_F(TextsAndButtons, InputsKeepToTheirLimit) {
  GameObject* node = Panel(screen, "Input");
  node->AddComponent<host::InputField>();
  auto input = Bind<GameInputField>(node);
  auto changed = Func<void, const std::string&>([](const std::string& text) { heard += text + " "; });
  input->AddChangeCallBack(changed);
  input->AddChangeCallBack(changed);
  input->MaxCharNum(4);
  // Three letters leave room for one unit, but the emoji needs two, so it is dropped whole and
  // "abc" remains. The callback was added twice and is heard once.
  input->Text("abc😀d");  // no half character
  EXPECT_EQ(Heard(), "abc ");
  input->SetTextWithoutNotify("x");
  EXPECT_TRUE(input->Text() == "x" && Heard() == "");
  Bind<GameInputField>(Node(screen, "Nothing"))->Text("lost");
  EXPECT_THAT(log.Take(), testing::HasSubstr("InputField component is null! Nothing"));
}

TEST_F(TextsAndButtons, ButtonsReactToClicks) {
  HearSounds();
  GameObject* node = Panel(screen, "Button");
  node->AddComponent<host::Button>();
  node->AddComponent<VkGUI::UIAudio>()->ValidAudio = "Ding";
  Node(node, "Label1");
  Node(node, "Label2");
  auto button = Bind<GameButton>(node);
  Tap(node);
  EXPECT_EQ(Heard(), "");  // nobody listens
  auto click = GameUIComponent::ClickCallBack([](GameObject*) { heard += "click "; });
  button->AddClickCallBack(click);
  Tap(node);
  // The order counts: the button's own callback, then the general one, then the sound.
  EXPECT_EQ(Heard(), "click any validDing ");

  button->SetClickCD(1, [] { heard += "busy "; });
  // The tap before the wait was set counts as the last click, so this one comes too early; a
  // second later the next gets through.
  Tap(node);
  Run(1);
  Tap(node);
  EXPECT_EQ(Heard(), "busy click any validDing ");
  // No wait from here on, as the taps below follow one another closely.
  button->SetClickCD(0, {});

  button->ShowEnable(false);
  EXPECT_TRUE(!button->lbEnable->Visible() && button->lbDisable->Visible());
  const host::ColorBlock& colors = node->GetComponent<host::Button>()->Colors();
  EXPECT_EQ(colors.normal, host::ColorBlock().disabled);
  EXPECT_EQ(colors.selected, colors.disabled) << "its own click may have disabled it";
  // ShowEnable changes the look alone, and the click still arrives.
  Tap(node);
  EXPECT_EQ(Heard(), "click any validDing ");
  button->RemoveClickCallBack(click);
  Tap(node);
  // With the callback gone the general one is silent too, while the sound remains.
  EXPECT_EQ(Heard(), "validDing ");
  button->ShowEnable(true);
  EXPECT_EQ(colors, host::ColorBlock());

  auto* image = node->GetComponent<host::Image>();
  auto* own = new host::Material("unlit");
  image->Material(own);
  button->GrayEnable(false);
  // The second call finds the grey material on the image and must not keep it as the button's own,
  // or the last check of this test would fail.
  button->GrayEnable(false);
  EXPECT_EQ(image->Material()->Name(), "GrayMaterial");
  Tap(node);
  // Just the valid sound was given a name, so this one comes without.
  EXPECT_EQ(Heard(), "invalid ");
  button->GrayEnable(true);
  EXPECT_EQ(image->Material(), own);
  host::DestroyNow(own);
}

TEST_F(TextsAndButtons, CheckBoxesShowWhatTheyAre) {
  HearSounds();
  GameObject* node = Panel(screen, "Check");
  GameObject* off = Node(Node(node, "Background"), "Off");
  GameObject* mark = Node(node, "Mark");
  auto* toggle = node->AddComponent<host::Toggle>();
  toggle->Graphic(mark->AddComponent<host::Image>());
  auto box = Bind<GameToggleButton>(node);
  // "Off" is the opposite of the mark and has to be right from the binding on, before a first
  // change.
  EXPECT_TRUE(off->ActiveSelf() && !mark->ActiveSelf());
  auto changed = Func<void, bool>([](bool on) { heard += on ? "on " : "off "; });
  box->AddChangeCallBack(changed);
  box->AddChangeCallBack(changed);
  box->Checked(true);
  box->Checked(true);
  EXPECT_TRUE(!off->ActiveSelf() && mark->ActiveSelf());
  // Neither the second callback nor the second Checked(true) adds a report.
  EXPECT_EQ(Heard(), "on ");
  Tap(node);  // switches once
  EXPECT_FALSE(box->Checked());
  // The order of the change and the sound is left open.
  EXPECT_THAT(Heard(), testing::AllOf(testing::HasSubstr("off "), testing::HasSubstr("valid ")));
  box->Enabled(false);
  Tap(node);
  EXPECT_EQ(Heard(), "invalid ");
  box->RemoveAllChangeCalback();
  box->Checked(true);
  EXPECT_TRUE(mark->ActiveSelf() && Heard() == "");
}

TEST_F(TextsAndButtons, AControlMayBeBoundAgain) {
  GameObject* node = Panel(screen, "Check");
  Node(node, "Inner")->AddComponent<host::Toggle>();
  auto box = Bind<GameToggleButton>(node);
  // A second Init that listened to the toggle once more would switch it twice per tap, and it
  // would end where it began.
  box->Init(node);
  Tap(node);
  EXPECT_TRUE(box->Checked()) << "it switches once";
}

TEST_F(TextsAndButtons, BadgesCount) {
  GameObject* node = Panel(screen, "Mail");
  Panel(node, "numkuang");
  Node(node, "num")->AddComponent<host::Text>();
  auto mail = Bind<GameIndicateButton>(node);
  // With a count of 0 the frame shows alone, without its number.
  mail->ShowSign(true, 0);
  EXPECT_TRUE(node->transform()->Find("numkuang")->gameObject()->ActiveSelf() &&
              !node->transform()->Find("num")->gameObject()->ActiveSelf());
  mail->ShowSign(true, 12);
  EXPECT_EQ(mail->Number(), 12);
  // Where the template has neither part, both are logged by their ids and the call goes on.
  Bind<GameIndicateButton>(Panel(screen, "Bare"))->ShowSign(true, 3);
  EXPECT_THAT(log.Take(), testing::AllOf(testing::HasSubstr("id=numkuang"), testing::HasSubstr("id=num\n")));
}

TEST_F(TextsAndButtons, ImagesLoadTheirSpritesByName) {
  // Keeps the answers, so that the test decides when a sprite arrives and in which order. Static,
  // because the lambda below captures nothing.
  static std::map<std::string, Externals::Got<host::Sprite>> asked;
  asked.clear();
  auto get = std::exchange(Externals::GetSpriteAssetAction,
                           [](const std::string& name, Externals::Got<host::Sprite> got, Velkin::Resources::LoadPriority) {
                             heard += "get " + name + " ";
                             asked[name] = got;
                           });
  auto release = std::exchange(Externals::ReleaseAssetAction,
                               Func<void, const std::string&>([](const std::string& name) { heard += "release " + name + " "; }));

  GameObject* node = Node(screen, "Icon");
  // Must not decide for pictures set through the control: the size stays 100 until the control's
  // own DynSize is turned on, and then becomes the sprite's 8.
  node->AddComponent<VkGUI::LazyLoadImage>()->DynSize = true;  // for the template's own picture
  auto icon = Bind<GameImage>(node);
  icon->OnLoad = [](const std::string& name) { heard += "loaded " + name + " "; };
  const auto another = Bind<GameImage>(node);  // as a UIState makes one
  icon->Sprite("a");
  icon->Sprite("a");
  icon->Sprite("");
  icon->Sprite("b.jpg");
  // A name without an ending gets ".png". The repeated and the empty name ask for nothing.
  EXPECT_EQ(Heard(), "get a.png get b.jpg ");
  Ref sprite = new host::Sprite(nullptr, {0, 0, 8, 8});
  // "b.jpg" was asked for meanwhile, so this sprite is given back at once and not shown.
  asked["a.png"]("a.png", sprite);  // too late
  asked["b.jpg"]("b.jpg", sprite);
  EXPECT_EQ(Heard(), "release a.png loaded b.jpg ");
  EXPECT_EQ(icon->GetSprite()->Sprite(), sprite);
  EXPECT_EQ(icon->Widget()->Size().x, 100);
  icon->ResetSpriteName = true;
  // The same name again, which would be skipped but for ResetSpriteName; now the sprite is
  // released and asked for anew.
  icon->Sprite(icon->LazyLoadImage()->SpriteName());
  EXPECT_EQ(Heard(), "release b.jpg get b.jpg ");
  icon->DynSize(true);
  asked["b.jpg"]("b.jpg", sprite);
  EXPECT_EQ(icon->Widget()->Size().x, 8);
  Heard();
  icon->Sprite("none");
  // A null sprite means the load failed. It is logged, and there is nothing of that name to
  // release.
  asked["none.png"]("none.png", nullptr);
  EXPECT_THAT(log.Take(), testing::HasSubstr("Icon: can't load the Sprite none.png"));
  EXPECT_EQ(Heard(), "release b.jpg get none.png ");
  icon->Sprite("c");
  // The node goes while its sprite is on the way; the answer has to give the sprite back, or
  // nobody would.
  host::DestroyNow(node);
  asked["c.png"]("c.png", sprite);
  EXPECT_EQ(Heard(), "get c.png release c.png ");

  host::DestroyNow(sprite.get());
  // TearDown doesn't put these two back.
  Externals::GetSpriteAssetAction = get;
  Externals::ReleaseAssetAction = release;
}

TEST_F(TextsAndButtons, MasksShareAMaterial) {
  GameObject* one = Panel(screen, "One");
  GameObject* other = Panel(screen, "Other");
  auto mask = Bind<GameColorMaskImage>(one);
  Bind<GameColorMaskImage>(other);
  EXPECT_EQ(one->GetComponent<host::Image>()->Material(), other->GetComponent<host::Image>()->Material());
  auto* modify = one->GetComponent<ColorMaskMeshModify>();
  mask->SetMaskProgress(0.5f);
  mask->SetMaskProgress(0.505f);
  // A step of 0.005 is too small to be passed on. After Dispose the last progress is forgotten,
  // and the same value goes through.
  EXPECT_EQ(modify->MaskProgress, 0.5f);
  mask->Dispose(false);
  mask->SetMaskProgress(0.505f);
  EXPECT_EQ(modify->MaskProgress, 0.505f);

  struct Own : GameColorMaskImage {
    // Set in the constructor, so that it holds before the control is bound to its node.
    Own() { ImplType = EColorMaskImplType::ByMaterial; }
  };
  auto own = Bind<Own>(one);
  Ref<host::Material> material = one->GetComponent<host::Image>()->Material();
  own.reset();
  // Gives the destruction a frame to take effect before the reference is checked.
  Run(0);
  EXPECT_FALSE(material) << "it goes with its control";
}

}  // namespace
