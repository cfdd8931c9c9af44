/*
 * Tests the way from packing to living objects: bundles are packed in memory or into a temporary
 * folder, opened, and loaded at once or through requests. A fixture collects the lines that are no
 * plain log, and most tests end by counting them, because a failure must give none and exactly one
 * error. Two small classes, a component and a data asset, stand for the game's own types. WaitFor
 * lets requests come to their end where a test loads in the background.
 */
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/assets/Pack.h"
#include "host/assets/SceneRequest.h"
#include "host/assets/TextAsset.h"
#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/base/Log.h"
#include "host/canvas/Font.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/Sprite.h"
#include "host/objects/DataAsset.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/testing/Wait.h"

namespace {

using namespace host;

// One entry for each Panel that awoke, in that order. Shared by all tests, so SetUp clears it.
std::string woken;

// A plain struct inside a list. What its entry in the file leaves out keeps the value given here:
// {"say": "a"} still lasts 1 second.
struct Step {
  float seconds = 1;
  std::string say;
  void Fields(FieldList& f) {
    f("seconds", seconds);
    f("say", say);
  }
};

// Has a field of each sort that a template can fill: plain values, a list of structs, a component,
// an object of the same file, and other assets.
class Panel : public Component {
  DESCRIBE_AS("Assets.Panel", Panel, Component)
 public:
  bool open = false;
  uint8_t level = 1;
  Color color;
  Quat turn{1, 0, 0, 0};
  std::vector<Step> steps;
  Ref<Panel> other;
  Ref<GameObject> child, made;
  Ref<TextAsset> words;
  void Fields(FieldList& f) override {
    f("open", open);
    f("level", level);
    f("color", color);
    f("steps", steps);
    f("other", other);
    f("child", child);
    f("made", made);
    f("words", words);
  }
  // Adds the object's name and whether `other` was set by then. That shows who awoke, in what
  // order, and that fields are filled before Awake.
  void Awake() override { woken += gameObject()->Name() + (other ? "+" : "-"); }
};
REGISTER(Panel);

// The defaults differ from what the tests write into files, so a value that was left out can be
// told from one that was read.
class Profile : public DataAsset {
  DESCRIBE_AS("Assets.Profile", Profile, DataAsset)
 public:
  float speed = 0.5f;
  int64_t big = 0;
  std::vector<float> distances{1, 2};
  void Fields(FieldList& f) override {
    f("speed", speed);
    f("big", big);
    f("distances", distances);
  }
};
REGISTER(Profile);

// "Body/Arm" and "Body" are paths below the object itself, while "Unit.prefab" and "words.txt"
// name assets. The first step leaves out its seconds and the second its text. Body is inactive and
// Arm's Panel is disabled, so of a copy only the outer Panel awakes.
const char* kPanel = R"({"layer": 5, "components": {"Transform": {"position": [1, 2, 3], "rotation": [0, 90, 0]},
  "Assets.Panel": {"open": true, "level": 200, "color": "#ff000080", "steps": [{"say": "a"}, {"seconds": 2}],
                   "other": "Body/Arm", "child": "Body", "made": "Unit.prefab", "words": "words.txt"}},
  "children": [{"name": "Body", "active": false, "children": [{"name": "Arm", "components": {"Assets.Panel": {"enabled": false}}}]}]})";

// Gives each test its own folder and an empty list of errors, and ends all scenes and bundles
// after it, so that no test finds an asset of an earlier one.
class Assets : public testing::Test {
 protected:
  void SetUp() override {
    Clock::DriveByHand();
    woken.clear();
    // mkdtemp writes the final name into this array, so it can't be a pointer to a literal.
    char name[] = "/tmp/assets-XXXXXX";
    folder = mkdtemp(name);
    Console::Listen(listener);
  }
  // The listener goes first, so what is written while things end isn't collected. Scenes end
  // before the bundles whose assets they use, and the folder goes last, when no bundle reads from
  // it any more.
  void TearDown() override {
    Console::Unlisten(listener);
    BuiltIn::Use(nullptr);
    Scene::UnloadAll();
    AssetBundle::UnloadAll();
    std::filesystem::remove_all(folder);
  }
  std::string Save(const std::string& name, const std::string& bytes) {
    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // when its path is returned. Binary keeps the bytes as they are.
    std::ofstream(folder + "/" + name, std::ios::binary) << bytes;
    return folder + "/" + name;
  }
  // Error lines since the last call.
  std::vector<std::string> Errors() {
    std::lock_guard guard(lock);
    // Takes the lines and leaves the list empty, so each check counts only what came since the one
    // before.
    return std::exchange(errors, {});
  }

  std::string folder;
  std::mutex lock;
  std::vector<std::string> errors;
  // Kept as a member because Unlisten needs the same listener again. It takes the lock since lines
  // may also be written by workers.
  Console::Listener listener = [this](const std::string& text, const std::string&, LogType type) {
    std::lock_guard guard(lock);
    // Warnings count as well: anything above a plain log line fails a test that expects none.
    if (type != LogType::Log) errors.push_back(text);
  };
};

TEST_F(Assets, BundlesOpenAndLoadInTheBackgroundOrAtOnce) {
  // The names are packed out of order to show that AssetNames sorts them. The text begins with a
  // byte order mark, which Text leaves out. The second content has a zero byte in it, so its
  // length is given; otherwise it would end there.
  std::string path = Save("a", PackBundle({{"b.txt", "\xEF\xBB\xBFtext"}, {"a.bytes", std::string("\0x", 2)}}));
  auto opening = AssetBundle::OpenAsync(path);
  bool told = false;
  opening->Then([&] { told = true; });
  EXPECT_FALSE(opening->IsDone());
  ASSERT_TRUE(WaitFor([&] { return told; }));
  AssetBundle* bundle = opening->Bundle();
  EXPECT_EQ(bundle->AssetNames(), (std::vector<std::string>{"a.bytes", "b.txt"}));

  auto loading = bundle->LoadAsync("b.txt", TypeOf<TextAsset>(), 5);
  auto* text = bundle->Load<TextAsset>("b.txt");  // overtakes it
  EXPECT_EQ(text->Text(), "text");
  // The request that was overtaken gives the object that Load made, and no second one.
  EXPECT_EQ(loading->Asset(), text);
  Ref<TextAsset> other = bundle->Load<TextAsset>("a.bytes");
  EXPECT_EQ(other->Bytes().size(), 2u);
  EXPECT_EQ(bundle->LoadAll(TypeOf<TextAsset>()).size(), 2u);

  // Behind other content in one file; opened at once while the other request is on its way.
  std::string packed = Save("packed", "12345" + PackBundle({{"c.txt", "c"}}));
  auto second = AssetBundle::OpenAsync(packed, 5);
  // Asking a request for its bundle before it is done finishes the rest at once.
  Ref<AssetBundle> at = second->Bundle();
  EXPECT_EQ(at->Load<TextAsset>("c.txt")->Text(), "c");
  told = false;
  // The callback is added after the bundle was already taken, and must still come, with that same
  // bundle.
  second->Then([&] { told = second->Bundle() == at; });
  EXPECT_TRUE(WaitFor([&] { return told; }));

  Ref<TextAsset> kept = text, gone = at->Load<TextAsset>("c.txt");
  // Without the assets: the text lives on, while the other bundle takes its text with it.
  bundle->Unload(false);
  at->Unload(true);
  EXPECT_TRUE(kept);
  EXPECT_FALSE(gone);
  // These two have no owner after Unload(false), so the test has to end them itself.
  DestroyNow(kept);
  DestroyNow(other);
  EXPECT_TRUE(Errors().empty());
}

// Follows one template through all sorts of fields, and then checks that a copy points at its own
// parts and not at those of the template.
TEST_F(Assets, TemplatesGetTheirFieldsAndWhatTheyPointAt) {
  auto* words = AssetBundle::OpenMemory(PackBundle({{"words.txt", "hi"}}));
  // words.txt lies in the other bundle and is only named here, as the second argument. The two
  // templates point at each other.
  auto* bundle = AssetBundle::OpenMemory(
      PackBundle({{"ui/Panel.prefab", kPanel}, {"Unit.prefab", R"({"components": {"Assets.Panel": {"made": "ui/Panel.prefab"}}})"}},
                 {"words.txt"}));
  auto loading = bundle->LoadAsync("ui/Panel.prefab", TypeOf<GameObject>());
  ASSERT_TRUE(WaitFor([&] { return loading->IsDone(); }));
  auto* made = static_cast<GameObject*>(loading->Asset());
  ASSERT_TRUE(made);
  // Loading a template wakes nobody; only the copy below does.
  EXPECT_EQ(woken, "");
  auto* clone = GameObject::Instantiate(made);
  EXPECT_EQ(clone->Name(), "Panel(Clone)");
  EXPECT_EQ(clone->Layer(), 5);
  EXPECT_EQ(clone->transform()->Position(), Vec3(1, 2, 3));
  EXPECT_NEAR(clone->transform()->EulerAngles().y, 90, 0.01);
  auto* panel = clone->GetComponent<Panel>();
  EXPECT_TRUE(panel->open);
  // Close to the top of a uint8_t; the broken files further down try 300, which doesn't fit.
  EXPECT_EQ(panel->level, 200);
  // The last two digits of "#ff000080" are the alpha: 80 in hexadecimal is 128 of 255.
  EXPECT_EQ(panel->color, (Color{1, 0, 0, 128 / 255.0f}));
  EXPECT_EQ(panel->steps.size(), 2u);
  // Joins the text of the first step with the seconds of the second: "a" and 2 give "a2".
  EXPECT_EQ(panel->steps[0].say + std::to_string(int(panel->steps[1].seconds)), "a2");
  // The reference leads into the copy: Instantiate turned it from the template's Body to the
  // clone's.
  EXPECT_EQ(panel->child.get(), clone->transform()->Find("Body")->gameObject());
  EXPECT_EQ(panel->other->gameObject()->Name(), "Arm");
  EXPECT_FALSE(panel->other->Enabled());
  EXPECT_EQ(panel->words.get(), words->Load<TextAsset>("words.txt"));
  // Other templates are not copied along: the clone's `made` is the Unit template, and that one
  // points back at the first template itself.
  EXPECT_EQ(panel->made->GetComponent<Panel>()->made.get(), made);  // both ways round
  // Only the outer Panel awoke. Arm's is disabled and lies below an inactive object.
  EXPECT_EQ(woken, "Panel(Clone)+");
  EXPECT_TRUE(Errors().empty());
}

// An object that names a template starts with all the template has, and its own entries change
// only what they mention.
TEST_F(Assets, ObjectsBeginAsCopiesOfOtherTemplates) {
  auto* bundle = AssetBundle::OpenMemory(PackBundle({
      {"Base.prefab", R"({"layer": 3, "components": {"Assets.Panel": {"level": 7, "open": true}}, "children": [{"name": "Arm"}]})"},
      {"Two.prefab", R"({"children": [
        {"template": "Base.prefab", "name": "Left", "components": {"Assets.Panel": {"level": 8, "child": "Left/Arm"}}},
        {"template": "Base.prefab", "active": false}]})"},
  }));
  auto* two = bundle->Load<GameObject>("Two.prefab");
  ASSERT_TRUE(two);
  // The level comes from the entry in Two.prefab, `open` from Base.prefab.
  auto* left = two->transform()->Find("Left")->GetComponent<Panel>();
  EXPECT_EQ(left->level, 8);
  EXPECT_TRUE(left->open);
  // The path "Left/Arm" is counted from the root of Two.prefab, although the entry stands at Left
  // itself.
  EXPECT_EQ(left->child.get(), two->transform()->Find("Left/Arm")->gameObject());
  // The second copy has no name of its own and is called after its template.
  auto* right = two->transform()->Find("Base")->gameObject();
  EXPECT_EQ(right->Layer(), 3);
  EXPECT_FALSE(right->ActiveSelf());
  // The changes went to the copy; the template still has its 7.
  EXPECT_EQ(bundle->Load<GameObject>("Base.prefab")->GetComponent<Panel>()->level, 7);
  EXPECT_EQ(woken, "");
  EXPECT_TRUE(Errors().empty());
}

// Packs one folder of each sort and checks what comes out, then changes one file and packs again
// over the old result.
TEST_F(Assets, AFolderIsPackedWithItsBundleMap) {
  for (auto [name, text] : {std::pair("builtin/Launch/a.txt", "a"),
                            {"files/version.txt", "1"},
                            {"raw/sound/b.bin", "b"},
                            {"ui/Panel.prefab", R"({"components": {"Assets.Panel": {"words": "words.txt"}}})"},
                            {"words/deep/words.txt", "hi"}}) {
    std::filesystem::create_directories(std::filesystem::path(folder + "/in/" + name).parent_path());
    Save(std::string("in/") + name, text);
  }
  PackFolder(folder + "/in", folder + "/out");
  auto list = [&] {
    std::vector<std::string> names;
    // Goes through folders as well, so "sound" counts as one of the names.
    for (auto& entry : std::filesystem::recursive_directory_iterator(folder + "/out")) names.push_back(entry.path().filename());
    std::sort(names.begin(), names.end());
    return names;
  };
  std::vector<std::string> made = list();
  // Two loose files, the folder of one of them, three bundles and the map. Sorted, version.txt
  // stands after the ui bundle and before the words bundle, at place 5.
  ASSERT_EQ(made.size(), 7u);
  EXPECT_EQ(made[5], "version.txt");
  std::ifstream map(folder + "/out/bundlemap.map.txt");
  std::string raw, ui, words, block;
  // Read word by word, so this relies on the parts of the map having no blanks in them.
  map >> raw >> ui >> words >> block;
  EXPECT_EQ(raw, "sound/b.bin:sound/b.bin:1:92eb5ffee6ae2fec3ad71c777531578f:1:0");
  EXPECT_THAT(ui, testing::MatchesRegex("ui:ui_[0-9a-f]+\\.bundle:[0-9]+:[0-9a-f]+:0:0"));
  // One asset "Panel.prefab" and one bundle "words" that it needs; then "words.txt" and none.
  EXPECT_EQ(block, "&BundleInfo%:AQAAAAxQYW5lbC5wcmVmYWIBAAAABXdvcmRzAQAAAAl3b3Jkcy50eHQAAAAA");

  // Only the ui bundle's content changes. If its name stayed the same, the sorted lists would be
  // equal.
  Save("in/ui/Panel.prefab", "{}");
  PackFolder(folder + "/in", folder + "/out");
  std::vector<std::string> changed = list();
  EXPECT_EQ(changed.size(), 7u);
  EXPECT_NE(changed, made);  // the changed bundle under a new name, the old one gone
}

// `speed` isn't in the file and keeps its 0.5, while `distances` is replaced and not added to.
TEST_F(Assets, DataAssetsKeepWhatTheirFileLeavesOut) {
  auto* bundle = AssetBundle::OpenMemory(
      PackBundle({{"P.asset", R"({"Assets.Profile": {"big": 9007199254740993, "distances": [3, 4.5, 6]}})"}}));
  auto* profile = bundle->Load<Profile>("P.asset");
  ASSERT_TRUE(profile);
  EXPECT_EQ(profile->Name(), "P");
  EXPECT_EQ(profile->speed, 0.5f);
  // This is 2 to the 53rd plus 1, the first whole number a double can't hold: read by way of a
  // double it would end in 2.
  EXPECT_EQ(profile->big, 9007199254740993);
  EXPECT_EQ(profile->distances, (std::vector<float>{3, 4.5f, 6}));
}

// A triangle whose node moves it by 1 along x, front face to +z.
std::string Triangle(const std::string& indices = "AAABAAIA") {
  // Nine floats are 36 bytes, which divides by 3, so the Base64 text needs no padding and the
  // indices can be added directly behind it.
  float corners[9] = {0, 0, 0, 1, 0, 0, 0, 1, 0};
  std::string bytes(reinterpret_cast<char*>(corners), sizeof corners), text;
  for (size_t i = 0; i < bytes.size(); i += 3)
    for (int k = 0; k < 4; ++k) {
      // Three bytes become 24 bits and then four characters of 6 bits each: for k = 0 the shift is
      // 18 and gives the top six, for k = 3 it is 0 and gives the lowest.
      uint32_t bits = uint32_t(uint8_t(bytes[i])) << 16 | uint32_t(uint8_t(bytes[i + 1])) << 8 | uint8_t(bytes[i + 2]);
      text += "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/"[bits >> (18 - 6 * k) & 63];
    }
  // The buffer's 42 bytes are 36 for the corners and 6 for three 16-bit indices. Callers pass
  // other indices, or change the text afterwards, to get a broken model.
  return R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}], "nodes": [{"mesh": 0, "translation": [1, 0, 0]}],
    "meshes": [{"primitives": [{"attributes": {"POSITION": 0}, "indices": 1}]}],
    "buffers": [{"byteLength": 42, "uri": "data:application/octet-stream;base64,)" +
         text + indices + R"("}],
    "bufferViews": [{"buffer": 0, "byteLength": 36}, {"buffer": 0, "byteOffset": 36, "byteLength": 6}],
    "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"},
                  {"bufferView": 1, "componentType": 5123, "count": 3, "type": "SCALAR"}]})";
}

// A file that isn't there gives an empty text and no error here, so the test needs both fonts
// installed at these paths.
std::string ReadFont(const std::string& name) {
  std::ifstream file("/usr/share/fonts/" + name, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

TEST_F(Assets, PicturesMaterialsMeshesAndFontsLoad) {
  Picture picture(4, 2, {255, 0, 0, 255});
  std::vector<uint8_t> png = picture.Png();
  auto* bundle = AssetBundle::OpenMemory(PackBundle({
      {"red.png", {png.begin(), png.end()}},
      {"red.png.json", R"({"filter": "point", "border": [1, 0, 1, 0]})"},
      {"wall.mat", R"({"shader": "lit", "queue": 2500, "keywords": ["_GLOW"], "tags": {"Kind": "Wall"},
        "values": {"_Color": "#00ff00", "_Cutoff": 0.25, "_MainTex": "red.png", "_MainTex_ST": [4, 2, 0, 0]}})"},
      {"shape.gltf", Triangle()},
      {"main.ttf", ReadFont("truetype/dejavu/DejaVuSans.ttf")},
      {"main.ttf.json", R"({"fallbacks": ["chinese.ttc"]})"},
      {"chinese.ttc", ReadFont("truetype/wqy/wqy-microhei.ttc")},
  }));
  // Seven files but five assets: a .json named after another file holds that file's settings and
  // is no asset itself.
  EXPECT_EQ(bundle->AssetNames().size(), 5u);
  auto loading = bundle->LoadAsync("red.png", TypeOf<Sprite>());
  ASSERT_TRUE(WaitFor([&] { return loading->IsDone(); }));
  auto* sprite = static_cast<Sprite*>(loading->Asset());
  // The sprite's request made this texture already, so Load finds it living.
  auto* texture = bundle->Load<Texture>("red.png");
  ASSERT_TRUE(sprite && texture);
  EXPECT_EQ(sprite->Texture(), texture);
  EXPECT_EQ(sprite->Rect(), (Rect{0, 0, 4, 2}));
  EXPECT_EQ(sprite->Border(), Vec4(1, 0, 1, 0));
  EXPECT_EQ(texture->FilterMode(), Filter::Point);
  // Both texture and sprite live and both are Objects; the texture was kept first and is the one
  // given.
  EXPECT_EQ(bundle->Load("red.png", TypeOf<Object>()), texture);

  auto* material = bundle->Load<Material>("wall.mat");
  ASSERT_TRUE(material);
  EXPECT_EQ(material->GetColor("_Color"), (Color{0, 1, 0, 1}));
  EXPECT_EQ(material->GetFloat("_Cutoff"), 0.25f);
  EXPECT_EQ(material->GetTexture("_MainTex"), texture);
  EXPECT_EQ(material->GetTextureScale("_MainTex"), Vec2(4, 2));
  EXPECT_EQ(material->RenderQueue(), 2500);
  EXPECT_TRUE(material->IsKeywordEnabled("_GLOW"));
  EXPECT_EQ(material->GetTag("Kind"), "Wall");

  auto* mesh = bundle->Load<Mesh>("shape.gltf");
  ASSERT_TRUE(mesh);
  // The corners have x = 0, 1, 0. The node moves them to 1, 2, 1, and x is mirrored on reading,
  // which gives -1, -2, -1.
  EXPECT_EQ(mesh->Vertices(), (std::vector<Vec3>{{-1, 0, 0}, {-2, 0, 0}, {-1, 1, 0}}));
  // Mirroring turns the triangle's front to the back, so two corners change places to turn it
  // round again.
  EXPECT_EQ(mesh->Triangles(), (std::vector<int>{0, 2, 1}));
  EXPECT_TRUE(Errors().empty());

  auto* font = bundle->Load<Font>("main.ttf");
  ASSERT_TRUE(font);
  EXPECT_EQ(font->Find(U'a').font, font);
  // The main font lacks this sign, so it comes from the fallback. That is the same object that
  // loading the fallback by its name gives.
  EXPECT_EQ(font->Find(U'城').font, bundle->Load<Font>("chinese.ttc"));

  Ref<Texture> gone = texture;
  bundle->UnloadUnused("red.png");  // the wall has it
  EXPECT_TRUE(gone);
  // Given the sprite, it ends the whole asset, so the texture goes too, even though the material
  // uses it: only UnloadUnused asks about that.
  AssetBundle::UnloadAsset(sprite);
  EXPECT_FALSE(gone);
  // The next load makes both anew.
  EXPECT_TRUE(bundle->Load<Sprite>("red.png")->Texture());
  Ref<Material> wall = material;
  // Nothing was made with the material, so this time it does end.
  bundle->UnloadUnused("wall.mat");
  EXPECT_FALSE(wall);
}

TEST_F(Assets, PicturesCanHoldCubesAndFloats) {
  auto file = [](const Picture& picture) {
    std::vector<uint8_t> png = picture.Png();
    return std::string(png.begin(), png.end());
  };
  // One pixel wide and six high is a cube with a side of 1. Four pixels in a row are one pixel of
  // a float texture.
  Picture faces(1, 6), floats(4, 1);
  // Rows count from the bottom, so row 5 is the top one.
  faces.At(0, 5).g = 7;
  // The bits of the float fill all four bytes of the second pixel, which makes it the green of the
  // result.
  floats.At(1, 0) = std::bit_cast<Color32>(0.2f);
  auto* bundle = AssetBundle::OpenMemory(PackBundle({{"sky.png", file(faces)},
                                                     {"sky.png.json", R"({"cube": true})"},
                                                     {"bones.png", file(floats)},
                                                     {"bones.png.json", R"({"floats": true})"},
                                                     {"odd.png", file(floats)},
                                                     {"odd.png.json", R"({"cube": true})"}}));
  EXPECT_TRUE(bundle->Load<Texture>("sky.png")->IsCube());
  EXPECT_EQ(bundle->Load<Texture>("sky.png")->Read().At(0, 0).g, 7) << "the top one is the first face";
  // Read gives bytes: 0.2 * 255 = 51.
  EXPECT_EQ(bundle->Load<Texture>("bones.png")->Read().pixels, (std::vector{Color32{0, 51, 0, 0}}));
  // Four wide and one high can't be a cube, which would have to be 24 high.
  EXPECT_EQ(bundle->Load<Texture>("odd.png"), nullptr);
  EXPECT_EQ(Errors().size(), 1u);
}

// Loads the same scene twice, first beside what is there and then in its place. Paths like "B/C"
// begin at the roots of the scene.
TEST_F(Assets, ScenesReplaceOrJoinTheOthers) {
  AssetBundle::OpenMemory(PackBundle({{"Town.scene", R"([{"name": "A", "components": {"Assets.Panel": {"other": "B/C"}}},
    {"name": "B", "children": [{"name": "C", "components": {"Assets.Panel": {}}}]}])"}}));
  Ref<GameObject> old = GameObject::Create("old"), kept = GameObject::Create("kept");
  Scene::DontDestroyOnLoad(kept);
  std::string seen;
  // Writes "+" for a scene that joined and "=" for one that replaced the others.
  Func<void, Scene*, bool> loaded = [&](Scene* scene, bool additive) { seen += scene->Name() + (additive ? "+" : "="); };
  Scene::Loaded() += loaded;

  auto more = SceneRequest::Load("Town", true);
  ASSERT_TRUE(WaitFor([&] { return more->IsDone(); }));
  EXPECT_EQ(seen, "Town+");
  EXPECT_TRUE(old);

  // The first Town awoke too; only the second is checked below.
  woken.clear();
  auto only = SceneRequest::Load("Town");
  ASSERT_TRUE(WaitFor([&] { return only->Progress() == 1; }));
  EXPECT_EQ(seen, "Town+Town=");
  // Replacing ends what was there before, except for what was marked to stay.
  EXPECT_FALSE(old);
  EXPECT_TRUE(kept);
  EXPECT_EQ(Scene::Active(), only->Scene());
  EXPECT_EQ(Scene::All().size(), 2u);
  // A awakes before C and has its `other` by then, although that object comes later in the file.
  EXPECT_EQ(woken, "A+C-");

  auto none = SceneRequest::Load("Nowhere");
  ASSERT_TRUE(WaitFor([&] { return none->IsDone(); }));
  // A scene that isn't found still ends its request as done, with no scene and one error.
  EXPECT_FALSE(none->Scene());
  EXPECT_EQ(Errors().size(), 1u);
  // The function refers to local variables, so it must not stay registered after the test.
  Scene::Loaded() -= loaded;
}

// Finishes one waiting request from the callback of another, in the middle of the loop's work on
// requests. The request that was finished there must not be built again when the loop comes to it.
TEST_F(Assets, ARequestThatAnotherOnesAnswerFinishesIsBuiltOnce) {
  struct Request : LoadRequest {
    using LoadRequest::Begin, LoadRequest::Finish;
    void Prepare() override {}
    void Build() override { ++built; }
    bool MayBuild() const override { return ready; }
    bool ready = false;
    int built = 0;
  };
  auto held = std::make_shared<Request>(), other = std::make_shared<Request>();
  // This one may build at once, while `held` has to wait until the callback has run.
  other->ready = true;
  other->Then([&] {
    held->Finish();
    // Ready only after it is finished: a loop that looked at MayBuild alone would now build it a
    // second time.
    held->ready = true;
  });
  held->Begin(0);
  other->Begin(0);
  ASSERT_TRUE(WaitFor([&] { return other->IsDone(); }));
  // Further rounds, so that a second build would have had its chance.
  Loop::Run(2);
  EXPECT_EQ(held->built, 1);
}

TEST_F(Assets, WhatARequestHasDecodedServesAnotherOnceOnly) {
  AssetBundle* bundle = AssetBundle::OpenMemory(PackBundle(
      {{"words.txt", "Welcome"}, {"Town.scene", R"([{"name": "A", "components": {"Assets.Panel": {"words": "words.txt"}}}])"}}));
  auto town = SceneRequest::Load("Town");
  while (town->Progress() < 0.9f) std::this_thread::yield();  // decoded, while no frame passes that would build it
  // Uses up the text that the scene's request had decoded, and ends the object as well. Building
  // the scene has to decode the text again; from the spent content it would be empty.
  DestroyNow(bundle->Load<TextAsset>("words.txt"));
  ASSERT_TRUE(WaitFor([&] { return town->IsDone(); }));
  EXPECT_EQ(town->Scene()->Roots().at(0)->gameObject()->GetComponent<Panel>()->words->Text(), "Welcome");
}

TEST_F(Assets, BuiltInAssetsAreFoundByPath) {
  // Both assets differ only in their extension, so the type that is asked for has to choose
  // between them.
  Save("builtin.bundle", PackBundle({{"Launch/UI-Launch.prefab", "{}"}, {"Launch/UI-Launch.txt", "text"}}));
  Folders::PackagedAssets(folder);
  Folders::PackagedByWebOnly(true);  // bundles open all the same
  // A backslash counts as a slash, and the name comes without its extension.
  EXPECT_EQ(BuiltIn::Load<GameObject>("Launch\\UI-Launch")->Name(), "UI-Launch");
  EXPECT_EQ(BuiltIn::Load<TextAsset>("Launch/UI-Launch")->Text(), "text");
  EXPECT_FALSE(BuiltIn::Load<GameObject>("Launch/Other"));
  EXPECT_EQ(Errors().size(), 1u);
  // This setting holds for the whole process, so it is put back for the tests that follow.
  Folders::PackagedByWebOnly(false);
}

// One clear error each, and never a crash.
TEST_F(Assets, BrokenFilesAreRefused) {
  std::string good = PackBundle({{"a.txt", "text"}, {"b.txt", "more"}});
  std::string old = good, torn = good;
  old[4] = 9;
  torn[20] ^= 1;
  // Nothing at all, a beginning without a rest, something else altogether, one changed byte, one
  // flipped bit, and a file cut off after 40 bytes. All of them are refused on opening, before an
  // asset is asked for.
  for (const std::string& bytes : {std::string(), std::string("BNDL"), std::string(100, 'x'), old, torn, good.substr(0, 40)}) {
    EXPECT_FALSE(AssetBundle::Open(Save("broken", bytes)));
    EXPECT_EQ(Errors().size(), 1u);
  }
  EXPECT_FALSE(AssetBundle::Open(folder + "/missing"));
  EXPECT_EQ(Errors().size(), 1u);

  std::string bad = good;
  // The last byte belongs to the content of b.txt. The bundle opens and a.txt loads; the damage
  // shows only when b.txt is read.
  bad.back() ^= 1;
  std::string path = Save("damaged", bad);
  auto* damaged = AssetBundle::Open(path);
  EXPECT_TRUE(damaged->Load<TextAsset>("a.txt"));
  EXPECT_FALSE(damaged->Load<TextAsset>("b.txt"));
  EXPECT_EQ(Errors().size(), 1u);
  // While the object lives, Load would give it back without reading the file.
  DestroyNow(damaged->Load<TextAsset>("a.txt"));
  std::filesystem::resize_file(path, 30);  // while it is open
  EXPECT_FALSE(damaged->Load<TextAsset>("a.txt"));
  EXPECT_EQ(Errors().size(), 1u);

  std::string badCorner = Triangle("AAABAAMA"), shortData = Triangle();
  // Only the first count is changed, that of the corners: nine of them would need 108 bytes, and
  // the view has 36.
  shortData.replace(shortData.find("\"count\": 3"), 10, "\"count\": 9");
  auto profile = [](const std::string& speed) { return R"({"Assets.Profile": {"speed": )" + speed + "}}"; };
  // The first nests 999 lists and must be refused. The second has the same brackets inside a text,
  // behind an escaped quote, and so isn't nested at all: it loads, with one error because a speed
  // can't be a text.
  std::string deep = profile(std::string(999, '[') + std::string(999, ']')),
              brackets = profile(R"("\")" + std::string(999, '[') + '"');
  // Whether an object comes back, and how many lines are written. Wrong fields cost a line each
  // but still leave an object; wrong files, classes and types give none.
  const struct {
    const char *name, *content;
    const Type& type;
    bool loads;
    size_t errors;
  } cases[] = {
      {"a.asset", "{}", TypeOf<DataAsset>(), false, 1},
      {"a.asset", R"({"Assets.Unknown": {}})", TypeOf<DataAsset>(), false, 1},
      {"a.asset", R"({"Assets.Panel": {}})", TypeOf<DataAsset>(), false, 1},
      {"a.asset", R"({"Assets.Profile": 7})", TypeOf<Profile>(), true, 1},
      {"a.asset", R"({"Assets.Profile": {"speed": "fast", "distances": 3, "sped": 1}})", TypeOf<Profile>(), true, 3},
      {"a.asset", deep.c_str(), TypeOf<Profile>(), false, 1},
      {"a.asset", brackets.c_str(), TypeOf<Profile>(), true, 1},
      {"a.prefab", "[]", TypeOf<GameObject>(), false, 2},
      {"a.prefab", R"({"components": {"Assets.Unknown": {}}, "childs": []})", TypeOf<GameObject>(), true, 2},
      {"a.prefab", R"({"name": 3, "components": {"Assets.Panel": {"level": 300, "other": "nobody", "color": [1, "x"]}}})",
       TypeOf<GameObject>(), true, 4},
      {"a.prefab", "{}", TypeOf<TextAsset>(), false, 1},
      {"a.txt", "", TypeOf<GameObject>(), false, 1},
      {"a.png", "\x89PNG", TypeOf<Sprite>(), false, 1},
      {"a.mat", R"({"shader": "none"})", TypeOf<Material>(), false, 1},
      {"a.mat", R"({"values": {"_MainTex": "none.png"}})", TypeOf<Material>(), true, 1},
      {"a.ttf", "font", TypeOf<Font>(), false, 1},
      {"a.glb", "glTF\2\0\0\0", TypeOf<Mesh>(), false, 1},
      {"a.gltf", badCorner.c_str(), TypeOf<Mesh>(), false, 1},
      {"a.gltf", shortData.c_str(), TypeOf<Mesh>(), false, 1},
  };
  for (auto& one : cases) {
    auto* bundle = AssetBundle::OpenMemory(PackBundle({{one.name, one.content}}));
    EXPECT_EQ(bundle->Load(one.name, one.type) != nullptr, one.loads) << one.content;
    EXPECT_EQ(Errors().size(), one.errors) << one.content;
    // Most cases use the same names again, so each ends its bundle with all it made before the
    // next one opens.
    bundle->Unload(true);
  }
  std::vector<uint8_t> png = Picture(2, 2).Png();
  auto* mixed = AssetBundle::OpenMemory(
      PackBundle({{"a.png", {png.begin(), png.end()}}, {"b.prefab", R"({"components": {"Assets.Panel": {"words": "a.png"}}})"}}));
  EXPECT_EQ(mixed->LoadAll().size(), 2u);
  EXPECT_EQ(Errors().size(), 2u);  // a picture is no text, and so the field stays empty
  // Malformed Json is refused when packing, by an exception, so such a template can't get into a
  // bundle this way.
  EXPECT_THROW(PackBundle({{"a.prefab", "{"}}), std::runtime_error);
}

}  // namespace
