/*
 * Turns small pictures of letters into running levels, and boards back into pictures. The
 * constructor loads the chip tables and chooses server mode; Setting makes level data from a
 * picture, Start runs it, Play makes a move, and Look reads the result. On a server the level must
 * be at rest as soon as a call returns, while on a client Rest has to supply the frames. The
 * level, the scheduler and the global config go together, so Mode lets go of the level before it
 * replaces the other two.
 */
#pragma once
// For the puzzle's tests: its config rows, and levels as rows of letters from the top.
//
//   b g o p r  colours      3 5 9  free kicks      * bomb      # block      S s  a whole stone, a stone that takes one hit
//   .  from the refill      ?  from the common drop table      space  no cell      _  (read back) empty
#include "config/ConfigTest.h"
#include "puzzle/basics/LevelConf.h"
#include "puzzle/basics/LevelRandom.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/board/Chips.h"
#include "puzzle/level/Events.h"
#include "puzzle/level/Level.h"
#include "puzzle/states/FSMControl.h"

namespace Assets::AOTAssembly::Game::Link {

struct PuzzleTest : ConfigTest {
  using Picture = std::vector<std::string>;
  using Chain = std::vector<Position>;
  // By chip id, from 1.
  static constexpr std::string_view kLetters = "bgopry359*#S?";
  // Further chips, for stacks and markers.
  static constexpr uint32_t kIce = 14, kCover = 15, kRecycle = 16, kTinder = 17, kNoBoosters = 18, kAnchor = 19;

  PuzzleTest() {
    std::string properties;
    // Ids 1 to 10 differ in two columns only: 1 to 6 are Colored, and 10 alone takes MatchDamage.
    // Each row ends in a comma because further rows follow it in the table below.
    for (int id = 1; id <= 10; ++id)
      properties += Format(
          R"({{"id":{0},"Interactive":true,"Falling":true,"ExplosionDamage":true,"HummerDamage":true,"Reshulffle":true,"Colored":{1},"MatchDamage":{2}}},)",
          id, id <= 6 ? "true" : "false", id == 10 ? "true" : "false");
    // The ids must agree with kLetters and the constants after it: 'b' is at index 0 and so chip
    // 1, '?' is at index 12 and so chip 13. LevelConf can't be built without chips 1 and 5.
    Rows(R"({"Link_Chip": [
        {"id":1,"Name":"blue","_ChipType":1,"color":4}, {"id":2,"Name":"green","_ChipType":1,"color":2},
        {"id":3,"_ChipType":1,"color":7}, {"id":4,"_ChipType":1,"color":6}, {"id":5,"Name":"red","_ChipType":1,"color":1},
        {"id":6,"_ChipType":1,"color":3}, {"id":7,"_ChipType":2,"bonus_type":15}, {"id":8,"_ChipType":2,"bonus_type":16},
        {"id":9,"_ChipType":2,"bonus_type":17}, {"id":10,"_ChipType":2,"bonus_type":5}, {"id":11,"_ChipType":50},
        {"id":12,"_ChipType":51,"_BlockGrade":3}, {"id":13,"_ChipType":22}, {"id":14,"_ChipType":3,"DestroyPriority":-1},
        {"id":15,"_ChipType":3,"DestroyPriority":-2}, {"id":16,"_ChipType":33,"DestroyPriority":1}, {"id":17,"_ChipType":3},
        {"id":18,"_ChipType":21}, {"id":19,"_ChipType":3}],
      "KPChip_Function": [{"id":1,"equip_type":4}, {"id":2,"equip_type":2}, {"id":3,"equip_type":3}, {"id":4,"equip_type":5},
        {"id":5,"equip_type":1}, {"id":6,"equip_type":6}],
      "Link_ChipProperty": [)" +
         properties + R"(
        {"id":11,"BlockMove":true}, {"id":12,"BlockMove":true,"MatchDamage":true},
        {"id":14,"MatchDamage":true,"Multigrades":true,"BlockSwap":true}, {"id":15,"ExplosionDamage":true,"BlockDamageU":true},
        {"id":17,"WindDamage":true}, {"id":19,"Falling":true}],
      "KPSpecialBollBorn": [{"id":0}, {"id":1}, {"id":2}, {"id":3}, {"id":4,"bornTpye":1,"bornValue":1},
        {"id":5,"bornTpye":2,"bornValue":0.5}, {"id":6,"bornTpye":3,"bornValue":1}]})");
    Mode(ERuntimeMode::Server);
  }
  // The reporter given in Mode captures this fixture, so null is put in its place before the
  // fixture dies.
  ~PuzzleTest() override {
    level = nullptr;
    LinkGlobalConfig::OnInitialize(ERuntimeMode::None, nullptr, nullptr);
  }

  // Also starts time anew.
  void Mode(ERuntimeMode mode) {
    // The level goes first, while the scheduler and config it ran with still stand.
    level = nullptr;
    FrameSchedule::Inst(nullptr);
    LinkGlobalConfig::OnInitialize(mode, [this](const std::string& line) { reports += line + "\n"; }, nullptr);
  }

  // A letter that isn't in kLetters gives 0, since npos + 1 wraps round; '.' is such a letter. 's'
  // shares chip 12 with 'S' and differs by its grade alone.
  static uint32_t IdOf(char letter) { return uint32_t(kLetters.find(letter == 's' ? 'S' : letter) + 1); }
  static ChipPtr NewChip(uint32_t id, int32_t grade = 0) { return ChipFactory::New(LevelController::GetChipData(id), grade); }

  static Held<PBCell> NewCell(int x, int y, char letter) {
    Held<PBCell> cell = PBCell::New();
    cell->Pos(PBCellPos::New());
    cell->Pos()->X(x);
    cell->Pos()->Y(y);
    Held<PBCellLayer> layer = PBCellLayer::New();
    layer->ChipId(IdOf(letter));
    // The comparison serves as the number: 1 for 's', 0 for all other letters.
    layer->BlockGrade(letter == 's');
    // A '.' cell gets no layer, which leaves its chip to the refill.
    if (letter != '.') cell->CellLayerList({layer});
    return cell;
  }

  // Each letter adds 1 to the weight of its chip.
  static std::vector<Held<PBChipInfo>> Weights(std::string_view letters) {
    std::vector<Held<PBChipInfo>> chips;
    for (char letter : letters) {
      // Only neighbouring letters are gathered: "ppb" gives p a weight of 2 and b of 1, but "pbp"
      // gives three entries.
      if (chips.empty() || chips.back()->ChipId() != IdOf(letter)) chips.emplace_back(PBChipInfo::New())->ChipId(IdOf(letter));
      chips.back()->Weight(chips.back()->Weight() + 1);
    }
    return chips;
  }

  // The picture needs at least one row, and the first row sets the width. Rows are written from
  // the top while y counts from the bottom: of three rows, rows[0] becomes y = 2.
  static Held<PBLevelSetting> Setting(const Picture& rows, std::string_view refill = "p") {
    std::vector<Held<PBCell>> cells;
    int height = int(rows.size());
    for (int y = 0; y < height; ++y)
      for (int x = 0; char letter : rows[size_t(height - 1 - y)]) {
        if (letter != ' ') cells.push_back(NewCell(x, y, letter));
        // New chips enter through the top row, so only its cells are birth points; a space there
        // leaves its column without one.
        if (letter != ' ' && y == height - 1) cells.back()->BirthPoint(PBBirthPattern::New());
        // Spaces count too, so that the cells after a gap keep their column.
        ++x;
      }
    Held<PBLevelSetting> setting = PBLevelSetting::New();
    setting->LevelId("test");
    setting->ChessBoard(PBChessBoard::New());
    setting->ChessboardSetting(PBChessboardSetting::New());
    setting->ChessBoard()->Width(int(rows[0].size()));
    setting->ChessBoard()->Height(height);
    setting->ChessBoard()->CellsList(cells);
    setting->ChessboardSetting()->ChipWeightsList(Weights(refill));
    setting->ChessboardSetting()->QueueLengthIndex(4);
    return setting;
  }

  // The first fill passes over a level file's bonus chips: they are put in before the board is first looked at.
  static void AddBonuses(Level* made) {
    // The level data is read again here, and wherever a layer names a bonus chip the cell's first
    // chip makes way for it. Layers whose id has no bonus chip are passed over.
    for (Cell* cell : made->ChessBoard()->Cells())
      for (PBCellLayer* layer : cell->Data->CellLayerList())
        if (ChipPtr chip = NewChip(layer->ChipId()); chip && chip->ChipType() == CtBonus) {
          cell->RemoveChip(cell->FirstChip());
          cell->AddChip(chip);
        }
  }

  void Start(const Held<PBLevelSetting>& setting, uint32_t seed = 1) {
    // Subscribed only while StartLevel runs, so that levels made elsewhere aren't changed and a
    // second Start doesn't add the bonuses twice.
    LevelLogicDelegate::Inst().OnLevelSetup += &AddBonuses;
    level = Events::StartLevel(setting.get(), seed, bonuses);
    LevelLogicDelegate::Inst().OnLevelSetup -= &AddBonuses;
    // StartLevel may give no level; a test can then check for null, whereas Rest would dereference
    // it.
    if (level) Rest();
  }
  void Start(const Picture& rows, std::string_view refill = "p") { Start(Setting(rows, refill)); }

  static void Frames(int count) {
    while (count-- > 0) FrameSchedule::Inst().FixedUpdate();
  }
  // Gives the frames that it took.
  int Rest() {
    // Off the client no frame is run and the result is 0. A client runs at least one frame, even
    // if it already waits, and gives up at 5000, where the check below fails the test.
    int frames = 0;
    if (LinkGlobalConfig::IsClient()) do
        Frames(1);
      while (++frames < 5000 && !level->FsmControl->IsWaitState());
    EXPECT_TRUE(level->FsmControl->IsWaitState());
    return frames;
  }

  // The move's colour, count and bonus are left in the fixture's fields for the test to look at.
  bool Select(const Chain& chain) { return Events::SetLevelSelectPos(level.get(), chain, color, count, bonus); }
  void Play(const Chain& chain) {
    // On a refused move the reports so far are printed with the failure.
    EXPECT_TRUE(Select(chain)) << reports;
    Rest();
  }

  ChessBoard& Board() const { return *level->ChessBoard(); }
  Cell& At(int x, int y) const { return *Board().GetCell(x, y); }
  Picture Look() const {
    // Starts as all spaces, so positions without a cell read back as ' ', in the same way as
    // Setting takes them.
    Picture rows(size_t(Board().Height()), std::string(size_t(Board().Width()), ' '));
    for (Cell* cell : Board().Cells()) {
      ICellChip* chip = cell->FirstChip();
      // Chips above id 13, such as kIce, have no letter and show as '+'.
      char letter = !chip ? '_' : chip->ChipId() > kLetters.size() ? '+' : kLetters[chip->ChipId() - 1];
      // The reverse of Setting's turn: y = 0 goes into the last row. A stone reads as 's' when its
      // grade is 2.
      rows[rows.size() - 1 - size_t(cell->Pos.Y())][size_t(cell->Pos.X())] = letter == 'S' && chip->Grade() == 2 ? 's' : letter;
    }
    return rows;
  }
  // Empties the store, so each call gives only the lines since the one before.
  std::string Reports() { return std::exchange(reports, ""); }

  // Owns the handlers of a test.
  struct Ear : host::Tracked {
  } ear;
  std::shared_ptr<Level> level;
  std::vector<EBonusType> bonuses = {FreeKickX3, FreeKickX5, FreeKickX9};
  std::string reports;
  // Of the last move.
  EColor color = ColorNone;
  int32_t count = 0;
  EBonusType bonus = BonusNone;
};

// GoogleTest finds this by the argument's namespace and prints positions readably in failures.
inline void PrintTo(Position pos, std::ostream* out) { *out << pos.ToString(); }

}  // namespace Assets::AOTAssembly::Game::Link
