/*
 * Starts the packaged half of the game on its real modules, resources and screens, then plays it
 * by touch and typed text, or queries its language tables. The fixture brings the game as far as a
 * filled server list before a test begins. From there nothing moves by itself: Play steps modules,
 * resources and screens together, and Until repeats that while it waits.
 */
#include <fstream>

#include "app/HotUpdateHelper.h"
#include "data/SQLiteHelper.h"
#include "engine/core/ModuleMgr.h"
#include "engine/core/VlkRoot.h"
#include "facade/Assets.h"
#include "game/GameState.h"
#include "host/base/Folders.h"
#include "host/canvas/Text.h"
#include "host/entities/World.h"
#include "host/objects/Scene.h"
#include "host/testing/TempFolder.h"
#include "host/testing/Wait.h"
#include "localization/LangMainMod.h"
#include "localization/LocalizationMod.h"
#include "net/MessageDispatch.h"
#include "net/NetMod.h"
#include "resources/GameConfig.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/manager/StandardResourceManager.h"
#include "ui/framework/UITest.h"

using namespace SlgGame;
using host::TouchPhase;
using Velkin::Resources::Standard::StandardResourceManager;
using VlkGame::ModuleMgr;

namespace {

// The packaged half, loaded and entered as the game does it.
class Hotfix : public VlkGame::UITest {
 protected:
  // The order matters: the assets are bound before the localization profile is read from them, and
  // the modules are added before they start. A fatal failure here skips the test's body, but
  // TearDown still runs.
  void SetUp() override {
    UITest::SetUp();
    host::Screen::Resize(1280, 720);
    host::Folders::PersistentData(folder_ / "");
    resources_ = Velkin::Vlk::Root()->GetComponent<StandardResourceManager>();
    // TearDown clears the manager but leaves it on the root, so a later test may find it there.
    if (!resources_) resources_ = Velkin::Vlk::Root()->AddComponent<StandardResourceManager>();
    Velkin::Resources::Standard::ResourceManagerExtensions::AddLocalAssetProvider(resources_, host::Folders::PackagedAssets(),
                                                                                  "bundlemap.map.txt", 0)
        .GetResult();
    Facade::Assets::Bind(*resources_);
    std::ifstream settings(host::Folders::PackagedAssets() + "/settings.json");
    GameConfig::ReadSettings(std::string(std::istreambuf_iterator<char>(settings), {}));

    for (VlkGame::VlkModule* module : std::initializer_list<VlkGame::VlkModule*>{
             &VlkGame::MessageDispatch::Instance(), &VlkGame::NetMod::Instance(), &LangMainMod::Inst()})
      ModuleMgr::Inst().AddModule(module);
    ModuleMgr::Inst().Start();
    UI::Externals::LayerDefUI = UI::Externals::LayerOutUI = UI::Externals::LayerDefEffect = 5;
    frames.Start();
    LocalizationMod::Inst().Initialize(resources_->GetAssetSync<LocalizationProfile>("LocalizationProfile.asset"));
    LocalizationMod::Inst().SetLang(GameLanguage::English, true);
    // The entry is called only if the initialization succeeded; the log tells why either failed.
    ASSERT_TRUE(GameHotUpdate::HotUpdateHelper::InitHotUpdate() && GameHotUpdate::HotUpdateHelper::CallHotUpdateEntry())
        << log.Take();
    GameState::EnterState(GameState::PreLOADING);
    // The list fills over several steps, so the tests can count on rows only after this wait.
    ASSERT_TRUE(Until([&] { return !Rows().empty(); }));
    log.Take();
  }
  void TearDown() override {
    ModuleMgr::Inst().Dispose();
    GameState::EnterState(GameState::NONE);
    UITest::TearDown();
    resources_->ClearAll();
  }

  // Takes at least one step and counts each as 1/32 second: Play(0) is one step, Play(1) is 32,
  // and Play(1.1f) is 36, as 35 steps fall just short.
  void Play(float seconds) {
    do {
      ModuleMgr::Inst().Update();
      resources_->Update();
      Run(0);
    } while ((seconds -= 1.0f / 32) > 0);
  }
  template <class Ready>
  bool Until(Ready ready) {
    return host::WaitFor([&] {
      Play(0);
      return ready();
    });
  }
  // Null where the screen isn't open or has no such path, so a wait can ask before the screen has
  // loaded.
  GameObject* Find(const char* screen, const std::string& path) {
    auto* frame = frames.GetFrame(screen);
    auto* found = frame && frame->gameObject() ? frame->gameObject()->transform()->Find(path) : nullptr;
    return found ? found->gameObject() : nullptr;
  }
  // A missing node gives its path as the text, so a failed comparison names it.
  std::string Text(const char* screen, const std::string& path) {
    GameObject* node = Find(screen, path);
    return node ? node->GetComponent<host::Text>()->text() : "no " + path;
  }
  // The rows of a list that the player sees, from the top.
  std::vector<GameObject*> Rows(const char* screen = kList) {
    // Stays empty while there is no list. Take the rows anew after each scroll or search instead
    // of keeping them, since which are shown changes.
    std::vector<GameObject*> rows;
    if (GameObject* content = Find(screen, "List/Content"))
      for (auto* row : content->transform()->Children())
        if (row->Name() != "Template" && row->gameObject()->ActiveInHierarchy()) rows.push_back(row->gameObject());
    return rows;
  }
  // The row must have a child of that name with a Text; nothing here checks for null.
  static std::string Cell(GameObject* row, const char* name) {
    return row->transform()->Find(name)->GetComponent<host::Text>()->text();
  }

  static constexpr const char *kList = "UI-ServerList.prefab", *kConfirm = "UI-Confirm.prefab";
  host::TempFolder folder_;
  host::entities::World world_{host::entities::kDefaultWorld};  // the townsfolk's
  StandardResourceManager* resources_ = nullptr;
};

TEST_F(Hotfix, APlayerFindsAServer) {
  EXPECT_EQ(Rows().size(), 10u);  // as many as there is room for, and one to come
  EXPECT_EQ(Text(kList, "Bottom/Badge/CountDown"), "5");
  // Just over a second: enough for one count, too short for two.
  Play(1.1f);
  EXPECT_EQ(Text(kList, "Bottom/Badge/CountDown"), "4");

  Tap(Find(kList, "Tabs/Tab3"));
  EXPECT_EQ(Text(kList, "Top/Count"), "Worlds: 3000");
  EXPECT_FALSE(Find(kList, "Bottom/Badge")->ActiveSelf());  // the player chooses now
  std::string first = Cell(Rows()[0], "Name");
  EXPECT_THAT(first, testing::StartsWith("S3000 "));

  Vec2 at = Middle(Rows()[3]);
  Touch(TouchPhase::Began, at);
  // Ten moves of 30 pixels take the finger 300 up, as y grows upward, and it is lifted where the
  // last move ended.
  for (int i = 1; i <= 10; ++i) Touch(TouchPhase::Moved, at + Vec2(0, 30.0f * float(i)));
  Touch(TouchPhase::Ended, at + Vec2(0, 300));
  Play(1);
  EXPECT_NE(Cell(Rows()[0], "Name"), first);
  EXPECT_FALSE(frames.IsVisible(kConfirm));  // a drag is no tap

  Tap(Find(kList, "Top/Search"));
  // Small letter and trailing blank are on purpose: the search must still find S1234, and nothing
  // else.
  host::Input::SendText("s1234 ");
  Play(0.1f);
  ASSERT_EQ(Rows().size(), 1u);
  std::string name = Cell(Rows()[0], "Name");
  EXPECT_THAT(name, testing::StartsWith("S1234 "));
  Tap(Rows()[0]);
  // The dialog comes some steps after the tap, so its title is waited for.
  ASSERT_TRUE(Until([&] { return Find(kConfirm, "Box/Title") != nullptr; }));
  EXPECT_EQ(Text(kConfirm, "Box/Title"), "Enter " + name + "?");
  Tap(Find(kConfirm, "Box/Cancel"));
  Play(0.1f);
  EXPECT_TRUE(!frames.IsVisible(kConfirm) && frames.IsVisible(kList));
}

TEST_F(Hotfix, EveryTextIsThereInEachLanguageThatThePlayerCanChoose) {
  for (std::string table : {"Lang_Chinese", "Lang_Arabic"}) {
    // EXCEPT leaves the English ids that the other table lacks. It looks one way only: an id
    // missing from English goes unnoticed.
    auto missing = ZSqlite::SQLiteHelper::Instance()->ExecuteQuery("SELECT id FROM Lang_English EXCEPT SELECT id FROM " + table);
    ASSERT_TRUE(missing);
    while (missing->Read()) ADD_FAILURE() << table << " lacks " << missing->GetString(0);
  }
}

}  // namespace
