// Servers check a player by playing his moves again: both must come to the same board, draws and queues.
#include "puzzle/PuzzleTest.h"
#include "puzzle/refill/BirthQueue.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

// Plays the same random game in both modes and notes the state after each move. The counters show
// whether the games reached the cases that matter.
struct Replay : PuzzleTest {
  // Copies, since the level plays on. Generator and queue are kept besides the board, because a
  // difference there may show only some moves later.
  struct State {
    std::string board;
    MtRandom random;
    BirthQueue queue;
  };

  Replay() {
    // The ids are the numbers that Game draws, so a drawn number is also the row.
    Rows(R"({"Link_SkillEffect": [
        {"id":1,"effectType":18,"totalFrame":3}, {"id":2,"effectType":19}, {"id":3,"effectType":20,"param1":3,"totalFrame":2},
        {"id":4,"effectType":21,"param1":12,"param2":2,"param3":2,"totalFrame":4,"destroyFrame":9},
        {"id":5,"effectType":22,"totalFrame":6,"destroyFrame":2},
        {"id":6,"effectType":23,"bollType":5,"minAndMax":[2,6],"totalFrame":3}]})");
    BonusLogicDelegate::Inst().OnBonusBombFire += {&ear, [this](auto&&...) { ++bombs; }};
    LevelLogicDelegate::Inst().OnReshuffle += {&ear, [this](auto&) { ++reshuffles; }};
    // A slide is a drop that ends in another column than it began in.
    CellLogicDelegate::Inst().OnCellChipDrop +=
        {&ear, [this](const CellList& way, auto&&...) { slides += way[0]->Pos.X() != way.back()->Pos.X(); }};
  }

  // Gives 3 to 6 rows of 4 to 7 cells. The top row stays plain, and elsewhere 5 rolls in 24 put in
  // a special letter.
  static Held<PBLevelSetting> RandomLevel(MtRandom& dice) {
    Picture rows(3 + dice.nextInt(4), std::string(4 + dice.nextInt(4), '.'));
    for (size_t y = 1; y < rows.size(); ++y)
      for (char& letter : rows[y])
        if (uint32_t roll = dice.nextInt(24); roll < 5) letter = "#Ss *"[roll];
    // The first 3 to 6 letters; with 3 it is "rrg", which has only two colours.
    Held<PBLevelSetting> setting = Setting(rows, std::string_view("rrgbop").substr(0, 3 + dice.nextInt(4)));
    setting->ChessboardSetting()->RatioOffsetDown(float(dice.nextInt(2)) * 0.15f);
    setting->ChessboardSetting()->ColorAddInterval(3);
    return setting;
  }

  // Grows a chain by asking the level about each neighbour and keeping the first it accepts. It
  // ends where none fits, or at 8 cells, and the longest of six attempts is played. That may be a
  // single cell, which is then refused in both modes alike.
  Chain RandomChain(MtRandom& dice) {
    const CellList& cells = Board().Cells();
    Chain best;
    for (int attempt = 0; attempt < 6; ++attempt) {
      Chain chain = {cells[dice.nextInt(uint32_t(cells.size()))]->Pos};
      for (size_t grown = 0; grown < chain.size() && grown < 7; ++grown)
        for (Position next : chain.back().NeighborsWithSlant()) {
          if (std::ranges::count(chain, next)) continue;
          chain.push_back(next);
          if (Events::GetLevelSelectPosInfo(level.get(), chain, color, count, bonus)) break;
          chain.pop_back();
        }
      if (chain.size() > best.size()) best = chain;
    }
    return best;
  }

  std::vector<State> Game(ERuntimeMode mode, const Held<PBLevelSetting>& setting, uint32_t seed) {
    Mode(mode);
    Start(setting, seed);
    // Separate from the level's generator, so choosing moves doesn't disturb the draws compared.
    // The same seed gives both modes the same choices while their boards agree.
    MtRandom dice(seed);
    std::vector<State> states;
    for (int move = 0; move < 12; ++move) {
      // Of the 16 numbers, 1 to 6 are effects and the other ten play a chain.
      auto effect = int32_t(dice.nextInt(16));
      level->FsmControl->ForceReshuffle = dice.nextInt(12) == 0;
      if (effect == 1) Events::AttackBrokenChip(level.get(), 4, effect, count, nullptr);
      else if (effect == 2) Events::ClearColorChip(level.get(), 4, effect, color, count, nullptr);
      else if (effect >= 3 && effect <= 6) Events::CommonEffect(level.get(), effect, nullptr);
      else Select(RandomChain(dice));
      // The move must be over before its state is noted.
      Rest();
      states.push_back({level->ChessBoardText(), level->Random()->Generator(), *level->BirthQueue});
    }
    return states;
  }

  int bombs = 0, reshuffles = 0, slides = 0;
};

TEST_F(Replay, ServerAndClientAgreeAfterEveryMove) {
  for (uint32_t seed = 1; seed <= 30; ++seed) {
    // The level's dice get another seed than those for the moves.
    MtRandom dice(seed * 7919);
    Held<PBLevelSetting> setting = RandomLevel(dice);
    std::vector<State> client = Game(ERuntimeMode::Client, setting, seed), server = Game(ERuntimeMode::Server, setting, seed);
    // Goes move by move, so the message names the first one that differs.
    for (size_t move = 0; move < client.size(); ++move) {
      ASSERT_EQ(client[move].board, server[move].board) << "seed " << seed << ", move " << move;
      ASSERT_TRUE(client[move].random == server[move].random && client[move].queue == server[move].queue) << seed << " " << move;
    }
  }
  // Equal games prove little if these cases hardly came up. The counts are over all seeds and both
  // modes.
  EXPECT_GT(std::min({bombs, reshuffles, slides}), 30)
      << bombs << " bombs, " << reshuffles << " reshuffles, " << slides << " slides";
}

}  // namespace
}  // namespace Assets::AOTAssembly::Game::Link
