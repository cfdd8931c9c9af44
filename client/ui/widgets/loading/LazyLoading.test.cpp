// Every test ends with the check that all references have been given back.
#include "ui/framework/lists/GameTileLoop2.h"
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/loading/LazyImageLoader.h"
#include "ui/widgets/loading/LazyLoadImage.h"
#include "ui/widgets/loading/LazyLoadPrefab.h"
#include "ui/widgets/loading/LazyLoadText.h"
#include "ui/widgets/loading/LazyLoadTextMesh.h"

using namespace VkGUI;
using host::Sprite;

namespace {

// As these tests use it, assets keeps a request waiting until Answer(), which returns the names it
// answered in order. Held() lists the names whose references are still out, and heldForGood those
// that a test expects to remain at its end.
class LazyLoading : public WidgetTest {
 protected:
  void SetUp() override {
    WidgetTest::SetUp();
    a = assets->AddSprite("a", 24);
    b = assets->AddSprite("b");
    node = Node(screen, "Node");
    // Inactive at first, so a test can set up its widgets before anything enables them.
    node->SetActive(false);
  }
  ImageFont* AddImageFont() { return assets->Add("symbols", GameObject::CreateTemplate("symbols"))->AddComponent<ImageFont>(); }
  Sprite *a = nullptr, *b = nullptr;
  GameObject* node = nullptr;
};

TEST_F(LazyLoading, AnImageWaitsBehindItsThumbnail) {
  auto* image = node->AddComponent<LazyLoadImage>();
  Sprite* thumb = assets->AddSprite("thumb");
  heldForGood = "thumb ";
  image->UseThumb(true);
  image->ThumbName("thumb");
  image->Type(host::ImageType::Tiled);
  image->DynSize = true;
  // Set while the node is inactive, so it must cause no request at all.
  image->SpriteName("never");
  EXPECT_EQ(assets->Answer(), "");
  image->SpriteName("b");
  node->SetActive(true);
  // Enabling has already asked for b, so two requests are out now. Both are answered, but b is no
  // longer wanted and goes back on arrival.
  image->SpriteName("a");
  // The thumbnail is drawn Sliced whatever type was set; Tiled returns with the real picture.
  EXPECT_TRUE(image->Sprite() == thumb && image->Type() == host::ImageType::Sliced && !image->IsLoaded());
  EXPECT_EQ(assets->Answer(), "b a ");
  EXPECT_TRUE(image->Sprite() == a && image->Type() == host::ImageType::Tiled && image->IsLoaded());
  // DynSize takes the size from the sprite, and a was added with a width of 24.
  EXPECT_EQ(image->rectTransform()->Size(), Vec2(24, 8));

  // The hook picks the last candidate, here b, and the choice is made on enabling. So a is given
  // back and b is held beside the thumbnail.
  Externals::GetSpritesInArrayLogic = {screen, [](const std::vector<std::string>& names) { return names.back(); }};
  image->SpriteNameArray = {"a", "b"};
  node->SetActive(false);
  node->SetActive(true);
  assets->Answer();
  EXPECT_EQ(assets->Held(), "b thumb ");

  image->SpriteName("a");
  frames.ClearOnLeaveScene();
  assets->Answer();
  EXPECT_EQ(image->Sprite(), a) << "its screen stays";
  image->SpriteName("b");
  // The request for b is still out. Stopping clears the name and brings the thumbnail back, and
  // the late answer must not replace it.
  image->StopLoading();
  assets->Answer();
  EXPECT_TRUE(image->Sprite() == thumb && image->SpriteName().empty());

  thumb = assets->AddSprite("b's thumb");
  // The first thumbnail isn't given back when the second one replaces it, so both are expected at
  // the end.
  heldForGood = "b's thumb thumb ";
  image->ThumbName("b's thumb");
  image->SpriteName("b");
  EXPECT_EQ(image->Sprite(), thumb) << "in a list its row is used again";
}

TEST_F(LazyLoading, TheLoaderServesSevenTargets) {
  auto* loader = node->AddComponent<LazyImageLoader>();
  loader->Image = Add<host::Image>();
  loader->SpriteRenderer = Add<host::SpriteRenderer>();
  loader->RawImage = Add<host::RawImage>();
  loader->AdvancedText = Add<AdvancedText>();
  loader->Text = Add<host::Text>();
  loader->AnimatedImage = Add<AnimatedImage>();
  loader->Button = Add<host::Button>();
  host::Font* font = AddFont();
  ImageFont* symbols = AddImageFont();
  loader->SpriteName("a");
  loader->RawImageName("b texture");
  loader->ImageFontName("symbols");
  loader->FontName("font");
  // The empty name keeps its place as an empty frame and needs no load. Two frames and the button
  // want b, yet it is asked for only twice, as the answers below show.
  loader->AnimatedImageNames({"b", "", "b"});
  loader->ButtonPressedName("b");
  auto allShow = [&] {
    return loader->Image->Sprite() == a && loader->SpriteRenderer->Sprite() == a && loader->RawImage->Texture() == b->Texture() &&
           loader->AdvancedText->ImageFont() == symbols && loader->Text->Font() == font && loader->Button->Sprites().pressed == b &&
           !loader->AnimatedImage->Sprites()[0] && loader->AnimatedImage->Sprites()[2] == b;
  };
  node->SetActive(true);
  EXPECT_EQ(assets->Answer(), "a b texture symbols font b b ");
  EXPECT_TRUE(allShow());
  // A copy holds its own picture, and shows it after this one has gone.
  GameObject* row = Panel(screen, "Row");
  // The copy has to ask for a itself: the row is destroyed before the answer, and the copy still
  // gets its sprite.
  row->AddComponent<LazyImageLoader>()->SpriteName("a");
  row->GetComponent<LazyImageLoader>()->CheckResource();
  assets->Answer();
  GameObject* copy = GameObject::Instantiate(row, screen->transform());
  host::DestroyNow(row);
  EXPECT_EQ(assets->Answer(), "a ");
  EXPECT_EQ(copy->GetComponent<host::Image>()->Sprite(), a);
  host::DestroyNow(copy);

  // Of the six references only the raw image's texture goes back; the fonts and both of b stay
  // held while the node is off.
  node->SetActive(false);
  EXPECT_EQ(assets->Held(), "a b b font symbols ");  // the renderer still shows its sprite
  EXPECT_FALSE(loader->Image->Sprite() || loader->RawImage->Texture());
  // With this tag the texture is there when SetActive() returns, so no Answer() is needed before
  // the check.
  node->Tag("SyncLoad");
  node->SetActive(true);
  EXPECT_TRUE(allShow());
  EXPECT_EQ(assets->Held(), "a b b b texture font symbols ");
}

TEST_F(LazyLoading, TheLoaderFollowsNamesAndScenes) {
  auto* image = node->AddComponent<host::Image>();
  auto* loader = node->AddComponent<LazyImageLoader>();
  loader->RawImage = Add<host::RawImage>();
  loader->AnimatedImage = Add<AnimatedImage>();
  loader->SpriteName("a");
  loader->RawImageName("a texture");
  loader->AnimatedImageNames({"a"});
  node->SetActive(true);
  // Four requests are out by the time the loader is disabled: a for the image, the texture, a for
  // the animation, and b. All are answered, but only b is kept.
  loader->SpriteName("b");
  loader->AnimatedImageNames({});
  loader->Enabled(false);
  EXPECT_EQ(assets->Answer(), "a a texture a b ");
  EXPECT_EQ(assets->Held(), "b ");
  EXPECT_EQ(image->Sprite(), b);

  // The texture that was given up while disabled is asked for again, and it alone.
  loader->Enabled(true);
  EXPECT_EQ(assets->Answer(), "a texture ");
  // The loader holds a texture that no longer exists. The scene load has to notice this and fetch
  // the new one under the same name.
  host::DestroyNow(a->Texture());
  auto* again = assets->Add("a texture", new host::Texture);
  host::Scene::MarkLoaded(host::Scene::Active(), true);
  assets->Answer();
  EXPECT_EQ(loader->RawImage->Texture(), again);
}

TEST_F(LazyLoading, ALoadThatFailsOutOfSightIsAskedForAgain) {
  auto* image = Add<LazyLoadImage>();
  image->SpriteName("none");
  // The request is out when the image goes out of sight, so its failure is neither logged nor
  // final.
  image->gameObject()->SetActive(false);
  assets->Answer();
  EXPECT_EQ(log.Take(), "");
  image->gameObject()->SetActive(true);
  assets->Answer();
  EXPECT_EQ(log.Take(), "[LazyLoadImage] Node: can't load the Sprite none\n");
  // This one fails in sight first. Being disabled and enabled again is enough for another try,
  // which now finds the sprite.
  auto* hidden = Add<LazyLoadImage>();
  hidden->SpriteName("none");
  assets->Answer();
  log.Take();
  hidden->gameObject()->SetActive(false);
  Sprite* now = assets->AddSprite("none");
  hidden->gameObject()->SetActive(true);
  assets->Answer();
  EXPECT_EQ(hidden->Sprite(), now) << "nor need it fail for good in sight";
  // The first image stayed enabled after its failure, so a scene load is what makes it ask again.
  host::Scene::MarkLoaded(host::Scene::Active(), true);
  assets->Answer();
  EXPECT_EQ(image->Sprite(), now) << "the end of a scene was what it had failed for";
}

TEST_F(LazyLoading, TheLoaderGivesUpOutOfSightUntilItIsEnabled) {
  auto* loader = node->AddComponent<LazyImageLoader>();
  loader->RawImage = Add<host::RawImage>();
  loader->Text = Add<host::Text>();
  loader->SyncLoad = true;
  loader->RawImageName("none");
  // SyncLoad brings the failure back within this call, while the node is still inactive, so
  // nothing may be logged.
  loader->LoadRawImage();
  loader->SyncLoad = false;
  loader->RawImageName("");
  loader->FontName("font");
  node->SetActive(true);
  // The font is asked for on enabling and fails after the node is off again. That stays silent,
  // and the next enabling asks once more.
  node->SetActive(false);
  EXPECT_EQ(assets->Answer(), "font ");
  EXPECT_EQ(log.Take(), "");
  host::Font* font = AddFont();
  node->SetActive(true);
  assets->Answer();
  EXPECT_EQ(loader->Text->Font(), font);
}

TEST_F(LazyLoading, WhatIsMissingOrWrongIsNamedOnce) {
  auto* text = Add<LazyLoadFixedSizeText>();
  // There is an asset called a, but it is a sprite. An asset of the wrong kind gets the same
  // message as a missing one.
  text->FontName("a");
  Add<LazyLoadImage>()->SpriteName("none");
  assets->Answer();
  EXPECT_EQ(log.Take(), "[LazyLoadFixedSizeText] Node: can't load the Font a\n[LazyLoadImage] Node: can't load the Sprite none\n");
  AddFont();
  // A failed name doesn't block the text; the next one loads as usual.
  text->FontName("font");
  text->text("two\nlines");
  assets->Answer();
  Run(0);
  EXPECT_EQ(text->VisibleLines, 2);
}

TEST_F(LazyLoading, ATextMeshStartsWhenAllHasCome) {
  auto* text = node->AddComponent<LazyLoadTextMesh>();
  assets->Add("face", new host::FontAsset)->font = AddFont();
  auto* material = assets->Add("look", new host::Material("text"));
  text->text("abc");
  text->FontName("face");
  text->MaterialName("look");
  node->SetActive(true);
  // Delivers the font ahead of its pending request. The material is still to come, so the font is
  // held but not yet set on the text.
  text->OnGetFont("face", Externals::GetAssetSyncAction("face"));
  EXPECT_FALSE(text->isAwake() || text->Font());
  // Answers the material and also the font's own request, which is a second reference and has to
  // be given back.
  assets->Answer();
  Run(0);
  EXPECT_EQ(text->Material(), material);
  // Three letters with four vertices each make 12.
  EXPECT_EQ(text->Mesh().vertices.size(), 12u);
  EXPECT_GT(host::Layout::Preferred(text->rectTransform(), 0), 0);
  // Without any names there is nothing to wait for, so it starts while being enabled.
  EXPECT_TRUE(Add<LazyLoadTextMesh>()->isAwake());
}

TEST_F(LazyLoading, ATemplateBecomesAChild) {
  // The position is there to be reset and the scale of 2 to be kept, as checked below.
  assets->Add("hut", GameObject::CreateTemplate("hut"))->transform()->LocalPose({1, 2, 3}, {1, 0, 0, 0}, host::Vec3(2));
  auto* lazy = node->AddComponent<LazyLoadPrefab>();
  int loads = 0;
  lazy->OnLoadRes = {screen, [&] { ++loads; }};
  lazy->PrefabName("hut");
  // Neither enabled nor forced, so the name alone asks for nothing.
  EXPECT_EQ(assets->Answer(), "");
  lazy->ForceLoadRes = true;
  lazy->LoadPrefab();
  assets->Answer();
  // The instance was made while the node was inactive; enabling must not load it a second time.
  node->SetActive(true);
  EXPECT_EQ(assets->Answer(), "");
  ASSERT_EQ(node->transform()->ChildCount(), 1);
  EXPECT_EQ(node->transform()->Child(0)->LocalPosition(), host::Vec3(0));
  EXPECT_EQ(node->transform()->Child(0)->LocalScale(), host::Vec3(2));
  // An empty name removes the child and gives back its reference at once, without waiting for the
  // end of the frame.
  lazy->PrefabName("");
  EXPECT_TRUE(node->transform()->ChildCount() == 0 && assets->Held().empty());
  lazy->PrefabName("hut");
  assets->Answer();
  // One call for each instance: the forced load and the one after the name was set again.
  EXPECT_EQ(loads, 2);
}

TEST_F(LazyLoading, AChatListWaitsForItsImageFonts) {
  ImageFont* symbols = AddImageFont();
  node->AddComponent<VlkGame::UIScrollRect>();
  GameObject* content = Node(node, "Content");
  auto* text = Add<AdvancedText>({}, Node(content, "Template"));
  // The template's image font is still on its way when the list is bound, which is what keeps the
  // list unfinished.
  text->gameObject()->AddComponent<LazyImageLoader>()->ImageFontName("symbols");
  auto list = Bind<VlkGame::GameTileLoop2>(content);
  int finished = 0;
  list->AdvancedTextFinish = {screen, [&] { ++finished; }};
  EXPECT_FALSE(list->IsAdvancedTextFinish);
  assets->Answer();
  // The callback comes once, and only after the font is in place.
  EXPECT_TRUE(list->IsAdvancedTextFinish && finished == 1 && text->ImageFont() == symbols);
  list->Dispose(false);
}

}  // namespace
