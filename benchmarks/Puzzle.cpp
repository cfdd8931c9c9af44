/*
 * Times the puzzle as a server plays it, without a screen, and as a player sees it, drawn in an
 * off-screen window. RedBoard builds a level whose chain can be repeated, and Screens holds the
 * real puzzle beside a screen of plain pictures, showing one at a time. Both need the tables that
 * SampleRows opens, so the rows must come first and go last.
 */
#include <random>

#include "benchmarks/Bench.h"
#include "config/TableManager.h"
#include "data/SQLiteHelper.h"
#include "engine/core/facade/Common.h"
#include "host/assets/BuiltIn.h"
#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/canvas/Image.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Sprite.h"
#include "host/objects/Loop.h"
#include "host/testing/Wait.h"
#include "host/window/Window.h"
#include "puzzle/basics/LevelConf.h"
#include "puzzle/basics/LinkGlobalConfig.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/board/Chips.h"
#include "puzzle/level/Events.h"
#include "puzzle/level/Level.h"
#include "puzzle/spine/SpineManager.h"
#include "puzzle/spine/SpineResMgr.h"
#include "puzzle/view/InitLinkGame.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/testing/ResourcesTest.h"

using namespace Assets::AOTAssembly::Game::Link;
using host::GameObject;

namespace {

constexpr uint32_t kRed = 5, kBlock = 20;

// Two levels up from the running program: /x/out/bench gives /x/packaged. It reads /proc, so it
// needs Linux.
std::string Packaged() { return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "packaged"; }

struct SampleRows {
  SampleRows() { ZSqlite::SQLiteHelper::Initialize(Packaged() + "/config.db", nullptr, nullptr, false); }
  // The tables are cleared along with the database, so the next benchmark starts from nothing.
  ~SampleRows() {
    ZSqlite::SQLiteHelper::Instance()->CloseSql();
    SlgGame::TableMain::TableUtil::TableManager::Clear();
  }
};

// All red, so that one chain can be played again and again.
struct RedBoard {
  RedBoard(int width, int height, bool roofed) {
    Held<PBLevelSetting> setting = PBLevelSetting::New();
    std::vector<Held<PBCell>> cells;
    for (int i = 0; i < width * height; ++i) {
      Held<PBCell> cell = cells.emplace_back(PBCell::New());
      cell->Pos(PBCellPos::New());
      // Cells are numbered row by row: on a board 7 wide, cell 9 is at x = 2, y = 1.
      cell->Pos()->X(i % width);
      cell->Pos()->Y(i / width);
      Held<PBCellLayer> layer = PBCellLayer::New();
      // With a roof, the row with the highest y is made of blocks.
      layer->ChipId(roofed && i / width == height - 1 ? kBlock : kRed);
      cell->CellLayerList({layer});
    }
    setting->ChessBoard(PBChessBoard::New());
    setting->ChessboardSetting(PBChessboardSetting::New());
    setting->ChessBoard()->Width(width);
    setting->ChessBoard()->Height(height);
    setting->ChessBoard()->CellsList(cells);
    Held<PBChipInfo> red = PBChipInfo::New();
    red->ChipId(kRed);
    red->Weight(1);
    // Red is the only chip with a weight, so refills are red too and the same chain fits again.
    setting->ChessboardSetting()->ChipWeightsList({red});
    setting->ChessboardSetting()->QueueLengthIndex(20);
    LinkGlobalConfig::OnInitialize(ERuntimeMode::Server, nullptr, nullptr);
    level = Events::StartLevel(setting.get(), 1, {BonusNone});
  }

  void Move() {
    // Four neighbouring cells, one step of them diagonal. A board must be at least 5 wide and 3
    // high.
    static const Position chain[] = {{1, 1}, {2, 1}, {3, 2}, {4, 2}};
    EColor color;
    int32_t count;
    EBonusType bonus;
    // A refused chain would leave nothing to measure, so it ends the benchmark instead of giving a
    // fine but empty time.
    if (!Events::SetLevelSelectPos(level.get(), chain, color, count, bonus)) throw std::logic_error("the chain was refused");
  }
  // Nothing comes through a roof.
  void MoveAndFillByHand() {
    Move();
    // The walk goes over every cell, 420 on the large board against 42 on the small one, so the
    // work grows about tenfold with the board.
    for (Cell* cell : level->ChessBoard()->Cells())
      if (cell->IsEmpty()) cell->AddChip(ChipFactory::New(LevelController::GetChipData(kRed), 0));
  }

  std::shared_ptr<Level> level;
};

// The sample's screen twice: with the puzzle, and with a picture for each cell and chip. One of them shows at a time.
struct Screens : SampleRows {
  static constexpr int kFrames = 30;

  Screens() {
    host::Clock::DriveByHand();
    host::Window::Open({.width = 320, .height = 180, .offScreen = true});
    host::Folders::PackagedAssets(Packaged());
    host::BuiltIn::Use(nullptr);  // other benchmarks bring their own
    resources.ClearAll();
    resources.OnInitialize();
    Velkin::Resources::Standard::ResourceManagerExtensions::AddLocalAssetProvider(&resources, Packaged(), "bundlemap.map.txt", 0)
        .Result();
    Chess::Utility::SpineResMgr::Create();
    Chess::Common::SpineManager::Create();
    host::Transform* top = GameObject::Create("UI Root")->transform();
    plain = GameObject::Instantiate(resources.GetAssetSync<GameObject>("UI-Link.prefab"), top);
    // The same prefab without its game: the component is removed before a frame can start it.
    host::DestroyNow(plain->GetComponent<InitLinkGame>());
    // 84 is twice 7 * 6: the first 42 stand for the cells, the next 42 lie at the same places for
    // the chips. Picture 43 is at (1, 0), just like picture 1.
    for (int i = 0; i < 84; ++i) {
      auto* image =
          GameObject::CreateWith<host::RectTransform>("", plain->transform()->Find("mask/root"))->AddComponent<host::Image>();
      image->Sprite(resources.GetAssetSync<host::Sprite>("gem_red.png"));
      image->rectTransform()->SizeDelta({124, 124});
      image->transform()->LocalPosition(SkeletonView::PointOf({i % 7, i / 7 % 6}, 0));
      // Only the upper 42, the chips, are moved later.
      if (i >= 42) pictures.push_back(image->transform());
    }
    puzzle = GameObject::Instantiate(resources.GetAssetSync<GameObject>("UI-Link.prefab"), top);
    puzzle->Name("UI-Link");
    game = puzzle->GetComponent<InitLinkGame>();
    // Set before the first frame, so that each run plays the same level.
    game->LevelSeed(1);
    for (int frame = 0; frame < 30; ++frame) {
      // Loading moves on only while the manager is updated. Waiting until nothing is pending keeps
      // the state after 30 frames independent of the speed of the disk.
      host::WaitFor([&] {
        resources.Update();
        return resources.LoaderBusyInfo() == std::array{0, 0, 0};
      });
      // Taken out before it is called, so that a callback it sets for the next frame isn't wiped.
      std::exchange(VlkGame::Facade::Common::External::NextFrameExecute, nullptr)();
      Frame();
    }
  }
  // The puzzle goes before the Spine managers, the rest of the scene after them, and the window
  // last. The base class then closes the database.
  ~Screens() {
    host::DestroyNow(puzzle);
    Chess::Common::SpineManager::ReleaseSingle();
    Chess::Utility::SpineResMgr::ReleaseSingle();
    host::Scene::UnloadAll();
    resources.ClearAll();
    host::Window::Close();
  }

  static void Frame() {
    host::Clock::Advance(1.0 / 60);
    host::Window::Frame();
  }
  // Runs kFrames frames with just the given screen active; change, if there is one, is called
  // before each frame.
  void Show(GameObject* screen, const std::function<void(int)>& change = nullptr) {
    plain->SetActive(screen == plain);
    puzzle->SetActive(screen == puzzle);
    for (int frame = 0; frame < kFrames; ++frame) {
      if (change) change(frame);
      Frame();
    }
  }

  Velkin::Resources::Standard::StandardResourceManager& resources = Velkin::Resources::ResourcesTest::Manager();
  GameObject *puzzle, *plain;
  InitLinkGame* game;
  std::vector<host::Transform*> pictures;
};

}  // namespace

RATIO("puzzle: a server's move on 7x6 / clear, drop and refill a grid of bytes", 10) {
  SampleRows rows;
  RedBoard board(7, 6, false);
  // Columns are the outer index, so falling stays within one array of six.
  std::array<std::array<uint8_t, 6>, 7> grid;
  for (auto& column : grid) column.fill(1);
  std::mt19937 random(1);
  bench.Ours([&] { board.Move(); });
  bench.Theirs([&] {
    for (auto [x, y] : {std::pair(1, 1), {2, 1}, {3, 2}, {4, 2}}) grid[size_t(x)][size_t(y)] = 0;
    bench::Keep(grid);
    // std::remove keeps the order of what is left: 1 0 3 4 5 2 becomes 1 3 4 5 2, and the free
    // place at the end gets a new value from 1 to 5.
    for (auto& column : grid)
      for (auto top = std::remove(column.begin(), column.end(), 0); top != column.end(); ++top) *top = uint8_t(1 + random() % 5);
    bench::Keep(grid);
  });
}

RATIO("puzzle: a move under a row of blocks on 21x20 / on 7x6", 12) {
  SampleRows rows;
  RedBoard large(21, 20, true), small(7, 6, true);
  bench.Ours([&] { large.MoveAndFillByHand(); });
  bench.Theirs([&] { small.MoveAndFillByHand(); });
}

RATIO("puzzle: frames of a resting board / of plain pictures", 1.2) {
  Screens screens;
  bench.Ours([&] { screens.Show(screens.puzzle); });
  bench.Theirs([&] { screens.Show(screens.plain); });
}

FACT("puzzle: a frame of a resting board, heap allocations beyond those of plain pictures") {
  Screens screens;
  // The 30 frames shown first take the one-time allocations, so that a single resting frame is
  // counted.
  screens.Show(screens.plain);
  int64_t plain = bench::AllocationsOf(&Screens::Frame);
  screens.Show(screens.puzzle);
  return ToText(bench::AllocationsOf(&Screens::Frame) - plain);
}

RATIO("puzzle: frames with all chips animating / as many pictures moved", 2) {
  Screens screens;
  for (Cell* cell : screens.game->ServerLevel()->ChessBoard()->Cells())
    screens.game->displayLevel->GetChip(cell->Pos)->PlayUIAnimation(cell->CouldBlockMove() ? "shake" : "onland", true);
  bench.Ours([&] { screens.Show(screens.puzzle); });
  bench.Theirs([&] {
    // Pictures go down on even frames and up on odd ones; after 30 frames they are back where they
    // began, so runs don't drift.
    screens.Show(screens.plain, [&](int frame) {
      for (host::Transform* picture : screens.pictures)
        picture->LocalPosition(picture->LocalPosition() + host::Vec3(0, frame % 2 ? 1 : -1, 0));
    });
  });
}
