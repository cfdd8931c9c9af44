/*
 * Turns fuzzer bytes into a level setting, starts a level from it and plays up to four random
 * moves, letting the board come to rest after the start and after each move. The tables are
 * written once into a database in memory and serve all inputs that follow. The size of an input
 * picks client or server mode and seeds both the level and the dice, so the same bytes replay the
 * same game.
 */
#include "config/TableWriter.h"
#include "config/tables/TableLink_SkillEffect.h"
#include "data/SQLiteHelper.h"
#include "fuzz/Fuzzing.h"
#include "host/base/Files.h"
#include "puzzle/basics/LevelRandom.h"
#include "puzzle/basics/LinkGlobalConfig.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Events.h"
#include "puzzle/level/Level.h"
#include "puzzle/states/FSMControl.h"

using namespace Assets::AOTAssembly::Game::Link;

namespace {

void ReadConfig() {
  using SlgGame::TableMain::TableUtil::TableWriter;
  // The connection exists only after this call, and the next line dereferences it.
  ZSqlite::SQLiteHelper::Initialize(":memory:", nullptr, nullptr, false);
  ZSqlite::SqliteDatabase& database = *ZSqlite::SQLiteHelper::sqlConnection;
  TableWriter::Write(database, host::ReadFile("sample/config/puzzle.json"));
  // The kinds that the sample has no use for: a bomb, covers, markers, and one that only falls.
  TableWriter::Write(database, R"({"Link_Chip": [
      {"id":7,"_ChipType":2,"bonus_type":5}, {"id":8,"_ChipType":3,"DestroyPriority":-1}, {"id":9,"_ChipType":3,"DestroyPriority":-2},
      {"id":10,"_ChipType":33,"DestroyPriority":1}, {"id":14,"_ChipType":21}, {"id":15,"_ChipType":3}],
    "Link_ChipProperty": [{"id":7,"Interactive":true,"Falling":true,"ExplosionDamage":true,"HummerDamage":true,"MatchDamage":true},
      {"id":8,"MatchDamage":true,"Multigrades":true,"BlockSwap":true}, {"id":9,"ExplosionDamage":true,"BlockDamageU":true},
      {"id":15,"Falling":true}]})");
}

// A board that never comes to rest is a finding.
void Rest(Level& level) {
  // The first frame runs unasked, as the machine may still report its wait state before it has
  // seen the move. On a server no frame runs.
  for (int frames = 0; LinkGlobalConfig::IsClient() && (frames == 0 || !level.FsmControl->IsWaitState()); ++frames) {
    if (frames == 20'000) std::abort();
    FrameSchedule::Inst().FixedUpdate();
  }
}

void Move(Level& level, MtRandom& dice) {
  const CellList& cells = level.ChessBoard()->Cells();
  EColor color;
  EBonusType bonus;
  int32_t count;
  // An empty board leaves no cell to draw, so it gets a skill.
  if (cells.empty() || dice.nextInt(2)) {
    auto skills = TableLink_SkillEffect::array();
    int32_t id = skills[dice.nextInt(uint32_t(skills.size()))]->id;
    // Each event is tried only when the one before it declines the skill.
    if (!Events::AttackBrokenChip(&level, 4, id, count, nullptr) && !Events::ClearColorChip(&level, 4, id, color, count, nullptr))
      Events::CommonEffect(&level, id, nullptr);
    return;
  }
  for (int attempt = 0; attempt < 6; ++attempt) {
    std::vector<Position> chain = {cells[dice.nextInt(uint32_t(cells.size()))]->Pos};
    // Each round adds the first neighbour that the level accepts. A round that adds none leaves
    // grown equal to the chain's size, which ends the loop; seven good rounds give eight
    // positions.
    for (size_t grown = 0; grown < chain.size() && grown < 7; ++grown)
      for (Position next : chain.back().NeighborsWithSlant()) {
        if (std::ranges::count(chain, next)) continue;
        chain.push_back(next);
        if (Events::GetLevelSelectPosInfo(&level, chain, color, count, bonus)) break;
        chain.pop_back();
      }
    if (chain.size() > 2 && Events::SetLevelSelectPos(&level, chain, color, count, bonus)) return;
  }
}

}  // namespace

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t room, unsigned seed) {
  return fuzz::ChangeMessage(data, size, room, seed);
}

// The level is set up with the sample's chips and played a few moves, as a client or as a server would.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  [[maybe_unused]] static bool begun = (fuzz::Begin(), ReadConfig(), true);
  Held<PBLevelSetting> setting = PBLevelSetting::New();
  try {
    setting->MergeFrom({data, size});
  } catch (const SlgGame::Message::CodecError&) {
    return 0;
  }
  FrameSchedule::Inst(nullptr);
  LinkGlobalConfig::OnInitialize(size % 2 ? ERuntimeMode::Client : ERuntimeMode::Server, [](const std::string&) {}, nullptr);
  // Adding one keeps the seed of an empty input from being zero.
  auto seed = uint32_t(size + 1);
  std::shared_ptr<Level> level = Events::StartLevel(setting.get(), seed, {FreeKickX3, FreeKickX5, FreeKickX9});
  if (!level) return 0;
  Rest(*level);
  MtRandom dice(seed);
  for (int move = 0; move < 4 && !level->ChessBoard()->NeedReshuffle(); ++move) {
    level->FsmControl->ForceReshuffle = dice.nextInt(6) == 0;
    Move(*level, dice);
    Rest(*level);
  }
  return 0;
}
