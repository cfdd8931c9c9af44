#pragma once
// One running puzzle, and all its parts. Events::StartLevel makes it; whoever keeps it ends it with Clear and Dispose,
// and drops it. Both may happen inside one of its own callbacks: the parts stay in memory for as long as the level does,
// and the level until the call is over.
#include <string>
#include <vector>

#include "puzzle/level/LevelListener.h"

namespace Assets::AOTAssembly::Game::Link {

class BirthQueue;
class BirthSetting;
class CustomBirth;
class FSMControl;
class LevelRandom;
class LinkOperRecord;
class MatchExecuter;
class MatchHelper;
class Reshuffle;

class Level : public PBDataHandler<PBLevelSetting>, public host::Tracked {
 public:
  // Why no level can be built of it; empty where one can.
  static std::string FaultOf(const PBLevelSetting* setting);

  Level(PBLevelSetting* setting, uint32_t seed) : PBDataHandler(setting), CustomSeed(seed) {}
  ~Level() override;

  // The kinds of bonus chips that chains may leave. Throws for a setting with a fault.
  void Setup(std::vector<EBonusType> bonusTypes);
  void Start();
  void Pause() { Tell(&ILevelListener::Pause); }
  void Resume() { Tell(&ILevelListener::Resume); }
  void Stop() { Tell(&ILevelListener::Stop); }
  // Both are harmless a second time.
  void Clear();
  void Dispose();

  void Add(ILevelListener* listener);
  void Remove(ILevelListener* listener) { std::erase(m_listeners, listener); }

  // Into the record, where the level has one.
  void Log(std::string text);
  void LogChessBoard();
  // A line a row, from the top.
  std::string ChessBoardText() const;

  Link::MatchHelper* MatchHelper() const { return matchHelper_.get(); }
  void MatchHelper(std::shared_ptr<Link::MatchHelper> helper) { Swap(matchHelper_, std::move(helper)); }
  Link::MatchExecuter* MatchExecuter() const { return matchExecuter_.get(); }
  void MatchExecuter(std::shared_ptr<Link::MatchExecuter> executer) { Swap(matchExecuter_, std::move(executer)); }
  LevelRandom* Random() const { return random_.get(); }
  void Random(std::shared_ptr<LevelRandom> random) { Swap(random_, std::move(random)); }
  Link::ChessBoard* ChessBoard() const { return chessBoard_.get(); }
  void ChessBoard(std::shared_ptr<Link::ChessBoard> board) { Swap(chessBoard_, std::move(board)); }
  Link::Reshuffle* Reshuffle() const { return reshuffle_.get(); }
  void Reshuffle(std::shared_ptr<Link::Reshuffle> reshuffle) { Swap(reshuffle_, std::move(reshuffle)); }
  uint32_t SwapTipId() const { return swapTipId_; }
  void SwapTipId(uint32_t id) { swapTipId_ = id; }

  std::shared_ptr<Link::BirthSetting> BirthSetting;
  std::shared_ptr<Link::BirthQueue> BirthQueue;
  uint32_t CustomSeed;
  std::shared_ptr<FSMControl> FsmControl;
  std::shared_ptr<LinkOperRecord> linkOperRecord;
  std::shared_ptr<Link::CustomBirth> CustomBirth;

 private:
  void Tell(void (ILevelListener::*what)());
  template <class Part>
  void Swap(std::shared_ptr<Part>& part, std::type_identity_t<std::shared_ptr<Part>> next) {
    if (part) former_.push_back(part);
    part = std::move(next);
  }

  std::shared_ptr<Link::MatchHelper> matchHelper_;
  std::shared_ptr<Link::MatchExecuter> matchExecuter_;
  std::shared_ptr<LevelRandom> random_;
  std::shared_ptr<Link::ChessBoard> chessBoard_;
  std::shared_ptr<Link::Reshuffle> reshuffle_;
  uint32_t swapTipId_ = 0;
  std::vector<ILevelListener*> m_listeners;
  std::vector<std::shared_ptr<void>> former_;
};

}  // namespace Assets::AOTAssembly::Game::Link
